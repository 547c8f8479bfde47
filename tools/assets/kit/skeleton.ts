import { Matrix4, Quaternion, Vector3 } from "three";
import { clamp } from "../../../src/core/numbers";
import { dot, length, minus, plus, type Point, times } from "./vectors";

/** A rotation, as the quaternion x, y, z, w. */
export type Turn = readonly [number, number, number, number];

export interface Bone {
  name: string;
  /** Name of a bone further up the list. */
  parent?: string;
  /** Place of the bone at rest, counted from the model's foot. */
  at: Point;
  /** Rotation of the bone's own axes at rest, in the model's frame; none if not given. */
  turned?: Turn;
}

/**
 * An animation: times in seconds, and for each bone that moves its rotations (four numbers a time) or places (three),
 * relative to its parent.
 */
export interface Clip {
  name: string;
  timesS: readonly number[];
  bones: Readonly<Record<string, { rotation?: readonly number[]; translation?: readonly number[] }>>;
}

/** Four bones for each vertex, and their shares in moving it. */
export interface Weights {
  joints: number[];
  weights: number[];
}

/** A bone's rest place in the model's frame. */
export function restMatrix({ at, turned = [0, 0, 0, 1] }: Bone): Matrix4 {
  return new Matrix4().compose(new Vector3(...at), new Quaternion(...turned), new Vector3(1, 1, 1));
}

/** A turn by radians around X, then Y, then Z. */
export function turnBy(x = 0, y = 0, z = 0): Turn {
  const around = (axis: Point, angle: number) => new Quaternion().setFromAxisAngle(new Vector3(...axis), angle);
  return around([0, 0, 1], z)
    .multiply(around([0, 1, 0], y))
    .multiply(around([1, 0, 0], x))
    .toArray() as unknown as Turn;
}

/** The part of a body that a bone moves. */
export interface Reach {
  bone: string;
  /** Point up to which the bone moves the body, from its own place; without it, only that place counts. */
  to?: Point;
  /** Half the thickness of the body around the bone. */
  thickness?: number;
}

/**
 * Gives each vertex the four strongest bones, with shares by distance. Bones whose name ends in _l or _r leave the
 * other side alone.
 */
export function weightsByDistance(
  positions: readonly number[],
  bones: readonly Bone[],
  reaches: readonly Reach[],
  softness = 0.035,
): Weights {
  const segments = reaches.map(({ bone: name, to, thickness = 0 }) => {
    const joint = bones.findIndex((bone) => bone.name === name);
    if (joint < 0) throw new Error(`There is no bone ${name}.`);
    const from = bones[joint].at;
    return {
      joint,
      from,
      along: minus(to ?? from, from),
      thickness,
      side: name.endsWith("_l") ? 1 : name.endsWith("_r") ? -1 : 0,
    };
  });
  const result: Weights = { joints: [], weights: [] };
  for (let i = 0; i < positions.length; i += 3) {
    const at: Point = [positions[i], positions[i + 1], positions[i + 2]];
    const strongest = segments
      .filter(({ side }) => side * at[0] >= -0.01)
      .map(({ joint, from, along, thickness }) => {
        const share = clamp(dot(minus(at, from), along) / (dot(along, along) || 1), 0, 1);
        const distance = length(minus(at, plus(from, times(along, share))));
        return { joint, weight: (Math.max(0, distance - thickness) + softness) ** -6 };
      })
      .sort((a, b) => b.weight - a.weight)
      .slice(0, 4);
    const total = strongest.reduce((sum, { weight }) => sum + weight, 0);
    const kept = strongest.filter(({ weight }) => weight > 0.02 * total);
    const keptTotal = kept.reduce((sum, { weight }) => sum + weight, 0);
    for (let slot = 0; slot < 4; slot++) {
      result.joints.push(kept[slot]?.joint ?? 0);
      result.weights.push((kept[slot]?.weight ?? 0) / keptTotal);
    }
  }
  return result;
}
