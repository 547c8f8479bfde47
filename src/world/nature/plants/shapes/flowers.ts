import { linearColour, type LinearColour, mixColours, scaleColour } from "../../../../core/colour";
import type { Triple } from "../../../mesh/polygons";
import { seededRandom } from "../../../space/random";

export interface TuftCorner {
  at: Triple;
  normal: Triple;
  colour: LinearColour;
  wind: number;
  /** `aLeaf` on the head of a flower: see `flowerMark`. */
  mark?: number;
}

/**
 * `aLeaf` at the first corner of a flower's head; the two other corners have the next two numbers. A head is one
 * triangle, in which `flowerChunk` draws the petals.
 */
export const [flowerMark, daisyMark] = [2, 5];

export interface FlowerOptions {
  /** Number of groups, each with flowers in one colour. */
  groups: number;
  petals: readonly number[];
  /** Metres that the flowers of a group reach from its middle. */
  bloom: number;
  heightM: number;
  stalk: LinearColour;
  leaf: LinearColour;
  /** Whether it is the form for near the rider. */
  isFine: boolean;
}

/** Flowers in a group. The simpler form leaves out the last one, and all stalks but the first. */
const headsInGroup = 3;
const up: Triple = [0, 1, 0];
/** Colour that is mixed into petals, for the shade and the sky around them: pure colours would look like cut paper. */
const dull: LinearColour = [0.18, 0.32, 0.2];

/** Flowers of all heights in a loose patch. The simpler form has them in the same places. */
export function flowerCorners(
  seed: number,
  { groups, petals, bloom, heightM, stalk, leaf, isFine }: FlowerOptions,
): TuftCorner[] {
  const random = seededRandom(seed + 900);
  const corners: TuftCorner[] = [];
  const push = (colour: LinearColour, wind: number, ...at: Triple) => corners.push({ at, normal: up, colour, wind });
  for (let i = 0; i < groups; i++) {
    const [x0, z0] = [(random() - 0.5) * 0.6, (random() - 0.5) * 0.6];
    const highest = heightM * (0.7 + 0.5 * random());
    const petal = linearColour(petals[i % petals.length]);
    const isDaisy = Math.min(...petal) > 0.7;
    for (let k = 0; k < headsInGroup; k++) {
      const yaw = 2 * Math.PI * random();
      const [ahead, aside] = [
        [Math.cos(yaw), Math.sin(yaw)],
        [-Math.sin(yaw), Math.cos(yaw)],
      ];
      const away = k === 0 ? 0 : bloom * (0.6 + 0.4 * random());
      const [x, z] = [x0 + ahead[0] * away, z0 + ahead[1] * away];
      const top = highest * (k === 0 ? 1 : 0.55 + 0.4 * random());
      const radius = 0.3 * bloom * (0.75 + 0.5 * random()) * (isDaisy ? 1.2 : 1) * (isFine ? 1 : 1.25);
      // Each flower is tilted another way, but always shows more than its edge to somebody far off.
      const tilt = 0.35 + 0.75 * random();
      const colour = scaleColour(mixColours(petal, dull, 0.25), 0.8 + 0.2 * random());
      if (!isFine && k === headsInGroup - 1) continue;
      if (isFine || k === 0) {
        // Adds a stalk, or the flower would hang in the air. It is one triangle, thin at its foot among the leaves;
        // that of the second flower is broad there, like a leaf.
        const [broadY, halfM] = k === 1 ? [0, 0.014] : [top, isFine ? 0.004 : 0.009];
        for (const [y, out] of [
          [top - broadY, 0],
          [broadY, -halfM],
          [broadY, halfM],
        ])
          push(y > 0 ? leaf : stalk, y, x + aside[0] * out, y, z + aside[1] * out);
      }
      // Petals reach half as far as the corners of their triangle.
      [Math.PI / 2, (Math.PI * 7) / 6, -Math.PI / 6].forEach((angle, corner) => {
        const [across, high] = [2 * radius * Math.cos(angle), 2 * radius * Math.sin(angle)];
        const level = high * Math.cos(tilt);
        push(
          colour,
          top,
          x + aside[0] * across - ahead[0] * level,
          top + high * Math.sin(tilt),
          z + aside[1] * across - ahead[1] * level,
        );
        corners.at(-1)!.mark = (isDaisy ? daisyMark : flowerMark) + corner;
      });
    }
  }
  return corners;
}
