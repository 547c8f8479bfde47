import type { Point } from "../../mesh/polygons";
import { hash3 } from "../../space/random";
import { type Facets, type Frame, inFrame } from "./facets";
import { addFlowers } from "./houseWindows";

const floorM = 2.82;
const deepM = 1;
const railM = 0.95;
const boardM = 0.22;
const gapM = 0.08;

/** The balcony's door in the upper wall, which reaches down to the balcony's floor. */
export const balconyDoor = { width: 1, height: 2.05, y: floorM + 1.1 } as const;

interface Balcony {
  colour: number;
  /** Colour of the flowers that hang over its rail. */
  flowers?: number;
  /** Colour of the snow that lies on its rail. */
  snow?: number;
  /** Whether it has plain sides, for machines that can't draw many boards. */
  isPlain?: boolean;
}

/** Adds a beam that comes out of the wall below a balcony, on a brace. */
function addBeam(trim: Facets, at: Frame, colour: number): void {
  const [half, highM, footM] = [0.07, 0.17, 0.75];
  trim.box(inFrame(at, 0, -highM / 2, deepM / 2), 2 * half, highM, deepM, colour, ["-z", "+y"]);
  const [low, out] = [-highM - footM, 0.8 * deepM];
  trim.add(
    at,
    [
      [-half, low, 0.02],
      [half, low, 0.02],
      [half, -highM, out],
      [-half, -highM, out],
    ],
    colour,
    0.7,
  );
  for (const side of [-1, 1]) {
    const brace: Point[] = [
      [side * half, low, 0.02],
      [side * half, low + 0.17, 0.02],
      [side * half, -highM, out - 0.16],
      [side * half, -highM, out],
    ];
    trim.add(at, side > 0 ? brace : brace.reverse(), colour, 0.85);
  }
}

/** Adds a balcony along a front, below the gable: boards with gaps below a rail. */
export function addBalcony(
  trim: Facets,
  front: Frame,
  w: number,
  { colour, flowers, snow, isPlain = false }: Balcony,
): void {
  const wide = w - 0.5;
  const floor = inFrame(front, 0, floorM, 0);
  trim.box(inFrame(floor, 0, -0.07, deepM / 2), wide, 0.14, deepM, colour, ["-z"]);
  const edge = inFrame(floor, 0, 0, deepM - 0.06);
  if (isPlain) {
    for (const side of [-1, 1])
      trim.box(inFrame(floor, side * (wide / 2 - 0.03), 0.5, deepM / 2), 0.05, 0.8, deepM, colour, ["-z", "+z", "-y"]);
    trim.box(inFrame(edge, 0, 0.5, 0), wide, 0.8, 0.06, colour, ["-y"]);
    return;
  }
  trim.box(inFrame(edge, 0, railM, 0), wide + 0.06, 0.08, 0.12, colour);
  const beams = Math.max(2, Math.round(wide / 2.4));
  for (let k = 0; k < beams; k++)
    addBeam(trim, inFrame(floor, (wide - 0.3) * (k / (beams - 1) - 0.5), -0.14, 0), colour);
  for (const side of [-1, 1]) {
    trim.box(inFrame(floor, side * (wide / 2 - 0.03), railM, deepM / 2), 0.14, 0.1, deepM, colour, ["-z", "+z"]);
    trim.box(inFrame(edge, side * (wide / 2 - 0.04), railM / 2, 0), 0.13, railM + 0.06, 0.13, colour, ["-y"]);
    for (const z of [0.15, 0.45, 0.75])
      trim.box(inFrame(floor, side * (wide / 2 - 0.03), 0.5, z), 0.03, 0.9, boardM, colour, ["-z", "+z", "-y", "+y"]);
  }
  const boards = Math.round(wide / (boardM + gapM));
  for (let k = 0; k < boards; k++) {
    const [x, half] = [wide * ((k + 0.5) / boards - 0.5), boardM / 2];
    trim.add(
      edge,
      [
        [x - half, 0.06, 0.03],
        [x + half, 0.06, 0.03],
        [x + half, railM, 0.03],
        [x - half, railM, 0.03],
      ],
      colour,
      [0.85, 0.85, 1.1, 1.1],
    );
  }
  if (snow !== undefined) trim.box(inFrame(edge, 0, railM + 0.08, 0), wide + 0.04, 0.08, 0.14, snow, ["-y"]);
  if (flowers === undefined) return;
  const boxes = Math.round(wide / 2.1);
  for (let k = 0; k < boxes; k++)
    addFlowers(
      trim,
      inFrame(edge, wide * ((k + 0.5) / boxes - 0.5), railM - 0.1, 0.14),
      wide / boxes - 0.5,
      flowers,
      (salt) => hash3(k, salt, 423),
    );
}
