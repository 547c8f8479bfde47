import { clamp } from "../../../core/numbers";
import { cutByPaint, type PaintedCell } from "./cutOut";
import type { Piece } from "./jointedShape";

/**
 * Rings around the trunk from the seat to the neck, in metres: place along the spine, half of the body's width and half
 * of its depth there.
 */
const rings: readonly (readonly [alongM: number, widthM: number, depthM: number])[] = [
  [-0.12, 0.02, 0.015],
  [-0.11, 0.075, 0.045],
  [-0.085, 0.118, 0.07],
  [-0.045, 0.15, 0.093],
  [0.01, 0.162, 0.108],
  [0.07, 0.158, 0.112],
  [0.095, 0.154, 0.112],
  [0.18, 0.142, 0.106],
  [0.28, 0.148, 0.107],
  [0.38, 0.165, 0.11],
  [0.46, 0.178, 0.108],
  [0.52, 0.182, 0.1],
  [0.565, 0.17, 0.088],
  [0.6, 0.135, 0.074],
  [0.625, 0.088, 0.062],
  [0.64, 0.05, 0.05],
];
/** Number of the ring up to which the shorts reach. */
const waist = 6;
const bandHalfM = 0.045;
/** Columns in the band and beside it, for a half turn. */
const [inBand, beside] = [4, 10];
const columns = 2 * (inBand + beside);

/**
 * A rider's trunk along +Y with the chest at +Z: shorts, and a jersey with a band of the second colour in front and
 * behind.
 */
export function torso(): Piece[] {
  const positions = rings.flatMap(([alongM, widthM, depthM]) => {
    // The band is equally wide everywhere, however broad the body.
    const edge = Math.asin(clamp(bandHalfM / widthM, 0, 0.8));
    return Array.from({ length: columns }, (_, column) => {
      const half = column % (columns / 2);
      const angle =
        half <= inBand ? ((2 * half) / inBand - 1) * edge : edge + ((Math.PI - 2 * edge) * (half - inBand)) / beside;
      const turned = angle + (column < columns / 2 ? 0 : Math.PI);
      return [Math.sin(turned) * widthM, alongM, Math.cos(turned) * depthM];
    }).flat();
  });
  const cells: PaintedCell[] = [];
  for (let ring = 0; ring < rings.length - 1; ring++) {
    for (let column = 0; column < columns; column++) {
      const [a, b] = [ring * columns + column, ring * columns + ((column + 1) % columns)];
      const paint = ring < waist ? "shorts" : column % (columns / 2) < inBand ? "accent" : "jersey";
      cells.push({ paint, corners: [a, b, a + columns, b, b + columns, a + columns] });
    }
  }
  return cutByPaint(positions, cells);
}
