import type { Point } from "../../mesh/polygons";
import type { VillageHouse } from "../../records";
import { type Facets, type Frame, inFrame } from "./facets";
import type { HouseDress } from "./houseDress";
import { gableTopM, type RoofShape } from "./houseRoof";

const halfTurn = Math.PI;
const beamM = 0.2;
const proudM = 0.03;
const floorM = 2.85;
/** Of windows, along a side. */
export const columnsOf = (d: number): number => Math.max(1, Math.floor(d / 2.8));

/** A flat piece on a wall that its frame's front looks away from. */
function strip(trim: Facets, wall: Frame, [fromX, fromY]: readonly [number, number], [toX, toY]: readonly [number, number], widthM: number, colour: number): void {
  const lengthM = Math.hypot(toX - fromX, toY - fromY);
  const [asideX, asideY] = [(fromY - toY) / lengthM * widthM / 2, (toX - fromX) / lengthM * widthM / 2];
  const points: Point[] = [[fromX - asideX, fromY - asideY, proudM], [toX - asideX, toY - asideY, proudM], [toX + asideX, toY + asideY, proudM], [fromX + asideX, fromY + asideY, proudM]];
  trim.add(wall, points, colour);
}

/** What a region's carpenters and masons add to a house: beams, corners and a balcony. */
export function addTimber(trim: Facets, frame: Frame, house: VillageHouse, shape: RoofShape, { beams, corners, balcony }: HouseDress): void {
  const { w, d, h } = house;
  const [top, roofM] = [h + 0.2, shape.highM];
  for (const turn of [0, halfTurn]) {
    const gable = inFrame(inFrame(frame, 0, 0, 0, turn), 0, 0, d / 2);
    const side = inFrame(inFrame(frame, 0, 0, 0, turn + halfTurn / 2), 0, 0, w / 2);
    if (corners) {
      for (const end of [-1, 1]) {
        strip(trim, gable, [end * (w / 2 - 0.14), 0.2], [end * (w / 2 - 0.14), top], 0.28, corners);
        strip(trim, side, [end * (d / 2 - 0.14), 0.2], [end * (d / 2 - 0.14), top], 0.28, corners);
      }
    }
    if (!beams) continue;
    for (const [wall, halfM] of [[gable, w / 2], [side, d / 2]] as const) {
      for (const y of h > 2 * floorM - 1 ? [floorM, top - beamM / 2] : [top - beamM / 2]) strip(trim, wall, [-halfM, y], [halfM, y], beamM, beams);
      for (const end of [-1, 1]) {
        strip(trim, wall, [end * (halfM - beamM / 2), 0.3], [end * (halfM - beamM / 2), top], beamM, beams);
        // Braces in the corners, where no window is.
        strip(trim, wall, [end * (halfM - 0.15), top - 1.5], [end * (halfM - 0.75), top - 0.15], 0.15, beams);
      }
    }
    // Between the windows, and around that of the loft.
    strip(trim, gable, [0, 0.3], [0, top], beamM, beams);
    const columns = columnsOf(d);
    for (let i = 1; i < columns; i++) strip(trim, side, [d * (i / columns - 0.5), 0.3], [d * (i / columns - 0.5), top], beamM, beams);
    for (const end of [-1, 1]) {
      strip(trim, gable, [end * 0.75, top], [end * 0.75, top + 0.42 * roofM], 0.15, beams);
      strip(trim, gable, [end * 0.42 * w, top + 0.05], [end * 0.9, top + 0.42 * roofM], 0.15, beams);
    }
    strip(trim, gable, [0, top + 0.42 * roofM + 0.2], [0, Math.min(top + roofM, gableTopM(house, shape)) - 0.2], beamM, beams);
    strip(trim, gable, [-w * 0.29, top + 0.42 * roofM], [w * 0.29, top + 0.42 * roofM], beamM, beams);
  }
  if (balcony && h > 4.9) addBalcony(trim, inFrame(frame, 0, floorM - 0.1, d / 2), w, balcony);
}

const flowers = [0xB8332E, 0xC8504A] as const;

function addBalcony(trim: Facets, front: Frame, w: number, colour: number): void {
  trim.box(inFrame(front, 0, 0, 0.5), w + 0.1, 0.14, 1, colour, ["-z"]);
  trim.box(inFrame(front, 0, 0.55, 0.97), w + 0.1, 0.7, 0.06, colour);
  for (const k of [-1, 0, 1]) trim.box(inFrame(front, k * w * 0.3, 0.93, 1.06), w * 0.2, 0.22, 0.22, flowers[k & 1], ["-z", "-y"]);
}
