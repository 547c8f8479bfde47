import { seededRandom } from "../../../../core/random";
import type { Point } from "../../../mesh/polygons";
import type { FacetModel } from "../../mesh/facetModel";
import { loftHull, type ShipStation } from "./loftHull";
import { passenger } from "./passenger";
import { shipBuildersFor, shipModel, type ShipOptions } from "./shipParts";

const stripes = [0x1f4f8a, 0xb23a2e, 0x2f6e4a, 0x2a2d30];
const stations: readonly ShipStation[] = [
  { x: -3.8, hb: 1.22, hbB: 0.55, kiel: -0.4, deck: 0.75 },
  { x: -2.2, hb: 1.32, hbB: 0.35, kiel: -0.55, deck: 0.78 },
  { x: 1.2, hb: 1.28, hbB: 0.15, kiel: -0.55, deck: 0.85 },
  { x: 2.9, hb: 0.85, hbB: 0.05, kiel: -0.35, deck: 0.95 },
  { x: 3.8, hb: 0.06, hbB: 0.02, kiel: 0.25, deck: 1.05 },
];
/** Corners of the windscreen, which leans back. */
const windscreen: readonly Point[] = [
  [-0.3, 1.45, 1],
  [-0.9, 2.05, 0.95],
  [-0.2, 1.45, 1],
  [-0.8, 2.05, 0.95],
];
const open = { ohneUnten: true };

export function buildMotorBoat({ detail, mats, seed }: ShipOptions): FacetModel {
  const builders = shipBuildersFor(detail);
  const { hull: body, glass } = builders;
  const streifen = stripes[Math.floor(seededRandom(seed)() * stripes.length)];
  loftHull(body, stations, { seite: 0xf4f4f1, streifen, unten: 0xe4e4e0, deck: 0xc9bfa8, schanz: 0 });
  body.box(-3.4, 0.78, -1, -1.6, 1.15, 1, 0xe8e2d4, open);
  body.box(-0.2, 0.85, -1.05, 2.4, 1.45, 1.05, 0xf4f4f1, { ...open, top: 0xe9e9e4 });
  glass.hull(
    windscreen.flatMap(([x, y, z]): Point[] => [
      [x, y, -z],
      [x, y, z],
    ]),
    [
      [0, 1, 3, 2],
      [4, 5, 7, 6],
      [0, 2, 6, 4],
      [1, 3, 7, 5],
    ],
    0x5a6c78,
  );
  if (detail === "high") for (const z of [-0.9, 0.3]) body.box(-1.6, 0.8, z, -1, 1.35, z + 0.6, 0xe8e2d4, open);
  passenger(body, -1.25, 1.15, 0.6, 0xe0a030);
  body.box(-4.25, 0.1, -0.25, -3.8, 1.25, 0.25, 0x26292c, open);
  return shipModel("motorboot", builders, mats);
}
