import type { FacetMeshBuilder } from "../../mesh/facetMeshBuilder";
import { bridgePalette } from "./bridgePalette";

const panelM = 12;
const highM = 2;
/** Metres of fence that the picture shows before it repeats. */
const repeatM = 4;

/** A fence full of padlocks. Its panels show the picture from one of eight places on, so that nobody sees it repeat. */
export function lockFence(
  fence: FacetMeshBuilder,
  frame: FacetMeshBuilder | undefined,
  x0: number,
  x1: number,
  z: number,
  y: number,
  random: () => number,
): void {
  const panels = Math.max(1, Math.round((x1 - x0) / panelM));
  for (let k = 0; k < panels; k++) {
    const [a, b] = [k, k + 1].map((edge) => x0 + ((x1 - x0) * edge) / panels);
    const u0 = Math.floor(8 * random()) * 0.37;
    const u1 = u0 + (b - a) / repeatM;
    fence.flaeche(
      [
        [a, y, z],
        [b, y, z],
        [b, y + highM, z],
        [a, y + highM, z],
      ],
      0xffffff,
      [
        [u0, 1],
        [u1, 1],
        [u1, 0],
        [u0, 0],
      ],
    );
  }
  if (!frame) return;
  frame.balken([x0, y + 2.04, z], [x1, y + 2.04, z], 0.07, 0.08, bridgePalette.darkSteel);
  const posts = Math.round((x1 - x0) / 2.5);
  for (let k = 0; k <= posts; k++) {
    const x = x0 + ((x1 - x0) * k) / posts;
    frame.balken([x, y, z], [x, y + highM, z], 0.07, 0.07, bridgePalette.darkSteel, { ohneEnden: true });
  }
}
