import type { Point } from "../../../mesh/polygons";
import type { FacetMeshBuilder } from "../../mesh/facetMeshBuilder";
import { railwayBand, trackPairOffsets } from "../../sites/railway";
import { hallWall } from "./hallWall";

/** Heights count from the rails. */
export interface PortalBlock {
  /** Front and back, along the bridge's axis. */
  face: number;
  back: number;
  base: number;
  top: number;
  colour: number;
  mouth: number;
}

export interface PortalBuilders {
  stone: FacetMeshBuilder;
  ribs: FacetMeshBuilder;
  glass: FacetMeshBuilder;
}

const [left, right] = railwayBand;
const middleZ = (left + right) / 2;
const halfPortalM = 4.1;
const wallM = 1.6;
/** Metres from the wall to the dark surface behind its openings. */
const mouthM = 0.4;
/** Heights from which an opening gets narrower, each with the metres that are closed on either side: a stepped arch. */
const archSteps = [
  [7, 0.82],
  [7.8, 2.05],
  [8.5, halfPortalM],
] as const;
const open = { ohneUnten: true };
const roofGrey = 0x4b4f55;
const glassBlue = 0x6f8590;
const steelGrey = 0x39403f;

/** A hall of stone with a glass roof, out of whose three gates the trains come. */
export function buildPortalBlock(
  { stone, ribs, glass }: PortalBuilders,
  { face, back, base, top, colour, mouth }: PortalBlock,
): void {
  const inward = Math.sign(back - face);
  const across = (x0: number, x1: number, y0: number, z0: number, y1: number, z1: number, hex: number) =>
    stone.box(Math.min(x0, x1), y0, z0, Math.max(x0, x1), y1, z1, hex, { ohneUnten: y0 === base });
  const inner = face + wallM * inward;
  const dark = inner + mouthM * inward;
  const bodyFrom = dark + 0.02 * inward;
  across(bodyFrom, back, base, left, top, right, colour);

  const hall = { top, foot: base };
  hallWall(stone, glass, { from: [bodyFrom, left], to: [back, left], out: [0, -1], ...hall }, colour);
  hallWall(stone, glass, { from: [bodyFrom, right], to: [back, right], out: [0, 1], ...hall }, colour);
  hallWall(stone, glass, { from: [back, left], to: [back, right], out: [inward, 0], ...hall }, colour);

  const wall = (y0: number, z0: number, y1: number, z1: number) => across(face, bodyFrom, y0, z0, y1, z1, colour);
  const edges = [6.8, ...trackPairOffsets.flatMap((z) => [z - halfPortalM, z + halfPortalM]), 40.3];
  for (let i = 0; i < edges.length; i += 2) wall(base, edges[i], top + 1, edges[i + 1]);
  for (const z of trackPairOffsets) {
    archSteps.forEach(([y, closedM], step) => {
      const toY = archSteps[step + 1]?.[0] ?? top + 1;
      wall(y, z - halfPortalM, toY, z - halfPortalM + closedM);
      wall(y, z + halfPortalM - closedM, toY, z + halfPortalM);
    });
    const corner = (y: number, aside: number): Point => [dark, y, z + aside];
    stone.flaecheAussen(
      [corner(base, -halfPortalM), corner(base, halfPortalM), corner(8.5, halfPortalM), corner(8.5, -halfPortalM)],
      null,
      mouth,
      [back, 0, z],
    );
  }

  const outer = face - 0.4 * inward;
  across(outer, inner + 0.4 * inward, top + 1, 6.8, top + 1.8, 40.4, 0x6f665a);
  for (let z = left; z < 40; z += 3.2) across(face, inner, top + 1.8, z, top + 2.8, z + 1.4, colour);
  for (const z of [7.8, 39.4]) {
    across(face - 0.6 * inward, inner + 0.6 * inward, base, z - 1.2, top + 6, z + 1.2, colour);
    stone.ring((face + inner) / 2, z, top + 6, top + 9, 1.9, 0, 4, roofGrey, { ...open, rot: Math.PI / 4 });
  }
  barrelRoof(
    ribs,
    glass,
    [Math.min(face, back) + (inward > 0 ? 2 : 0.5), Math.max(face, back) - (inward > 0 ? 0.5 : 2)],
    top + 0.2,
  );
}

/** A flattened half round of glass with steel ribs. */
function barrelRoof(
  ribs: FacetMeshBuilder,
  glass: FacetMeshBuilder,
  [from, to]: readonly [number, number],
  y: number,
): void {
  const half = (right - left) / 2;
  const profile = Array.from({ length: 7 }, (_, k) => [
    middleZ - half * Math.cos((k * Math.PI) / 6),
    y + half * 0.42 * Math.sin((k * Math.PI) / 6),
  ]);
  const below: Point = [(from + to) / 2, y - 8, middleZ];
  for (const x of [from, to])
    glass.flaecheAussen(
      profile.map(([z, height]): Point => [x, height, z]),
      null,
      glassBlue,
      below,
    );
  for (let k = 1; k < profile.length; k++) {
    const [[z0, y0], [z1, y1]] = [profile[k - 1], profile[k]];
    glass.flaecheAussen(
      [
        [from, y0, z0],
        [to, y0, z0],
        [to, y1, z1],
        [from, y1, z1],
      ],
      null,
      glassBlue,
      below,
    );
    for (const x of [from, to])
      if (k < profile.length - 1) ribs.balken([x, y, z1], [x, y1, z1], 0.18, 0.18, steelGrey, { ohneEnden: true });
    for (let rib = 0; rib < 6; rib++) {
      const x = from + ((to - from) * rib) / 5;
      ribs.balken([x, y0 + 0.1, z0], [x, y1 + 0.1, z1], 0.3, 0.3, steelGrey, { ohneEnden: true });
    }
  }
}
