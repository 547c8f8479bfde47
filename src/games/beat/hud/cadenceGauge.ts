import { clamp } from "../../../core/numbers";
import { translate } from "../../../i18n/translate";
import { hudPalette } from "../../kit/palette";
import { drawPanel, roundRectPath } from "../../kit/panels";
import { drawHudText, hudTextWidth } from "../../kit/text";
import { beatColours } from "../art/beatThemes";
import { beatFontSize, type BeatLayout } from "../beatLayout";
import type { BeatScene } from "../beatScene";
import { sectionAt, type BeatState } from "../beatState";
import { drawGlow } from "../frame/light";

type Ctx = CanvasRenderingContext2D;

const [lowest, highest] = [50, 130];
const nextInS = 4;
const advices = ["Im Band ×2", "Schneller treten", "Langsamer treten"] as const;
const advised = { inBand: 0, faster: 1, slower: 2 };

/** From 0 to 1. */
const shareOf = (rpm: number) => clamp((rpm - lowest) / (highest - lowest), 0, 1);

const colourOf = ({ inBand }: BeatState) => inBand ? beatColours.tealHi : beatColours.salmon;
const adviceOf = ({ inBand, cad, bandC }: BeatState) => inBand ? advised.inBand : cad < bandC ? advised.faster : advised.slower;

/** The band that comes next, null while it stays. */
function nextCentre({ sections, t }: BeatState): number | null {
  const { center } = sectionAt(sections, t + nextInS);
  return center === sectionAt(sections, t).center ? null : center;
}

export function drawCadenceGauge(ctx: Ctx, scene: BeatScene, state: BeatState): void {
  if (scene.layout.wide) drawUpright(ctx, scene, state);
  else drawFlat(ctx, scene, state);
}

const heightOf = ({ gaugeTop, gaugeBottom }: BeatLayout, rpm: number) => gaugeBottom - shareOf(rpm) * (gaugeBottom - gaugeTop);

function drawUpright(ctx: Ctx, scene: BeatScene, state: BeatState): void {
  const { layout } = scene;
  const { w, hu, gaugeTop, gaugeBottom } = layout;
  const small = beatFontSize(hu, 0.72);
  const panelW = scene.gaugeW ||= gaugeWidth(ctx, hu, small);
  const left = w - 1.2 * hu - panelW;
  drawPanel(ctx, left, gaugeTop - 2.6 * hu, panelW, gaugeBottom - gaugeTop + 4.6 * hu, 0.8 * hu, beatColours.panel);
  drawHudText(ctx, translate("Trittfrequenz"), left + panelW / 2, gaugeTop - 1.2 * hu, small, hudPalette.hudDim, "center");
  if (!state.inBand) {
    roundRectPath(ctx, left + 0.3 * hu, gaugeBottom + 0.35 * hu, panelW - 0.6 * hu, 1.4 * hu, 0.5 * hu);
    ctx.fillStyle = beatColours.salmon;
    ctx.fill();
  }
  drawHudText(ctx, translate(advices[adviceOf(state)]), left + panelW / 2, gaugeBottom + 1.07 * hu, small, state.inBand ? beatColours.tealHi : hudPalette.ink, "center", 800, "middle");
  drawTrack(ctx, left + 1.1 * hu, gaugeTop, 1.7 * hu, gaugeBottom - gaugeTop, hu);
  drawUprightBand(ctx, scene, state, left + 1.1 * hu);
  drawUprightMarker(ctx, scene, state, left + 1.1 * hu);
  if (!state.inBand) drawWayBack(ctx, scene, state, left + panelW - 1.3 * hu);
}

/** Wide enough for whatever it may say. */
function gaugeWidth(ctx: Ctx, hu: number, size: number): number {
  const widths = (["Trittfrequenz", ...advices] as const).map((text) => hudTextWidth(ctx, translate(text), size, 800));
  return Math.max(6.4 * hu, Math.max(...widths) + 1.2 * hu);
}

function drawUprightBand(ctx: Ctx, scene: BeatScene, state: BeatState, x: number): void {
  const { layout, pulse, band } = scene;
  const { bandC, inBand, p } = state;
  const width = 1.7 * layout.hu;
  const top = heightOf(layout, bandC + p.band);
  const height = heightOf(layout, bandC - p.band) - top;
  if (inBand) {
    ctx.globalCompositeOperation = "lighter";
    drawGlow(ctx, scene, beatColours.teal, x + width / 2, top + height / 2, 1.6 * width, 0.9 * height, (0.45 + 0.35 * pulse) * band);
    ctx.globalCompositeOperation = "source-over";
  }
  fillBand(ctx, x, top, width, height, inBand);
  const next = nextCentre(state);
  if (next === null) return;
  const nextTop = heightOf(layout, next + p.band);
  outlineNext(ctx, x, nextTop, width, heightOf(layout, next - p.band) - nextTop);
}

function drawUprightMarker(ctx: Ctx, { layout, writing }: BeatScene, state: BeatState, x: number): void {
  const { hu } = layout;
  const { cad } = state;
  const y = heightOf(layout, cad);
  const numberX = x + 2.9 * hu;
  ctx.fillStyle = "#ffffff";
  ctx.fillRect(x - 0.25 * hu, y - 0.14 * hu, 2.2 * hu, 0.28 * hu);
  triangle(ctx, colourOf(state), x + 2.1 * hu, y, -0.7 * hu, 0);
  drawHudText(ctx, writing.cadence.of(Math.round(cad)), numberX, y, 1.25 * hu, colourOf(state), "left", 800, "middle");
}

/** The one thing to see out of breath: an arrow, up or down. */
function drawWayBack(ctx: Ctx, { layout, calm, time }: BeatScene, { cad, bandC }: BeatState, x: number): void {
  const { hu } = layout;
  const up = cad < bandC ? -1 : 1;
  const bounce = calm ? 0 : 0.5 + 0.5 * Math.sin(9 * time);
  const y = heightOf(layout, cad) + up * 0.5 * bounce * hu;
  triangle(ctx, beatColours.salmon, x, y + 0.65 * up * hu, 0, 1.2 * up * hu);
  ctx.fillRect(x - 0.32 * hu, y - (up > 0 ? 1.2 : 0) * hu, 0.64 * hu, 1.2 * hu);
}

function drawFlat(ctx: Ctx, scene: BeatScene, state: BeatState): void {
  const { layout: { w, hu }, calm, time, writing } = scene;
  const { cad, bandC, inBand, p } = state;
  const [left, top, panelW] = [0.8 * hu, 6.2 * hu, w - 1.6 * hu];
  const [x, y, trackW, trackH] = [left + 0.9 * hu, top + 0.9 * hu, panelW - 1.8 * hu, 1.4 * hu];
  const xOf = (rpm: number) => x + shareOf(rpm) * trackW;
  drawPanel(ctx, left, top, panelW, 4.4 * hu, 0.8 * hu, beatColours.panel);
  drawTrack(ctx, x, y, trackW, trackH, hu);
  fillBand(ctx, xOf(bandC - p.band), y, xOf(bandC + p.band) - xOf(bandC - p.band), trackH, inBand);
  const next = nextCentre(state);
  if (next !== null) outlineNext(ctx, xOf(next - p.band), y, xOf(next + p.band) - xOf(next - p.band), trackH);
  const at = xOf(cad);
  const colour = colourOf(state);
  ctx.fillStyle = "#ffffff";
  ctx.fillRect(at - 0.14 * hu, y - 0.2 * hu, 0.28 * hu, trackH + 0.4 * hu);
  triangle(ctx, colour, at, y - 0.3 * hu, 0, 0.5 * hu);
  if (!inBand) {
    const isLow = cad < bandC;
    const away = (1 + 0.6 * (calm ? 0 : 0.5 + 0.5 * Math.sin(9 * time))) * hu;
    triangle(ctx, beatColours.salmon, at + (isLow ? away : -away), y + trackH / 2, isLow ? 0.8 * hu : -0.8 * hu, 0);
  }
  const baseline = top + 3.75 * hu;
  drawHudText(ctx, `${writing.cadence.of(Math.round(cad))} ${translate("U/min")}`, x, baseline, Math.max(15, 1.2 * hu), colour, "left", 800);
  drawHudText(ctx, translate(advices[adviceOf(state)]), x + trackW, baseline, beatFontSize(hu, 0.95), colour, "right", 800);
}

function drawTrack(ctx: Ctx, x: number, y: number, w: number, h: number, hu: number): void {
  roundRectPath(ctx, x, y, w, h, 0.3 * hu);
  ctx.fillStyle = "rgba(255,255,255,0.1)";
  ctx.fill();
}

function fillBand(ctx: Ctx, x: number, y: number, w: number, h: number, inBand: boolean): void {
  ctx.globalAlpha = inBand ? 1 : 0.45;
  ctx.fillStyle = inBand ? beatColours.tealHi : beatColours.teal;
  ctx.fillRect(x, y, w, h);
  ctx.globalAlpha = 1;
}

const dashes = [5, 4];
const solid: number[] = [];

function outlineNext(ctx: Ctx, x: number, y: number, w: number, h: number): void {
  ctx.setLineDash(dashes);
  ctx.strokeStyle = beatColours.off;
  ctx.lineWidth = 2;
  ctx.strokeRect(x, y, w, h);
  ctx.setLineDash(solid);
}

/** Around (x, y); `dx` and `dy` are the way from its back to its tip. */
function triangle(ctx: Ctx, colour: string, x: number, y: number, dx: number, dy: number): void {
  ctx.fillStyle = colour;
  ctx.beginPath();
  ctx.moveTo(x + dx / 2, y + dy / 2);
  ctx.lineTo(x - dx / 2 - 0.6 * dy, y - dy / 2 + 0.6 * dx);
  ctx.lineTo(x - dx / 2 + 0.6 * dy, y - dy / 2 - 0.6 * dx);
  ctx.fill();
}
