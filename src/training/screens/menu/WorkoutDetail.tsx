import { useState } from "react";
import { roundTo } from "../../../core/numbers";
import { formatNumber } from "../../../i18n/format";
import { translate, translateFormat } from "../../../i18n/translate";
import { SegmentedControl } from "../../../ui/SegmentedControl";
import { StatValue } from "../../../ui/StatValue";
import { useSettings } from "../../../ui/useSettings";
import { formatDuration } from "../../analysis/rideTexts";
import { WorkoutChart } from "../../charts/WorkoutChart";
import type { Workout } from "../../records";
import { categoryName, stepKindName } from "../../workouts/names";
import { intervalCount, stepTimeline, stepZone, workoutLoad } from "../../workouts/steps";
import { stepWatts } from "../frame/stepSummary";
import { StartRow } from "./StartRow";
import type { Go } from "./trainingView";

/** Describes a workout step by step, with the button that starts it. */
export function WorkoutDetail({ workout, go }: { workout: Workout; go: Go }) {
  const { ftpW } = useSettings();
  const [sprints, setSprints] = useState<"erg" | "free">("erg");
  const { steps } = workout;
  const { durationS, intensity, tss } = workoutLoad(steps);
  return (
    <>
      <div className="card">
        <div className="row">
          <h2>{workout.name()}</h2>
          <span className="category">{categoryName(workout.category)}</span>
        </div>
        <p>{workout.description()}</p>
        <WorkoutChart steps={steps} big />
        <div className="stats">
          <StatValue label={translate("Dauer")} value={formatDuration(durationS)} />
          <StatValue label={translate("Harte Abschnitte")} value={intervalCount(steps)} />
          <StatValue label={translate("Intensität (IF)")} value={formatNumber(intensity, 2)} />
          <StatValue label={translate("Belastung (TSS)")} value={roundTo(tss)} />
        </div>
        {steps.some(({ kind }) => kind === "sprint") && (
          <div className="row">
            <span>{translate("Sprints fahren mit")}</span>
            <SegmentedControl
              label={translate("Sprints")}
              value={sprints}
              onChange={setSprints}
              options={[
                { value: "erg", label: translate("Fester Leistung") },
                { value: "free", label: translate("Freiem Schalten") },
              ]}
            />
          </div>
        )}
        <StartRow onStart={() => go({ v: "play", w: workout, sprintsFree: sprints === "free" })}>
          <span className="note">
            {translateFormat("Ziele bezogen auf deine FTP von {w} W.", { w: formatNumber(ftpW) })}
          </span>
        </StartRow>
      </div>
      <div className="card">
        <h3>{translate("Ablauf")}</h3>
        <table className="workout-steps">
          <tbody>
            {stepTimeline(steps).map((step) => (
              <tr key={step.index} className={`zone-${stepZone(step)}`}>
                <td>{formatDuration(step.startS)}</td>
                <th scope="row">
                  <i className="zone-swatch" />
                  {stepKindName(step.kind)} · {formatDuration(step.durS)}
                </th>
                <td>{stepWatts(step, ftpW)}</td>
                <td>{step.cadence !== undefined && `${step.cadence} ${translate("U/min")}`}</td>
              </tr>
            ))}
          </tbody>
        </table>
      </div>
    </>
  );
}
