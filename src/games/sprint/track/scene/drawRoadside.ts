import type { Ctx } from "../../../kit/paint";
import { drawPiece } from "../art/atlas";
import { propShapes } from "../art/props";
import { sprintPalette } from "../art/sprintPalettes";
import { shown } from "../camera";
import { farthestTreeM, roadside, roadsideMetre } from "../roadsideTable";
import type { SprintScene } from "./sprintScene";

const [eveningShapes, nightShapes] = [false, true].map((dark) => propShapes(sprintPalette(dark)));

/** Trees, rocks and grass of the scene's slice, the farthest first. */
export function drawRoadside(ctx: Ctx, scene: SprintScene): void {
  const { camera, batch, slice } = scene;
  const nearest = Math.ceil(Math.max(camera.x + 3, slice.nearM));
  for (let m = Math.ceil(Math.min(camera.x + farthestTreeM, slice.farM)) - 1; m >= nearest; m--) {
    const metre = roadsideMetre(m);
    for (let i = roadside.from[metre]; i < roadside.from[metre + 1]; i++) drawProp(ctx, scene, m, i);
  }
  batch.flush(ctx);
}

/** Draws thing `i` of the roadside's table, which stands at metre `m`. */
function drawProp(ctx: Ctx, { camera, w, batch, pictures, dark }: SprintScene, m: number, i: number): void {
  const seenM = roadside.seenM[i];
  const aheadM = m - camera.x;
  if (aheadM > seenM) return;
  const perM = camera.f / aheadM;
  const width = perM * roadside.width[i];
  shown.k = width;
  shown.x = camera.cx + (roadside.lat[i] - camera.lat) * perM;
  shown.y = camera.hy + camera.hgt * perM;
  if (width < 1.5 || shown.x + width / 2 < 0 || shown.x - width / 2 > w) return;
  const kind = roadside.kind[i];
  const shape = (dark ? nightShapes : eveningShapes)[kind];
  if (width < shape.smallPx || !pictures) {
    for (const [colour, outline] of shape.outlines) batch.add(colour, outline, shown);
    return;
  }
  const piece = pictures.props.pieces[kind];
  batch.flushBehind(ctx, shown, piece);
  // Things that come into sight fade in out of the haze.
  ctx.globalAlpha = Math.min(1, (seenM - aheadM) / (0.12 * seenM));
  drawPiece(ctx, pictures.props, piece, shown);
  ctx.globalAlpha = 1;
}
