import type { Point } from "../../mesh/polygons";
import { ringCorners } from "../../mesh/solids";
import { type Facets, type Frame, inFrame } from "./facets";
import { houseColours as colours } from "./houseColours";
import type { HouseParts } from "./houseParts";
import type { HousePlan } from "./housePlan";

const wideM = 1.7;
const highM = 3;
const spireM = 3.2;
const behindFrontM = 1.7;
const louvres = 0x2C2824;

/** A small tower that rides on the ridge, for a bell, and a clock below it. */
export function addBelfry({ walls, roofs, trim }: HouseParts, frame: Frame, { house: { d, h }, roofM }: HousePlan): void {
  const ridge = inFrame(frame, 0, h + 0.2 + roofM, d / 2 - behindFrontM);
  walls.box(inFrame(ridge, 0, highM / 2 - 1, 0), wideM, highM, wideM, colours.frame, ["-y", "+y"]);
  addSpire(roofs, inFrame(ridge, 0, highM - 1, 0), wideM * 0.95, spireM);
  trim.box(inFrame(ridge, 0, highM - 0.6 + spireM, 0), 0.07, 0.9, 0.07, colours.spireRod);
  for (let side = 0; side < 4; side++) {
    const wall = inFrame(inFrame(ridge, 0, highM - 1.75, 0, side * Math.PI / 2), 0, 0, wideM / 2 + 0.02);
    trim.add(wall, [[-0.42, -0.45, 0], [0.42, -0.45, 0], [0.42, 0.4, 0], [0, 0.62, 0], [-0.42, 0.4, 0]], louvres);
  }
  // In the gable, below the bell.
  const clock = inFrame(frame, 0, h + 0.2 + 0.34 * roofM, d / 2 + 0.03);
  trim.add(clock, round(0.62, 0), colours.spire);
  trim.add(clock, round(0.52, 0.02), colours.clock);
  for (const [x, y] of [[0.3, 0.16], [-0.13, 0.34]]) trim.add(clock, [[0.03, -0.03, 0.04], [x + 0.02, y, 0.04], [x - 0.02, y, 0.04], [-0.03, 0.03, 0.04]], louvres);
}

const round = (radius: number, z: number): Point[] => Array.from({ length: 14 }, (_, i) => [radius * Math.cos(i * Math.PI / 7), radius * Math.sin(i * Math.PI / 7), z]);

/** On a square tower, whose corners lie within `radiusM`. */
export function addSpire(roofs: Facets, foot: Frame, radiusM: number, highM: number): void {
  const corners = ringCorners(0, 0, 0, radiusM, 4);
  corners.forEach((corner, i) => roofs.add(foot, [[0, highM, 0], corners[(i + 1) % 4], corner], colours.spire));
  // From the street, one looks under its eaves.
  roofs.add(foot, corners, colours.spire, 0.6);
}
