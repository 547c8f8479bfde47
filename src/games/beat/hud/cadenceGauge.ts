import { clamp } from "../../../core/numbers";
import { translate } from "../../../i18n/translate";
import type { Ctx } from "../../kit/paint";
import { hudPalette } from "../../kit/palette";
import { drawPanel } from "../../kit/panels";
import { drawHudText } from "../../kit/text";
import { beatColours } from "../art/beatThemes";
import type { BeatScene } from "../beatScene";
import { sectionAt, type BeatState } from "../beatState";
import { drawGlow } from "../frame/light";
import { advices, fillBar, type Box, type HudPlaces } from "./hudPlaces";

const [lowest, highest] = [50, 130];
const nextInS = 4;
const advised = { inBand: 0, faster: 1, slower: 2 };

/** Position of a cadence on the gauge, 0 to 1. */
const shareOf = (rpm: number) => clamp((rpm - lowest) / (highest - lowest), 0, 1);

const colourOf = ({ inBand }: BeatState) => (inBand ? beatColours.tealHi : beatColours.salmon);
const adviceOf = ({ inBand, cad, bandC }: BeatState) =>
  inBand ? advised.inBand : cad < bandC ? advised.faster : advised.slower;

/** Middle of the cadence band that comes next, in rpm; null if it doesn't change within the next 4 s. */
function nextCentre({ sections, t }: BeatState): number | null {
  const { center } = sectionAt(sections, t + nextInS);
  return center === sectionAt(sections, t).center ? null : center;
}

export function drawCadenceGauge(ctx: Ctx, scene: BeatScene, places: HudPlaces, state: BeatState): void {
  const {
    cadence: { x, y, w, h },
    cadenceTrack: track,
    radius,
  } = places;
  drawPanel(ctx, x, y, w, h, radius, beatColours.panel);
  fillBar(ctx, track.x, track.y, track.w, track.h, 5, "rgba(255,255,255,0.1)");
  if (scene.layout.wide) drawUpright(ctx, scene, places, state);
  else drawFlat(ctx, scene, places, state);
}

/** Where the wanted cadence is written: at its band, but never over the rider's own. */
const clearOf = (own: number, wanted: number, apart: number) =>
  wanted < own ? Math.min(wanted, own - apart) : Math.max(wanted, own + apart);

const heightOf = ({ y, h }: Box, rpm: number) => Math.round(y + h * (1 - shareOf(rpm)));

function drawUpright(ctx: Ctx, scene: BeatScene, { cadence, cadenceTrack, small }: HudPlaces, state: BeatState): void {
  const { hu } = scene.layout;
  const { inBand } = state;
  const middle = cadence.x + Math.round(cadence.w / 2);
  const bottom = cadenceTrack.y + cadenceTrack.h;
  drawHudText(
    ctx,
    translate("Trittfrequenz"),
    middle,
    Math.round(cadenceTrack.y - 1.2 * hu),
    small,
    hudPalette.hudDim,
    "center",
  );
  if (!inBand)
    fillBar(
      ctx,
      Math.round(cadence.x + 0.3 * hu),
      Math.round(bottom + 0.35 * hu),
      Math.round(cadence.w - 0.6 * hu),
      Math.round(1.4 * hu),
      8,
      beatColours.salmon,
    );
  drawHudText(
    ctx,
    translate(advices[adviceOf(state)]),
    middle,
    Math.round(bottom + 1.07 * hu),
    small,
    inBand ? beatColours.tealHi : hudPalette.ink,
    "center",
    800,
    "middle",
  );
  drawUprightBand(ctx, scene, cadenceTrack, state);
  drawUprightMarker(ctx, scene, cadenceTrack, state);
  if (!inBand) drawWayBack(ctx, scene, cadenceTrack, state, Math.round(cadence.x + cadence.w - 1.3 * hu));
}

function drawUprightBand(ctx: Ctx, scene: BeatScene, track: Box, state: BeatState): void {
  const {
    pulse,
    band,
    writing,
    layout: { hu },
  } = scene;
  const { bandC, cad, inBand, p } = state;
  const top = heightOf(track, bandC + p.band);
  const height = heightOf(track, bandC - p.band) - top;
  if (inBand) {
    ctx.globalCompositeOperation = "lighter";
    drawGlow(
      ctx,
      scene,
      beatColours.teal,
      track.x + Math.round(track.w / 2),
      top + Math.round(height / 2),
      Math.round(1.6 * track.w),
      height,
      (0.45 + 0.35 * pulse) * band,
    );
    ctx.globalCompositeOperation = "source-over";
  }
  fillBand(ctx, track.x, top, track.w, height, inBand);
  const wantedY = clearOf(heightOf(track, cad), heightOf(track, bandC), Math.round(1.4 * hu));
  if (!inBand)
    drawHudText(
      ctx,
      writing.wanted.of(Math.round(bandC)),
      Math.round(track.x + track.w + 1.2 * hu),
      wantedY,
      Math.round(1.25 * hu),
      beatColours.tealHi,
      "left",
      800,
      "middle",
    );
  const next = nextCentre(state);
  if (next === null) return;
  const nextTop = heightOf(track, next + p.band);
  outlineNext(ctx, scene, track.x, nextTop, track.w, heightOf(track, next - p.band) - nextTop, next);
}

function drawUprightMarker(ctx: Ctx, { layout: { hu }, writing }: BeatScene, track: Box, state: BeatState): void {
  const cadence = Math.round(state.cad);
  const y = heightOf(track, state.cad);
  const right = track.x + track.w;
  ctx.fillStyle = "#ffffff";
  ctx.fillRect(track.x - 0.25 * hu, y - 0.14 * hu, track.w + 0.5 * hu, 0.28 * hu);
  triangle(ctx, colourOf(state), Math.round(right + 0.4 * hu), y, -Math.round(0.7 * hu), 0);
  drawHudText(
    ctx,
    writing.cadence.of(cadence),
    Math.round(right + 1.2 * hu),
    Math.min(y, Math.round(track.y + track.h - 0.3 * hu)),
    Math.round(1.25 * hu),
    colourOf(state),
    "left",
    800,
    "middle",
  );
}

/**
 * Draws an arrow up or down to the band, the one thing to see when out of breath. While the legs stand still, it ends
 * above the words below the gauge.
 */
function drawWayBack(
  ctx: Ctx,
  { layout: { hu }, calm, time }: BeatScene,
  track: Box,
  { cad, bandC }: BeatState,
  x: number,
): void {
  const up = cad < bandC ? -1 : 1;
  const bounce = calm ? 0 : 0.5 + 0.5 * Math.sin(9 * time);
  const y = Math.min(heightOf(track, cad), track.y + track.h - hu) + up * 0.5 * bounce * hu;
  triangle(ctx, beatColours.salmon, x, y + 0.65 * up * hu, 0, 1.2 * up * hu);
  ctx.fillRect(x - 0.32 * hu, y - (up > 0 ? 1.2 : 0) * hu, 0.64 * hu, 1.2 * hu);
}

function drawFlat(
  ctx: Ctx,
  scene: BeatScene,
  { cadence, cadenceTrack: track, small }: HudPlaces,
  state: BeatState,
): void {
  const {
    layout: { hu },
    calm,
    time,
    writing,
  } = scene;
  const { cad, bandC, inBand, p } = state;
  const xOf = (rpm: number) => Math.round(track.x + shareOf(rpm) * track.w);
  fillBand(ctx, xOf(bandC - p.band), track.y, xOf(bandC + p.band) - xOf(bandC - p.band), track.h, inBand);
  if (!inBand)
    drawHudText(
      ctx,
      writing.wanted.of(Math.round(bandC)),
      clearOf(xOf(cad), xOf(bandC), Math.round(3 * hu)),
      track.y + Math.round(track.h / 2),
      Math.round(1.1 * hu),
      beatColours.off,
      "center",
      800,
      "middle",
    );
  const next = nextCentre(state);
  if (next !== null)
    outlineNext(ctx, scene, xOf(next - p.band), track.y, xOf(next + p.band) - xOf(next - p.band), track.h, next);
  const at = xOf(cad);
  const colour = colourOf(state);
  ctx.fillStyle = "#ffffff";
  ctx.fillRect(at - 0.14 * hu, track.y - 0.2 * hu, 0.28 * hu, track.h + 0.4 * hu);
  triangle(ctx, colour, at, track.y - 0.3 * hu, 0, 0.5 * hu);
  if (!inBand) {
    const way = cad < bandC ? 1 : -1;
    const away = way * (1 + 0.6 * (calm ? 0 : 0.5 + 0.5 * Math.sin(9 * time))) * hu;
    triangle(ctx, beatColours.salmon, at + away, track.y + track.h / 2, 0.8 * way * hu, 0);
  }
  const baseline = Math.round(cadence.y + 3.75 * hu);
  drawHudText(
    ctx,
    writing.turns.of(Math.round(cad)),
    track.x,
    baseline,
    Math.round(Math.max(15, 1.2 * hu)),
    colour,
    "left",
    800,
  );
  drawHudText(ctx, translate(advices[adviceOf(state)]), track.x + track.w, baseline, small, colour, "right", 800);
}

function fillBand(ctx: Ctx, x: number, y: number, w: number, h: number, inBand: boolean): void {
  ctx.globalAlpha = inBand ? 1 : 0.45;
  ctx.fillStyle = inBand ? beatColours.tealHi : beatColours.teal;
  ctx.fillRect(x, y, w, h);
  ctx.globalAlpha = 1;
}

const dashes = [5, 4];
const solid: number[] = [];

function outlineNext(
  ctx: Ctx,
  { layout: { hu }, writing }: BeatScene,
  x: number,
  y: number,
  w: number,
  h: number,
  rpm: number,
): void {
  ctx.setLineDash(dashes);
  ctx.strokeStyle = beatColours.off;
  ctx.lineWidth = 2;
  ctx.strokeRect(x, y, w, h);
  ctx.setLineDash(solid);
  drawHudText(
    ctx,
    writing.next.of(rpm),
    x + Math.round(w / 2),
    y + Math.round(h / 2),
    Math.round(Math.max(11, 0.85 * hu)),
    beatColours.off,
    "center",
    800,
    "middle",
  );
}

/** Draws a triangle centred on (x, y); (`dx`, `dy`) leads from its back to its tip. */
function triangle(ctx: Ctx, colour: string, x: number, y: number, dx: number, dy: number): void {
  ctx.fillStyle = colour;
  ctx.beginPath();
  ctx.moveTo(x + dx / 2, y + dy / 2);
  ctx.lineTo(x - dx / 2 - 0.6 * dy, y - dy / 2 + 0.6 * dx);
  ctx.lineTo(x - dx / 2 + 0.6 * dy, y - dy / 2 - 0.6 * dx);
  ctx.fill();
}
