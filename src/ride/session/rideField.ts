import type { BikeType } from "../../core/settings";
import type { SegmentRider } from "../../training/progress/segmentRace";
import type { RiderSnapshot, RiderSnapshots, RoutePath } from "../../world/records";
import type { RiderLook } from "../../world/riders/looks";
import { PackDirector, type PackEvent } from "../pack/packDirector";
import { PassWatch } from "../pack/passWatch";
import { behindM, besideLineM } from "../pack/room";
import type { BotRider } from "../riders/botRider";
import { crossWindAt } from "../riders/crossWind";
import { draftBehind, easeDraft, type Draft } from "../riders/drafting";
import type { GhostRider } from "../riders/ghostRider";
import { wrapGap } from "../riders/loopGaps";
import { restsAtM } from "../riders/rollingOut";
import { emptySnapshot, type SelfRider } from "../riders/selfRider";
import type { RideWorldView } from "./ridePorts";

/**
 * Somebody from outside the ride: a friend online, or a cyclist who comes the other way. Whoever brings them along also
 * moves them.
 */
export interface Guest {
  readonly id: string;
  readonly kind: "remote" | "oncoming";
  /** Shown above their head, unless it is empty. */
  readonly name: string;
  readonly snapshot: RiderSnapshot;
  /** Where they really are, for somebody whom the picture may show beside that place. */
  readonly ridden?: Readonly<Pick<RiderSnapshot, "distM" | "lateralM">>;
}

/** Somebody for the road, and what they look like there. */
export interface FieldRider {
  readonly rider: SelfRider | GhostRider | BotRider | Guest;
  readonly look: RiderLook;
  /** Decides about face and hair; otherwise their name does. */
  readonly key?: string;
  readonly bikeType?: BikeType;
}

interface Place {
  readonly rider: FieldRider["rider"];
  /** Their state on the main road. Laps are counted as for this program's rider, so that distances can be compared. */
  readonly onMain: RiderSnapshot;
  /** Wind shadow and steering go by where somebody is, not by where they were drawn to make room. */
  readonly ridden: NonNullable<Guest["ridden"]>;
  readonly racer: SegmentRider;
  /** Notices when a friend passes or is passed; null for all others, since the pack watches the computer riders. */
  readonly passing: PassWatch | null;
}

/** Place of a rider who is on a side road: far away from everybody. */
const offMainM = -1e9;
/** Further apart, friends don't pass each other. */
const besideEachOtherM = 50;

/**
 * Everybody on the road. Whoever joins or leaves does so everywhere at once: in the picture, on the map, over the
 * course's marks and in the pack.
 */
export class RideField {
  riders: readonly FieldRider["rider"][] = [];
  ghost: GhostRider | null = null;
  bots: readonly BotRider[] = [];
  readonly #draft: Draft = { factor: 0, saving: 0 };
  /** Draft in this frame, which `#draft` follows slowly. */
  readonly #draftNow: Draft = { factor: 0, saving: 0 };
  readonly #places = new Map<string, Place>();
  /** The places as a list, which leaves no garbage when it is read in each frame. */
  #all: readonly Place[] = [];
  readonly #snaps = new Map<string, RiderSnapshot>();
  /** The rider as the others on the main road see them. */
  readonly #self = emptySnapshot();
  #online: readonly RiderSnapshot[] = [];
  #others: readonly RiderSnapshot[] = [];
  #oncoming: readonly RiderSnapshot[] = [];
  #racers: readonly SegmentRider[] = [];
  readonly #wheels: RiderSnapshot[] = [];
  readonly #coming: RiderSnapshot[] = [];
  readonly #crossWind: (distanceM: number) => number;
  /** Created anew when other computer riders are in it. */
  #pack: PackDirector | undefined;
  #packSeed: number;

  constructor(
    private readonly view: RideWorldView,
    private readonly route: RoutePath,
    private readonly seed: number,
  ) {
    this.#crossWind = crossWindAt(route, seed);
    this.#packSeed = seed;
  }

  /** Snapshots of everybody on the road, by their ids. The same map in every frame. */
  get snaps(): RiderSnapshots {
    return this.#snaps;
  }
  /** Draft of the rider: `factor` is shown, `saving` is felt in the legs. */
  get draft(): Readonly<Draft> {
    return this.#draft;
  }

  /** Adds somebody to the road, who takes the place of anybody with the same id. */
  join({ rider, look, key, bikeType }: FieldRider): void {
    const { id, kind, name, snapshot } = rider;
    this.leave(id);
    // Gives them place and posture for the wait before the start.
    if (rider.kind === "ghost" || rider.kind === "bot") rider.update(0, 0);
    const onMain = kind === "self" ? this.#self : kind === "remote" ? { ...emptySnapshot(), visible: false } : snapshot;
    this.#places.set(id, {
      rider,
      onMain,
      ridden: ("ridden" in rider && rider.ridden) || snapshot,
      racer: { id, name, mainM: null },
      passing: kind === "remote" ? new PassWatch() : null,
    });
    this.#snaps.set(id, snapshot);
    this.view.addRider(id, kind, look, kind === "self" || name === "" ? undefined : name, key, bikeType);
    this.#regroup(kind);
  }

  leave(id: string): void {
    const place = this.#places.get(id);
    if (!place) return;
    // Computer riders may still be about to pass them, and have to see that they are gone.
    if (place.onMain !== place.rider.snapshot) place.onMain.visible = false;
    this.#places.delete(id);
    this.#snaps.delete(id);
    this.view.removeRider(id);
    this.#regroup(place.rider.kind);
  }

  /** One step in the saddle. `mainM` is where the rider is on the main road over all laps, null on a side road. */
  ride(stepS: number, timeS: number, mainM: number | null): readonly PackEvent[] {
    this.#lookAround(mainM);
    this.#pack ??= new PackDirector(this.bots, this.#packSeed, { crossWind: this.#crossWind });
    this.#pack.update(stepS, timeS, this.#self, this.#online);
    this.#watchFriends(timeS, this.#pack.events);
    this.#shelter(stepS);
    this.ghost?.update(stepS, timeS);
    for (const bot of this.bots) bot.update(stepS, timeS);
    return this.#pack.events;
  }

  /** One step after the rider's finish: the others ride on to theirs, and nobody into somebody who stands there. */
  rollOut(stepS: number, timeS: number, mainM: number | null): void {
    this.#lookAround(mainM);
    this.#pack?.update(stepS, timeS, this.#self, this.#online);
    this.#shelter(stepS);
    for (const bot of this.bots) bot.update(stepS, timeS);
  }

  /** Metres until the rider has to stop behind the next wheel in the same line. On a side road nobody is in the way. */
  freeAheadM({ distM, lateralM, path }: RiderSnapshot): number {
    let freeM = Infinity;
    if (path) return freeM;
    for (const other of this.#others) {
      if (!other.visible || other.distM <= distM || Math.abs(other.lateralM - lateralM) >= besideLineM) continue;
      freeM = Math.min(freeM, restsAtM(other.distM, other.speedMs) - distM - behindM);
    }
    return freeM;
  }

  /** Forms a new pack after a side road, since nobody is where the rider left them. */
  meetAgain(lapNo: number): void {
    this.#packSeed = this.seed + lapNo + 1;
    this.#pack = undefined;
  }

  /** Whose wheel the rider could take. The same list in every frame, like that of `oncoming`. */
  wheels(): readonly RiderSnapshot[] {
    return refill(this.#wheels, this.#others, ({ visible, finished }) => visible && !finished);
  }

  oncoming(): readonly RiderSnapshot[] {
    return refill(this.#coming, this.#oncoming, ({ visible }) => visible);
  }

  /** Everybody who is timed over the marks. `mainM` is where the rider is on the main road, null on a side road. */
  racers(mainM: number | null): readonly SegmentRider[] {
    for (const {
      rider: { kind, snapshot },
      racer,
    } of this.#all) {
      racer.mainM = kind === "self" ? mainM : snapshot.visible && !snapshot.path ? snapshot.distM : null;
    }
    return this.#racers;
  }

  #watchFriends(timeS: number, events: PackEvent[]): void {
    for (const {
      rider: { id, name },
      onMain,
      passing,
    } of this.#all) {
      if (!passing) continue;
      const aheadM = onMain.distM - this.#self.distM;
      // When a friend is half a lap away, far ahead suddenly turns into far behind.
      if (!onMain.visible || Math.abs(aheadM) > besideEachOtherM) {
        passing.forget();
        continue;
      }
      const type = passing.update(aheadM, timeS, true);
      if (type) events.push({ type, id, name });
    }
  }

  #regroup(changed: FieldRider["rider"]["kind"]): void {
    const places = (this.#all = [...this.#places.values()]);
    const riders = (this.riders = places.map(({ rider }) => rider));
    this.ghost = riders.find((rider) => rider.kind === "ghost") ?? null;
    this.bots = riders.filter((rider) => rider.kind === "bot");
    this.#oncoming = riders.filter(({ kind }) => kind === "oncoming").map(({ snapshot }) => snapshot);
    this.#online = places.filter(({ rider }) => rider.kind === "remote").map(({ onMain }) => onMain);
    this.#others = [...this.bots.map(({ snapshot }) => snapshot), ...this.#online];
    this.#racers = places
      .filter(({ rider: { kind } }) => kind !== "ghost" && kind !== "oncoming")
      .map(({ racer }) => racer);
    if (changed === "bot") this.#pack = undefined;
  }

  /**
   * Updates `onMain` of the rider and of friends, whose own distances can't be compared: friends count each lap anew,
   * and a side road has distances of its own.
   */
  #lookAround(mainM: number | null): void {
    const { length, loop } = this.route;
    for (const {
      rider: { kind, snapshot },
      onMain,
      ridden,
    } of this.#all) {
      if (onMain === snapshot) continue;
      const { distM, lateralM } = ridden;
      const isSelf = kind === "self";
      // Friends count each lap anew.
      onMain.distM = mainM === null ? offMainM : isSelf ? mainM : mainM + wrapGap(mainM, distM, length, loop);
      onMain.visible = isSelf || (mainM !== null && snapshot.visible && !snapshot.path);
      onMain.lateralM = lateralM;
      onMain.speedMs = snapshot.speedMs;
    }
  }

  #shelter(stepS: number): void {
    const draft = this.#draft;
    const { factor, saving } = draftBehind(this.#self, this.#others, this.#draftNow);
    draft.factor = easeDraft(draft.factor, factor, stepS);
    draft.saving = easeDraft(draft.saving, saving, stepS);
  }
}

function refill<T>(list: T[], all: readonly T[], isIn: (one: T) => boolean): readonly T[] {
  let count = 0;
  for (const one of all) if (isIn(one)) list[count++] = one;
  list.length = count;
  return list;
}
