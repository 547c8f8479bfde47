import { type Frame, inFrame } from "./facets";
import { houseColours as colours } from "./houseColours";
import type { Wing } from "./houseOpenings";
import type { HouseParts } from "./houseParts";
import type { HousePlan } from "./housePlan";
import { addSmallRoof, steepness } from "./houseRoof";
import { addFrame } from "./houseTimber";
import { baseM, plinth, stain } from "./houseWalls";

const quarter = Math.PI / 2;

export function addWing(
  parts: HouseParts,
  frame: Frame,
  { house: { w, h }, dress, roofM, roof, coat: { below, above, splitM, tone }, openings }: HousePlan,
  { side, z, halfM: x, outM }: Wing,
  plinthM: number,
): void {
  const { walls, trim } = parts;
  const front = inFrame(frame, side * (w / 2 + outM), 0, z, side * quarter);
  const top = h + 0.2;
  const gableM = Math.min(0.85 * x, 0.7 * roofM);
  walls.box(
    inFrame(front, 0, 0.25 - plinthM / 2, -outM / 2),
    2 * x + 0.2,
    plinthM,
    outM + 0.2,
    colours.plinth,
    ["-y", "-z"],
    { surface: "stones" },
  );
  const split = Math.min(splitM, top);
  for (const { from, to, wall, low, high } of [
    { from: 0.2, to: baseM, wall: plinth, low: stain(0.2), high: 0.9 },
    { from: baseM, to: split, wall: below, low: 0.85 * tone, high: tone },
    { from: split, to: top, wall: above, low: tone, high: tone },
  ]) {
    if (to < from + 0.01) continue;
    const light = [low, low, high, high];
    walls.add(
      front,
      [
        [-x, from, 0],
        [x, from, 0],
        [x, to, 0],
        [-x, to, 0],
      ],
      wall.colour,
      light,
      wall,
    );
    walls.add(
      front,
      [
        [x, from, 0],
        [x, from, -outM],
        [x, to, -outM],
        [x, to, 0],
      ],
      wall.colour,
      light,
      wall,
    );
    walls.add(
      front,
      [
        [-x, from, -outM],
        [-x, from, 0],
        [-x, to, 0],
        [-x, to, -outM],
      ],
      wall.colour,
      light,
      wall,
    );
  }
  const gable = split < top ? above : below;
  walls.add(
    front,
    [
      [-x, top, 0],
      [x, top, 0],
      [0, top + gableM, 0],
    ],
    gable.colour,
    [tone, tone, 0.7 * tone],
    gable,
  );
  for (const left of [-x, x - 0.22])
    trim.add(
      front,
      [
        [left, 0.2, 0.03],
        [left + 0.22, 0.2, 0.03],
        [left + 0.22, top, 0.03],
        [left, top, 0.03],
      ],
      roof.board,
    );
  const slope = steepness(w, roofM);
  const foot = top + roofM - slope * (w / 2 + outM);
  addSmallRoof(parts, inFrame(front, 0, foot, 0), { halfM: x, highM: top - foot, gableM }, slope, roof);
  if (dress.beams)
    addFrame(
      trim,
      front,
      x,
      h,
      openings
        .filter((opening) => opening.wall % 2 === 1 && opening.outM > w / 2)
        .map((opening) => ({ ...opening, x: 0 })),
      dress.beams,
    );
}
