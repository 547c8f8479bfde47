import { hash3 } from "../../../../core/random";
import type { Point } from "../../../mesh/polygons";
import { type FacetMeshBuilder, outwardFace } from "../../mesh/facetMeshBuilder";
import type { FacetModel } from "../../mesh/facetModel";
import { clothesColours } from "../clothesColours";
import { type HullColours, loftHull, type ShipStation } from "./loftHull";
import { passenger } from "./passenger";
import {
  flagStaff,
  glazedDeckHouse,
  mirrored,
  railingAlong,
  reshape,
  shipBuildersFor,
  type ShipMeshBuilders,
  shipModel,
  type ShipOptions,
} from "./shipParts";

const white = 0xf3f3f0;
const blue = 0x1f3a66;
const planks = 0x9aa39b;
const colours: HullColours = { seite: white, streifen: blue, unten: 0x8a2e26, deck: planks, schanz: 0 };

const fineX = 19;
const stations: readonly ShipStation[] = [
  { x: -32, hb: 4.6, hbB: 3.4, kiel: -0.7, deck: 1.55 },
  { x: -30, hb: 5, hbB: 4.2, kiel: -1.35, deck: 1.5 },
  { x: -25, hb: 5.2, hbB: 4.6, kiel: -1.6, deck: 1.45 },
  { x: 12, hb: 5.2, hbB: 4.6, kiel: -1.6, deck: 1.45 },
  { x: fineX, hb: 5, hbB: 3.8, kiel: -1.6, deck: 1.5 },
  { x: 25, hb: 4.1, hbB: 2.3, kiel: -1.45, deck: 1.65 },
  { x: 29, hb: 2.6, hbB: 0.8, kiel: -1.1, deck: 1.85 },
  { x: 31.4, hb: 1, hbB: 0.15, kiel: -0.5, deck: 2 },
  { x: 32.2, hb: 0.12, hbB: 0.05, kiel: 0.4, deck: 2.1 },
];

const saloon = mirrored([
  [-25, 4.65],
  [14, 4.65],
  [17.5, 3],
]);
const sunDeck = mirrored([
  [-29.5, 4.95],
  [14.5, 4.95],
  [18.2, 3.1],
]);
const upperSaloon = mirrored([
  [-17, 4.3],
  [6, 4.3],
  [9.5, 2.9],
]);
const upperDeck = mirrored([
  [-17.4, 4.55],
  [6.3, 4.55],
  [10, 3.05],
]);
const wheelhouse = mirrored([
  [3.2, 2.3],
  [7.2, 2.3],
  [8.3, 1.4],
]);
const open = { ohneUnten: true };

/** A white ship with two glazed decks and a third in the sun. */
export function buildExcursionShip({ detail, mats }: Omit<ShipOptions, "seed">): FacetModel {
  const builders = shipBuildersFor(detail);
  addExcursionShip(builders, detail === "high");
  return shipModel("ausflugsschiff", builders, mats);
}

/** Adds the ship in the frame of these builders, so that several can lie side by side in one model. */
export function addExcursionShip({ hull, glass, rails }: ShipMeshBuilders, detailed: boolean): void {
  const ribs = stations.filter(({ x }) => detailed || x !== fineX);
  loftHull(hull, ribs, colours);
  decks(hull, glass, detailed);
  bridge(hull, glass);
  railings(rails, ribs, detailed);
  if (detailed) furnish(hull, ribs);
}

function decks(hull: FacetMeshBuilder, glass: FacetMeshBuilder, detailed: boolean): void {
  glazedDeckHouse(hull, glass, saloon, [1.4, 2.1, 3.65, 4], white, 1.8, detailed);
  hull.prisma(sunDeck, 4, 4.25, white, { top: planks });
  for (const x of [-29, -27])
    for (const z of [-4.6, 4.6]) hull.box(x - 0.08, 1.45, z - 0.08, x + 0.08, 4, z + 0.08, white);
  glazedDeckHouse(hull, glass, upperSaloon, [4.25, 4.85, 6.25, 6.6], white, 1.8, detailed);
  hull.prisma(upperDeck, 6.6, 6.8, white, { top: planks });
}

function bridge(hull: FacetMeshBuilder, glass: FacetMeshBuilder): void {
  hull.prisma(wheelhouse, 6.8, 7.55, white, open);
  glass.prisma(
    reshape(wheelhouse, (x) => x, 0.99),
    7.55,
    8.65,
    0x26333e,
    open,
  );
  hull.prisma(
    reshape(wheelhouse, (x) => (x > 5 ? x + 0.35 : x - 0.2), 1.15),
    8.65,
    8.95,
    white,
  );
  hull.balken([4.2, 8.95, 0], [4.2, 10.6, 0], 0.14, 0.14, white, { ohneEnden: true });
  hull.box(3.3, 10.2, -0.08, 5.1, 10.3, 0.08, 0x30353a);
  // The funnel is pointed ahead and has a blue band.
  hull.prisma(
    [
      [-14.6, -0.7],
      [-12.6, -0.7],
      [-12.2, 0],
      [-12.6, 0.7],
      [-14.6, 0.7],
    ],
    6.8,
    8.4,
    white,
  );
  hull.prisma(
    [
      [-14.65, -0.72],
      [-12.55, -0.72],
      [-12.15, 0],
      [-12.55, 0.72],
      [-14.65, 0.72],
    ],
    7.7,
    8.05,
    blue,
  );
}

function railings(rails: FacetMeshBuilder, ribs: readonly ShipStation[], detailed: boolean): void {
  const rail = (points: readonly Point[], plainM: number) =>
    railingAlong(rails, points, detailed ? 1.2 : plainM, white, detailed);
  const bow = ribs.filter(({ x }) => x >= 17).map(({ x, deck, hb }): Point => [x, deck, 0.1 - hb]);
  rail([...bow, ...bow.map(([x, y, z]): Point => [x, y, -z]).reverse()], 4);
  rail(
    [
      [-17, 4.25, -4.85],
      [-29.4, 4.25, -4.85],
      [-29.4, 4.25, 4.85],
      [-17, 4.25, 4.85],
    ],
    4,
  );
  rail(
    [
      [-17.3, 6.8, -4.45],
      [6.3, 6.8, -4.45],
      [9.9, 6.8, -3],
      [9.9, 6.8, 3],
      [6.3, 6.8, 4.45],
      [-17.3, 6.8, 4.45],
      [-17.3, 6.8, -4.45],
    ],
    5,
  );
  rail(
    [
      [-32, 1.55, -4.4],
      [-32, 1.55, 4.4],
    ],
    4,
  );
}

/** Adds details that only show from near by. */
function furnish(hull: FacetMeshBuilder, ribs: readonly ShipStation[]): void {
  for (const side of [-1, 1]) {
    for (let i = 2; i < ribs.length && ribs[i].x <= fineX; i++) {
      const [aft, fore] = [ribs[i - 1], ribs[i]].map(({ x, hb }) => [x, side * (hb + 0.01)] as const);
      const band = ([x, z]: readonly [number, number], y: number): Point => [x, y, z];
      outwardFace(hull, [band(aft, 0.95), band(fore, 0.95), band(fore, 1.15), band(aft, 1.15)], blue, [0, 1, 0]);
    }
    for (const x of [-23.6, 10]) lifeRing(hull, x, 2.7, side * 4.74);
    hull.box(28.6, 1, side * 2.85 - 0.12, 29.4, 1.5, side * 2.85 + 0.12, 0x2a2c2e);
  }
  for (const x of [-15.5, -12.3, -9.1, -5.9, -2.7, 0.5]) for (const z of [-3.2, 0.3]) bench(hull, x, z);
  flagStaff(hull, -31.6, 1.55, 0);
}

/** A bench on the upper deck. Half of the seats are taken. */
function bench(hull: FacetMeshBuilder, x: number, z: number): void {
  hull.box(x, 6.8, z, x + 2.2, 7.25, z + 0.55, 0x2f5a8a, open);
  for (let seat = 0; seat < 4; seat++) {
    const chance = hash3(Math.round(10 * x), Math.round(10 * z), seat);
    if (chance < 0.5)
      passenger(
        hull,
        x + 0.3 + 0.53 * seat,
        7.25,
        z + 0.27,
        clothesColours[Math.floor(2 * chance * clothesColours.length)],
      );
  }
}

/** A life ring on a wall along the ship. */
function lifeRing(hull: FacetMeshBuilder, x: number, y: number, z: number): void {
  for (const [radius, hex, outM] of [
    [0.38, 0xe85c22, 0],
    [0.2, white, 0.01],
  ]) {
    const corners = Array.from({ length: 8 }, (_, k): Point => [
      x + radius * Math.cos((k * Math.PI) / 4),
      y + radius * Math.sin((k * Math.PI) / 4),
      z + Math.sign(z) * outM,
    ]);
    outwardFace(hull, corners, hex, [x, y, 0]);
  }
}
