import { roundTo } from "../../core/numbers";
import { formatNumber } from "../../i18n/format";
import { translate, translateFormat, type TextKey } from "../../i18n/translate";
import type { RideMeta } from "../records";
import { headlineDurations, type BestPowers } from "./power";
import type { RideAnalysis } from "./rideAnalysis";
import { durationLabel, formatDuration, formatKm } from "./rideTexts";
import { powerZoneName } from "./zones";

/** Local time, so that files sort by it: 2024-06-01_1830. */
export function exportStamp(timeMs: number): string {
  const date = new Date(timeMs);
  const [month, day, hour, minute] = [date.getMonth() + 1, date.getDate(), date.getHours(), date.getMinutes()].map(
    (part) => String(part).padStart(2, "0"),
  );
  return `${String(date.getFullYear()).padStart(4, "0")}-${month}-${day}_${hour}${minute}`;
}

/** The name without an ending like ".fit". */
export const exportFileName = (timeMs: number): string => `Tarnwell_${exportStamp(timeMs)}`;

const timesOfDay: readonly { untilHour: number; title: TextKey }[] = [
  { untilHour: 5, title: "Nachtfahrt" },
  { untilHour: 11, title: "Morgenrunde" },
  { untilHour: 14, title: "Mittagsrunde" },
  { untilHour: 18, title: "Nachmittagsrunde" },
  { untilHour: 24, title: "Abendrunde" },
];

export function timeOfDayTitle(timeMs: number): string {
  const hour = new Date(timeMs).getHours();
  return translate(timesOfDay.find(({ untilHour }) => hour < untilHour)?.title ?? "Abendrunde");
}

export function exportTitle({ startedAt, title }: Pick<RideMeta, "startedAt" | "title">): string {
  const name = title.trim();
  const time = timeOfDayTitle(startedAt);
  return name === "" || name === translate("Freie Fahrt") ? time : `${time}: ${name}`;
}

/**
 * Returns the power zones in which the rider spent most of the time, as texts. Zones with less than a minute are left
 * out.
 */
export function topZones(zones: readonly number[], count = 2): string[] {
  return zones
    .map((seconds, zone) => ({ seconds, zone }))
    .filter(({ seconds }) => seconds >= 60)
    .toSorted((a, b) => b.seconds - a.seconds)
    .slice(0, count)
    .map(({ seconds, zone }) => `Z${zone + 1} ${powerZoneName(zone)} ${roundTo(seconds / 60)} min`);
}

/** Describes the ride in several lines for others to read. At `newDurations` it beat all other rides. */
export function describeRide(ride: RideAnalysis, newDurations: readonly number[]): string {
  const { tss, ascentM, avgHr, ef, decouplingPct, avgCadence, bests } = ride;
  const zones = topZones(ride.zones);
  const withValue = headlineDurations.filter((durationS) => bests[durationS] !== null);
  return [
    translateFormat("{km} km in {time}", { km: formatKm(ride.distanceM), time: formatDuration(ride.durationS) }),
    translateFormat("Ø Leistung {w} W · NP {np} W · {kj} kJ", {
      w: formatNumber(ride.avgPowerW),
      np: formatNumber(ride.np),
      kj: formatNumber(roundTo(ride.workKj)),
    }),
    tss > 0 &&
      translateFormat("IF {if} · TSS {tss} · VI {vi}", {
        if: formatNumber(ride.intensity, 2),
        tss: formatNumber(tss),
        vi: formatNumber(ride.vi, 2),
      }),
    ascentM >= 1 && translateFormat("{m} Höhenmeter", { m: formatNumber(ascentM) }),
    avgHr !== null &&
      [
        translateFormat("Ø Puls {bpm}", { bpm: avgHr }),
        ef !== null && translateFormat("Effizienz {ef}", { ef: formatNumber(ef, 2) }),
        decouplingPct !== null && translateFormat("Entkopplung {pct} %", { pct: formatNumber(decouplingPct, 1) }),
      ]
        .filter(Boolean)
        .join(" · "),
    avgCadence !== null && translateFormat("Ø Trittfrequenz {rpm}", { rpm: avgCadence }),
    zones.length > 0 && translateFormat("Meiste Zeit: {list}", { list: zones.join(", ") }),
    newDurations.length > 0
      ? translateFormat("Neue Bestwerte: {list}", { list: bestsList(bests, newDurations) })
      : withValue.length > 0 && translateFormat("Beste Werte: {list}", { list: bestsList(bests, withValue.slice(-2)) }),
    `\n${translate("Gefahren mit Tarnwell")}`,
  ]
    .filter((line) => line !== false)
    .join("\n");
}

function bestsList(bests: BestPowers, durations: readonly number[]): string {
  return durations
    .flatMap((durationS) => {
      const watts = bests[durationS];
      return typeof watts === "number" ? [`${durationLabel(durationS)} ${formatNumber(watts)} W`] : [];
    })
    .join(", ");
}
