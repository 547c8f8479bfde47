import { BoxGeometry, type BufferGeometry } from "three";
import type { EggContext, EggSpot } from "./egg";
import { addStill, composeMatrix, localFrame, paintGeometry, rodBetween } from "./eggShapes";
import { buildGnomeFigure } from "./gnomeFigure";

/** A giant among garden gnomes, with his spade. */
export function buildGnome({ x, z, yaw }: EggSpot, context: EggContext): void {
  const parts: BufferGeometry[] = [];
  buildGnomeFigure(parts, 0x2e5db0, 0xc8282e);
  parts.push(
    rodBetween([1.45, 0.5, 0.8], [1.4, 3.3, 0.75], 0.07, 0x7a5233),
    paintGeometry(new BoxGeometry(0.6, 0.75, 0.06), 0x8c8f93, composeMatrix(1.45, 0.35, 0.8)),
  );
  addStill(context, parts, localFrame(x, context.placer.lowGround(x, z, 2) - 0.1, z, yaw, 1.4));
}
