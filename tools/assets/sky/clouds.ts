import type { LinearColour } from "../../../src/core/colour";
import { lerp, smoothStep } from "../../../src/core/easing";
import { clamp, fract } from "../../../src/core/numbers";
import { Field } from "../kit/field";
import { roughNoise } from "../kit/tiling";
import { dot, type Point } from "../kit/vectors";
import { billows } from "./billows";

export interface HeapedClouds {
  /** Share of the sky that has clouds, about. */
  cover: number;
  baseKm: number;
  /** From the flat base to the highest top. */
  heightKm: number;
  /** How thick the white is: below 10 they look like wisps. */
  perKm?: number;
}

/** What the eye gets from the clouds in one direction. */
export interface CloudLight {
  /** From the clouds themselves. */
  light: LinearColour;
  /** How much of what is behind them remains, 0 to 1. */
  open: number;
  /** To the part that one sees. */
  distanceKm: number;
}

const groundKm = 6360;
const repeatKm = 26;

/** Fair-weather clouds, followed step by step along each line of sight. `sunlight` and `skylight` fall on them. */
export function heapedClouds(
  name: string, { cover, baseKm, heightKm, perKm = 26 }: HeapedClouds, sun: Point, sunlight: LinearColour, skylight: LinearColour,
): (to: Point) => CloudLight {
  const billow = billows(name);
  const [groups, single] = [roughNoise(`${name} groups`, 7, { octaves: 2 }), roughNoise(`${name} single`, 24, { octaves: 3, gain: 0.4 })];
  // Riders have sunlight all the time: no cloud stands before the sun, nor right above them, where it would only be grey.
  const sunKm = (baseKm + heightKm / 3) / sun[1];
  const away = (u: number, v: number, to: Point) => Math.hypot(wrapped(u * repeatKm - to[0] * sunKm), wrapped(v * repeatKm - to[2] * sunKm));
  const map = new Field(1024).paint((u, v) => 0.45 * groups(u, v) + 0.55 * single(u, v)).normalised().paint((u, v, value) =>
    value - 0.4 * smoothStep(0.7 + sunKm / 4, 0.3 + sunKm / 8, away(u, v, sun)) - 0.3 * smoothStep(1.8, 0.8, away(u, v, [0, 1, 0])));
  const from = map.values.toSorted()[Math.floor((1 - cover) * (map.values.length - 1))];

  /** How much cloud there could be above a place, 0 to 1. */
  const strength = (x: number, z: number) => {
    const [u, v] = [x / repeatKm * map.size, z / repeatKm * map.size];
    const [column, row] = [Math.floor(u), Math.floor(v)];
    const value = lerp(
      lerp(map.at(column, row), map.at(column + 1, row), u - column),
      lerp(map.at(column, row + 1), map.at(column + 1, row + 1), u - column), v - row);
    return (value - from) / (1 - from);
  };
  const density = (x: number, y: number, z: number, hardness: number) => {
    const high = (y - baseKm) / heightKm;
    if (high <= 0 || high >= 1) return 0;
    const strong = strength(x, z);
    if (strong <= 0) return 0;
    // Stronger clouds rise higher.
    const body = Math.min(1, strong * 4) * (1 - (high / Math.min(1, 0.25 + strong * 1.6)) ** 2);
    if (body <= 0) return 0;
    const heap = 0.58 * billow(x / 1.7, y / 1.7, z / 1.7) + 0.42 * billow(x / 0.47 + 0.3, y / 0.47, z / 0.47);
    return clamp((body - 1.35 + 1.7 * heap) * hardness, 0, 1) * smoothStep(0, 0.1, high);
  };

  return (to) => {
    const light: LinearColour = [0, 0, 0];
    let [open, seen, seenKm] = [1, 0, 0];
    if (to[1] < 0.01) return { light, open, distanceKm: 0 };
    const towardsSun = dot(to, sun);
    // Light goes on mostly forwards: edges near the sun shine.
    const phase = 0.75 + 1.3 * clamp(towardsSun, 0, 1) ** 8;
    const endKm = shellKm(to[1], baseKm + heightKm);
    let [atKm, empty, shade, step] = [shellKm(to[1], baseKm), 9, -1, 0];
    for (let stepKm = 0; atKm < endKm && open > 0.02; atKm += stepKm) {
      // Long steps through clear air; at the first white back again and on with short ones, or clouds look cut into slices.
      const longKm = Math.max(0.08, atKm * 0.015);
      const isNear = empty < 9;
      stepKm = isNear ? longKm / 5 : longKm;
      const [x, z] = [to[0] * atKm, to[2] * atKm];
      const y = to[1] * atKm + atKm * atKm * (1 - to[1] ** 2) / 2 / groundKm;
      const here = density(x, y, z, 6);
      if (here <= 0) {
        empty++;
        continue;
      }
      empty = 0;
      if (!isNear) {
        stepKm = -0.9 * longKm;
        continue;
      }
      // Shadows change slowly: each is good for two steps.
      if (shade < 0 || step++ & 1) {
        shade = 0;
        // Softer than the cloud itself, or each step draws a line around it.
        for (let sunwards = 0, awayKm = 0.03; sunwards < 5; sunwards++, awayKm *= 1.9) {
          shade += density(x + sun[0] * awayKm, y + sun[1] * awayKm, z + sun[2] * awayKm, 2.5) * awayKm * 0.85;
        }
      }
      const thick = shade * perKm;
      // Light that was scattered many times gets deeper than the direct one.
      const lit = 0.5 * Math.exp(-thick * 0.6) + 0.5 * Math.exp(-thick * 0.08);
      const high = clamp((y - baseKm) / heightKm, 0, 1);
      const lost = open * (1 - Math.exp(-here * perKm * stepKm));
      for (let i = 0; i < 3; i++) light[i] += lost * (sunlight[i] * lit * phase + skylight[i] * lerp(0.75, 1.1, high));
      open -= lost;
      seen += lost;
      seenKm += lost * atKm;
    }
    return { light, open, distanceKm: seen > 0 ? seenKm / seen : 0 };
  };
}

/** Kilometres to a height above the round earth. */
function shellKm(up: number, heightKm: number): number {
  return -groundKm * up + Math.sqrt((groundKm * up) ** 2 + 2 * groundKm * heightKm + heightKm * heightKm);
}

/** From −repeatKm / 2 to repeatKm / 2. */
function wrapped(km: number): number {
  return (fract(km / repeatKm + 0.5) - 0.5) * repeatKm;
}
