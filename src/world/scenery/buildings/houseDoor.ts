import { type Frame, inFrame } from "./facets";
import { houseColours as colours } from "./houseColours";
import type { HouseParts } from "./houseParts";
import { type Cover, soffit } from "./houseRoof";

export const porchDeepM = 1.7;
/**
 * Distance of a porch's sides from the corners of the house: seen along the street, a wider porch seems to hang beside
 * the house.
 */
export const porchInsetM = 0.5;
/** Distance from the middle of a front to the middle of its door; negative to the left. */
export const builtDoorM = -0.9;

/** Adds a porch's floor and posts. Its roof is the canopy over the door. */
export function addPorch({ walls, trim }: HouseParts, front: Frame, x: number, deepM: number): void {
  walls.box(inFrame(front, 0, 0.22 - deepM / 2, porchDeepM / 2), 2 * x, deepM, porchDeepM, colours.plinth, [
    "-y",
    "-z",
  ]);
  for (const at of [-x + 0.12, 0.3 * x, x - 0.12])
    trim.box(inFrame(front, at, 1.4, porchDeepM - 0.14), 0.13, 2.4, 0.13, colours.frame, ["-y", "+y"]);
  trim.box(inFrame(front, 0, 2.47, porchDeepM - 0.14), 2 * x, 0.16, 0.11, colours.frame, ["+y"]);
  for (const side of [-1, 1])
    trim.box(
      inFrame(front, side * (x - 0.12), 2.55, porchDeepM / 2 - 0.1),
      0.11,
      0.16,
      porchDeepM - 0.2,
      colours.frame,
      ["+y", "-z", "+z"],
    );
}

/** Adds a door with a pane in its upper half. */
export function addDoor({ trim, panes }: HouseParts, door: Frame, colour: number): void {
  trim.box(inFrame(door, 0, 1.28, 0), 1.34, 2.25, 0.08, colours.frame, ["-z", "-y"]);
  trim.box(inFrame(door, 0, 1.25, 0.02), 1.1, 2.15, 0.12, colour, ["-z"]);
  panes.add(
    inFrame(door, 0, 1.9, 0.09),
    [
      [-0.32, -0.22, 0],
      [0.32, -0.22, 0],
      [0.32, 0.22, 0],
      [-0.32, 0.22, 0],
    ],
    colours.room,
    0.8,
    { isMirror: true },
  );
  trim.add(
    inFrame(door, 0, 0.85, 0.085),
    [
      [-0.38, -0.5, 0],
      [0.38, -0.5, 0],
      [0.38, 0.5, 0],
      [-0.38, 0.5, 0],
    ],
    colour,
    0.65,
  );
}

/** Adds a little roof over a door, for those who wait. */
export function addCanopy(
  { roofs, trim }: HouseParts,
  door: Frame,
  x: number,
  deep: number,
  { colour, brightness, board, snow, surface }: Cover,
): void {
  const [back, front] = [2.95, 2.62];
  roofs.add(
    door,
    [
      [-x, front, deep],
      [x, front, deep],
      [x, back, 0],
      [-x, back, 0],
    ],
    colour,
    brightness,
    { surface },
  );
  roofs.add(
    door,
    [
      [-x, back - 0.1, 0],
      [x, back - 0.1, 0],
      [x, front - 0.1, deep],
      [-x, front - 0.1, deep],
    ],
    board,
    soffit,
    { surface: "boards" },
  );
  trim.add(
    door,
    [
      [-x, front - 0.1, deep],
      [x, front - 0.1, deep],
      [x, front, deep],
      [-x, front, deep],
    ],
    colour,
    0.45,
  );
  trim.add(
    door,
    [
      [x, front - 0.1, deep],
      [x, back - 0.1, 0],
      [x, back, 0],
      [x, front, deep],
    ],
    colour,
    0.45,
  );
  trim.add(
    door,
    [
      [-x, back - 0.1, 0],
      [-x, front - 0.1, deep],
      [-x, front, deep],
      [-x, back, 0],
    ],
    colour,
    0.45,
  );
  if (snow === undefined) return;
  const [edge, lip, thick] = [x + 0.05, deep + 0.08, 0.2];
  const up = [0, 1, 0] as const;
  trim.add(
    door,
    [
      [-edge, front + thick, lip],
      [edge, front + thick, lip],
      [edge, back + thick, 0],
      [-edge, back + thick, 0],
    ],
    snow,
    1,
    { normals: [up, up, up, up] },
  );
  trim.add(
    door,
    [
      [-edge, front - 0.03, lip],
      [edge, front - 0.03, lip],
      [edge, front + thick, lip],
      [-edge, front + thick, lip],
    ],
    snow,
  );
  trim.add(
    door,
    [
      [edge, front - 0.03, lip],
      [edge, back - 0.03, 0],
      [edge, back + thick, 0],
      [edge, front + thick, lip],
    ],
    snow,
  );
  trim.add(
    door,
    [
      [-edge, back - 0.03, 0],
      [-edge, front - 0.03, lip],
      [-edge, front + thick, lip],
      [-edge, back + thick, 0],
    ],
    snow,
  );
}
