import type { FacetMeshBuilder } from "../../mesh/facetMeshBuilder";
import { bridgePalette } from "./bridgePalette";

const { stone, trim } = bridgePalette;
const window = 0x2a2724;
const roof = 0x4b4f55;

/** A square tower of stone that stands guard at the end of a bridge. */
export function bridgeTower(
  builder: FacetMeshBuilder,
  x: number,
  z: number,
  y: number,
  size: number,
  height: number,
  isDetailed: boolean,
): void {
  const half = size / 2;
  const top = y + height;
  const block = (grow: number, y0: number, y1: number, colour: number, ohneUnten = true) =>
    builder.box(x - half - grow, y0, z - half - grow, x + half + grow, y1, z + half + grow, colour, { ohneUnten });
  block(0.4, y, y + 1.6, trim);
  block(0, y + 1.6, top, stone);
  block(0.6, top, top + 0.8, trim, false);
  builder.ring(x, z, top + 0.8, top + 0.8 + 1.1 * size, half * Math.SQRT2 * 0.98, 0, 4, roof, {
    rot: Math.PI / 4,
    ohneUnten: true,
  });
  if (!isDetailed) return;
  for (const sx of [-1, 1]) {
    for (const sz of [-1, 1]) {
      const [cx, cz] = [x + sx * half, z + sz * half];
      builder.box(cx - 0.45, y + 1.6, cz - 0.45, cx + 0.45, top, cz + 0.45, trim, { ohneUnten: true });
    }
  }
  // Each face has a frame of its own: x runs along the face from its middle, and z away from the tower. Heights stay
  // those of the bridge.
  for (let side = 0; side < 4; side++) {
    const yaw = (side * Math.PI) / 2;
    builder.rahmen(x + Math.sin(yaw) * half, 0, z + Math.cos(yaw) * half, yaw);
    for (const share of [0.45, 0.7]) {
      const foot = y + share * height;
      builder.flaeche(
        [
          [-0.45, foot, 0.02],
          [0.45, foot, 0.02],
          [0.45, foot + 2.4, 0.02],
          [-0.45, foot + 2.4, 0.02],
        ],
        window,
      );
    }
    for (let k = 0; k < 3; k++) {
      const middle = -half + ((k + 0.5) * size) / 3;
      builder.box(middle - 0.55, top + 0.8, 0, middle + 0.55, top + 1.8, 0.6, stone, { ohneUnten: true });
    }
  }
  builder.rahmen(0, 0, 0);
}
