import type { Point } from "../../../mesh/polygons";
import type { FacetMeshBuilder } from "../../mesh/facetMeshBuilder";
import type { LandingStage } from "./landingStages";
import type { Pose } from "./planFrankenwerft";

/** Builders by the material that their parts are drawn with. In low graphics, `fine` is the same builder as `solid`. */
export interface PromenadeBuilders {
  solid: FacetMeshBuilder;
  /** Takes thin things, like rails and posts. */
  fine: FacetMeshBuilder;
  /** Windows and lamps, which glow at night. */
  glass: FacetMeshBuilder;
}

const rail = 0x2f3437;
const bargeBlue = 0x24436e;
const wood = 0x8a6a4a;
const open = { ohneUnten: true };
const noEnds = { ohneEnden: true };

/** A bench. Somebody who sits on it looks along z. */
export function promenadeBench(solid: FacetMeshBuilder, { x, y, z, yaw }: Pose): void {
  solid.rahmen(x, y, z, yaw);
  solid.box(-1, 0.42, -0.25, 1, 0.48, 0.25, wood);
  solid.box(-1, 0.48, -0.34, 1, 0.9, -0.27, wood);
  for (const side of [-0.8, 0.8]) solid.box(side - 0.05, 0, -0.3, side + 0.05, 0.42, 0.25, 0x33373a, open);
}

/** A kiosk that sells tickets, with its counter towards the river. */
export function ticketKiosk({ solid, glass }: PromenadeBuilders, { x, y, z, yaw }: Pose): void {
  solid.rahmen(x, y, z, yaw);
  glass.rahmen(x, y, z, yaw);
  solid.box(-1.6, 0, -1.3, 1.6, 2.6, 1.3, 0xe9e6df, open);
  solid.box(-2.1, 2.6, -1.8, 2.1, 2.85, 1.9, bargeBlue);
  solid.box(-1.7, 0.95, 1.3, 1.7, 1.05, 1.6, 0xb8b2a6);
  glass.flaeche(
    [
      [-1.3, 1.1, 1.31],
      [1.3, 1.1, 1.31],
      [1.3, 2.3, 1.31],
      [-1.3, 2.3, 1.31],
    ],
    0x2a3440,
  );
  // The kiosk as the road sees it: plinth, door and timetable.
  solid.box(-1.64, 0, -1.34, 1.64, 0.3, 1.34, 0x8b8578, open);
  solid.box(-1.64, 2.2, -1.34, 1.64, 2.45, 1.34, bargeBlue, open);
  solid.box(-1.2, 0.02, -1.35, -0.35, 2.1, -1.3, 0x5b6e86, open);
  solid.box(0.1, 0.8, -1.36, 1.3, 2, -1.3, 0x3a4450, open);
  solid.box(0.16, 0.86, -1.37, 1.24, 1.94, -1.3, 0xf1eedf, open);
}

const deckY = 0.85;
const railY = 1.95;
const landZ = -2.9;
/** Half the width of the opening for the gangway. */
const openM = 3;

/** A pontoon that floats beside the bank, along x, with the ship on its other side. */
export function pontoon(
  { solid, fine, glass }: PromenadeBuilders,
  { ponton: { x, z }, wasser, dx, dz }: LandingStage,
): void {
  const yaw = Math.atan2(-dz, dx);
  for (const builder of [solid, fine, glass]) builder.rahmen(x, wasser, z, yaw);
  solid.box(-20, -0.7, -3, 20, 0.75, 3, 0x30353a);
  solid.box(-20, 0.75, -3, 20, deckY, 3, 0x7a746a);
  solid.box(-20.05, 0.2, -3.05, 20.05, 0.35, 3.05, 0x8d2a22);
  for (const post of [-6, 6])
    for (const side of [-1.8, 1.8])
      solid.box(post - 0.08, deckY, side - 0.08, post + 0.08, 3.4, side + 0.08, 0xe8e8e4, open);
  solid.box(-7, 3.4, -2.4, 7, 3.65, 2.4, bargeBlue);

  const bar = (a: Point, b: Point) => fine.balken(a, b, 0.06, 0.06, rail);
  bar([-20, railY, landZ], [-openM, railY, landZ]);
  bar([openM, railY, landZ], [20, railY, landZ]);
  for (const end of [-20, 20]) bar([end, railY, landZ], [end, railY, 2.9]);
  for (let post = -20; post <= 20; post += 2.5)
    if (Math.abs(post) >= openM)
      fine.box(post - 0.03, deckY, landZ - 0.03, post + 0.03, railY, landZ + 0.03, rail, open);
  for (const lamp of [-16, -8, 8, 16]) {
    fine.box(lamp - 0.05, deckY, -2.8, lamp + 0.05, 3.2, -2.7, rail, open);
    glass.box(lamp - 0.18, 3.2, -2.93, lamp + 0.18, 3.55, -2.57, 0xf4ead0);
  }
}

/** The gangway from the path at the water down to the pontoon. */
export function gangway(
  { solid, fine }: PromenadeBuilders,
  { steg, ponton, wasser, nx, nz, dx, dz }: LandingStage,
): void {
  solid.rahmen(0, 0, 0);
  fine.rahmen(0, 0, 0);
  const land = (aside: number, above: number): Point => [steg.x + dx * aside, steg.y + above, steg.z + dz * aside];
  const deck = (aside: number, above: number): Point => [
    ponton.x - nx * 3 + dx * aside,
    wasser + above,
    ponton.z - nz * 3 + dz * aside,
  ];
  const half = 1.1;
  solid.flaecheAussen([land(-half, 0.05), land(half, 0.05), deck(half, deckY), deck(-half, deckY)], null, 0x6a655c, [
    steg.x,
    steg.y - 50,
    steg.z,
  ]);
  for (const side of [-half, half]) {
    fine.balken(land(side, 1.1), deck(side, 1.9), 0.06, 0.06, rail, noEnds);
    for (const [from, to] of [
      [land(side, 0), land(side, 1.1)],
      [deck(side, deckY), deck(side, 1.9)],
    ])
      fine.balken(from, to, 0.06, 0.06, rail, noEnds);
    solid.balken(land(side, -0.25), deck(side, 0.55), 0.12, 0.3, 0x3a3f42);
  }
}
