import type { VillageHouse } from "../../records";
import { balconyDoor } from "./houseBalcony";
import { builtDoorM } from "./houseDoor";

/** Where a wall has a window or its door. */
export interface Opening {
  /** Quarter turns from the front to its wall. */
  wall: 0 | 1 | 2 | 3;
  floor: number;
  /** Distance of its middle to the right of the wall's. */
  x: number;
  y: number;
  width: number;
  height: number;
  /** Distance from the middle of the house to the wall. */
  outM: number;
  isDoor?: boolean;
  /** Whether it is the door of a balcony. */
  isOnBalcony?: boolean;
  /** Whether it belongs to the room below the roof: slow machines do without. */
  isLoft?: boolean;
}

/** A part that stands out of a side of a house, from the ground to a gable of its own. */
export interface Wing {
  side: 1 | -1;
  /** Distance of its middle from that of the house, towards the front. */
  z: number;
  halfM: number;
  outM: number;
}

const floorM = 2.6;
const rhythms = [
  [0.95, 1.15],
  [0.9, 1.35],
  [1.5, 1.15],
  [0.95, 1],
] as const;
const usual = { width: 0.95, height: 1.15 };
const small = { width: 0.55, height: 0.65 };
const loft = { width: 0.6, height: 0.55 };
/** Distance from the eaves down to the middle of the loft's windows. In a wing, the loft's window is in the gable. */
const loftM = 0.8;
/** Height from which a wall with one floor has windows for the loft: without them, it would be bare at the top. */
const bareM = 4.4;
/** How many windows stand side by side on a wall of this length. */
export const columnsOf = (d: number): number => Math.max(1, Math.floor(d / 2.8));
export const floorsOf = (h: number): number => Math.max(1, Math.floor(h / floorM));

/**
 * Finds the windows of the side walls. Each house has a rhythm of its own, which the small window of a bath or a larder
 * may break. `upperZ`: how far the upper floor reaches to the front.
 */
export function sideOpenings(
  { w, d, h }: VillageHouse,
  wing: Wing | undefined,
  upperZ: number,
  hasShutters: boolean,
  hasLoft: boolean,
  chance: (salt: number) => number,
): Opening[] {
  const columns = columnsOf(d);
  // Beside a single other window, a small one would leave the wall bare.
  const narrow = columns > 2 ? Math.floor(chance(413) * 3 * columns) : -1;
  const [width, height] = rhythms[Math.floor(chance(412) * rhythms.length)];
  const found: Opening[] = [];
  for (let floor = 0; floor < floorsOf(h); floor++) {
    for (let place = 0; place < 2 * columns; place++) {
      const side = place & 1 ? 1 : -1;
      const z = -d / 2 + (d / columns) * ((place >> 1) + 0.5);
      if (floor > 0 && upperZ < d / 2 && z + 0.9 > upperZ) continue;
      const outM = w / 2 + (wing?.side === side && Math.abs(wing.z - z) < 0.1 ? wing.outM : 0);
      const at = { wall: side > 0 ? 1 : 3, floor, x: -side * z, y: 1.5 + floorM * floor, outM } as const;
      found.push(
        place === narrow
          ? { ...at, ...small, y: at.y + 0.2 }
          : { ...at, width: floor === 0 && !hasShutters ? width : Math.min(width, 0.95), height },
      );
      const isWing = outM > w / 2;
      if (hasLoft && (isWing ? floor === 0 : floorsOf(h) === 1 && h > bareM))
        found.push({ ...at, ...loft, y: isWing ? h + 0.1 : h - loftM, isLoft: true });
    }
  }
  return found;
}

/** Finds the openings of the front and the back, without the windows in the gables. */
export function frontOpenings({ w, d, h }: VillageHouse, upperZ: number, hasBalcony = false): Opening[] {
  const aside = Math.max(0.9, 0.26 * w);
  const found: Opening[] = [];
  for (let floor = 0; floor < floorsOf(h); floor++) {
    const y = 1.5 + floorM * floor;
    const front = { wall: 0, floor, y, outM: floor > 0 ? upperZ : d / 2 } as const;
    found.push({ ...front, ...usual, x: aside });
    // On the ground floor, the door stands there instead.
    if (floor > 0)
      found.push({
        ...front,
        ...usual,
        ...(floor === 1 && hasBalcony && { ...balconyDoor, isOnBalcony: true }),
        x: -aside,
      });
    else if (w > 7) found.push({ ...front, ...small, x: -0.36 * w, y: y + 0.2 });
    for (const side of [1, -1]) found.push({ ...usual, wall: 2, floor, x: side * aside, y, outM: d / 2 });
  }
  return [...found, { wall: 0, floor: 0, x: builtDoorM, y: 1.3, width: 1.1, height: 2.2, outM: d / 2, isDoor: true }];
}
