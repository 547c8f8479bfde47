import type { VillageHouse } from "../../records";
import { type Facets, type Frame, inFrame } from "./facets";
import { houseColours as colours } from "./houseColours";
import { addSmallRoof, type Cover, steepness } from "./houseRoof";
import type { Wall } from "./houseWalls";

interface Sheets { walls: Facets; roofs: Facets; trim: Facets }

/** What stands out of a side of a house, from the ground to a gable of its own. */
export interface Wing { side: 1 | -1; /** Its middle, from that of the house to the front. */ z: number; halfM: number; outM: number }

const quarter = Math.PI / 2;

/** A part of a wall, from one height to another, and how bright it is there. */
export interface WallBand { from: number; to: number; wall: Wall; low: number; high: number }

/** `bands`: of its walls, from below. */
export function addWing(sheets: Sheets, frame: Frame, { w, h }: VillageHouse, roofM: number, { side, z, halfM: x, outM }: Wing, plinthM: number, bands: readonly WallBand[], roof: Cover, board: number): void {
  const { walls, trim } = sheets;
  const front = inFrame(frame, side * (w / 2 + outM), 0, z, side * quarter);
  const top = h + 0.2;
  const gableM = Math.min(0.85 * x, 0.7 * roofM);
  walls.box(inFrame(front, 0, 0.25 - plinthM / 2, -outM / 2), 2 * x + 0.2, plinthM, outM + 0.2, colours.plinth, ["-y", "-z"]);
  for (const { from, to, wall, low, high } of bands) {
    const light = [low, low, high, high];
    walls.add(front, [[-x, from, 0], [x, from, 0], [x, to, 0], [-x, to, 0]], wall.colour, light, wall);
    walls.add(front, [[x, from, 0], [x, from, -outM], [x, to, -outM], [x, to, 0]], wall.colour, light, wall);
    walls.add(front, [[-x, from, -outM], [-x, from, 0], [-x, to, 0], [-x, to, -outM]], wall.colour, light, wall);
  }
  const { wall, high } = bands.at(-1)!;
  walls.add(front, [[-x, top, 0], [x, top, 0], [0, top + gableM, 0]], wall.colour, [high, high, 0.7 * high], wall);
  for (const left of [-x, x - 0.22]) trim.add(front, [[left, 0.2, 0.03], [left + 0.22, 0.2, 0.03], [left + 0.22, top, 0.03], [left, top, 0.03]], board);
  const slope = steepness(w, roofM);
  const foot = top + roofM - slope * (w / 2 + outM);
  addSmallRoof(sheets, inFrame(front, 0, foot, 0), { halfM: x, highM: top - foot, gableM }, slope, roof, board);
}
