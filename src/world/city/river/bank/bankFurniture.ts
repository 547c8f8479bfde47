import { FacetMeshBuilder } from "../../mesh/facetMeshBuilder";

const steel = 0x2C3A35;
const bark = 0x928A76;
export const bankLampHead = [0, 4.65, 0] as const;

export function bankLampGeometry(isDetailed: boolean): FacetMeshBuilder {
  const lamp = new FacetMeshBuilder();
  const sides = isDetailed ? 8 : 6;
  const part = (y0: number, y1: number, r0: number, r1: number, colour = steel) => lamp.ring(0, 0, y0, y1, r0, r1, sides, colour, { ohneUnten: r0 < 0.3 });
  part(0, 0.6, 0.2, 0.15);
  part(0.6, 4.2, 0.08, 0.06);
  part(4.2, 4.35, 0.14, 0.14);
  part(4.35, 4.95, 0.16, 0.28, 0xF1EAD2);
  part(4.95, 5.25, 0.34, 0.06);
  if (isDetailed) part(5.25, 5.45, 0.06, 0);
  return lamp;
}

export function planeTreeGeometry(isDetailed: boolean): FacetMeshBuilder {
  const tree = new FacetMeshBuilder();
  tree.ring(0, 0, -0.2, 4.6, 0.26, 0.2, isDetailed ? 7 : 5, 0x9A917C, { ohneUnten: true });
  const sides = isDetailed ? 9 : 6;
  const crown = (x: number, z: number, y0: number, y1: number, r0: number, r1: number, colour: number, rot: number, top = colour) =>
    tree.ring(x, z, y0, y1, r0, r1, sides, colour, { rot, top });
  crown(0, 0, 5.2, 6.6, 2.6, 4.3, 0x557F3A, 0.2);
  crown(0, 0, 6.6, 8.6, 4.3, 3.9, 0x5E8A40, 0.35);
  crown(0, 0, 8.6, 10.4, 3.9, 1.4, 0x689648, 0.5, 0x72A050);
  if (!isDetailed) return tree;
  for (const end of [[1.4, 6.6, 0.5], [-1.2, 6.8, -0.6], [0.2, 7, 1.3]] as const) tree.balken([0, 4.2, 0], end, 0.12, 0.12, bark, { ohneEnden: true });
  crown(2.2, 1.2, 6, 8.8, 1.6, 1.9, 0x5A8640, 0.1);
  crown(-1.9, -1.5, 6.2, 9.4, 1.7, 1.5, 0x5E8A44, 0.4, 0x6B9A48);
  return tree;
}

/** Its back is towards −z. */
export function benchGeometry(bench = new FacetMeshBuilder()): FacetMeshBuilder {
  const wood = 0x8A6A4A;
  for (const x of [-0.8, 0.8]) bench.box(x - 0.05, 0, -0.25, x + 0.05, 0.42, 0.25, 0x33373A, { ohneUnten: true });
  bench.box(-1, 0.42, -0.25, 1, 0.48, 0.25, wood);
  for (const y of [0.55, 0.75]) bench.box(-1, y, -0.3, 1, y + 0.12, -0.25, wood);
  return bench;
}

export function bollardGeometry(bollard = new FacetMeshBuilder()): FacetMeshBuilder {
  bollard.ring(0, 0, 0, 0.55, 0.16, 0.14, 8, 0x2C2F31, { ohneUnten: true });
  bollard.ring(0, 0, 0.55, 0.68, 0.22, 0.2, 8, 0x2C2F31);
  return bollard;
}
