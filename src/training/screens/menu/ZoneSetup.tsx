import { useMemo, useState } from "react";
import { roundTo } from "../../../core/numbers";
import { translate, translateFormat } from "../../../i18n/translate";
import { SegmentedControl } from "../../../ui/SegmentedControl";
import { useSettings } from "../../../ui/useSettings";
import { formatDuration } from "../../analysis/rideTexts";
import { powerZoneBounds, powerZoneName } from "../../analysis/zones";
import { WorkoutChart } from "../../charts/WorkoutChart";
import { workoutDurationS } from "../../workouts/steps";
import { zoneHoldFractions, zoneHoldMinutes, zoneWorkout } from "../../workouts/zoneWorkout";
import { StartRow } from "./StartRow";
import type { Go } from "./trainingView";
import { powerZoneRanges } from "./zoneRanges";

export function ZoneSetup({ go }: { go: Go }) {
  const { ftpW } = useSettings();
  const [zone, setZone] = useState(1);
  const [minutes, setMinutes] = useState<number>(45);
  const workout = useMemo(() => zoneWorkout(zone, minutes), [zone, minutes]);
  const range =
    zone === 0 ? translateFormat("bis {w} W", { w: roundTo(powerZoneBounds[0] * ftpW) }) : powerZoneRanges(ftpW)[zone];
  return (
    <div className="card">
      <div className="setup-choice">
        <SegmentedControl
          label={translate("Zone")}
          value={zone}
          onChange={setZone}
          options={zoneHoldFractions.map((_, value) => ({ value, label: `Z${value + 1}` }))}
        />
        <span className={`zone-${zone}`}>
          <i className="zone-swatch" />
          {`Z${zone + 1} ${powerZoneName(zone)} · ${range}`}
        </span>
      </div>
      <div className="setup-choice">
        <SegmentedControl
          label={translate("Dauer")}
          value={minutes}
          onChange={setMinutes}
          options={zoneHoldMinutes.map((m) => ({ value: m, label: translateFormat("{m} min", { m }) }))}
        />
      </div>
      <WorkoutChart steps={workout.steps} big />
      {zone >= 3 && <p className="note">{translate("Harte Zonen werden in Blöcke mit Pausen geteilt.")}</p>}
      <StartRow onStart={() => go({ v: "play", w: workout, sprintsFree: false })}>
        <span>{formatDuration(workoutDurationS(workout.steps))}</span>
      </StartRow>
    </div>
  );
}
