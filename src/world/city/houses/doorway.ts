import { FacadeCell } from "../atlas/facadeCells";
import type { ColorMeshBuilder } from "../mesh/colorMeshBuilder";
import type { Bay } from "./groundFloor";
import { type HousePlot, wallTiles } from "./houseParts";

/**
 * Place of the painted door: half its width as a share of its bay, its foot and its top as shares of the floor's
 * height.
 */
const door = { half: 0.17, low: 0.1, high: 0.74 };
const stone = 0xbdb7ab;
const upright = { skip: ["+z", "-y", "+y"] } as const;
const onWall = { skip: ["+z"] } as const;
const onGround = { skip: ["+z", "-y"] } as const;

interface Doorway {
  highM: number;
  trim: number;
  /** Whether the door has a hood, as nothing else keeps the rain off. */
  hasHood: boolean;
  /** Random number from 0 to 1, which decides on the doorway's details. */
  chance: number;
}

/** Steps up to a house's door, its frame, a hood and a lamp. */
export function addDoorway(
  to: ColorMeshBuilder,
  { half, base }: HousePlot,
  bay: Bay,
  { highM, trim, hasHood, chance }: Doorway,
): void {
  const bayM = bay.x1 - bay.x0;
  const x = (bay.x0 + bay.x1) / 2;
  const wide = door.half * bayM;
  const [sill, top] = [base + door.low * highM, base + door.high * highM];
  const front = -half;
  to.box(x - wide - 0.16, base - 0.5, front - 0.29, x + wide + 0.16, sill, front, stone, onGround);
  if (to.isPlain) return;

  to.box(x - wide - 0.3, base - 0.5, front - 0.57, x + wide + 0.3, (base + sill) / 2, front - 0.29, stone, onGround);
  for (const side of [-1, 1]) {
    const [inner, outer] = [x + side * wide, x + side * (wide + 0.17)];
    to.box(Math.min(inner, outer), sill, front - 0.13, Math.max(inner, outer), top, front, trim, upright);
  }
  to.box(x - wide - 0.25, top, front - 0.18, x + wide + 0.25, top + 0.2, front, trim, onWall);
  if (hasHood)
    to.box(
      x - wide - 0.35,
      top + 0.2,
      front - 0.75,
      x + wide + 0.35,
      top + 0.29,
      front,
      chance < 0.5 ? 0x3e4346 : trim,
      onWall,
    );

  const lampX = x + (chance < 0.5 ? -1 : 1) * (wide + 0.32);
  addHouseLamp(to, lampX, sill + 1.75, front);
  if ((chance * 7) % 1 < 0.35)
    for (const side of [-1, 1]) addPottedBush(to, x + side * (wide + 0.62), base, front - 0.32);
}

/** A lamp beside the door. It glows at night, as it shows the lamp that is painted into restaurants. */
function addHouseLamp(to: ColorMeshBuilder, x: number, y: number, front: number): void {
  const [wide, high] = [0.17, 0.26];
  // Cuts the lamp's light out of the painted restaurant: it begins at 0.255 across the tile and at 0.453 of its height,
  // and fills 0.05 × 0.034 of it. In rows of tiles below 0, the shader draws things flat in their pane, not behind it.
  const tiles = wallTiles(FacadeCell.GASTRO, wide / 0.05, high / 0.034, y + ((8 - 0.453) * high) / 0.034, 0.255);
  to.box(x - wide / 2, y, front - 0.24, x + wide / 2, y + high, front - 0.08, 0xffffff, {
    uv: { ...tiles, fit: false },
    skip: ["+z", "-y", "+y"],
  });
  to.box(x - 0.12, y + high, front - 0.28, x + 0.12, y + high + 0.05, front, 0x26282a, onWall);
}

function addPottedBush(to: ColorMeshBuilder, x: number, base: number, z: number): void {
  to.ring(x, z, base - 0.1, base + 0.45, 0.16, 0.22, 6, 0x8a4e38);
  to.ring(x, z, base + 0.42, base + 0.72, 0.16, 0.29, 6, 0x3f6b38);
  to.ring(x, z, base + 0.72, base + 1.08, 0.29, 0.14, 6, 0x4c7a40, { top: 0x5c8a4a });
}
