import type { Point } from "../../../mesh/polygons";
import type { FacetMeshBuilder } from "../../mesh/facetMeshBuilder";

/** An upright wall, from one end to the other; `out` points away from the hall. */
export interface HallWall {
  from: readonly [x: number, z: number];
  to: readonly [x: number, z: number];
  out: readonly [x: number, z: number];
  top: number;
  foot: number;
}

const bayM = 5.6;
const trim = 0x7d7366;
const window = { halfM: 1.35, sill: 2.2, spring: 5.4, frameM: 0.35, hex: 0x2b3946 } as const;
const plinthTop = 1.1;

/** Adds piers, round-arched windows, a plinth and a cornice: what one sees of a wall that one passes within reach. */
export function hallWall(
  stone: FacetMeshBuilder,
  glass: FacetMeshBuilder,
  { from, to, out, top, foot }: HallWall,
  hex: number,
): void {
  const lengthM = Math.hypot(to[0] - from[0], to[1] - from[1]);
  const [dx, dz] = [(to[0] - from[0]) / lengthM, (to[1] - from[1]) / lengthM];
  const at = (along: number, y: number, outM: number): Point => [
    from[0] + dx * along + out[0] * outM,
    y,
    from[1] + dz * along + out[1] * outM,
  ];
  const slab = (a: number, b: number, y0: number, y1: number, outM: number, colour: number) => {
    const [near, far] = [at(a, y0, -0.1), at(b, y1, outM)];
    stone.box(
      Math.min(near[0], far[0]),
      y0,
      Math.min(near[2], far[2]),
      Math.max(near[0], far[0]),
      y1,
      Math.max(near[2], far[2]),
      colour,
    );
  };
  slab(0, lengthM, foot, plinthTop, 0.14, trim);
  slab(0, lengthM, top - 0.55, top + 0.15, 0.34, trim);
  const bays = Math.max(1, Math.round(lengthM / bayM));
  for (let bay = 0; bay <= bays; bay++) {
    const pier = Math.min(lengthM - 0.45, Math.max(0.45, (lengthM * bay) / bays));
    slab(pier - 0.45, pier + 0.45, plinthTop, top - 0.55, 0.22, hex);
    if (bay === bays) continue;
    const middle = (lengthM * (bay + 0.5)) / bays;
    const arch = (widerM: number, outM: number) =>
      archOutline(window.halfM + widerM, window.sill - widerM).map(([along, y]) => at(middle + along, y, outM));
    const inside = at(middle, 4, -9);
    stone.flaecheAussen(arch(window.frameM, 0.05), null, trim, inside);
    glass.flaecheAussen(arch(0, 0.08), null, window.hex, inside);
  }
}

function archOutline(half: number, sill: number): [along: number, y: number][] {
  const round = Array.from({ length: 9 }, (_, k): [number, number] => [
    half * Math.cos((k * Math.PI) / 8),
    window.spring + half * Math.sin((k * Math.PI) / 8),
  ]);
  return [[-half, sill], [half, sill], ...round];
}
