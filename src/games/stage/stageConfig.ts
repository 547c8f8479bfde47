import type { TrainerHub } from "../../core/trainerHub";
import type { GameConfig, GameDifficulty } from "../records";

export function gameConfigFromSettings(
  { settings, drivetrain }: Pick<TrainerHub, "settings" | "drivetrain">,
  difficulty: GameDifficulty,
  seed: number,
): GameConfig {
  const {
    ftpW,
    riderKg,
    bikeKg,
    limits: { minGradePct, maxGradePct },
  } = settings;
  return {
    difficulty,
    ftpW,
    massKg: riderKg + bikeKg,
    seed,
    minGradePct,
    maxGradePct,
    gearRatios: drivetrain.gears,
    wheelM: drivetrain.wheelM,
  };
}

/** Seed of a run's course. It differs even between two runs that start in the same millisecond. */
export const newSeed = (nowMs: number, random: () => number): number =>
  (nowMs ^ Math.floor(random() * 2_147_483_647)) >>> 0;
