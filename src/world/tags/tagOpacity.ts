import { smoothStep } from "../../core/easing";

export type NameMode = "off" | "near" | "always";

/**
 * Metres between which names fade out close to the camera: nobody needs the name of somebody whose back fills the
 * picture.
 */
const close = { fromM: 2.6, toM: 3.6 };
const far = { near: { fromM: 45, toM: 60 }, always: { fromM: 150, toM: 450 } };
const risePerS = 3;
const fallPerS = 4;

/** How well the name of somebody at this distance is seen, 0 to 1. */
export function tagOpacity(awayM: number, mode: NameMode): number {
  if (mode === "off" || !Number.isFinite(awayM)) return 0;
  const { fromM, toM } = far[mode];
  return awayM >= toM ? 0 : smoothStep(close.fromM, close.toM, awayM) * (1 - smoothStep(fromM, toM, awayM));
}

/** The next opacity on the way to `goal`. */
export function fade(opacity: number, goal: number, stepS: number): number {
  return goal > opacity ? Math.min(goal, opacity + risePerS * stepS) : Math.max(goal, opacity - fallPerS * stepS);
}
