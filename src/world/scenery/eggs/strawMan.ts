import { type BufferGeometry, CircleGeometry, CylinderGeometry, type Matrix4, TorusGeometry } from "three";
import type { EggContext, EggSpot } from "./egg";
import { addStill, composeMatrix, localFrame, paintGeometry } from "./eggShapes";

const quarter = Math.PI / 2;
const straw = 0xe0c066;
const cutStraw = 0xbf9a45;
const ink = 0x1d1a16;

/** A man of round bales, with hat and scarf. */
export function buildStrawMan({ x, z, yaw }: EggSpot, context: EggContext): void {
  const ring = (radius: number, foot: number, height: number, y: number, colour: number) =>
    paintGeometry(new CylinderGeometry(radius, foot, height, 20), colour, composeMatrix(0, y, 0));
  const parts = [
    ...[-1, 1].flatMap((side) => [
      bale(0.75, 1.3, composeMatrix(0.85 * side, 0.65, 0)),
      bale(0.8, 1.25, composeMatrix(0.82 * side, 2.1, 0, quarter)),
      bale(0.55, 1.6, composeMatrix(1.95 * side, 3.9, 0, 0, 0, quarter + 0.45 * side)),
      paintGeometry(new CircleGeometry(0.11, 10), ink, composeMatrix(0.24 * side, 5.12, 0.51)),
    ]),
    bale(0.75, 2.4, composeMatrix(0, 3.55, 0, 0, 0, quarter)),
    bale(0.7, 1, composeMatrix(0, 4.95, 0, quarter)),
    paintGeometry(new TorusGeometry(0.28, 0.045, 5, 12, Math.PI), ink, composeMatrix(0, 4.88, 0.51, 0, 0, Math.PI)),
    paintGeometry(new TorusGeometry(0.55, 0.12, 6, 18), 0xc22b30, composeMatrix(0, 4.3, 0, quarter)),
    ring(1.15, 1.15, 0.08, 5.72, 0xc9a646),
    ring(0.5, 0.58, 0.55, 6, 0xc9a646),
    ring(0.59, 0.59, 0.14, 5.82, 0xb8282e),
  ];
  addStill(context, parts, localFrame(x, context.placer.lowGround(x, z, 2.5) - 0.1, z, yaw));
}

/** Makes a bale, darker where it was cut. */
function bale(radius: number, length: number, place: Matrix4): BufferGeometry {
  return paintGeometry(new CylinderGeometry(radius, radius, length, 20), (_x, _y, _z, _nx, ny) =>
    Math.abs(ny) > 0.7 ? cutStraw : straw,
  ).applyMatrix4(place);
}
