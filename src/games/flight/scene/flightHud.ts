import { clamp } from "../../../core/numbers";
import { translate, translateFormat, type TextKey } from "../../../i18n/translate";
import { drawPanel, roundRectPath } from "../../kit/panels";
import { formatRemaining } from "../../kit/numbers";
import { hudPalette } from "../../kit/palette";
import { makeSprite, type Sprite } from "../../kit/sprites";
import { hudFont } from "../../kit/text";
import { flightComboColour, flightGold } from "../art/flightPalettes";
import type { Ctx } from "../art/shapes";
import { altitudeForPower, powerForAltitude, ringLevel, ringPower, type FlightRing, type FlightState } from "../flightState";
import { guideColours } from "./drawRings";
import { riderFtpW, screenX, screenY, shownY, type FlightScene } from "./flightScene";

/** A number whose text is only made when it changes: frames leave no garbage. */
class NumberText {
  #value = Number.NaN;
  #text = "";

  constructor(private readonly write: (value: number) => string) {}

  of(value: number): string {
    if (value !== this.#value) {
      this.#value = value;
      this.#text = this.write(value);
    }
    return this.#text;
  }
}

const watts = (value: number) => `${value} W`;

export interface FlightHud {
  /** Unit that the fonts were made for. */
  a: number;
  label: string;
  strong: string;
  value: string;
  ring: string;
  widths: Map<string, number>;
  score: NumberText;
  factor: NumberText;
  row: NumberText;
  time: NumberText;
  power: NumberText;
  ringPower: NumberText;
  top: NumberText;
  bottom: NumberText;
}

export const createFlightHud = (): FlightHud => ({
  a: 0, label: "", strong: "", value: "", ring: "", widths: new Map(),
  score: new NumberText(String), factor: new NumberText((level) => `x${level}`), row: new NumberText((n) => translateFormat("{n} in Folge", { n })),
  time: new NumberText(formatRemaining), power: new NumberText(String), ringPower: new NumberText(watts), top: new NumberText(watts), bottom: new NumberText(watts),
});

export function fitHud(hud: FlightHud, a: number): void {
  if (hud.a === a) return;
  Object.assign(hud, { a, label: hudFont(0.95 * a, 700), strong: hudFont(1.15 * a, 800), value: hudFont(2.3 * a, 800), ring: hudFont(2 * a, 800) });
  hud.widths.clear();
}

function put(ctx: Ctx, text: string, x: number, y: number, font: string, colour: string, align: CanvasTextAlign = "left"): void {
  ctx.font = font;
  ctx.textAlign = align;
  ctx.fillStyle = colour;
  ctx.fillText(text, x, y);
}

function widthOf(ctx: Ctx, { widths }: FlightHud, text: string, font: string): number {
  let width = widths.get(text);
  if (width === undefined) {
    ctx.font = font;
    widths.set(text, width = ctx.measureText(text).width);
  }
  return width;
}

export function drawFlightHud(ctx: Ctx, scene: FlightScene, hud: FlightHud, state: FlightState, next: FlightRing | null): void {
  ctx.textBaseline = "alphabetic";
  drawScore(ctx, scene, hud, state);
  drawTime(ctx, scene, hud, state);
  drawPowerBand(ctx, scene, hud, state, next);
  drawPower(ctx, scene, hud, state, next);
  drawWind(ctx, scene, hud, state);
}

const margin = (a: number) => 1.2 * a;
/** On the narrowest screens it makes room for the time. */
const scoreWidth = ({ w, hu: a }: FlightScene["layout"]) => Math.min(11 * a, w - 2 * margin(a) - 9 * a);

function drawScore(ctx: Ctx, { layout }: FlightScene, hud: FlightHud, { score, combo }: FlightState): void {
  const { a } = hud;
  const [x, y, width] = [margin(a), layout.hudTop, scoreWidth(layout)];
  const right = x + width - 0.8 * a;
  drawPanel(ctx, x, y, width, 4.6 * a, 0.9 * a);
  put(ctx, hud.score.of(score), x + 0.8 * a, y + 3.75 * a, hud.value, hudPalette.hudText);
  if (combo < 2) {
    put(ctx, translate("Punkte"), x + 0.8 * a, y + 1.45 * a, hud.label, hudPalette.hudDim);
    return;
  }
  const level = ringLevel(combo);
  put(ctx, hud.row.of(combo), right, y + 1.45 * a, hud.label, hudPalette.hudDim, "right");
  put(ctx, hud.factor.of(level), right, y + 3.55 * a, hud.value, level === 1 ? hudPalette.orangeHi : flightComboColour(level), "right");
  if (level < 5) drawSteps(ctx, right, y + 4.1 * a, 0.2 * a, combo % 3, flightComboColour(level + 1));
}

/** Three rings for the next level. */
function drawSteps(ctx: Ctx, right: number, y: number, r: number, filled: number, colour: string): void {
  for (let k = 0; k < 3; k++) {
    ctx.fillStyle = k < filled ? colour : "rgba(255,255,255,0.22)";
    ctx.beginPath();
    ctx.arc(right - r - (2 - k) * 3.4 * r, y, r, 0, 2 * Math.PI);
    ctx.fill();
  }
}

function drawTime(ctx: Ctx, { layout: { w, hudTop: y }, time }: FlightScene, hud: FlightHud, { t, p, shields, shieldT }: FlightState): void {
  const { a } = hud;
  const width = 8.5 * a;
  const x = w - margin(a) - width;
  const leftS = Math.max(0, Math.ceil(p.duration - t));
  drawPanel(ctx, x, y, width, 4.6 * a, 0.9 * a);
  put(ctx, translate("Zeit"), x + 0.8 * a, y + 1.45 * a, hud.label, hudPalette.hudDim);
  put(ctx, hud.time.of(leftS), x + 0.8 * a, y + 3.75 * a, hud.value, leftS < 15 ? flightGold : hudPalette.hudText);
  for (let k = 0; k < 2; k++) {
    traceShield(ctx, x + width - 1.25 * a, y + (1.4 + 1.85 * k) * a, 0.62 * a);
    ctx.fillStyle = k < shields ? hudPalette.teal : "rgba(255,255,255,0.14)";
    ctx.fill();
  }
  if (shields === 0 || shieldT > 0) return;
  const middle = y + 6.2 * a;
  const glow = 0.75 + 0.25 * Math.sin(5 * time);
  drawPanel(ctx, x + 1.1 * a, middle - 1.2 * a, width - 1.1 * a, 2.4 * a, 0.8 * a);
  ctx.globalAlpha = glow;
  roundRectPath(ctx, x + 1.6 * a, middle - 0.8 * a, 1.6 * a, 1.6 * a, 0.45 * a);
  ctx.fillStyle = hudPalette.white;
  ctx.fill();
  ctx.globalAlpha = 1;
  put(ctx, "Y", x + 2.4 * a, middle + 0.42 * a, hud.strong, hudPalette.ink, "center");
  put(ctx, translate("Schild"), x + 3.8 * a, middle + 0.42 * a, hud.strong, hudPalette.tealHi);
}

function traceShield(ctx: Ctx, x: number, y: number, r: number): void {
  ctx.beginPath();
  ctx.moveTo(x, y - r);
  ctx.lineTo(x + 0.85 * r, y - 0.65 * r);
  ctx.quadraticCurveTo(x + 0.85 * r, y + 0.55 * r, x, y + r);
  ctx.quadraticCurveTo(x - 0.85 * r, y + 0.55 * r, x - 0.85 * r, y - 0.65 * r);
  ctx.closePath();
}

let ramp: Sprite | null | undefined;
const powerRamp = () => ramp === undefined ? ramp = makeSprite(1, 128, (ctx, w, h) => {
  const shade = ctx.createLinearGradient(0, 0, 0, h);
  for (const [at, colour] of [[0, "#ff4a24"], [0.45, "#a53a3a"], [1, "#1a2033"]] as const) shade.addColorStop(at, colour);
  ctx.fillStyle = shade;
  ctx.fillRect(0, 0, w, h);
}) : ramp;

/** All heights by their watts: where you are, and where the next ring is. */
function drawPowerBand(ctx: Ctx, scene: FlightScene, hud: FlightHud, state: FlightState, next: FlightRing | null): void {
  const { a } = hud;
  const { cfg, p, shift, pSmooth } = state;
  const [x, width, top, bottom] = [margin(a), 1.1 * a, shownY(scene, 100), shownY(scene, 0)];
  ctx.fillStyle = "rgba(9,13,22,0.55)";
  ctx.fillRect(x - 2, top - 2, width + 4, bottom - top + 4);
  const shades = powerRamp();
  if (shades) ctx.drawImage(shades.image, x, top, width, bottom - top);
  if (next) {
    const [from, to] = [shownY(scene, clamp(next.y + 0.7 * next.r, 0, 100)), shownY(scene, clamp(next.y - 0.7 * next.r, 0, 100))];
    ctx.fillStyle = hudPalette.teal;
    ctx.fillRect(x - 2, from, width + 4, to - from);
  }
  const y = shownY(scene, altitudeForPower(pSmooth / riderFtpW(state) - shift, p));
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
  outlined(ctx, hud.top.of(Math.round(powerForAltitude(100, cfg.ftpW, p, shift))), x - 2, top - 0.6 * a, hud.label);
  outlined(ctx, hud.bottom.of(Math.round(powerForAltitude(0, cfg.ftpW, p, shift))), x - 2, bottom + 1.35 * a, hud.label);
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

function drawPower(ctx: Ctx, { layout: { w, h } }: FlightScene, hud: FlightHud, state: FlightState, next: FlightRing | null): void {
  const { a } = hud;
  const [width, height] = [9 * a, 3.2 * a];
  const [x, y] = [w - margin(a) - width, h - margin(a) - height];
  drawPanel(ctx, x, y, width, height, 0.9 * a);
  put(ctx, hud.power.of(Math.round(state.pSmooth)), x + 4.9 * a, y + 2.4 * a, hud.value, hudPalette.hudText, "right");
  put(ctx, "W", x + 5.2 * a, y + 2.4 * a, hud.strong, hudPalette.hudDim);
  if (!next) return;
  const wanted = (ringPower(state, next) - state.pSmooth) / riderFtpW(state);
  const [middle, r] = [x + 7.75 * a, 0.62 * a];
  const side = wanted > 0.03 ? 1 : wanted < -0.03 ? -1 : 0;
  ctx.fillStyle = side > 0 ? guideColours.up : side < 0 ? guideColours.down : hudPalette.good;
  ctx.beginPath();
  if (side === 0) ctx.arc(middle, y + height / 2, 0.8 * r, 0, 2 * Math.PI);
  else traceArrow(ctx, middle, y + height / 2, 1.3 * r, side);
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

const winds = {
  head: { text: "Gegenwind: mehr Druck", label: "Gegenwind", fill: "#7a1f1f", sign: "#b3342c" },
  thermal: { text: "Thermik: leichter treten", label: "Thermik", fill: "#0b4f4a", sign: "#0e7f76" },
} as const satisfies Record<string, { text: TextKey; label: TextKey; fill: string; sign: string }>;

function drawWind(ctx: Ctx, scene: FlightScene, hud: FlightHud, { zone }: FlightState): void {
  const { layout: { w, hudTop, topFree } } = scene;
  const { a } = hud;
  scene.bannerTop = topFree;
  if (!zone) return;
  const text = translate(winds[zone.kind].text);
  const half = widthOf(ctx, hud, text, hud.strong) / 2 + a;
  const y = half < w / 2 - margin(a) - 11.6 * a ? topFree : hudTop + 5.1 * a;
  pill(ctx, text, w / 2, y + 1.1 * a, half, 2.2 * a, winds[zone.kind].fill, hudPalette.white, hud.strong);
  scene.bannerTop = y + 2.8 * a;
}

function pill(ctx: Ctx, text: string, x: number, y: number, half: number, height: number, fill: string, ink: string, font: string): void {
  roundRectPath(ctx, x - half, y - height / 2, 2 * half, height, height / 2);
  ctx.fillStyle = fill;
  ctx.fill();
  ctx.textBaseline = "middle";
  put(ctx, text, x, y + 0.04 * height, font, ink, "center");
  ctx.textBaseline = "alphabetic";
}

/** At the beginning of each wind, in the air. */
export function drawZoneLabels(ctx: Ctx, scene: FlightScene, hud: FlightHud, { zones }: FlightState): void {
  const { layout: { w, u, bandTop }, follow } = scene;
  const { a } = hud;
  for (const { x0, kind } of zones) {
    const x = screenX(scene, x0);
    if (x < -10 * u || x > w) continue;
    const text = translate(winds[kind].label);
    const half = widthOf(ctx, hud, text, hud.strong) / 2 + 0.8 * a;
    pill(ctx, text, x + half, bandTop + 1.2 * a - follow, half, 2 * a, winds[kind].sign, hudPalette.white, hud.strong);
  }
}

/** The one number to ride: what the next ring asks for. */
export function drawRingPower(ctx: Ctx, scene: FlightScene, hud: FlightHud, state: FlightState, ring: FlightRing): void {
  const { layout: { w, bandTop }, gliderX, size } = scene;
  const { a } = hud;
  const x = screenX(scene, ring.x);
  ctx.globalAlpha = clamp((x - gliderX - 4.5 * size) / (5 * size), 0, 1);
  if (ctx.globalAlpha <= 0) return;
  const text = hud.ringPower.of(5 * Math.round(ringPower(state, ring) / 5));
  const half = widthOf(ctx, hud, text, hud.ring) / 2 + 0.9 * a;
  const y = Math.max(bandTop - 2 * a, screenY(scene, ring.y + ring.r) - 2.1 * a);
  pill(ctx, text, clamp(x, half + 4, Math.max(half + 4, w - half - 4)), y, half, 2.9 * a, "#5ff0dc", hudPalette.ink, hud.ring);
  ctx.globalAlpha = 1;
}
