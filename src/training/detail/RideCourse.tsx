import { useMemo } from "react";
import { translate } from "../../i18n/translate";
import { meanOf } from "../analysis/power";
import { SeriesPanels, type PanelSeries } from "../charts/SeriesPanels";
import type { RideRecord } from "../records";

/** What was measured, second by second. */
export function RideCourse({ ride }: { ride: RideRecord }) {
  const list = useMemo(() => panelsOf(ride), [ride]);
  return (
    <div className="card">
      <h3>{translate("Verlauf der Fahrt")}</h3>
      <SeriesPanels list={list} durationS={ride.durationS} />
    </div>
  );
}

function panelsOf({ samples }: RideRecord): PanelSeries[] {
  const pulses = samples.map(({ heartRateBpm }) => (heartRateBpm !== null && heartRateBpm > 0 ? heartRateBpm : null));
  const cadences = samples.map(({ cadenceRpm }) => cadenceRpm);
  // Standstill doesn't lower the mean cadence. The ride's figures leave it out too.
  const turning = cadences.filter((rpm) => rpm > 0);
  const heights = samples.map(({ altM }) => altM);
  return [
    { label: translate("Leistung"), values: samples.map(({ powerW }) => powerW), series: "power", unit: "W", min: 0 },
    ...(pulses.some((bpm) => bpm !== null)
      ? [{ label: translate("Puls"), values: pulses, series: "heart" as const, unit: "bpm" }]
      : []),
    {
      label: translate("Trittfrequenz"),
      values: cadences,
      series: "cadence",
      unit: translate("U/min"),
      min: 0,
      mean: turning.length > 0 ? meanOf(turning) : null,
    },
    ...(heights.some((altM) => altM !== 0)
      ? [{ label: translate("Höhe"), values: heights, series: "altitude" as const, unit: "m" }]
      : []),
  ];
}
