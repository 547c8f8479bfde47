import { clamp } from "../../../core/numbers";
import type { Ctx } from "../../kit/paint";
import { beatColours, laneColours } from "../art/beatThemes";
import { tileSize } from "../art/noteTile";
import type { BeatLevel } from "../beatLevels";
import { beatDepthScale, depthY, laneCentre, laneSkew, roadX } from "../beatLayout";
import type { BeatScene } from "../beatScene";
import { noteResults, type BeatNote, type BeatState } from "../beatState";
import { drawBeam, drawGlow } from "./light";

const seenBehindS = 0.35;
const [nearest, farthest] = [-0.12, 1];
/** Share of their speed that notes keep past the hit line, so that riders see a missed one go out. */
const lingers = 0.4;
const tileWidth = 0.42;
/**
 * How much taller notes are drawn than they would look lying flat, on wide and on narrow screens: their signs must be
 * readable from half-way down the road.
 */
const [standsWide, standsNarrow] = [1.25, 1.6];

function noteDepth({ t }: BeatScene, { travel }: BeatLevel, note: BeatNote): number {
  const z = (note.t - t) / travel;
  return z < 0 ? lingers * z : z;
}

const fadeIn = (z: number) => clamp((1.05 - z) / 0.2, 0, 1);

export function drawNotes(ctx: Ctx, scene: BeatScene, { notes, first, p }: BeatState): void {
  const { t, noteNear } = scene;
  let end = first;
  while (end < notes.length && notes[end].t <= t + p.travel) end++;
  let begin = Math.min(first, end);
  while (begin > 0 && notes[begin - 1].t >= t - seenBehindS) begin--;
  noteNear.fill(0);
  ctx.globalCompositeOperation = "lighter";
  for (let i = end - 1; i >= begin; i--) if (notes[i].res === noteResults.open) drawShine(ctx, scene, p, notes[i]);
  ctx.globalCompositeOperation = "source-over";
  for (let i = end - 1; i >= begin; i--) {
    if (i > 0 && isChord(notes[i], notes[i - 1])) drawConnector(ctx, scene, p, notes[i], notes[i - 1]);
    drawTile(ctx, scene, p, notes[i]);
  }
  ctx.globalAlpha = 1;
}

const isChord = (a: BeatNote, b: BeatNote) => a.t === b.t && a.res === noteResults.open && b.res === noteResults.open;

function drawShine(ctx: Ctx, scene: BeatScene, p: BeatLevel, note: BeatNote): void {
  const z = noteDepth(scene, p, note);
  if (z < nearest || z > farthest) return;
  const { layout } = scene;
  const { lane } = note;
  const x = laneCentre(lane);
  const px = roadX(layout, x, z);
  const py = depthY(layout, z);
  const width = tileWidth * layout.half * beatDepthScale(z);
  const fade = fadeIn(z);
  if (z > -0.05 && z < 0.3) scene.noteNear[lane] = Math.max(scene.noteNear[lane], 1 - Math.max(0, z) / 0.3);
  drawGlow(ctx, scene, laneColours[lane], px, py, 1.2 * width, 0.6 * width, 0.85 * fade);
  const length = py - depthY(layout, z + 0.16);
  if (length <= 2) return;
  ctx.save();
  ctx.transform(1, 0, laneSkew(layout, x), 1, px, py);
  drawBeam(ctx, scene, laneColours[lane], 0, 0, 0.8 * width, length, 0.5 * fade);
  ctx.restore();
}

function drawTile(ctx: Ctx, scene: BeatScene, p: BeatLevel, note: BeatNote): void {
  const z = noteDepth(scene, p, note);
  if (z < nearest || z > farthest) return;
  const { layout, art, device } = scene;
  const { lane, res } = note;
  const isMissed = res === noteResults.missed;
  const tile = isMissed ? art?.missed : art?.tiles[device][lane];
  if (res !== noteResults.open && !isMissed) return;
  const x = laneCentre(lane);
  const unit = (tileWidth * layout.half * beatDepthScale(z)) / tileSize.w;
  const tall = unit * (layout.wide ? standsWide : standsNarrow);
  const sinks = isMissed ? Math.max(0, -z) * 12 * layout.u : 0;
  ctx.save();
  ctx.transform(unit, 0, tall * laneSkew(layout, x), tall, roadX(layout, x, z), depthY(layout, z) + sinks);
  ctx.globalAlpha = fadeIn(z) * (isMissed ? 0.7 * clamp((z - nearest) / 0.05, 0, 1) : 1);
  if (tile)
    ctx.drawImage(
      tile.image,
      -tileSize.middleX,
      -tileSize.middleY - 0.6 * tileSize.thick,
      tileSize.pictureW,
      tileSize.pictureH,
    );
  else {
    ctx.fillStyle = laneColours[lane];
    ctx.fillRect(-tileSize.w / 2, -tileSize.h / 2, tileSize.w, tileSize.h);
  }
  ctx.restore();
}

/** Draws a line between notes that must be hit together. */
function drawConnector(ctx: Ctx, scene: BeatScene, p: BeatLevel, a: BeatNote, b: BeatNote): void {
  const z = noteDepth(scene, p, a);
  if (z > farthest) return;
  const { layout } = scene;
  const width = tileWidth * layout.half * beatDepthScale(z);
  const y = depthY(layout, z) - (0.6 * tileSize.thick * width) / tileSize.w;
  ctx.globalAlpha = 0.85 * 0.8 * fadeIn(z);
  ctx.strokeStyle = beatColours.off;
  ctx.lineWidth = Math.max(1.5, 0.06 * width);
  ctx.beginPath();
  ctx.moveTo(roadX(layout, laneCentre(a.lane), z), y);
  ctx.lineTo(roadX(layout, laneCentre(b.lane), z), y);
  ctx.stroke();
}
