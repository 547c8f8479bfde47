import { Euler, type Matrix4, Quaternion, Vector3 } from "three";

const at = new Vector3();
const size = new Vector3();
const turn = new Quaternion();
const angles = new Euler(0, 0, 0, "YXZ");

/**
 * Fills `out` with the matrix of something that floats, relative to `origin`: at `timeS` it has drifted from its place,
 * risen or sunk, and rolled. With another `phase`, it does so at other moments.
 */
export function floatingPlace(
  out: Matrix4,
  { x, y, z, scale, roll = 1 }: Readonly<Record<"x" | "y" | "z" | "scale", number> & { roll?: number }>,
  yaw: number,
  origin: Readonly<Vector3>,
  driftM: number,
  timeS: number,
  phase: number,
): Matrix4 {
  at.set(
    x + driftM * Math.sin(0.05 * timeS + phase),
    y + 0.08 * Math.sin(1.1 * timeS + phase),
    z + driftM * Math.cos(0.04 * timeS + phase),
  ).sub(origin);
  angles.set(0.04 * roll * Math.sin(0.9 * timeS + phase), yaw, 0.06 * roll * Math.sin(0.7 * timeS + 2 * phase));
  return out.compose(at, turn.setFromEuler(angles), size.setScalar(scale));
}
