import { useMemo } from "react";
import { translate } from "../../i18n/translate";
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

/** Without a pulse or a turning pedal there is a gap, which no mean counts. */
const aboveZero = (value: number | null) => value !== null && value > 0 ? value : null;

function panelsOf({ samples }: RideRecord): PanelSeries[] {
  const pulses = samples.map(({ heartRateBpm }) => aboveZero(heartRateBpm));
  const heights = samples.map(({ altM }) => altM);
  return [
    { label: translate("Leistung"), values: samples.map(({ powerW }) => powerW), series: "power", unit: "W", min: 0 },
    ...pulses.some((bpm) => bpm !== null) ? [{ label: translate("Puls"), values: pulses, series: "heart" as const, unit: "bpm" }] : [],
    { label: translate("Trittfrequenz"), values: samples.map(({ cadenceRpm }) => aboveZero(cadenceRpm)), series: "cadence", unit: translate("U/min"), min: 0 },
    ...heights.some((altM) => altM !== 0) ? [{ label: translate("Höhe"), values: heights, series: "altitude" as const, unit: "m" }] : [],
  ];
}
