import { BufferGeometry, Float32BufferAttribute } from "three";
import { joinRings } from "../bikes/colouredGeometry";
import type { Piece } from "./jointedShape";

/** Sections from heel to toe: place along the shoe, half of its width there, and height above the sole. */
const sections: readonly (readonly [z: number, halfWidth: number, height: number])[] = [
  [-0.168, 0.012, 0.045],
  [-0.163, 0.024, 0.062],
  [-0.145, 0.032, 0.076],
  [-0.11, 0.035, 0.08],
  [-0.07, 0.035, 0.07],
  [-0.02, 0.04, 0.056],
  [0.025, 0.043, 0.046],
  [0.06, 0.039, 0.038],
  [0.085, 0.028, 0.03],
  [0.095, 0.012, 0.02],
];
const around = 14;
const soleY = 0.01;

/** A shoe whose ball rests on a pedal at the origin, toes to +Z. */
export function shoe(): Piece[] {
  const positions: number[] = [];
  const index: number[] = [];
  for (const [row, [z, halfWidth, height]] of sections.entries()) {
    for (let k = 0; k < around; k++) {
      const angle = (k / around) * 2 * Math.PI;
      // Flat below, round above.
      const up = Math.sin(angle);
      positions.push(
        Math.sign(Math.cos(angle)) * Math.abs(Math.cos(angle)) ** 0.6 * halfWidth,
        soleY + height * (up < 0 ? 0.18 * (1 + up) : 0.18 + 0.82 * up),
        z,
      );
    }
    if (row > 0) joinRings(index, (row - 1) * around, row * around, around);
  }
  // Both ends are small enough to close with a few triangles.
  const last = (sections.length - 1) * around;
  for (let k = 1; k < around - 1; k++) index.push(0, k + 1, k, last, last + k, last + k + 1);
  const geometry = new BufferGeometry()
    .setAttribute("position", new Float32BufferAttribute(positions, 3))
    .setIndex(index);
  geometry.computeVertexNormals();
  return [{ geometry, paint: "shoes" }];
}
