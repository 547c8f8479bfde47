import { clamp } from "../../../../core/numbers";
import { drawPiece } from "../art/atlas";
import type { Ctx } from "../art/facets";
import { propShapes, type PropShape } from "../art/props";
import { sprintPalette } from "../art/sprintPalettes";
import { projectPoint, shown } from "../camera";
import { farthestTreeM, roadside, roadsideMetre } from "../roadsideTable";
import type { SprintScene } from "./sprintScene";

const [eveningShapes, nightShapes] = [false, true].map((dark) => propShapes(sprintPalette(dark)));

/** Trees, rocks and grass, the farthest first. */
export function drawRoadside(ctx: Ctx, scene: SprintScene): void {
  const { camera, batch } = scene;
  const shapes = scene.dark ? nightShapes : eveningShapes;
  const { from, lat, width, seenM, kind } = roadside;
  const nearest = Math.ceil(camera.x + 3);
  for (let m = Math.floor(camera.x + farthestTreeM); m >= nearest; m--) {
    const metre = roadsideMetre(m);
    for (let i = from[metre]; i < from[metre + 1]; i++) {
      if (m - camera.x > seenM[i] || !projectPoint(camera, m, lat[i], 0)) continue;
      shown.k *= width[i];
      // What comes into sight grows out of the haze.
      drawProp(ctx, scene, shapes[kind[i]], kind[i], clamp((seenM[i] - m + camera.x) / (0.12 * seenM[i]), 0, 1));
    }
  }
  batch.flush(ctx);
}

/** `shown` is its foot, with its width. */
function drawProp(ctx: Ctx, { w, batch, pictures }: SprintScene, shape: PropShape, kind: number, alpha: number): void {
  const width = shown.k;
  if (width < 1.5 || shown.x + width / 2 < 0 || shown.x - width / 2 > w) return;
  if (width < shape.smallPx || !pictures) {
    for (const [colour, outline] of shape.outlines) batch.add(colour, outline, shown);
    return;
  }
  const piece = pictures.props.pieces[kind];
  batch.flushBehind(ctx, shown, width, width * piece.aspect);
  if (alpha < 1) ctx.globalAlpha = alpha;
  drawPiece(ctx, pictures.props, piece, shown.x, shown.y, width, shape.standsAt);
  if (alpha < 1) ctx.globalAlpha = 1;
}
