import type { Point } from "../../mesh/polygons";
import { ringCorners } from "../../mesh/solids";
import { type Facets, type Frame, inFrame } from "./facets";
import { houseColours as colours } from "./houseColours";
import type { HouseParts } from "./houseParts";
import type { HousePlan } from "./housePlan";

const halfM = 0.85;
/** Height from the house's ridge to the eaves of the belfry's spire. */
const highM = 2.2;
const spireM = 3.4;
const behindFrontM = 1.9;
const louvres = 0x2c2824;
/** Small roof around the belfry's foot, which keeps the rain out of the house's roof. */
const apron = { outM: 0.42, lowM: -0.1, topM: 0.34 };

/** Adds a small tower that rides on the ridge, for a bell, and a clock below it. */
export function addBelfry(
  { walls, roofs, trim }: HouseParts,
  frame: Frame,
  { house: { d, h }, roofM, roof, look }: HousePlan,
): void {
  const ridge = inFrame(frame, 0, h + 0.2 + roofM, d / 2 - behindFrontM);
  const outM = halfM + apron.outM;
  walls.box(
    inFrame(ridge, 0, apron.lowM - 0.75, 0),
    2 * outM - 0.24,
    1.5,
    2 * outM - 0.24,
    colours.frame,
    ["-y", "+y"],
    { surface: "boards" },
  );
  walls.box(inFrame(ridge, 0, highM / 2, 0), 2 * halfM, highM, 2 * halfM, colours.frame, ["-y", "+y"], {
    surface: "boards",
  });
  for (let side = 0; side < 4; side++) {
    const wall = inFrame(ridge, 0, 0, 0, (side * Math.PI) / 2);
    roofs.add(
      wall,
      [
        [-outM, apron.lowM, outM],
        [outM, apron.lowM, outM],
        [halfM, apron.topM, halfM],
        [-halfM, apron.topM, halfM],
      ],
      roof.colour,
      roof.brightness,
      { surface: "slates" },
    );
    trim.add(
      wall,
      [
        [-outM, apron.lowM - 0.1, outM],
        [outM, apron.lowM - 0.1, outM],
        [outM, apron.lowM, outM],
        [-outM, apron.lowM, outM],
      ],
      roof.board,
      0.8,
    );
    addSoundHole(trim, inFrame(wall, 0, 1.22, halfM), look.surround);
    for (const end of [-1, 1])
      trim.box(
        inFrame(wall, end * (halfM - 0.07), (apron.topM + highM) / 2, halfM + 0.01),
        0.16,
        highM - apron.topM,
        0.05,
        look.surround,
        ["-z", "-y", "+y"],
      );
    trim.box(inFrame(wall, 0, highM - 0.07, halfM + 0.05), 2 * halfM + 0.2, 0.14, 0.1, look.surround, ["-z", "+y"]);
  }
  addSpire(roofs, inFrame(ridge, 0, highM, 0), (halfM + 0.24) * Math.SQRT2, spireM);
  trim.box(inFrame(ridge, 0, highM + 0.35 + spireM, 0), 0.07, 0.9, 0.07, colours.spireRod);
  // The clock is in the gable, below the bell.
  const clock = inFrame(frame, 0, h + 0.2 + 0.34 * roofM, d / 2 + 0.03);
  trim.add(clock, round(0.62, 0), colours.spire);
  trim.add(clock, round(0.52, 0.02), colours.clock);
  for (const [x, y] of [
    [0.3, 0.16],
    [-0.13, 0.34],
  ])
    trim.add(
      clock,
      [
        [0.03, -0.03, 0.04],
        [x + 0.02, y, 0.04],
        [x - 0.02, y, 0.04],
        [-0.03, 0.03, 0.04],
      ],
      louvres,
    );
}

/** Adds an opening with louvres: it lets the bell be heard, and keeps the rain out. */
function addSoundHole(trim: Facets, wall: Frame, surround: number): void {
  const arch = (x: number, low: number, high: number, top: number, z: number): Point[] => [
    [-x, low, z],
    [x, low, z],
    [x, high, z],
    [0, top, z],
    [-x, high, z],
  ];
  trim.add(wall, arch(0.52, -0.62, 0.4, 0.72, 0.02), surround);
  trim.add(wall, arch(0.41, -0.52, 0.36, 0.58, 0.03), louvres);
  for (let k = 0; k < 5; k++) {
    const y = -0.48 + 0.17 * k;
    trim.add(
      wall,
      [
        [-0.4, y, 0.07],
        [0.4, y, 0.07],
        [0.4, y + 0.11, 0.035],
        [-0.4, y + 0.11, 0.035],
      ],
      colours.gutter,
      [0.75, 0.75, 0.3, 0.3],
    );
  }
}

const round = (radius: number, z: number): Point[] =>
  Array.from({ length: 14 }, (_, i) => [radius * Math.cos((i * Math.PI) / 7), radius * Math.sin((i * Math.PI) / 7), z]);

/**
 * Adds the spire of a square tower, with its corners `radiusM` from the middle. Its foot is less steep, so that rain
 * falls clear of the walls.
 */
export function addSpire(roofs: Facets, foot: Frame, radiusM: number, highM: number): void {
  const corners = ringCorners(0, 0, 0, radiusM, 4);
  const bend = ringCorners(0, 0, 0.13 * highM, 0.66 * radiusM, 4);
  corners.forEach((corner, i) => {
    const next = (i + 1) % 4;
    roofs.add(foot, [bend[i], bend[next], corners[next], corner], colours.spire, 1, { surface: "slates" });
    roofs.add(foot, [[0, highM, 0], bend[next], bend[i]], colours.spire, 1, { surface: "slates" });
  });
  // From the street, one looks under its eaves.
  roofs.add(foot, corners, colours.spire, 0.4, { surface: "boards" });
}
