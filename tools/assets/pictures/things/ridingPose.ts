import { plus, type Point, times } from "../../kit/vectors";
import { pedalAt } from "./bike";
import { bent, bones, type Figure } from "./figure";

export interface Riding {
  /** Angle of the left pedal, 0 at its lowest. */
  crank?: number;
  /** How far the back leans forward, in radians. */
  lean?: number;
  /** Where both hands hold the bar. */
  grip?: "hoods" | "drops" | "tops";
  /** Where the left and the right hand are, if not on the bar. */
  left?: Point;
  right?: Point;
  /** "up": out of the saddle. "astride": waiting with both feet on the ground. */
  stance?: "seated" | "up" | "astride";
  /** How far the head turns to the left and how far it nods, in radians. */
  turn?: number;
  nod?: number;
}

const grips: Record<NonNullable<Riding["grip"]>, Point> = {
  hoods: [0.207, 0.935, 0.475],
  drops: [0.213, 0.8, 0.49],
  tops: [0.13, 0.92, 0.385],
};
const pair = <T>(build: (side: 1 | -1) => T): readonly [T, T] => [build(1), build(-1)];

/** A rider on the bike of `bike`, feet on the pedals and hands on the bar. */
export function riding({
  crank = 2.2,
  lean = 0.82,
  grip = "hoods",
  left,
  right,
  stance = "seated",
  turn = 0,
  nod = 0.12,
}: Riding = {}): Figure {
  const hips: Point = stance === "up" ? [0, 1.13, -0.07] : stance === "astride" ? [0, 0.97, -0.02] : [0, 1.045, -0.285];
  const up = (angle: number): Point => [0, Math.cos(angle), Math.sin(angle)];
  const waist = plus(hips, times(up(lean * 0.62), 0.17));
  const chest = plus(waist, times(up(lean * 0.95), 0.2));
  const neck = plus(chest, times(up(lean * 1.1), 0.17));
  const head = plus(neck, times(up(lean * 0.6), 0.165));
  const shoulder = (side: number): Point => plus(plus(chest, times(up(lean * 1.1), 0.105)), [side * 0.185, 0, 0.015]);
  const arms = pair((side) => {
    const from = shoulder(side);
    const free = side > 0 ? left : right;
    if (free) return bent(from, free, bones.upperArm, bones.forearm, [side, -0.35, 0.1]);
    const [x, y, z] = grips[grip];
    return bent(from, [side * x, y + 0.02, z - 0.035], bones.upperArm, bones.forearm, [side * 0.35, -0.8, -0.35]);
  });
  const ankles = pair((side) => {
    if (stance === "astride")
      return { at: [side * 0.17, 0.1, -0.03 + side * 0.05] as Point, toes: [side * 0.2, -0.06, 0.97] as Point };
    const [x, y, z] = pedalAt(crank, side);
    const angle = crank + (side > 0 ? 0 : Math.PI);
    // The heel drops a little where the foot pushes, and rises behind.
    const tilt = 0.22 - 0.2 * Math.sin(angle);
    const toes: Point = [0, -Math.sin(tilt), Math.cos(tilt)];
    return { at: plus([x, y + 0.085, z], times(toes, -0.12)), toes };
  });
  const legs = pair((side) =>
    bent(plus(hips, [side * 0.088, 0, 0]), ankles[side > 0 ? 0 : 1].at, bones.thigh, bones.calf, [side * 0.05, 0.2, 1]),
  );
  return { hips, waist, chest, neck, head, nod, turn, arms, legs, feet: [ankles[0].toes, ankles[1].toes] };
}
