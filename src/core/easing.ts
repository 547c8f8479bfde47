import { clamp } from "./numbers";

export function lerp(from: number, to: number, share: number): number {
  return from + (to - from) * share;
}

/** Eases from 0 to 1, slowly at both ends. Shares below 0 give 0, those above 1 give 1. */
export function smoothUnit(share: number): number {
  const t = clamp(share, 0, 1);
  return t * t * (3 - 2 * t);
}

/** 0 at `edge0`, 1 at `edge1` and smooth between them. With `edge0` above `edge1` it falls; equal edges make a step. */
export function smoothStep(edge0: number, edge1: number, x: number): number {
  if (edge0 === edge1) return x < edge0 ? 0 : 1;
  return smoothUnit((x - edge0) / (edge1 - edge0));
}

/**
 * Moves `current` towards `target`. After each `timeConstantS`, about a third of the distance is left; with 0 it
 * arrives at once.
 */
export function approach(current: number, target: number, stepS: number, timeConstantS: number): number {
  return timeConstantS > 0
    ? current + (target - current) * (1 - Math.exp(-Math.max(0, stepS) / timeConstantS))
    : target;
}
