import type { GameDifficulty } from "../records";

export interface SprintLevel {
  /** What the opponents ride at, as a share of the rider's FTP. */
  botPower: number;
  /** How far their form may be off from that, up or down. */
  spread: number;
  /** Metres of the three heats. */
  distances: readonly number[];
}

export const sprintDifficulties: Readonly<Record<GameDifficulty, SprintLevel>> = {
  easy: { botPower: 0.9, spread: 0.05, distances: [200, 250, 300] },
  medium: { botPower: 0.95, spread: 0.06, distances: [200, 300, 400] },
  hard: { botPower: 1, spread: 0.06, distances: [250, 400, 500] },
};

export const sprintConstants = {
  lanes: 4,
  bikeLengthM: 1.8,
  draftReachM: 9,
  mostDraft: 0.35,
  lightEveryS: 0.6,
  lights: 5,
  betweenS: 5.5,
  boostS: 3,
  boostFactor: 1.15,
  /**
   * The slingshot out of a slipstream: seconds in the full draft that charge it, seconds that it lasts, what it adds to
   * the power at full charge, and the charge that it loses in a second without draft.
   */
  slingChargeS: 3,
  slingS: 2.5,
  slingPower: 0.3,
  slingDrainPerS: 0.15,
  longestHeatS: 240,
} as const;
