import type { ClipName } from "./records";

/** Number of frames that are kept of each clip. They lie one after another in this order. */
export const clipFrames: readonly (readonly [clip: ClipName, frames: number])[] = [
  ["Walk", 24],
  ["Run", 16],
  ["Idle", 20],
  ["Clap", 16],
  ["Wave", 16],
  ["Sit", 16],
];

const standsBelowMs = 0.15;
const runsFromMs = 2.6;

export function clipForSpeed(speedMs: number, standing: ClipName = "Idle"): ClipName {
  const pace = Math.abs(speedMs);
  if (pace < standsBelowMs) return standing === "Walk" || standing === "Run" ? "Idle" : standing;
  return pace >= runsFromMs ? "Run" : "Walk";
}
