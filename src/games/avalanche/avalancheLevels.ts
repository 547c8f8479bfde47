import type { GameDifficulty } from "../records";

export interface AvalancheLevel {
  /** The avalanche climbs like a rider who holds this share of the FTP. */
  avPower: number;
  /** Share by which the avalanche's power grows in the course of the run. */
  avRamp: number;
  /** Lowest and highest grade of the pass, in %. */
  grades: readonly [low: number, high: number];
  /** Seconds that the course takes at FTP. */
  duration: number;
  /** Metres between rider and avalanche at the start. */
  startGap: number;
  /** Metres from one obstacle to the next, at least and at most. */
  obstacleEvery: readonly [min: number, max: number];
  /** Chance of a second obstacle right behind one. */
  pairChance: number;
}

export const avalancheLevels: Readonly<Record<GameDifficulty, AvalancheLevel>> = {
  easy: {
    avPower: 0.84,
    avRamp: 0.04,
    grades: [1, 6],
    duration: 120,
    startGap: 55,
    obstacleEvery: [70, 130],
    pairChance: 0,
  },
  medium: {
    avPower: 0.98,
    avRamp: 0.06,
    grades: [2, 8],
    duration: 150,
    startGap: 48,
    obstacleEvery: [50, 95],
    pairChance: 0.2,
  },
  hard: {
    avPower: 1.06,
    avRamp: 0.07,
    grades: [3, 10],
    duration: 180,
    startGap: 42,
    obstacleEvery: [38, 75],
    pairChance: 0.3,
  },
};

export const avalancheConstants = {
  /** Seconds until the avalanche starts to roll. */
  releaseS: 3,
  hopDurationS: 0.7,
  hopApexM: 1.3,
  perfectHopS: 0.35,
  perfectToleranceS: 0.11,
  /** Metres that the wheels must be above the road to clear an obstacle, and to reach a gem in the air. */
  clearHeightM: 0.35,
  highGemM: 0.6,
  freezeDurationS: 5,
  tailwindDurationS: 8,
  tailwindMs: -4,
  tailwindReliefPct: 2.5,
  /** Share of the speed that is left after a crash. */
  crashSpeedShare: 0.35,
  maxCourseM: 4000,
  wheelRadiusM: 0.34,
  /**
   * Bonus for a close escape: armed once the avalanche is closer than the first distance, paid once it is further away
   * than the second.
   */
  nearMissArmM: 9,
  nearMissReleaseM: 22,
} as const;

/** Jumps in a row at which the points for each jump go up. */
export const streakMilestones: readonly number[] = [3, 5, 8, 12];
