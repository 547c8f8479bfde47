import { clamp } from "./numbers";

export function lerp(from: number, to: number, share: number): number {
  return from + (to - from) * share;
}

/** Starts and ends at rest: 0 up to 0, 1 from 1 on. */
export function smoothUnit(share: number): number {
  const t = clamp(share, 0, 1);
  return t * t * (3 - 2 * t);
}

/** 0 at `edge0`, 1 at `edge1` and smooth between them. With `edge0` above `edge1` it falls; equal edges make a step. */
export function smoothStep(edge0: number, edge1: number, x: number): number {
  if (edge0 === edge1) return x < edge0 ? 0 : 1;
  return smoothUnit((x - edge0) / (edge1 - edge0));
}

/** On the way to `target`: after each `timeConstantS`, about a third of the distance is left. At once for 0. */
export function approach(current: number, target: number, stepS: number, timeConstantS: number): number {
  return timeConstantS > 0
    ? current + (target - current) * (1 - Math.exp(-Math.max(0, stepS) / timeConstantS))
    : target;
}
