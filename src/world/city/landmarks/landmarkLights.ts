import { ModernCell } from "../atlas/modernCells";
import { type AtlasMeshBuilder, modernCellSpec } from "../mesh/atlasMeshBuilder";

const white = 0xffffff;
const warm = modernCellSpec(ModernCell.WARM, 1);

/** A red cube that warns aircraft. It glows by day as well. */
export function warningLight(builder: AtlasMeshBuilder, x: number, y: number, z: number, halfM: number): void {
  // The surface has a bright spot in the middle of each metre, which has to lie in the middle of the cube.
  const red = modernCellSpec(ModernCell.ROT, 1, 1, [x - 0.5, y - 0.5, z - 0.5]);
  builder.box(x - halfM, y - halfM, z - halfM, x + halfM, y + halfM, z + halfM, white, red, { skip: [] });
}

/** Several warning lights in a circle, just outside of this radius. The first one stands at 0.3 rad. */
export function warningLights(
  builder: AtlasMeshBuilder,
  count: number,
  radius: number,
  y: number,
  halfM: number,
): void {
  for (let k = 0; k < count; k++) {
    const angle = 0.3 + (k * 2 * Math.PI) / count;
    warningLight(builder, Math.cos(angle) * (radius + halfM), y, Math.sin(angle) * (radius + halfM), halfM);
  }
}

/** A lamp under a roof, seen from below. */
export function ceilingLight(
  builder: AtlasMeshBuilder,
  x: number,
  y: number,
  z: number,
  lengthM: number,
  widthM: number,
  thickM = 0.08,
): void {
  builder.box(x - lengthM / 2, y - thickM, z - widthM / 2, x + lengthM / 2, y, z + widthM / 2, white, warm, {
    skip: ["+y"],
  });
}
