import { clamp, finiteOr } from "../../core/numbers";
import { rideEvents } from "../../core/rideEvents";
import { translate, type TextKey } from "../../i18n/translate";
import type { ForkHint, Junction, JunctionGuide, RoutePath } from "../../world/records";
import { keepRightM } from "../steering/roadPlace";

export interface CourseParts {
  /** The main route of one lap. */
  route: RoutePath;
  laps: number;
  /** Where roads meet; none in events, where everybody rides the same way. */
  guide: JunctionGuide | null;
  /** Called when the rider's way ahead has changed; null stands for the main route. */
  onFocus: (route: RoutePath | null) => void;
  /** Asks the rider's bike to steer to a place across the road. */
  onGuide: (lateralM: number) => void;
  /** Called when the rider has left the main road. */
  onSideRoad: (junction: Junction) => void;
}

const sideRoadNames: Readonly<Record<Junction["kind"], TextKey>> = {
  loop: "Schleife",
  climb: "Bergvariante",
  short: "Abkürzung",
};

/** Where a ride is on its course: distance, laps, and the side roads that change both. */
export class RideCourse {
  distM = 0;
  /** Counts from 0. */
  lapNo = 0;
  totalM: number;
  readonly mainTotalM: number;
  /** Where the rider was last on the main route, for the profile. */
  profM = 0;
  /** Whether a side road was taken. Then the ride can't be compared with others on the course. */
  tookSideRoad = false;
  /**
   * Seconds of the last step that lay beyond the line, so that friends who cross it within one frame are still told
   * apart.
   */
  beyondS = 0;
  #lapBaseM = 0;
  /** Place in the lap before the last move. */
  #fromLapM = 0;
  #doneAscentM = 0;
  #hintShown = false;
  #guided = false;

  constructor(private readonly parts: CourseParts) {
    const { route, laps } = parts;
    this.mainTotalM = this.totalM = route.loop ? route.length * Math.max(1, laps) : route.length;
  }

  get lapM(): number {
    return this.distM - this.#lapBaseM;
  }
  get isOffMain(): boolean {
    return this.parts.guide?.off ?? false;
  }
  /** Route of the current lap, which may go over side roads. */
  get lapRoute(): RoutePath {
    return this.parts.guide?.route ?? this.parts.route;
  }
  get ascentM(): number {
    return this.#doneAscentM + this.lapRoute.ascentM;
  }

  /** Returns whether the distance is done. */
  advance(speedMs: number, stepS: number): boolean {
    const byM = Math.max(0, finiteOr(speedMs, 0)) * clamp(finiteOr(stepS, 0), 0, 0.5);
    this.#fromLapM = this.lapM;
    this.beyondS = byM > 0 ? stepS * clamp((this.distM + byM - this.totalM) / byM, 0, 1) : 0;
    this.distM = Math.min(this.totalM, this.distM + byM);
    return this.distM >= this.totalM;
  }

  /** Distance over all laps, measured on the main route; null on a side road. */
  mainOverLaps(): number | null {
    const { guide, route } = this.parts;
    const mainM = guide?.off ? guide.mainEq(this.lapM) : this.lapM;
    return mainM === null ? null : mainM + this.lapNo * route.length;
  }

  /** Where the side road began, over all laps of the main route; null on the main road. */
  exitOverLaps(): number | null {
    const exitM = this.parts.guide?.exitMain(this.lapM) ?? null;
    return exitM === null ? null : exitM + this.lapNo * this.parts.route.length;
  }

  nextLap(): void {
    const { route, laps, guide, onFocus } = this.parts;
    const lap = this.lapRoute;
    if (!route.loop || this.lapNo >= laps - 1 || this.lapM < lap.length) return;
    this.#doneAscentM += lap.ascentM;
    this.#lapBaseM += lap.length;
    this.lapNo++;
    this.#hintShown = this.#guided = false;
    const wasOff = this.isOffMain;
    guide?.newLap();
    if (wasOff) onFocus(null);
  }

  /** Called after each move. Takes a side road, or announces a fork and passes it. */
  checkFork(lateralM: number): void {
    const { guide, route, onGuide, onFocus } = this.parts;
    if (!guide || !route.loop) return;
    const { lapM } = this;
    const taken = guide.update(Math.min(this.#fromLapM, lapM), lapM, lateralM);
    if (taken) return this.#take(taken);
    const hint = guide.hint(lapM, lateralM);
    if (hint && !this.#hintShown) rideEvents.emit({ kind: "forkAhead", distM: hint.inM });
    if (!hint && this.#hintShown) rideEvents.emit({ kind: "forkTaken", dir: 0 });
    this.#hintShown = hint !== null;
    const aim = guide.guide(lapM);
    if (aim !== null && !this.#guided) onGuide(aim);
    this.#guided = aim !== null;
    const planned = guide.planned(lapM);
    onFocus(planned.ids.length > 0 ? planned.route : null);
  }

  #take(junction: Junction): void {
    const { route, laps, onFocus, onGuide, onSideRoad } = this.parts;
    this.tookSideRoad = true;
    this.#hintShown = this.#guided = false;
    rideEvents.emit({ kind: "forkTaken", dir: junction.side });
    const lap = this.lapRoute;
    this.totalM = this.#lapBaseM + lap.length + (laps - this.lapNo - 1) * route.length;
    lap.label = translate(sideRoadNames[junction.kind]);
    onFocus(lap);
    onGuide(keepRightM);
    onSideRoad(junction);
  }

  hint(lateralM: number): ForkHint | null {
    return this.parts.route.loop ? (this.parts.guide?.hint(this.lapM, lateralM) ?? null) : null;
  }

  /**
   * Moves the choice at a fork one step to a side, or to the main road with 0. A card (`isCard`) stands for its own
   * way, whatever was picked before. Returns whether there was anything to pick.
   */
  pick(dir: -1 | 0 | 1, lateralM: number, isCard = false): boolean {
    const { guide } = this.parts;
    if (isCard) guide?.choose(0, this.lapM);
    if (!guide?.choose(dir, this.lapM)) return false;
    rideEvents.emit({ kind: "forkChoice", dir: this.hint(lateralM)?.pick ?? dir });
    return true;
  }

  picked(): Junction | null {
    return this.parts.guide?.picked(this.lapM) ?? null;
  }

  /**
   * Profile of the road still to come, null when it is that of the main route. While `riding`, a side road that was
   * picked counts, too.
   */
  aheadProfile(riding: boolean): AheadProfile | null {
    const { guide, route, laps } = this.parts;
    if (!guide || !route.loop) return null;
    const lap = riding ? guide.planned(this.lapM) : guide.lap;
    if (lap.ids.length === 0) return null;
    return { route: lap.route, at: this.lapM, end: lap.route.length + (laps - this.lapNo - 1) * route.length };
  }
}

export interface AheadProfile {
  route: RoutePath;
  at: number;
  end: number;
}
