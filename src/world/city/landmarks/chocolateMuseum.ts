import type { Group, LOD } from "three";
import type { Steps } from "../../../core/steps";
import type { Point } from "../../mesh/polygons";
import { ModernCell } from "../atlas/modernCells";
import { AtlasMeshBuilder, type GroundPoint, modernCellSpec } from "../mesh/atlasMeshBuilder";
import { builderMesh, type DetailLevel, namedGroup, twoLevelLod } from "../mesh/atlasMeshes";
import { museumPaving } from "../sites/sightPaving";
import { apron } from "./apron";
import { museumWarehouse } from "./museumWarehouse";
import { slopedWallBand } from "./slopedWallBand";
import { gravel, paint, panels } from "./surfaces";

const metal = 0xd2d6d9;
const glass = 0xffffff;
const rib = 0x8e979d;

/** The glass ship: its walls lean outwards from the quay up to the deck. */
const hullFootM = 0.08;
const hullTopM = 17.5;
const hullFoot: readonly GroundPoint[] = [
  [20, -16],
  [36, -16],
  [60, 0],
  [36, 16],
  [20, 16],
];
const hullTop: readonly GroundPoint[] = [
  [20, -17.5],
  [37, -17.5],
  [64, 0],
  [37, 17.5],
  [20, 17.5],
];
const hullRoof: readonly GroundPoint[] = [
  [19.5, -18.2],
  [37.2, -18.2],
  [65.5, 0],
  [37.2, 18.2],
  [19.5, 18.2],
];

export interface ChocolateMuseumOptions {
  /** Whether to build the paving around it. */
  platz?: boolean;
  /** Whether to build the old brick warehouse behind it. */
  altbau?: boolean;
}

/** The chocolate museum: a ship of glass whose bow looks towards +x. */
export function chocolateMuseum({
  dist = 500,
  ...options
}: ChocolateMuseumOptions & { dist?: number } = {}): Steps<LOD> {
  return twoLevelLod("city-schokomuseum", (detail) => buildChocolateMuseum(detail, options), dist);
}

export function* buildChocolateMuseum(
  detail: DetailLevel,
  { platz = true, altbau = true }: ChocolateMuseumOptions = {},
): Steps<Group> {
  const isHigh = detail === "high";
  const builder = new AtlasMeshBuilder(6100);
  // The paving is a quay as well: its sides go down to the river.
  if (platz) apron(builder, museumPaving, -7.5);
  slopedWallBand(builder, hullFoot, hullTop, hullFootM, hullTopM, glass, ModernCell.CURTAIN, 1.5, 3.5, true);
  const [[x, footZ], [, topZ]] = [hullFoot[0], hullTop[0]];
  builder.poly(
    [
      [x, hullFootM, footZ],
      [x, hullFootM, -footZ],
      [x, hullTopM, -topZ],
      [x, hullTopM, topZ],
    ],
    metal,
    panels,
    { inside: [40, 0, 0] },
  );
  builder.cap(hullRoof, 18.9, 0xa9aaa6, gravel);
  builder.cap(hullRoof, hullTopM, 0xa9aeb2, panels, false);
  builder.ringWalls(hullRoof, hullTopM, 18.9, metal, panels);
  mainBuilding(builder);
  if (isHigh) {
    hullBars(builder);
    bowDeck(builder);
  }
  if (altbau) museumWarehouse(builder, isHigh);
  yield;
  const name = `schokomuseum-${detail}`;
  return namedGroup(name, [builderMesh(name, builder)]);
}

function mainBuilding(builder: AtlasMeshBuilder): void {
  const [x0, x1, halfZ, heightM] = [-22, 20, 15, 15.5];
  builder.box(x0, 0, -halfZ, x1, heightM, halfZ, metal, panels, { top: gravel, topColor: 0x9e9b94 });
  for (const y of [4.2, 9.4]) {
    const ribbon = modernCellSpec(ModernCell.CURTAIN, 1.5, 3.1, [-20, y, 0]);
    for (const side of [-1, 1]) {
      const z = side * (halfZ + 0.06);
      builder.poly(
        [
          [-20, y, z],
          [18, y, z],
          [18, y + 3.1, z],
          [-20, y + 3.1, z],
        ],
        glass,
        ribbon,
        { inside: [0, y, 0] },
      );
    }
  }
  const [rimM, rimTop] = [0.6, heightM + 0.8];
  for (const side of [-1, 1]) {
    const [z0, z1] = side < 0 ? [-halfZ - rimM, -halfZ] : [halfZ, halfZ + rimM];
    builder.box(x0 - rimM, heightM, z0, x1, rimTop, z1, metal, panels, { skip: [] });
  }
  builder.box(x0 - rimM, heightM, -halfZ, x0, rimTop, halfZ, metal, panels, { skip: [] });
  const doors = modernCellSpec(ModernCell.CURTAIN, 2, 4.2, [-12, 0, 0]);
  const frontZ = halfZ + 0.08;
  builder.poly(
    [
      [-12, 0, frontZ],
      [4, 0, frontZ],
      [4, 4.2, frontZ],
      [-12, 4.2, frontZ],
    ],
    glass,
    doors,
  );
  builder.box(-14, 4.2, halfZ, 6, 4.5, halfZ + 5, metal, panels, { skip: [] });
}

/** Bars that hold the ship's glass, and the edges of its floors. */
function hullBars(builder: AtlasMeshBuilder): void {
  const lean = (
    [x, z]: GroundPoint,
    [topX, topZ]: GroundPoint,
    width: number,
    height: number,
    out: Point = [0, 0, 0],
  ) => {
    builder.beam(
      [x + out[0], hullFootM, z + out[2]],
      [topX + out[0], hullTopM, topZ + out[2]],
      width,
      height,
      rib,
      paint,
    );
  };
  hullFoot.forEach((foot, i) => lean(foot, hullTop[i], i === 2 ? 0.7 : 0.4, i === 2 ? 0.7 : 0.4));
  const between = ([ax, az]: GroundPoint, [bx, bz]: GroundPoint, share: number): GroundPoint => [
    ax + (bx - ax) * share,
    az + (bz - az) * share,
  ];
  for (const [from, to] of [
    [1, 2],
    [2, 3],
  ]) {
    const [dx, dz] = [hullFoot[to][0] - hullFoot[from][0], hullFoot[to][1] - hullFoot[from][1]];
    const lengthM = Math.hypot(dx, dz);
    const bars = Math.round(lengthM / 3);
    for (let k = 1; k < bars; k++) {
      lean(between(hullFoot[from], hullFoot[to], k / bars), between(hullTop[from], hullTop[to], k / bars), 0.18, 0.4, [
        (0.25 * dz) / lengthM,
        0,
        (-0.25 * dx) / lengthM,
      ]);
    }
  }
  for (const side of [-1, 1])
    for (let x = 23; x <= 35; x += 3) lean([x, 16 * side], [x, 17.5 * side], 0.18, 0.4, [0, 0, 0.1 * side]);
  for (const y of [5.8, 11.6]) {
    const share = (y - hullFootM) / (hullTopM - hullFootM);
    // The glass shows nothing behind it, so that the floors have to lie before it.
    const edge = hullFoot
      .map((foot, i): GroundPoint => between(foot, hullTop[i], share))
      .map(([x, z]): GroundPoint => [x + (z === 0 ? 0.3 : 0), z * 1.01]);
    builder.ringWalls(edge, y, y + 0.35, metal, paint, { open: true });
  }
}

function bowDeck(builder: AtlasMeshBuilder): void {
  builder.box(58, 0.08, -4, 68, 0.9, 4, 0xbab4a8, modernCellSpec(ModernCell.PFLASTER, 2));
  for (const z of [-3.9, 3.9]) {
    builder.beam([58, 1.9, z], [68, 1.9, z], 0.08, 0.08, rib, paint, true);
    for (let x = 58; x <= 68; x += 2) builder.beam([x, 0.9, z], [x, 1.9, z], 0.06, 0.06, rib, paint);
  }
}
