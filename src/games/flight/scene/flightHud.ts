import { translate } from "../../../i18n/translate";
import { verticalFade, type Ctx } from "../../kit/paint";
import { drawPanel } from "../../kit/panels";
import { hudPalette } from "../../kit/palette";
import { makeSprite, type Sprite } from "../../kit/sprites";
import { dangerColour, flightComboColour, flightGold } from "../art/flightPalettes";
import { boltPath } from "../art/shapes";
import { altitudeForPower, powerForAltitude, riderFtpW, ringLevel, type FlightState } from "../flightState";
import { wantedChange } from "../way";
import { guideColours } from "./drawRings";
import { shownY, type FlightScene } from "./flightScene";
import { hudMargin, type FlightHud, type Panel, type Spot } from "./hudPlaces";
import { drawNotice } from "./hudPills";

const back = (ctx: Ctx, { x, y, w, h, r }: Panel) => drawPanel(ctx, x, y, w, h, r);

function put(ctx: Ctx, text: string, { x, y, font, align }: Spot, colour: string): void {
  ctx.font = font;
  ctx.textAlign = align;
  ctx.fillStyle = colour;
  ctx.fillText(text, x, y);
}

export function drawFlightHud(ctx: Ctx, scene: FlightScene, hud: FlightHud, state: FlightState): void {
  ctx.textBaseline = "alphabetic";
  drawScore(ctx, hud, state);
  if (scene.lost.age < lostS) drawLostLevel(ctx, scene, hud);
  drawTime(ctx, scene, hud, state);
  drawPowerBand(ctx, scene, hud, state);
  drawPower(ctx, scene, hud, state);
  drawNotice(ctx, scene, hud, state);
}

function drawScore(ctx: Ctx, hud: FlightHud, { score, combo }: FlightState): void {
  const { a, spots, panels } = hud;
  back(ctx, panels.score);
  put(ctx, hud.score.of(score), score >= 10_000 ? spots.manyPoints : spots.score, hudPalette.hudText);
  if (combo < 2) {
    put(ctx, translate("Punkte"), spots.points, hudPalette.hudDim);
    return;
  }
  const level = ringLevel(combo);
  put(ctx, hud.row.of(combo), spots.row, hudPalette.hudDim);
  put(ctx, hud.factor.of(level), spots.factor, level === 1 ? hudPalette.orangeHi : flightComboColour(level));
  if (level < 5) drawSteps(ctx, spots.factor, a, combo % 3, flightComboColour(level + 1));
}

/** Draws how many of the three rings for the next level are done. */
function drawSteps(ctx: Ctx, { x, y }: Spot, a: number, filled: number, colour: string): void {
  const r = 0.2 * a;
  for (let k = 0; k < 3; k++) {
    ctx.fillStyle = k < filled ? colour : "rgba(255,255,255,0.22)";
    ctx.beginPath();
    ctx.arc(x - r - (2 - k) * 3.4 * r, y + 0.62 * a, r, 0, 2 * Math.PI);
    ctx.fill();
  }
}

const lostS = 1.3;

/** Draws the multiplier that was lost: it cracks in the middle, and both halves fall. */
function drawLostLevel(ctx: Ctx, { lost: { level, age }, calm }: FlightScene, hud: FlightHud): void {
  const {
    a,
    spots: { factor },
  } = hud;
  const text = hud.factor.of(level);
  const fallen = calm ? 0 : Math.max(0, age - 0.25);
  ctx.globalAlpha = Math.min(1, 2.5 * (1 - age / lostS));
  for (let side = -1; side <= 1; side += 2) {
    ctx.save();
    ctx.translate(factor.x - 1.2 * a + side * a * (0.12 + 1.2 * fallen), factor.y - 0.5 * a + 9 * a * fallen * fallen);
    ctx.rotate(side * (0.1 + 1.2 * fallen));
    ctx.beginPath();
    ctx.moveTo(-0.2 * a, -2 * a);
    ctx.lineTo(0.2 * a, 0);
    ctx.lineTo(-0.2 * a, 2 * a);
    ctx.lineTo(3 * side * a, 2 * a);
    ctx.lineTo(3 * side * a, -2 * a);
    ctx.clip();
    ctx.font = factor.font;
    ctx.textAlign = "center";
    ctx.fillStyle = hudPalette.bad;
    ctx.fillText(text, 0, 0.5 * a);
    ctx.restore();
  }
  ctx.globalAlpha = 1;
}

function drawTime(ctx: Ctx, { time }: FlightScene, hud: FlightHud, { t, p, shields, shieldT }: FlightState): void {
  const { a, spots, panels } = hud;
  const leftS = Math.max(0, Math.ceil(p.duration - t));
  back(ctx, panels.time);
  put(ctx, translate("Zeit"), spots.timeLabel, hudPalette.hudDim);
  put(ctx, hud.time.of(leftS), spots.time, leftS < 15 ? flightGold : hudPalette.hudText);
  for (let k = 0; k < 2; k++) {
    traceShield(ctx, k === 0 ? spots.firstShield : spots.secondShield, a);
    ctx.fillStyle = k < shields ? hudPalette.teal : "rgba(255,255,255,0.14)";
    ctx.fill();
  }
  if (shields === 0 || shieldT > 0) return;
  back(ctx, panels.shield);
  ctx.globalAlpha = 0.75 + 0.25 * Math.sin(5 * time);
  ctx.fillStyle = hudPalette.white;
  ctx.beginPath();
  ctx.roundRect(spots.key.x - 0.8 * a, spots.key.y - 1.22 * a, 1.6 * a, 1.6 * a, 0.45 * a);
  ctx.fill();
  ctx.globalAlpha = 1;
  put(ctx, "Y", spots.key, hudPalette.ink);
  put(ctx, translate("Schild"), spots.shield, hudPalette.tealHi);
}

function traceShield(ctx: Ctx, { x, y }: Spot, a: number): void {
  const r = 0.62 * a;
  ctx.beginPath();
  ctx.moveTo(x, y - r);
  ctx.lineTo(x + 0.85 * r, y - 0.65 * r);
  ctx.quadraticCurveTo(x + 0.85 * r, y + 0.55 * r, x, y + r);
  ctx.quadraticCurveTo(x - 0.85 * r, y + 0.55 * r, x - 0.85 * r, y - 0.65 * r);
  ctx.closePath();
}

let ramp: Sprite | null | undefined;
const powerRamp = () =>
  ramp === undefined
    ? (ramp = makeSprite(1, 128, (ctx, w, h) => {
        ctx.fillStyle = verticalFade(ctx, 0, h, [
          [0, "#ff4a24"],
          [0.45, "#a53a3a"],
          [1, "#1a2033"],
        ]);
        ctx.fillRect(0, 0, w, h);
      }))
    : ramp;

/** Draws all altitudes as a scale of watts, and on it the rider, the next ring and the storm before it. */
function drawPowerBand(ctx: Ctx, scene: FlightScene, hud: FlightHud, state: FlightState): void {
  const { a } = hud;
  const { cfg, p, shift, pSmooth } = state;
  const x = hudMargin(a);
  const width = 1.1 * a;
  const bottom = shownY(scene, 0);
  const perUnit = scene.layout.ppu * scene.zoom;
  const top = bottom - 100 * perUnit;
  ctx.fillStyle = "rgba(9,13,22,0.55)";
  ctx.fillRect(x - 2, top - 2, width + 4, bottom - top + 4);
  const shades = powerRamp();
  if (shades) ctx.drawImage(shades.image, x, top, width, bottom - top);
  const { ring, storm, y: goal, half } = scene.way;
  if (ring) {
    const from = Math.min(100, goal + half);
    const to = Math.max(0, goal - half);
    ctx.fillStyle = hudPalette.teal;
    ctx.fillRect(x - 2, bottom - from * perUnit, width + 4, (from - to) * perUnit);
  }
  if (storm) {
    const from = Math.min(100, storm.y + storm.r);
    const to = Math.max(0, storm.y - storm.r);
    ctx.fillStyle = "#140f24";
    ctx.fillRect(x - 2, bottom - from * perUnit, width + 4, (from - to) * perUnit);
    ctx.strokeStyle = dangerColour;
    ctx.lineWidth = 2;
    ctx.strokeRect(x - 2, bottom - from * perUnit, width + 4, (from - to) * perUnit);
    boltPath(ctx, x + width / 2, bottom - ((from + to) / 2) * perUnit, 0.8 * a);
    ctx.fillStyle = dangerColour;
    ctx.fill();
  }
  const y = bottom - altitudeForPower(pSmooth / riderFtpW(state) - shift, p) * perUnit;
  ctx.fillStyle = hudPalette.white;
  ctx.fillRect(x - 3, y - 1.5, width + 6, 3);
  ctx.fillStyle = hudPalette.orange;
  ctx.strokeStyle = hudPalette.white;
  ctx.lineWidth = 1.5;
  ctx.lineJoin = "round";
  ctx.beginPath();
  ctx.moveTo(x + width + 3, y);
  ctx.lineTo(x + width + 1.3 * a, y - 0.65 * a);
  ctx.lineTo(x + width + 1.3 * a, y + 0.65 * a);
  ctx.closePath();
  ctx.fill();
  ctx.stroke();
  outlined(
    ctx,
    hud.top.of(Math.round(powerForAltitude(100, cfg.ftpW, p, shift))),
    x - 2,
    Math.max(top - 0.6 * a, hud.panels.score.y + 5.8 * a),
    hud.label,
  );
  outlined(
    ctx,
    hud.bottom.of(Math.round(powerForAltitude(0, cfg.ftpW, p, shift))),
    x - 2,
    bottom + 1.35 * a,
    hud.label,
  );
}

function outlined(ctx: Ctx, text: string, x: number, y: number, font: string): void {
  ctx.font = font;
  ctx.textAlign = "left";
  ctx.lineJoin = "round";
  ctx.lineWidth = 3;
  ctx.strokeStyle = "rgba(8,10,18,0.6)";
  ctx.strokeText(text, x, y);
  ctx.fillStyle = hudPalette.hudText;
  ctx.fillText(text, x, y);
}

function drawPower(ctx: Ctx, { way }: FlightScene, hud: FlightHud, state: FlightState): void {
  const { a, spots, panels } = hud;
  back(ctx, panels.power);
  const watts = Math.round(state.pSmooth);
  put(ctx, hud.power.of(watts), watts < 1000 ? spots.power : spots.manyWatts, hudPalette.hudText);
  put(ctx, "W", spots.watt, hudPalette.hudDim);
  if (!way.ring) return;
  const x = panels.power.x + 7.75 * a;
  const y = panels.power.y + 1.6 * a;
  const r = 0.62 * a;
  const side = wantedChange(state, way);
  ctx.fillStyle = side > 0 ? guideColours.up : side < 0 ? guideColours.down : hudPalette.good;
  ctx.beginPath();
  if (side === 0) ctx.arc(x, y, 0.8 * r, 0, 2 * Math.PI);
  else traceArrow(ctx, x, y, 1.3 * r, side);
  ctx.fill();
}

function traceArrow(ctx: Ctx, x: number, y: number, r: number, side: number): void {
  ctx.moveTo(x, y - side * r);
  ctx.lineTo(x + r, y + 0.1 * side * r);
  ctx.lineTo(x + 0.38 * r, y + 0.1 * side * r);
  ctx.lineTo(x + 0.38 * r, y + side * r);
  ctx.lineTo(x - 0.38 * r, y + side * r);
  ctx.lineTo(x - 0.38 * r, y + 0.1 * side * r);
  ctx.lineTo(x - r, y + 0.1 * side * r);
}
