import { smoothStep } from "../../core/easing";
import { clamp } from "../../core/numbers";
import { hash3 } from "../space/random";
import { valueNoise } from "../space/valueNoise";

/** Size of a group of trees, and of the stretches that have many groups or none. */
const copseM = 36;
const stretchM = 330;
/** Density of single trees above which land has as many groups as it can have. */
const richDensity = 0.03;
/** Width of the ground over which the trees of groups are of one kind. */
const kindM = 80;
const strays = 0.12;

/**
 * How far a place lies in a group of trees, from 0 in the open to 1 in its middle. `openDensity` says how many trees
 * there are outside of woods.
 */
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
