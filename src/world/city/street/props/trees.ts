import type { BufferGeometry } from "three";
import { ColorMeshBuilder } from "../../mesh/colorMeshBuilder";

const barkColor = 0xa89c84;
const topLeafColor = 0x79ab50;

/** Middle, radius, colour and turn of each ball of leaves. */
const crown = [
  { x: 0, y: 5.6, z: 0, r: 2.6, color: 0x568a3a, turn: 0 },
  { x: 1.3, y: 6.4, z: 0.6, r: 1.9, color: 0x5f9640, turn: 0.5 },
  { x: -1.2, y: 6.2, z: -0.7, r: 1.8, color: 0x5a903c, turn: 1.1 },
  { x: 0.2, y: 7.4, z: -0.2, r: 1.6, color: 0x66a046, turn: 0.2 },
];

/** Builds a simple tree, shown until the modelled linden is loaded. */
export function makeTreeGeometry(): BufferGeometry {
  const to = new ColorMeshBuilder();
  to.ring(0, 0, -0.3, 3.3, 0.23, 0.17, 6, barkColor);
  to.beam([0, 3, 0], [0.9, 4.6, 0.3], 0.16, 0.16, 0x9a8f78);
  to.beam([0, 3, 0], [-0.8, 4.5, -0.5], 0.16, 0.16, 0x9a8f78);
  for (const { x, y, z, r, color, turn } of crown) {
    to.ring(x, z, y - 0.75 * r, y, 0.62 * r, r, 7, color, { rot: turn, keepDown: true });
    to.ring(x, z, y, y + 0.85 * r, r, 0.42 * r, 7, color, { rot: turn + 0.3, top: topLeafColor });
  }
  return to.toGeometry(false);
}

export function makeFarTreeGeometry(): BufferGeometry {
  const to = new ColorMeshBuilder();
  to.ring(0, 0, -0.3, 3.4, 0.24, 0.18, 4, barkColor);
  to.ring(0, 0, 3.6, 6.3, 1.9, 3, 6, 0x568a3a, { keepDown: true });
  to.ring(0, 0, 6.3, 8.6, 3, 1.1, 6, 0x5f9640, { rot: 0.5, top: topLeafColor });
  return to.toGeometry(false);
}
