import { roundTo } from "../../core/numbers";
import type { AppSettings } from "../../core/settings";
import { translate } from "../../i18n/translate";
import type { EventRideInfo } from "../../online/groups/event/eventRide";
import type { RideRecord } from "../../training/records";
import type { RouteEntry, RoutePath } from "../../world/records";
import { bikeZone, isUprightBike, pickBikeType } from "../../world/riders/bikeCatalog";
import { companionLook, defaultLook } from "../../world/riders/looks";
import { cornerLimiter } from "../../world/routes/corners";
import { detectCourseMarks } from "../../world/routes/courseMarks";
import { BotRider } from "../riders/botRider";
import { botRoster, namesBeside, type BotSpec } from "../riders/botRoster";
import { GhostRider } from "../riders/ghostRider";
import type { FieldRider } from "./rideField";

/** The recorder writes a second down a little after it has passed. */
const ghostDelayS = 0.6;
/** Longest time that a recording may lack before the line, with some margin: the recorder writes whole seconds only. */
const unrecordedS = 1.5;
const uprightWkgFactor = 0.86;

/** Returns the ghost of the best earlier ride, or nobody when too little of it was recorded. */
export function ghostRiders(ride: RideRecord | null, totalM: number): FieldRider[] {
  const samples = ride?.samples ?? [];
  if (samples.length <= 5) return [];
  const delayed = samples.map(({ s, distanceM, speedMs, cadenceRpm, powerW }) => ({
    s: s + ghostDelayS,
    distanceM,
    speedMs,
    cadenceRpm,
    powerW,
  }));
  const last = delayed[delayed.length - 1];
  const leftM = totalM - last.distanceM;
  if (leftM > 0 && leftM < unrecordedS * last.speedMs)
    delayed.push({ ...last, s: last.s + leftM / last.speedMs, distanceM: totalM });
  return [{ rider: new GhostRider(translate("Bestzeit"), delayed, totalM), look: defaultLook }];
}

interface Ride {
  entry: RouteEntry;
  route: RoutePath;
  totalM: number;
  settings: Pick<AppSettings, "ftpW" | "riderKg" | "riderName">;
  event: EventRideInfo | undefined;
}

/** Computer riders about as strong as the rider, or as an event wants them. */
export function companions(
  count: number,
  { entry, route, totalM, settings: { ftpW, riderKg, riderName }, event }: Ride,
): FieldRider[] {
  const roster = botRoster(ftpW, riderKg, count, namesBeside([riderName, ...(event?.riders ?? [])]));
  if (roster.length === 0) return [];
  const road = {
    marks: detectCourseMarks(route),
    lapM: route.loop ? route.length : 0,
    cornerLimit: cornerLimiter(route),
  };
  const gradeAt = (distanceM: number) => route.gradeAt(distanceM);
  return roster.map((spec, i) => {
    const bikeType = pickBikeType(`${entry.seed}:${spec.id}`, bikeZone(entry), event !== undefined);
    const fitted = event ? inBand(spec, i, event.wkg) : isUprightBike(bikeType) ? unhurried(spec) : spec;
    return { rider: new BotRider(fitted, gradeAt, totalM, road), look: companionLook(i), bikeType };
  });
}

function inBand(spec: BotSpec, i: number, band: EventRideInfo["wkg"]): BotSpec {
  if (!band) return spec;
  const [low, high] = band;
  return { ...spec, wkg: roundTo(low + (high - low) * Math.min(1, 0.25 + 0.2 * i), 0.1) };
}

/** Makes a companion slower and calmer: nobody races on a city bike. */
const unhurried = (spec: BotSpec): BotSpec => ({
  ...spec,
  wkg: roundTo(spec.wkg * uprightWkgFactor, 0.01),
  profile: { cadence: 62 + ((spec.seed * 7) % 10), attack: 0, sprint: 0 },
});
