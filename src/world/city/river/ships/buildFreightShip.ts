import { seededRandom } from "../../../../core/random";
import type { FacetMeshBuilder } from "../../mesh/facetMeshBuilder";
import type { FacetModel } from "../../mesh/facetModel";
import { containerColours, drawCargo, stackCargo } from "./cargo";
import { loftHull, type ShipStation } from "./loftHull";
import {
  flagStaff,
  glazedDeckHouse,
  mirrored,
  railingAlong,
  reshape,
  shipBuildersFor,
  shipModel,
  type ShipOptions,
} from "./shipParts";

const white = 0xeeeeea;
const hullGrey = 0x23282e;
const rail = 0xd8d6cf;

const fineX = 51;
const stations: readonly ShipStation[] = [
  { x: -55.5, hb: 5.4, hbB: 4.4, kiel: -1.3, deck: 2.1 },
  { x: -53, hb: 5.7, hbB: 5.2, kiel: -2.6, deck: 2 },
  { x: -47, hb: 5.72, hbB: 5.5, kiel: -2.8, deck: 1.85 },
  { x: 46, hb: 5.72, hbB: 5.5, kiel: -2.8, deck: 1.85 },
  { x: fineX, hb: 5.6, hbB: 4.8, kiel: -2.6, deck: 2 },
  { x: 53.8, hb: 5.1, hbB: 3.2, kiel: -1.6, deck: 2.25 },
  { x: 55.2, hb: 4.4, hbB: 1.8, kiel: -0.2, deck: 2.45 },
  { x: 55.7, hb: 3.6, hbB: 1, kiel: 1, deck: 2.55 },
];

const cabin = mirrored([
  [-54.6, 4.9],
  [-45.5, 4.9],
]);
const wheelhouse = mirrored([
  [-52.6, 2.9],
  [-47.4, 2.9],
  [-46.6, 2.2],
]);
const open = { ohneUnten: true };

/** A long ship full of containers, with its wheelhouse on a column behind them. */
export function buildFreightShip({ detail, mats, seed }: ShipOptions): FacetModel {
  const detailed = detail === "high";
  const random = seededRandom(seed);
  const builders = shipBuildersFor(detail);
  const { hull, glass, rails } = builders;
  loftHull(
    hull,
    stations.filter(({ x }) => detailed || x !== fineX),
    {
      seite: hullGrey,
      streifen: 0x8e2f27,
      unten: 0x5a2a24,
      deck: 0x7a3a2e,
      schanz: detailed ? 0.45 : 0,
      schanzFarbe: hullGrey,
    },
  );
  hull.box(-43.5, 1.7, -5, 44.5, 2.9, 5, 0x3d4a52, { ...open, top: 0x45535c });
  stackCargo(hull, drawCargo(random), detailed);
  foredeck(hull);
  afterCastle(hull, glass, detailed);
  parkCar(hull, glass, containerColours[Math.floor(random() * 6)], detailed);
  if (detailed) {
    for (const z of [-4.95, 4.95])
      railingAlong(
        rails,
        [
          [-54.5, 4.6, z],
          [-45.6, 4.6, z],
        ],
        1.4,
        rail,
        detailed,
        0.9,
      );
    flagStaff(hull, -55.3, 2.1, 0);
  }
  return shipModel("frachtschiff", builders, mats);
}

function foredeck(hull: FacetMeshBuilder): void {
  hull.box(47.5, 1.9, -1.6, 49.5, 2.7, 1.6, 0x4b5258, open);
  hull.balken([52.5, 2.2, 0], [52.5, 7.5, 0], 0.18, 0.18, rail, { ohneEnden: true });
  hull.box(52.35, 7.5, -0.15, 52.65, 7.8, 0.15, 0xf2efe0);
  for (const side of [-1, 1])
    for (const [x, z] of [
      [50.5, 4.6],
      [-46, 4.8],
    ])
      hull.ring(x, side * z, 1.9, 2.5, 0.22, 0.22, 6, 0x2a2d30, open);
}

function afterCastle(hull: FacetMeshBuilder, glass: FacetMeshBuilder, detailed: boolean): void {
  glazedDeckHouse(hull, glass, cabin, [1.9, 2.7, 3.6, 4.4], white, 1.6, detailed);
  hull.prisma(
    reshape(cabin, (x) => (x > -50 ? x + 0.3 : x - 0.3), 1.04),
    4.4,
    4.6,
    0xd5d3cc,
    { top: 0x7e8a86 },
  );
  hull.box(-50.6, 4.6, -0.6, -49.4, 8.1, 0.6, 0x3a4046, open);
  hull.prisma(wheelhouse, 8.1, 8.8, white);
  glass.prisma(
    reshape(wheelhouse, (x) => x, 0.99),
    8.8,
    10,
    0x26333e,
    open,
  );
  hull.prisma(
    reshape(wheelhouse, (x) => (x > -50 ? x + 0.4 : x - 0.2), 1.12),
    10,
    10.3,
    white,
  );
  hull.balken([-51.5, 10.3, 0], [-51.5, 11.8, 0], 0.12, 0.12, rail, { ohneEnden: true });
  hull.box(-52.4, 11.5, -0.07, -50.6, 11.6, 0.07, 0x30353a);
}

/** The skipper's car, on the roof of the cabin. */
function parkCar(hull: FacetMeshBuilder, glass: FacetMeshBuilder, hex: number, detailed: boolean): void {
  hull.box(-54.2, 4.6, 1.4, -50, 5.35, 3.2, hex, open);
  hull.box(-53.4, 5.35, 1.55, -51.2, 5.95, 3.05, hex, open);
  if (detailed) glass.box(-53.35, 5.36, 1.5, -51.25, 5.85, 3.1, 0x2a3540, open);
}
