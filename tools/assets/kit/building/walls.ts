import type { Matrix4 } from "three";
import { placed } from "../mesh";
import type { Structure } from "./structure";

/** A hole for a window or a door: the middle of its lower edge, counted from the middle of the wall's foot. */
export interface Opening {
  x: number;
  y: number;
  width: number;
  height: number;
}

export interface WallForm {
  width: number;
  height: number;
  /** Height of the gable on top of the wall. */
  rise?: number;
  /** Height above the wall at which a half hip cuts off the gable. */
  cut?: number;
  openings?: readonly Opening[];
  /** Shade where the wall gets full light. */
  shade?: number;
  /** Eaves keep the light off its upper edge. */
  isBelowEaves?: boolean;
  /** Rain splashes earth against its foot. */
  isOnGround?: boolean;
}

/**
 * Frames of the four walls of a house: x runs to the right as one looks at the wall, y up, z out of it; each begins in
 * the middle of the wall's foot.
 */
export function wallFrames(width: number, depth: number, y = 0): Record<"front" | "right" | "back" | "left", Matrix4> {
  return {
    front: placed({ at: [0, y, depth / 2] }),
    right: placed({ at: [width / 2, y, 0], turned: [0, Math.PI / 2, 0] }),
    back: placed({ at: [0, y, -depth / 2], turned: [0, Math.PI, 0] }),
    left: placed({ at: [-width / 2, y, 0], turned: [0, -Math.PI / 2, 0] }),
  };
}

/** Builds a wall in its frame, in level strips that begin and end at openings and where the light changes. */
export function wall<Material extends string>(
  structure: Structure<Material>,
  material: Material,
  form: WallForm,
): void {
  const { width, height, rise = 0, openings = [], shade = 0.5, isBelowEaves = false, isOnGround = false } = form;
  const changes = [...(isOnGround ? [0.3] : []), ...(isBelowEaves ? [height - 0.85, height - 0.35] : [])];
  const levels = [
    ...new Set([0, height, height + rise, ...changes, ...openings.flatMap(({ y, height: high }) => [y, y + high])]),
  ]
    .filter((level) => level >= 0 && level <= height + rise)
    .sort((a, b) => a - b);
  const halfAt = (y: number) => (y <= height ? width / 2 : ((width / 2) * (height + rise - y)) / rise);
  for (let i = 1; i < levels.length; i++) {
    const [low, high] = [levels[i - 1], levels[i]];
    if (high - low < 0.001) continue;
    const middle = (low + high) / 2;
    const light =
      isOnGround && middle < 0.3
        ? -0.1
        : !isBelowEaves || middle < height - 0.85
          ? 0
          : middle < height - 0.35
            ? -0.08
            : -0.2;
    const holes = openings.filter(({ y, height: high }) => y < middle && y + high > middle).sort((a, b) => a.x - b.x);
    const edges = [
      [-halfAt(low), -halfAt(high)],
      ...holes.flatMap(({ x, width: wide }) => [x - wide / 2, x + wide / 2].map((edge) => [edge, edge])),
      [halfAt(low), halfAt(high)],
    ];
    for (let hole = 0; hole < edges.length; hole += 2) {
      const [[fromLow, fromHigh], [toLow, toHigh]] = [edges[hole], edges[hole + 1]];
      structure.face(
        material,
        [
          [fromLow, low, 0],
          [toLow, low, 0],
          [toHigh, high, 0],
          [fromHigh, high, 0],
        ],
        shade + light,
      );
    }
  }
}
