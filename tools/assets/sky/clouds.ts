import type { LinearColour } from "../../../src/core/colour";
import { lerp, smoothStep } from "../../../src/core/easing";
import { clamp, fract } from "../../../src/core/numbers";
import { chance } from "../kit/chance";
import { Field } from "../kit/field";
import { roughNoise } from "../kit/tiling";
import { dot, type Point } from "../kit/vectors";
import { billows } from "./billows";

export interface HeapedClouds {
  /** Share of the sky that has clouds, about. */
  cover: number;
  baseKm: number;
  /** Height from the flat base to the highest top. */
  heightKm: number;
  /** Density: how much light is lost per kilometre. Below 10, clouds look like wisps. */
  perKm?: number;
  /** Seed of the noise; another one arranges the clouds anew. */
  seed?: string;
}

/** What the eye gets from the clouds in one direction. */
export interface CloudLight {
  /** Light that comes from the clouds themselves. */
  light: LinearColour;
  /** How much of what is behind them remains, 0 to 1. */
  open: number;
  /** Distance to the part that one sees. */
  distanceKm: number;
}

const groundKm = 6360;
const repeatKm = 26;

/** Length of a ray's steps at a distance: shorter than the finest things that one can see there. */
const stepAt = (awayKm: number) => Math.max(0.014, awayKm * 0.003);

/** Fair-weather clouds, followed step by step along each line of sight. `sunlight` and `skylight` fall on them. */
export function heapedClouds(
  name: string,
  { cover, baseKm, heightKm, perKm = 26, seed = name }: HeapedClouds,
  sun: Point,
  sunlight: LinearColour,
  skylight: LinearColour,
): (to: Point) => CloudLight {
  const billow = billows(seed);
  const draw = chance(`${seed} rays`);
  const [groups, single] = [
    roughNoise(`${seed} groups`, 5, { octaves: 3 }),
    roughNoise(`${seed} single`, 19, { octaves: 4, gain: 0.36 }),
  ];
  // Riders have sunlight all the time: no cloud stands before the sun, nor right above them, where it would only be
  // grey.
  const sunKm = (baseKm + heightKm / 3) / sun[1];
  const away = (u: number, v: number, to: Point) =>
    Math.hypot(wrapped(u * repeatKm - to[0] * sunKm), wrapped(v * repeatKm - to[2] * sunKm));
  const map = new Field(1024)
    .paint((u, v) => 0.58 * groups(u, v) + 0.42 * single(u, v))
    .normalised()
    .paint(
      (u, v, value) =>
        value -
        0.4 * smoothStep(0.7 + sunKm / 4, 0.3 + sunKm / 8, away(u, v, sun)) -
        0.45 * smoothStep(2.2 * baseKm, 0.9 * baseKm, away(u, v, [0, 1, 0])),
    );
  const from = map.values.toSorted()[Math.floor((1 - cover) * (map.values.length - 1))];

  /** How much cloud there could be above a place, 0 to 1. */
  const strength = (x: number, z: number) => {
    const [u, v] = [(x / repeatKm) * map.size, (z / repeatKm) * map.size];
    const [column, row] = [Math.floor(u), Math.floor(v)];
    const value = lerp(
      lerp(map.at(column, row), map.at(column + 1, row), u - column),
      lerp(map.at(column, row + 1), map.at(column + 1, row + 1), u - column),
      v - row,
    );
    return (value - from) / (1 - from);
  };
  /** How much white there is, 0 to 1. `fine` adds the frayed edges. */
  const density = (x: number, y: number, z: number, hardness: number, fine: boolean) => {
    const high = (y - baseKm) / heightKm;
    if (high <= 0 || high >= 1) return 0;
    const strong = strength(x, z) - 0.02;
    if (strong <= 0) return 0;
    // Stronger clouds rise higher. All are wider than high, and the weakest are flat shreds, not balls.
    const body = Math.min(1, strong * 3.6 + 0.02) * (1 - (high / Math.min(1, 0.13 + strong * 1.5)) ** 2);
    if (body <= 0.1) return 0;
    const heap = 0.62 * billow(x / 1.9, y / 1.9, z / 1.9) + 0.38 * billow(x / 0.53 + 0.3, y / 0.53, z / 0.53);
    // Heaps rise from one flat base.
    const inside = 1.1 * body - 1.37 + 1.58 * lerp(0.66, heap, lerp(0.6, 1, smoothStep(0, 0.3, high)));
    if (inside <= 0) return 0;
    let white = inside * hardness;
    if (fine && white < 1) {
      const torn =
        0.5 * billow(x / 0.8, y / 0.5 + 0.6, z / 0.8) +
        0.32 * billow(x / 0.21, y / 0.16, z / 0.21 + 0.3) +
        0.18 * billow(x / 0.07, y / 0.07, z / 0.07);
      white -= 1.3 * (1 - white) * lerp(torn, 1 - torn, smoothStep(0.1, 0.5, high));
    }
    return clamp(white, 0, 1) * smoothStep(0, 0.12, high);
  };

  return (to) => {
    const light: LinearColour = [0, 0, 0];
    let [open, seen, seenKm] = [1, 0, 0];
    if (to[1] < 0.01) return { light, open, distanceKm: 0 };
    const towardsSun = dot(to, sun);
    // Light goes on mostly forwards: edges near the sun shine.
    const phase = 0.75 + 1.3 * clamp(towardsSun, 0, 1) ** 8;
    const endKm = shellKm(to[1], baseKm + heightKm);
    const startKm = shellKm(to[1], baseKm);
    // Rays that all began in step would draw lines across the clouds.
    let [atKm, empty, shade, step] = [startKm + draw() * stepAt(startKm), 9, -1, 0];
    for (let stepKm = 0; atKm < endKm && open > 0.02; atKm += stepKm) {
      // Long steps through clear air, short ones from a little before the first white on.
      const isNear = empty < 9;
      stepKm = stepAt(atKm) * (isNear ? 1 : 4);
      const [x, z] = [to[0] * atKm, to[2] * atKm];
      const y = to[1] * atKm + (atKm * atKm * (1 - to[1] ** 2)) / 2 / groundKm;
      const here = density(x, y, z, 3, isNear);
      if (here <= 0) {
        empty++;
        continue;
      }
      empty = 0;
      if (!isNear) {
        stepKm *= -0.9;
        shade = -1;
        continue;
      }
      // Shadows change slowly: each is good for three steps.
      if (shade < 0 || step++ % 3 === 0) {
        shade = 0;
        // Shadows come from a less dense cloud than the visible one: otherwise each step would draw a line around it.
        for (let sunwards = 0, awayKm = 0.03; sunwards < 5; sunwards++, awayKm *= 1.9) {
          shade += density(x + sun[0] * awayKm, y + sun[1] * awayKm, z + sun[2] * awayKm, 2, false) * awayKm * 0.85;
        }
      }
      const thick = shade * perKm;
      // Light that was scattered many times gets deeper than the direct one.
      const lit = 0.5 * Math.exp(-thick * 0.6) + 0.5 * Math.exp(-thick * 0.08);
      const high = clamp((y - baseKm) / heightKm, 0, 1);
      const lost = open * (1 - Math.exp(-here * perKm * stepKm));
      for (let i = 0; i < 3; i++)
        light[i] += lost * (sunlight[i] * lit * phase + skylight[i] * lerp(0.42, 1.15, smoothStep(0, 0.5, high)));
      open -= lost;
      seen += lost;
      seenKm += lost * atKm;
    }
    return { light, open, distanceKm: seen > 0 ? seenKm / seen : 0 };
  };
}

/** Kilometres along a ray until it reaches a height above the round earth. `up` is how steeply it rises. */
function shellKm(up: number, heightKm: number): number {
  return -groundKm * up + Math.sqrt((groundKm * up) ** 2 + 2 * groundKm * heightKm + heightKm * heightKm);
}

/** Wraps a distance on the repeating map of clouds to −repeatKm / 2 to repeatKm / 2. */
function wrapped(km: number): number {
  return (fract(km / repeatKm + 0.5) - 0.5) * repeatKm;
}
