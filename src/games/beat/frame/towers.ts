import { clamp, fract } from "../../../core/numbers";
import { hash01 } from "../../kit/numbers";
import type { Ctx } from "../../kit/paint";
import { beatColours } from "../art/beatThemes";
import { eqSegments } from "../art/glows";
import { beatConstants, type BeatLevel } from "../beatLevels";
import { beatDepthScale, depthY } from "../beatLayout";
import type { BeatScene } from "../beatScene";
import type { BeatState } from "../beatState";
import { gridOriginS } from "../music/backingTrack";

const [segmentHeight, gap] = [0.05, 0.28];

export const eqBands = 12;
const levels = new Float64Array(eqBands);

/** How loud each band of the music is, from the lowest to the highest. `beat` counts from the start of the music. */
export function fillEqLevels(filled: Float64Array, beat: number, inFever: boolean, boost: number): void {
  const [sinceBeat, sinceHalf] = [fract(beat), fract(2 * beat)];
  const isBackbeat = Math.floor(beat) % 2 !== 0;
  const floor = 0.12 + (inFever ? 0.18 : 0) + 0.35 * boost;
  for (let k = 0; k < eqBands; k++) {
    const i = k / (eqBands - 1);
    const kick = Math.exp(-6 * sinceBeat) * (1 - i) * 0.95;
    const snare =
      (0.8 * (isBackbeat ? Math.exp(-9 * sinceBeat) : 0) + 0.35 * Math.exp(-5 * sinceHalf)) *
      (1 - 1.6 * Math.abs(i - 0.5));
    const hat = Math.exp(-14 * sinceHalf) * i * 0.7;
    const flicker = hash01(Math.floor(2 * beat) * 7.3 + 31.1 * i) * 0.25 * (0.4 + i);
    filled[k] = clamp(floor + kick + Math.max(0, snare) + hat + flicker, 0, 1);
  }
}

/** Draws two towers beside the road for each beat, which show the music like an equaliser. */
export function drawEqTowers(ctx: Ctx, scene: BeatScene, { p, feverT }: BeatState): void {
  const { t, hitPulse, energy } = scene;
  const beatS = 60 / p.bpm;
  const first = Math.floor((t - beatConstants.firstNoteS) / beatS);
  fillEqLevels(levels, (t - gridOriginS(p.bpm)) / beatS, feverT > 0, hitPulse + 0.5 * energy);
  for (let k = first + 22; k >= first - 1; k--) drawTowers(ctx, scene, p, k, feverT > 0);
  ctx.globalAlpha = 1;
}

function drawTowers(
  ctx: Ctx,
  { layout, art, energy, t }: BeatScene,
  { bpm, travel }: BeatLevel,
  k: number,
  inFever: boolean,
): void {
  const z = (beatConstants.firstNoteS + (k * 60) / bpm - t) / travel;
  if (z < -0.15 || z > 4.5) return;
  const scale = beatDepthScale(z);
  const width = 0.16 * layout.half * scale;
  if (width < 1.2) return;
  // Towers fade in out of the haze, and are gone before they stand beside the viewer.
  const alpha = clamp((4.5 - z) / 1.2, 0, 1) * clamp((z + 0.15) / 0.25, 0, 1);
  const pitch = segmentHeight * layout.half * scale * (1 + gap);
  const height = eqSegments * pitch;
  const y = depthY(layout, z);
  const sprite = inFever ? art?.feverEqualiser : art?.equaliser;
  for (let side = -1; side <= 1; side += 2) {
    const level = levels[(((5 * k + (side > 0 ? 3 : 0)) % eqBands) + eqBands) % eqBands];
    const x = layout.cx + 1.32 * side * layout.half * scale;
    ctx.globalAlpha = 0.45 * alpha;
    ctx.fillStyle = "#0a0616";
    ctx.fillRect(x - 0.62 * width, y - height - 0.1 * pitch, 1.24 * width, height + 0.1 * pitch);
    const lit = Math.round(eqSegments * level);
    if (!sprite) continue;
    const { image } = sprite;
    ctx.globalAlpha = 0.14 * alpha;
    ctx.drawImage(image, x - width / 2, y - height, width, height);
    if (lit === 0) continue;
    const share = lit / eqSegments;
    ctx.globalAlpha = alpha * (0.6 + 0.4 * energy);
    ctx.drawImage(
      image,
      0,
      image.height * (1 - share),
      image.width,
      image.height * share,
      x - width / 2,
      y - height * share,
      width,
      height * share,
    );
    const glow = art?.glows.get(lit > 7.2 ? beatColours.magenta : lit > 4.5 ? beatColours.gold : beatColours.teal);
    if (!glow || scale <= 0.12) continue;
    ctx.globalCompositeOperation = "lighter";
    ctx.globalAlpha = alpha * (0.25 + 0.45 * level) * (0.4 + 0.6 * energy);
    ctx.drawImage(glow.image, x - 1.3 * width, y - height * share - width, 2.6 * width, 2 * width);
    ctx.globalCompositeOperation = "source-over";
  }
}
