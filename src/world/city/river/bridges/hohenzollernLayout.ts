import { carriagewayHalfM } from "./bridgePalette";

/** Metres to the right of the road's middle. */
export const trussPlanes = [7.6, 18.1, 28.6, 39.1] as const;
export const outerPlanes = [trussPlanes[0], trussPlanes[3]] as const;
export const pierSpan = [-5.8, 45] as const;
export const footpath = [39.7, 44.2] as const;
export const lampsRight = 7.15;
export const fencesRight = [6.75, 39.95] as const;
/** Between road and trusses, lamps and a fence stand on a ledge. */
export const ledge = [carriagewayHalfM - 0.5, 7.3] as const;

/** Top of what people walk on. */
export const pathTopM = -0.02;
/** Underside of the girders. Piers end here. */
export const girderFootM = -2.1;

/** Places of the bridge's parts along its axis. */
export interface HohenzollernLength {
  start: number;
  end: number;
  /** Both ends of each arch. */
  arches: readonly (readonly [from: number, to: number])[];
}

export function hohenzollernLength(spans: readonly number[], abutmentM: number): HohenzollernLength {
  const start = -spans.reduce((sum, spanM) => sum + spanM, 0) / 2 - abutmentM;
  let at = start + abutmentM;
  const arches = spans.map((spanM) => [at, (at += spanM)] as const);
  return { start, end: -start, arches };
}
