import { smoothStep } from "../../core/easing";
import { clamp } from "../../core/numbers";
import { hash3 } from "../space/random";
import { valueNoise } from "../space/valueNoise";

/** About as far as a group of trees reaches, and as wide as stretches with many of them or with none. */
const copseM = 36;
const stretchM = 330;
/** Land on which single trees stand so densely has as many groups as land can have. */
const richDensity = 0.03;
/** Trees of one kind stand together over so many metres. */
const kindM = 80;
const strays = 0.12;

/** From 0 in the open to 1 in the middle of a group of trees. `openDensity` says how many trees there are outside of woods. */
export function copseAt(openDensity: number, x: number, z: number, seed: number): number {
  if (openDensity <= 0) return 0;
  const from =
    0.66 - 0.3 * clamp(openDensity / richDensity, 0, 1) - 0.3 * valueNoise(x / stretchM, z / stretchM, seed + 501);
  const [u, v] = [0.8 * x + 0.6 * z + 11 * Math.sin(0.05 * z), 0.8 * z - 0.6 * x + 11 * Math.sin(0.043 * x)];
  return smoothStep(from, from + 0.22, valueNoise(u / copseM, v / copseM, seed + 502));
}

/** Draws what kind a tree of a group is, which nearly all of them share. */
export function copseKind(own: number, x: number, z: number, seed: number): number {
  const cell = (place: number) => Math.floor(place / kindM);
  return hash3(Math.floor(x), Math.floor(z), seed + 503) < strays
    ? own
    : hash3(cell(x + 20 * Math.sin(0.03 * z)), cell(z), seed + 504);
}
