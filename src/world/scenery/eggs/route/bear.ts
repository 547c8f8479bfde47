import { type BufferGeometry, SphereGeometry } from "three";
import type { Point } from "../../../mesh/polygons";
import { ball, composeMatrix, type EggColour, paintGeometry, rodBetween, shaded } from "../eggShapes";

/** Where a bear sits on a bicycle that lies along x. */
export interface BearSeat {
  size: number;
  seat: readonly [x: number, y: number];
  hands: readonly [x: number, y: number];
  /** What the pedals turn about. */
  bracket: readonly [x: number, y: number];
  cap?: number;
}

const dark = 0x5e3820;
const fur = shaded(0x7a4a2a, dark, -0.4);
const belly = 0x8c5a34;
const muzzle = 0xc9a27a;
const black = 0x1b1b1f;
const crankM = 0.16;
const stoop = -0.45;

/** Adds a bear that sits and pedals. */
export function buildBear(
  parts: BufferGeometry[],
  { size: s, seat: [seatX, seatY], hands: [handX, handY], bracket: [bracketX, bracketY], cap }: BearSeat,
): void {
  const round = (colour: EggColour, radius: number, x: number, y: number, z: number, segments = 8) => {
    parts.push(ball(colour, radius * s, [x, y, z], undefined, [segments, Math.ceil(0.7 * segments)]));
  };
  const oval = (colour: EggColour, x: number, y: number, z: number, [sx, sy, sz]: Point, tipped = 0) => {
    parts.push(ball(colour, [sx * s, sy * s, sz * s], [x, y, z], [0, 0, tipped], sy > 0.3 ? [16, 12] : [10, 7]));
  };
  const [bodyX, bodyY] = [seatX + 0.12 * s, seatY + 0.42 * s];
  const [headX, headY] = [seatX + 0.48 * s, seatY + 0.88 * s];
  oval(fur, bodyX, bodyY, 0, [0.36, 0.5, 0.33], stoop);
  oval(belly, bodyX + 0.18 * s, bodyY - 0.05 * s, 0, [0.2, 0.32, 0.25], stoop);
  round(fur, 0.26, headX, headY, 0, 16);
  oval(muzzle, headX + 0.2 * s, headY - 0.06 * s, 0, [0.14, 0.1, 0.12]);
  round(black, 0.045, headX + 0.33 * s, headY - 0.03 * s, 0, 6);
  for (const side of [-1, 1]) {
    round(black, 0.03, headX + 0.2 * s, headY + 0.08 * s, 0.1 * side * s, 6);
    if (cap === undefined) round(fur, 0.08, headX - 0.03 * s, headY + 0.22 * s, 0.16 * side * s);
    else round(fur, 0.075, headX - 0.05 * s, headY + 0.17 * s, 0.27 * side * s);
    const hand: Point = [handX, handY, 0.22 * side * s];
    parts.push(rodBetween([bodyX + 0.2 * s, bodyY + 0.28 * s, 0.24 * side * s], hand, 0.08 * s, fur, 8));
    round(dark, 0.075, ...hand);
    // The pedals stand half a turn apart.
    const foot: Point = [
      bracketX - side * crankM * Math.sin(0.5),
      bracketY - side * crankM * Math.cos(0.5),
      0.12 * side,
    ];
    const hip: Point = [seatX + 0.05 * s, seatY + 0.12 * s, 0.16 * side * s];
    const knee: Point = [(hip[0] + foot[0]) / 2 + 0.22 * s, (hip[1] + foot[1]) / 2 + 0.12 * s, 0.18 * side * s];
    parts.push(rodBetween(hip, knee, 0.1 * s, fur, 8), rodBetween(knee, foot, 0.085 * s, fur, 8));
    round(fur, 0.1, ...knee);
    oval(dark, foot[0] + 0.05, foot[1] + 0.03, foot[2], [0.12, 0.07, 0.08]);
  }
  if (cap === undefined) return;
  const half = new SphereGeometry(0.29 * s, 16, 8, 0, 2 * Math.PI, 0, Math.PI / 2);
  parts.push(paintGeometry(half, cap, composeMatrix(headX - 0.03 * s, headY + 0.05 * s, 0, 0, 0, 0.2, 1.1, 0.85, 1)));
}
