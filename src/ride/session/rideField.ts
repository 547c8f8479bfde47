import { roundTo } from "../../core/numbers";
import type { AppSettings } from "../../core/settings";
import type { RideRecord } from "../../training/records";
import type { CourseMark, RiderSnapshot, RouteEntry, RoutePath } from "../../world/records";
import { bikeZone, isUprightBike, pickBikeType } from "../../world/riders/bikeCatalog";
import { botLooks, defaultLook } from "../../world/riders/looks";
import { cornerLimiter } from "../../world/routes/corners";
import { detectCourseMarks } from "../../world/routes/courseMarks";
import { translate } from "../../i18n/translate";
import { PackDirector, type PackEvent } from "../pack/packDirector";
import { BotRider } from "../riders/botRider";
import { botRoster, type BotSpec } from "../riders/botRoster";
import { crossWindAt } from "../riders/crossWind";
import { GhostRider } from "../riders/ghostRider";
import type { EventRideInfo } from "./eventClock";
import type { RideWorldView } from "./ridePorts";

/** The recorder writes a second down a little after it has passed. */
const ghostDelayS = 0.6;
const uprightWkgFactor = 0.86;

export interface FieldParts {
  entry: RouteEntry;
  route: RoutePath;
  totalM: number;
  settings: Pick<AppSettings, "ftpW" | "riderKg">;
  bots: number;
  ghostRide: RideRecord | null;
  event?: EventRideInfo;
}

/** Everybody else in the ride: the ghost, and computer riders who ride as a pack. */
export class RideField {
  readonly ghost: GhostRider | null;
  readonly bots: readonly BotRider[];
  readonly sources: readonly (GhostRider | BotRider)[];
  #pack: PackDirector;
  readonly #crossWind: (distanceM: number) => number;
  readonly #specs: readonly BotSpec[];

  constructor(private readonly parts: FieldParts) {
    const { entry, route, totalM, ghostRide } = parts;
    const samples = ghostRide?.samples ?? [];
    this.ghost = samples.length > 5
      ? new GhostRider(translate("Bestzeit"), samples.map(({ s, distanceM, speedMs, cadenceRpm, powerW }) => ({ s: s + ghostDelayS, distanceM, speedMs, cadenceRpm, powerW })), totalM)
      : null;
    this.#specs = this.#roster();
    const marks: readonly CourseMark[] = this.#specs.length > 0 ? detectCourseMarks(route) : [];
    const cornerLimit = cornerLimiter(route);
    const gradeAt = (distanceM: number) => route.gradeAt(distanceM);
    this.bots = this.#specs.map((spec) => new BotRider(spec, gradeAt, totalM, { marks, lapM: route.loop ? route.length : 0, cornerLimit }));
    this.sources = this.ghost ? [this.ghost, ...this.bots] : this.bots;
    this.#crossWind = crossWindAt(route, entry.seed);
    this.#pack = new PackDirector(this.bots, entry.seed, { crossWind: this.#crossWind });
  }

  /** How well the rider sits in a wheel, 0 to 1. */
  get selfDraft(): number { return this.#pack.selfDraft; }

  addTo(view: RideWorldView): void {
    if (this.ghost) view.addRider("ghost", "ghost", defaultLook, this.ghost.name);
    this.bots.forEach(({ id, name }, i) => view.addRider(id, "bot", botLooks[i % botLooks.length], name, undefined, this.#bikeOf(id)));
  }

  /** The computer riders' plans for this frame, before they ride. */
  plan(stepS: number, timeS: number, self: RiderSnapshot, online: readonly RiderSnapshot[]): readonly PackEvent[] {
    return this.#pack.update(stepS, timeS, self, online);
  }

  /** After a side road nobody is where the rider left them. */
  meetAgain(lapNo: number): void {
    this.#pack = new PackDirector(this.bots, this.parts.entry.seed + lapNo + 1, { crossWind: this.#crossWind });
  }

  #bikeOf(id: string) {
    const { entry, event } = this.parts;
    return pickBikeType(`${entry.seed}:${id}`, bikeZone(entry), event !== undefined);
  }

  #roster(): BotSpec[] {
    const { settings, bots, event } = this.parts;
    return botRoster(settings.ftpW, settings.riderKg, bots).map((spec, i) => {
      if (event) {
        if (!event.wkg) return spec;
        const [low, high] = event.wkg;
        return { ...spec, wkg: roundTo(low + (high - low) * Math.min(1, 0.25 + 0.2 * i), 0.1) };
      }
      if (!isUprightBike(this.#bikeOf(spec.id))) return spec;
      // Nobody races on a city bike.
      return { ...spec, wkg: roundTo(spec.wkg * uprightWkgFactor, 0.01), profile: { cadence: 62 + spec.seed * 7 % 10, attack: 0, sprint: 0 } };
    });
  }
}
