import { translate, type TextKey } from "../../i18n/translate";

/** Upper ends of the power zones as shares of the FTP; the last zone has none. */
export const powerZoneBounds = [0.55, 0.75, 0.9, 1.05, 1.2, 1.5] as const;
/** Upper ends of the heart rate zones as shares of the highest heart rate. */
export const hrZoneBounds = [0.6, 0.7, 0.8, 0.9] as const;
/** Lower ends of the heart rate zones; below the first nobody trains. */
export const hrZoneFloors = [0.5, ...hrZoneBounds] as const;
/**
 * Bounds between the ranges of cadence, in rpm. The first range is below the first bound, the last one from the last
 * bound on.
 */
export const cadenceBounds = [60, 70, 80, 90, 100, 110] as const;

const powerZones: readonly TextKey[] = ["Erholung", "Grundlage", "Tempo", "Schwelle", "VO2max", "Anaerob", "Sprint"];
const hrZones: readonly TextKey[] = ["Sehr leicht", "Leicht", "Mittel", "Hart", "Maximal"];

const zoneOf = (bounds: readonly number[], isBelow: (bound: number) => boolean): number => {
  const zone = bounds.findIndex(isBelow);
  return zone < 0 ? bounds.length : zone;
};

/** 0 to 6. Exactly at a bound is still the easier zone. */
export const powerZoneIndex = (ftpShare: number): number =>
  zoneOf(powerZoneBounds, (bound) => ftpShare <= bound + 1e-9);

/** Watts by which the power may cross a zone's bound before the shown zone changes: nobody pedals more steadily. */
const unsteadyW = 2;

/** 0 to 6. Close to a bound it stays with the zone shown before, or it would change every second. */
export function shownPowerZone(powerW: number, ftpW: number, before?: number): number {
  if (!(ftpW > 0) || !Number.isFinite(powerW)) return 0;
  const zoneAt = (watts: number) => powerZoneIndex(watts / ftpW);
  const mayStay = before !== undefined && zoneAt(powerW - unsteadyW) <= before && before <= zoneAt(powerW + unsteadyW);
  return mayStay ? before : zoneAt(powerW);
}

/** 0 to 4. Exactly at a bound is the harder zone already. */
export const hrZoneIndex = (bpm: number, maxHr: number): number => zoneOf(hrZoneBounds, (bound) => bpm < bound * maxHr);

export const powerZoneName = (zone: number): string => translate(powerZones[zone] ?? "Sprint");
export const hrZoneName = (zone: number): string => translate(hrZones[zone] ?? "Maximal");

/** Seconds in each zone, of values one second apart. */
function timesOf(zones: number, values: readonly number[], zoneAt: (value: number) => number): number[] {
  const times = Array.from({ length: zones }, () => 0);
  for (const value of values) times[zoneAt(value)]++;
  return times;
}

export const powerZoneTimes = (watts: readonly number[], ftpW: number): number[] =>
  timesOf(powerZones.length, ftpW > 0 ? watts : [], (powerW) => powerZoneIndex(powerW / ftpW));

/** The heart rates that were really measured. */
export const knownPulses = (bpms: readonly (number | null)[]): number[] =>
  bpms.filter((bpm): bpm is number => bpm !== null && bpm > 0);

export const hrZoneTimes = (bpms: readonly (number | null)[], maxHr: number): number[] =>
  timesOf(hrZones.length, maxHr > 0 ? knownPulses(bpms) : [], (bpm) => hrZoneIndex(bpm, maxHr));

/** Returns the seconds in each range of cadence. Seconds without pedalling don't count. */
export const cadenceBins = (rpms: readonly number[]): number[] =>
  timesOf(
    cadenceBounds.length + 1,
    rpms.filter((rpm) => rpm > 0),
    (rpm) => zoneOf(cadenceBounds, (bound) => rpm < bound),
  );
