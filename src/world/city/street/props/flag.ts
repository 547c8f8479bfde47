import type { BufferGeometry } from "three";
import { ColorMeshBuilder } from "../../mesh/colorMeshBuilder";

const strips = 8;
const stripM = 0.3;
const halfM = 0.75;
/** Length of the cloth. */
export const flagM = strips * stripM;

/** Height of the cloth's upper edge on its mast. */
export const flagTopM = 8.55;

/**
 * Builds the cloth, red above white, which reaches from the mast along x. The wind bends it at the edges of its strips.
 */
export function makeFlagGeometry(): BufferGeometry {
  const to = new ColorMeshBuilder();
  for (let i = 0; i < strips; i++) {
    const [x0, x1] = [i * stripM, (i + 1) * stripM];
    to.panel(
      [
        [x0, -halfM, 0],
        [x1, -halfM, 0],
        [x1, 0, 0],
        [x0, 0, 0],
      ],
      0xc0182c,
      [0, 0, 1],
    );
    to.panel(
      [
        [x0, -2 * halfM, 0],
        [x1, -2 * halfM, 0],
        [x1, -halfM, 0],
        [x0, -halfM, 0],
      ],
      0xf2f0ea,
      [0, 0, 1],
    );
  }
  return to.toGeometry(false);
}

export function addFlagMast(to: ColorMeshBuilder): void {
  to.ring(0, 0, -0.2, 0.3, 0.16, 0.12, 6, 0x9a9a96);
  to.ring(0, 0, 0.3, 8.6, 0.06, 0.04, 6, 0xdcdcd8);
  to.ring(0, 0, 8.6, 8.74, 0.07, 0.02, 6, 0xc9a64a, { keepDown: true });
}
