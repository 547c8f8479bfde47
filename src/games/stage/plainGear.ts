import { baseRatio, virtualGrade } from "../../core/gearing";
import type { TrainerHub } from "../../core/trainerHub";
import { riderModel, rollingResistance } from "../../core/riderModel";

/** Cadence and grade at which most games are ridden. */
const [usualRpm, usualPct] = [85, 3];

/**
 * The gear in which the trainer gets the grade that a game shows. In a harder gear it would get many times that grade,
 * and games that show no gear don't say why.
 */
export function plainGear({ settings, drivetrain }: Pick<TrainerHub, "settings" | "drivetrain">): number {
  const trainer = { massKg: settings.trainerMassKg, crr: rollingResistance.asphalt };
  const trainerMs = (usualRpm / 60) * baseRatio(drivetrain) * drivetrain.wheelM;
  const faults = drivetrain.gears.map((_, gear) =>
    Math.abs(virtualGrade(riderModel(settings), drivetrain, trainer, gear, trainerMs, usualPct) - usualPct),
  );
  return faults.indexOf(Math.min(...faults));
}
