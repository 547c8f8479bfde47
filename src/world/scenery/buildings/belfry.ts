import { ringCorners } from "../../mesh/solids";
import { type Frame, inFrame } from "./facets";
import { houseColours as colours } from "./houseColours";
import type { HouseParts } from "./houseParts";
import type { HousePlan } from "./housePlan";

const wideM = 1.7;
const highM = 3;
const spireM = 3.2;
const behindFrontM = 1.7;

/** A small tower that rides on the ridge, for a bell. */
export function addBelfry({ walls, roofs, trim, panes }: HouseParts, frame: Frame, { house: { d, h }, roofM }: HousePlan): void {
  const ridge = inFrame(frame, 0, h + 0.2 + roofM, d / 2 - behindFrontM);
  walls.box(inFrame(ridge, 0, highM / 2 - 1, 0), wideM, highM, wideM, colours.frame, ["-y", "+y"]);
  const corners = ringCorners(0, 0, highM - 1, wideM * 0.95, 4);
  corners.forEach((corner, i) => roofs.add(ridge, [[0, highM - 1 + spireM, 0], corners[(i + 1) % 4], corner], colours.spire));
  trim.box(inFrame(ridge, 0, highM - 0.6 + spireM, 0), 0.07, 0.9, 0.07, colours.spireRod);
  for (let side = 0; side < 4; side++) {
    panes.add(inFrame(inFrame(ridge, 0, highM - 1.75, 0, side * Math.PI / 2), 0, 0, wideM / 2 + 0.02), [[-0.4, -0.5, 0], [0.4, -0.5, 0], [0.4, 0.5, 0], [-0.4, 0.5, 0]], colours.glass, 0.3, { isMirror: true });
  }
}
