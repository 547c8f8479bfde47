import type { GameDifficulty } from "../records";

/** Powers are shares of the rider's FTP. Altitudes go from 0 to 100; radii are in the same unit. */
export interface FlightLevel {
  /** Power that holds altitude 0, and altitude 100. */
  lo: number;
  hi: number;
  ringR: number;
  /** Cruising speed in m/s. */
  speed: number;
  /** Length of the level in seconds. */
  duration: number;
  /** Chance of a storm between two rings. */
  stormRate: number;
  stormR: number;
  /** Added to the trainer's grade in a head wind, in %. */
  headGrade: number;
  /** Seconds from ring to ring, at least and at most. */
  gapS: readonly [min: number, max: number];
  /** How much the power may change per second between two rings, and at most. */
  jumpRate: number;
  jumpCap: number;
  /** Chance that a ring starts a series. */
  seriesRate: number;
}

export const flightLevels: Readonly<Record<GameDifficulty, FlightLevel>> = {
  easy: {
    lo: 0.3,
    hi: 0.95,
    ringR: 13,
    speed: 16,
    duration: 150,
    stormRate: 0.25,
    stormR: 8,
    headGrade: 2.5,
    gapS: [4.4, 6.2],
    jumpRate: 0.035,
    jumpCap: 0.15,
    seriesRate: 0.1,
  },
  medium: {
    lo: 0.4,
    hi: 1.1,
    ringR: 10.5,
    speed: 18,
    duration: 180,
    stormRate: 0.4,
    stormR: 9.5,
    headGrade: 3.5,
    gapS: [3.8, 5.6],
    jumpRate: 0.045,
    jumpCap: 0.22,
    seriesRate: 0.14,
  },
  hard: {
    lo: 0.5,
    hi: 1.25,
    ringR: 8.5,
    speed: 20,
    duration: 210,
    stormRate: 0.55,
    stormR: 11,
    headGrade: 4.5,
    gapS: [3.2, 5],
    jumpRate: 0.055,
    jumpCap: 0.28,
    seriesRate: 0.18,
  },
};

export const flightConstants = {
  baseGradePct: 0.5,
  thermalGradePct: -1.5,
  gradeRatePctS: 0.8,
  /** What the wind adds to the power that an altitude needs. */
  headShift: 0.12,
  thermalShift: -0.1,
  /** How far up or down the buttons take the glider. */
  dodge: 16,
  stormMargin: 2.5,
  crashPenalty: 50,
  seriesGapS: 1.5,
  shieldS: 5,
  graceS: 1.5,
  mostShields: 2,
} as const;
