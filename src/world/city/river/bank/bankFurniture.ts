import type { LampData } from "../../../nature/lamps/lampSpots";
import { FacetMeshBuilder } from "../../mesh/facetMeshBuilder";

const steel = 0x2c3a35;
export const bankLampLight: LampData = {
  lampHead: [0, 4.65, 0],
  lampGlass: { at: [0, 4.65, 0], halfM: [0.28, 0.3, 0.28] },
};

export function bankLampGeometry(isDetailed: boolean, lamp = new FacetMeshBuilder()): FacetMeshBuilder {
  const sides = isDetailed ? 8 : 6;
  const part = (y0: number, y1: number, r0: number, r1: number, colour = steel) =>
    lamp.ring(0, 0, y0, y1, r0, r1, sides, colour, { ohneUnten: r0 < 0.3 });
  part(0, 0.6, 0.2, 0.15);
  part(0.6, 4.2, 0.08, 0.06);
  part(4.2, 4.35, 0.14, 0.14);
  part(4.35, 4.95, 0.16, 0.28, 0xf1ead2);
  part(4.95, 5.25, 0.34, 0.06);
  if (isDetailed) part(5.25, 5.45, 0.06, 0);
  return lamp;
}

/** A bench whose back is towards −z. */
export function benchGeometry(bench = new FacetMeshBuilder()): FacetMeshBuilder {
  const wood = 0x8a6a4a;
  for (const x of [-0.8, 0.8]) bench.box(x - 0.05, 0, -0.25, x + 0.05, 0.42, 0.25, 0x33373a, { ohneUnten: true });
  bench.box(-1, 0.42, -0.25, 1, 0.48, 0.25, wood);
  for (const y of [0.55, 0.75]) bench.box(-1, y, -0.3, 1, y + 0.12, -0.25, wood);
  return bench;
}

export function bollardGeometry(bollard = new FacetMeshBuilder()): FacetMeshBuilder {
  bollard.ring(0, 0, 0, 0.55, 0.16, 0.14, 8, 0x2c2f31, { ohneUnten: true });
  bollard.ring(0, 0, 0.55, 0.68, 0.22, 0.2, 8, 0x2c2f31);
  return bollard;
}
