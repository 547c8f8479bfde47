import { clamp } from "../../../core/numbers";
import { translate, translateFormat, type TextKey } from "../../../i18n/translate";
import { drawPanel, roundRectPath } from "../../kit/panels";
import { formatRemaining } from "../../kit/numbers";
import { NumberText } from "../../kit/numberText";
import { hudPalette } from "../../kit/palette";
import { makeSprite, type Sprite } from "../../kit/sprites";
import { hudFont } from "../../kit/text";
import { flightComboColour, flightGold } from "../art/flightPalettes";
import type { Ctx } from "../art/shapes";
import type { FlightLayout } from "../flightLayout";
import { altitudeForPower, powerForAltitude, ringLevel, ringPower, type FlightRing, type FlightState } from "../flightState";
import { guideColours } from "./drawRings";
import { riderFtpW, screenX, screenY, shownY, type FlightScene } from "./flightScene";

const watts = (value: number) => `${value} W`;

/** A text that stays where it is. As numbers in calls, places would be garbage in each frame. */
interface Spot { x: number; y: number; font: string; align: CanvasTextAlign }

const spotNames = ["score", "manyPoints", "points", "row", "factor", "timeLabel", "time", "firstShield", "secondShield", "key", "shield", "power", "watt"] as const;

/** On whole pixels: sharp, and whole numbers are no garbage either. */
interface Panel { x: number; y: number; w: number; h: number; r: number }

const panelNames = ["score", "time", "shield", "power"] as const;

export interface FlightHud {
  layout: FlightLayout | null;
  panels: Record<typeof panelNames[number], Panel>;
  spots: Record<typeof spotNames[number], Spot>;
  /** Unit that the fonts were made for. */
  a: number;
  label: string;
  strong: string;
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
  layout: null, spots: Object.fromEntries(spotNames.map((name) => [name, { x: 0, y: 0, font: "", align: "left" }])) as FlightHud["spots"],
  panels: Object.fromEntries(panelNames.map((name) => [name, { x: 0, y: 0, w: 0, h: 0, r: 0 }])) as FlightHud["panels"],
  a: 0, label: "", strong: "", ring: "", widths: new Map(),
  score: new NumberText(String), factor: new NumberText((level) => `x${level}`), row: new NumberText((n) => translateFormat("{n} in Folge", { n })),
  time: new NumberText(formatRemaining), power: new NumberText(String), ringPower: new NumberText(watts), top: new NumberText(watts), bottom: new NumberText(watts),
});

export function fitHud(hud: FlightHud, layout: FlightLayout): void {
  if (hud.layout === layout) return;
  const { hu: a, w, h, hudTop } = layout;
  const [label, strong, value, many] = [hudFont(0.95 * a, 700), hudFont(1.15 * a, 800), hudFont(2.1 * a, 800), hudFont(1.6 * a, 800)];
  Object.assign(hud, { layout, a, label, strong, ring: hudFont(2 * a, 800) });
  hud.widths.clear();
  const left = margin(a) + 0.8 * a;
  const scoreRight = margin(a) + scoreWidth(layout) - 0.8 * a;
  const timeX = w - margin(a) - timeWidth(a);
  const powerX = w - margin(a) - 9 * a;
  const powerY = h - margin(a) - 0.85 * a;
  const set = (name: keyof FlightHud["spots"], x: number, y: number, font: string, align: CanvasTextAlign = "left") => { hud.spots[name] = { x, y, font, align }; };
  const place = (name: keyof FlightHud["panels"], x: number, y: number, width: number, height: number) => {
    hud.panels[name] = { x: Math.round(x), y: Math.round(y), w: Math.round(width), h: Math.round(height), r: Math.round(0.9 * a) };
  };
  place("score", margin(a), hudTop, scoreWidth(layout), 4.6 * a);
  place("time", timeX, hudTop, timeWidth(a), 4.6 * a);
  place("shield", timeX + 1.1 * a, hudTop + 5 * a, timeWidth(a) - 1.1 * a, 2.4 * a);
  place("power", powerX, h - margin(a) - 3.2 * a, 9 * a, 3.2 * a);
  set("points", left, hudTop + 1.45 * a, label);
  set("score", left, hudTop + 3.7 * a, value);
  set("manyPoints", left, hudTop + 3.7 * a, many);
  set("row", scoreRight, hudTop + 1.45 * a, label, "right");
  set("factor", scoreRight, hudTop + 3.4 * a, many, "right");
  set("timeLabel", timeX + 0.8 * a, hudTop + 1.45 * a, label);
  set("time", timeX + 0.8 * a, hudTop + 3.7 * a, value);
  set("firstShield", timeX + timeWidth(a) - 1.25 * a, hudTop + 1.4 * a, "");
  set("secondShield", timeX + timeWidth(a) - 1.25 * a, hudTop + 3.25 * a, "");
  set("key", timeX + 2.4 * a, hudTop + 6.62 * a, strong, "center");
  set("shield", timeX + 3.8 * a, hudTop + 6.62 * a, strong);
  set("power", powerX + 5.1 * a, powerY, value, "right");
  set("watt", powerX + 5.35 * a, powerY, strong);
}

const back = (ctx: Ctx, { x, y, w, h, r }: Panel) => drawPanel(ctx, x, y, w, h, r);

function put(ctx: Ctx, text: string, { x, y, font, align }: Spot, colour: string): void {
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
  drawScore(ctx, hud, state);
  drawTime(ctx, scene, hud, state);
  drawPowerBand(ctx, scene, hud, state, next);
  drawPower(ctx, hud, state, next);
  drawWind(ctx, scene, hud, state);
}

const margin = (a: number) => 1.2 * a;
const timeWidth = (a: number) => 8.5 * a;
/** On the narrowest screens it makes room for the time. */
const scoreWidth = ({ w, hu: a }: FlightLayout) => Math.min(11 * a, w - 2 * margin(a) - 9 * a);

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

/** Three rings for the next level. */
function drawSteps(ctx: Ctx, { x, y }: Spot, a: number, filled: number, colour: string): void {
  const r = 0.2 * a;
  for (let k = 0; k < 3; k++) {
    ctx.fillStyle = k < filled ? colour : "rgba(255,255,255,0.22)";
    ctx.beginPath();
    ctx.arc(x - r - (2 - k) * 3.4 * r, y + 0.62 * a, r, 0, 2 * Math.PI);
    ctx.fill();
  }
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
  const x = margin(a);
  const width = 1.1 * a;
  const bottom = shownY(scene, 0);
  const perUnit = scene.layout.ppu * scene.zoom;
  const top = bottom - 100 * perUnit;
  ctx.fillStyle = "rgba(9,13,22,0.55)";
  ctx.fillRect(x - 2, top - 2, width + 4, bottom - top + 4);
  const shades = powerRamp();
  if (shades) ctx.drawImage(shades.image, x, top, width, bottom - top);
  if (next) {
    const from = Math.min(100, next.y + 0.7 * next.r);
    const to = Math.max(0, next.y - 0.7 * next.r);
    ctx.fillStyle = hudPalette.teal;
    ctx.fillRect(x - 2, bottom - from * perUnit, width + 4, (from - to) * perUnit);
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
  outlined(ctx, hud.top.of(Math.round(powerForAltitude(100, cfg.ftpW, p, shift))), x - 2, Math.max(top - 0.6 * a, hud.panels.score.y + 5.8 * a), hud.label);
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

function drawPower(ctx: Ctx, hud: FlightHud, state: FlightState, next: FlightRing | null): void {
  const { a, spots, panels } = hud;
  back(ctx, panels.power);
  put(ctx, hud.power.of(Math.round(state.pSmooth)), spots.power, hudPalette.hudText);
  put(ctx, "W", spots.watt, hudPalette.hudDim);
  if (!next) return;
  const wanted = (ringPower(state, next) - state.pSmooth) / riderFtpW(state);
  const x = panels.power.x + 7.75 * a;
  const y = panels.power.y + 1.6 * a;
  const r = 0.62 * a;
  const side = wanted > 0.03 ? 1 : wanted < -0.03 ? -1 : 0;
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

const winds = {
  head: { text: "Gegenwind: mehr Druck", label: "Gegenwind", fill: "#7a1f1f", sign: "#b3342c" },
  thermal: { text: "Thermik: leichter treten", label: "Thermik", fill: "#0b4f4a", sign: "#0e7f76" },
} as const satisfies Record<string, { text: TextKey; label: TextKey; fill: string; sign: string }>;

function drawWind(ctx: Ctx, scene: FlightScene, hud: FlightHud, { zone, shields, shieldT }: FlightState): void {
  const { layout: { w, hudTop, topFree } } = scene;
  const { a } = hud;
  const below = hudTop + (shields > 0 && shieldT <= 0 ? 7.7 : 5.1) * a;
  // On narrow screens the panels reach into the middle.
  scene.bannerTop = topFree > hudTop + 5 * a ? below : topFree;
  if (!zone) return;
  const text = translate(winds[zone.kind].text);
  const half = widthOf(ctx, hud, text, hud.strong) / 2 + a;
  const y = half < w / 2 - margin(a) - 11.6 * a ? topFree : below;
  pill(ctx, text, w / 2, y + 1.1 * a, half, 2.2 * a, winds[zone.kind].fill, hudPalette.white, hud.strong);
  scene.bannerTop = y + 2.8 * a;
}

function pill(ctx: Ctx, text: string, x: number, y: number, half: number, height: number, fill: string, ink: string, font: string): void {
  roundRectPath(ctx, x - half, y - height / 2, 2 * half, height, height / 2);
  ctx.fillStyle = fill;
  ctx.fill();
  ctx.textBaseline = "middle";
  ctx.font = font;
  ctx.textAlign = "center";
  ctx.fillStyle = ink;
  ctx.fillText(text, x, y + 0.04 * height);
  ctx.textBaseline = "alphabetic";
}

/** At the beginning of each wind, in the air. */
export function drawZoneLabels(ctx: Ctx, scene: FlightScene, hud: FlightHud, { zones }: FlightState): void {
  const { layout: { w, u, bandTop, hudTop }, follow } = scene;
  const { a } = hud;
  const y = Math.max(bandTop + 1.2 * a, hudTop + 8.8 * a) - follow;
  for (const { x0, kind } of zones) {
    const x = screenX(scene, x0);
    if (x < -10 * u || x > w) continue;
    // The power band stands at the left.
    ctx.globalAlpha = clamp((x - 5 * a) / (4 * a), 0, 1);
    const text = translate(winds[kind].label);
    const half = widthOf(ctx, hud, text, hud.strong) / 2 + 0.8 * a;
    pill(ctx, text, x + half, y, half, 2 * a, winds[kind].sign, hudPalette.white, hud.strong);
  }
  ctx.globalAlpha = 1;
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
  // It stays ahead of the glider while it fades.
  const middle = Math.max(x, gliderX + 4.5 * size + half);
  pill(ctx, text, clamp(middle, half + 4, Math.max(half + 4, w - half - 4)), y, half, 2.9 * a, "#5ff0dc", hudPalette.ink, hud.ring);
  ctx.globalAlpha = 1;
}
