import { smoothStep } from "../../../src/core/easing";
import { chance } from "../kit/chance";
import { emptyMesh, joined, type Mesh } from "../kit/mesh";
import type { Part } from "../kit/model";
import { noise3, roughNoise3 } from "../kit/noise";
import type { Point } from "../kit/vectors";
import { addFace } from "./boulder";
import { finished, type RockForm } from "./stones";

export interface LayeredForm extends Pick<RockForm, "colours" | "moss" | "snow"> {
  sizeM: Point;
  layers: number;
  /** Width at heights from the foot to the top, evenly spread. */
  profile: readonly number[];
  /** How far hard layers stand out. */
  ledges: number;
  /** Clefts from top to bottom, 0 to 1. */
  clefts: number;
  /** Several towers beside each other: where, and how high and wide against the first. */
  towers?: readonly (readonly [x: number, z: number, height: number, width: number])[];
  /** Triangles of the near form; 1180 if not given. */
  triangles?: number;
}

/** Rock in layers, soft and hard ones by turns: cliffs, towers and mushrooms of sandstone. */
export function layered(name: string, form: LayeredForm, isLow: boolean): Part[] {
  const { towers = [[0, 0, 1, 1]], triangles = 1180 } = form;
  const each = (isLow ? 245 : triangles) / towers.length;
  return finished(joined(...towers.map((tower, i) => towerOf(`${name} ${i}`, form, tower, each))), form.sizeM, form);
}

function towerOf(
  name: string,
  form: LayeredForm,
  [offX, offZ, high, wide]: readonly [number, number, number, number],
  triangles: number,
): Mesh {
  const {
    sizeM: [width, height, depth],
    layers,
    profile,
    ledges,
    clefts,
  } = form;
  const draw = chance(name);
  const seed = Math.floor(draw() * 1000);
  const cuts = Array.from({ length: layers - 1 }, () => draw.between(-0.48, 0.48));
  const steps = Array.from({ length: layers }, () => 1 + ledges * draw.between(-1, 0.6));
  const heights = [0, ...cuts.map((shift, i) => (i + 1 + shift) / layers), 1];
  // In the distance several layers become one, and their sides are even: on large triangles, each dent would look like
  // a tooth.
  const isEven = triangles <= 300;
  const bands = !isEven ? layers : triangles > 100 ? 5 : 2;
  const around = Math.floor(triangles / (4 * bands + 1));
  const ringAt = (share: number, step: number, own: number): Point[] =>
    Array.from({ length: around }, (_, i) => {
      const turn = (i / around) * 2 * Math.PI;
      const [x, z] = [Math.cos(turn), Math.sin(turn)];
      // A box with round corners looks more like a block than an egg does.
      const square = 1 / (Math.abs(x) ** 3 + Math.abs(z) ** 3) ** (1 / 3);
      const level = isEven ? own / layers : share;
      const cleft = clefts * smoothStep(0.55, 0.72, noise3(x * 3.2 + 9, level * 0.8, z * 3.2, seed));
      const dents =
        0.3 * (roughNoise3(x * 1.5, level, z * 1.5, seed + 5) - 0.5) +
        0.9 * ledges * (noise3(x * 2.5, own * 3.7, z * 2.5, seed + 9) - 0.5);
      const out = (widthAt(profile, share) * step * square * (1 + dents - cleft) * wide) / 2;
      const unevenM = 0.02 * height * (noise3(x * 3, share * 9, z * 3, seed) - 0.5) * (share > 0 && !isEven ? 1 : 0);
      return [offX * width + x * out * width, share * height * high + unevenM, offZ * depth + z * out * depth];
    });
  const rings = Array.from({ length: bands }, (_, band) => {
    const [from, to] = [Math.round((band * layers) / bands), Math.round(((band + 1) * layers) / bands)];
    const step = steps.slice(from, to).reduce((sum, value) => sum + value / (to - from), 0);
    return [ringAt(heights[from], step, from), ringAt(heights[to] - 0.008, step * 0.99, from)];
  }).flat();
  const mesh = emptyMesh();
  const shadeOf = (layer: number, normal: Point) =>
    0.42 + 0.2 * normal[1] + (layer % 2 ? 0.13 : -0.1) + 0.3 * (noise3(layer * 7.3, 0, 0, seed) - 0.5);
  const shadeAt = ([x, y, z]: Point, normal: Point) =>
    shadeOf(
      heights.findIndex((share) => share * height * high > y),
      normal,
    ) +
    0.25 * (roughNoise3((x * 5) / height, (y * 14) / height, (z * 5) / height, seed) - 0.5);
  for (let row = 0; row < rings.length - 1; row++) {
    const shade = isEven ? (_: Point, normal: Point) => shadeOf(row >> 1, normal) : shadeAt;
    for (let i = 0; i < around; i++) {
      const [a, b, c, d] = [
        rings[row][i],
        rings[row][(i + 1) % around],
        rings[row + 1][(i + 1) % around],
        rings[row + 1][i],
      ];
      addFace(mesh, [a, c, b], height, shade);
      addFace(mesh, [a, d, c], height, shade);
    }
  }
  const last = rings.at(-1)!;
  const top: Point = [offX * width, height * high * 1.01, offZ * depth];
  last.forEach((here, i) => addFace(mesh, [top, last[(i + 1) % around], here], height, shadeAt));
  return mesh;
}

function widthAt(profile: readonly number[], share: number): number {
  const place = share * (profile.length - 1);
  const below = Math.min(profile.length - 2, Math.floor(place));
  return profile[below] + (profile[below + 1] - profile[below]) * (place - below);
}
