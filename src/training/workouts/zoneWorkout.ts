import { clamp, roundTo } from "../../core/numbers";
import { translate } from "../../i18n/translate";
import type { Workout, WorkoutStep } from "../records";
import { coolStep, repeatSteps, restStep, steadyStep, warmStep, workStep } from "./makeSteps";

/** Power at which each zone from Z1 to Z5 is held, as a share of the FTP. */
export const zoneHoldFractions = [0.5, 0.65, 0.83, 0.98, 1.12] as const;
export const zoneHoldMinutes = [20, 30, 45, 60, 90] as const;

/** Makes a workout of about `minutes` that holds one zone. Hard zones come in whole blocks with rests between. */
export function zoneWorkout(zone: number, minutes: number): Workout {
  const index = clamp(zone, 0, zoneHoldFractions.length - 1);
  return {
    id: `zone-${index + 1}-${minutes}`,
    category: "zone",
    name: () => `${translate("Zone halten")} Z${index + 1}`,
    description: () => translate("Eine Leistungszone gleichmäßig halten."),
    steps: zoneSteps(index, minutes),
  };
}

function zoneSteps(index: number, minutes: number): WorkoutStep[] {
  const fraction = zoneHoldFractions[index];
  const edge = minutes >= 30 ? 5 : 3;
  const main = Math.max(5, minutes - 2 * edge);
  if (index <= 2) {
    return [
      warmStep(edge, 0.45, Math.min(0.65, fraction)),
      steadyStep(roundTo(main * 60), fraction, 88),
      coolStep(edge, Math.min(0.6, fraction), 0.4),
    ];
  }
  const [workMin, restMin, blockMin] = index === 3 ? [10, 5, 15] : [4, 4, 8];
  const blocks = Math.max(1, roundTo(main / blockMin));
  return [
    warmStep(edge),
    ...repeatSteps(blocks, workStep(workMin * 60, fraction, 92), restStep(restMin * 60)),
    coolStep(edge),
  ];
}
