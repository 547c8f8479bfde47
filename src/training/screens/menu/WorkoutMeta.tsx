import { roundTo } from "../../../core/numbers";
import { translateFormat } from "../../../i18n/translate";
import { formatDuration } from "../../analysis/rideTexts";
import type { Workout } from "../../records";
import { categoryName } from "../../workouts/names";
import { workoutLoad } from "../../workouts/steps";

/** Kind, length and load in one line. */
export function WorkoutMeta({ workout, ftpW }: { workout: Workout; ftpW: number }) {
  const { durationS, tss, intensity } = workoutLoad(workout.steps);
  return (
    <span className="workout-meta">
      <span className="category">{categoryName(workout.category)}</span>
      <span>
        {formatDuration(durationS)} · {translateFormat("TSS {n}", { n: roundTo(tss) })} ·{" "}
        {translateFormat("Ø {w} W", { w: roundTo(intensity * ftpW) })}
      </span>
    </span>
  );
}
