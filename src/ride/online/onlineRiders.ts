import { cleanRiderName } from "../../core/groupResults";
import { bikeTypes, type AppSettings } from "../../core/settings";
import { translate } from "../../i18n/translate";
import type { Fellow } from "../../online/groups/event/fellows";
import type { GroupSocketHandlers } from "../../online/groups/live/groupRideSocket";
import type { GroupRow } from "../../online/groups/protocol/messages";
import type { SegmentRider } from "../../training/progress/segmentRace";
import type { Lap, RoutePath, WorldLayout } from "../../world/records";
import { bikeZone, pickBikeType } from "../../world/riders/bikeCatalog";
import { botLooks, type RiderLook } from "../../world/riders/looks";
import { lapFromCode } from "../../world/routes/lapCode";
import { mainEq } from "../../world/routes/laps";
import { togetherFactor, wrapGap } from "../riders/loopGaps";
import { RemoteRider, type RemoteWorld } from "../riders/remoteRider";
import type { FieldRider } from "../session/rideField";
import { makeRoom, type Self } from "./elbowroom";
import type { JoinRoom, RoomLink } from "./joinRoom";
import { NearFigures, type Friend } from "./nearFigures";

interface Parts {
  layout: WorldLayout;
  /** Where riders meet: a route, or a ride that somebody planned. */
  room: string;
  settings: Pick<AppSettings, "riderName" | "bikeType">;
  joinRoom: JoinRoom;
  /** In events, a rider whose bike isn't known gets a fast one. */
  isEvent?: boolean;
  /** Called with all that comes from the service, apart from how the others ride. */
  news?: Pick<GroupSocketHandlers, "onResults" | "onRefused" | "onGreet" | "onSay"> & {
    /** Called when somebody comes back after a lost connection. They have another id then, and are still one friend. */
    onReturn?: (formerId: string, id: string) => void;
  };
  field: { join: (rider: FieldRider) => void; leave: (id: string) => void };
}

const sendEveryS = 0.25;
/** Seconds after which a group no longer waits for somebody who stands still. */
const waitedForS = 10;
/** Turns a rider's id in the field into the one that the service uses. */
const peerOf = (riderId: string) => riderId.replace(/^net:/, "");
/**
 * Most friends that have a figure in the world. The others are only in the list of riders nearby, on the map and timed
 * over the marks.
 */
const mostFigures = 16;
const nobody: readonly RemoteRider[] = [];
const noIds: ReadonlySet<string> = new Set();

/** Chooses a rider's look by their id, so that it is the same on every machine. */
export function remoteLook(peerId: string): RiderLook {
  let hash = 0;
  for (let i = 0; i < peerId.length; i++) hash = (Math.imul(hash, 31) + peerId.charCodeAt(i)) >>> 0;
  return botLooks[hash % 4];
}

/** Riders from elsewhere, who share the road for as long as they are connected. */
export class OnlineRiders {
  readonly #riders = new Map<string, Friend & { racer: SegmentRider }>();
  readonly #figures: NearFigures;
  readonly #bodiless: SegmentRider[] = [];
  readonly #link: RoomLink | null;
  readonly #route: RoutePath;
  visible: readonly RemoteRider[] = nobody;
  /** Whether a friend who is at the rider's spot is drawn beside it. */
  isClose = false;
  /** Everybody who was ever in sight, by their newest id in the service, also after they have left. */
  readonly #met = new Map<string, string>();
  #sinceSentS = 0;
  #lapM = 0;
  #disposed = false;
  #hasLeft = false;
  readonly #onReturn: NonNullable<Parts["news"]>["onReturn"];

  constructor({ layout, room, settings: { riderName, bikeType }, joinRoom, field, isEvent = false, news = {} }: Parts) {
    this.#figures = new NearFigures(field, mostFigures);
    this.#onReturn = news.onReturn;
    this.#route = layout.route;
    const unlessOver =
      <Values extends unknown[]>(tell: ((...values: Values) => void) | undefined) =>
      (...values: Values) => {
        if (!this.#disposed) tell?.(...values);
      };
    const world = remoteWorld(layout);
    this.#link = joinRoom(
      room,
      cleanRiderName(riderName || translate("Fahrer")),
      {
        onJoin: (id, name, bike) => {
          if (this.#disposed) return;
          const rider = new RemoteRider(`net:${id}`, name, world);
          const ridden =
            bikeTypes.find((type) => type === bike) ??
            pickBikeType(`${layout.def.seed}:${id}`, bikeZone(layout.def), isEvent);
          this.#riders.set(id, {
            rider,
            joining: { rider, look: remoteLook(id), key: id, bikeType: ridden },
            racer: { id: rider.id, name, mainM: null },
          });
          this.#figures.chooseAnew();
          // After a loss of our own connection, everybody comes back by the same id.
          const former = this.#met.has(id)
            ? undefined
            : [...this.#met].findLast(([metId, metName]) => metName === name && !this.#riders.has(metId));
          if (former) this.#return(former[0], rider);
        },
        onLeave: (id) => this.#leave(id),
        onRows: (rows, delaysMs) =>
          rows.forEach((row, i) => this.#riders.get(row.id)?.rider.push(row, delaysMs[i] / 1000)),
        onResults: unlessOver(news.onResults),
        onRefused: unlessOver(news.onRefused),
        onGreet: unlessOver(news.onGreet),
        onSay: unlessOver(news.onSay),
      },
      bikeType,
    );
  }

  /** Null for a ride without a service, and once the rider has left the others. */
  get state(): RoomLink["state"] | null {
    return this.#hasLeft ? null : (this.#link?.state ?? null);
  }
  get count(): number {
    return this.#riders.size;
  }
  /** Whether anybody was ever in sight. */
  get met(): boolean {
    return this.#met.size > 0;
  }
  get fellows(): Fellow[] {
    return [...this.#met].map(([id, name]) => ({ id, name, isHere: this.#riders.has(id) }));
  }
  get names(): string[] {
    return [...this.#riders.values()].map(({ rider }) => rider.name);
  }
  /** Whether greetings reach anybody. */
  get social(): boolean {
    return this.#link?.social ?? false;
  }
  /** Every id that this rider has had in the room, any of which may stand in a list of results. */
  get ownIds(): ReadonlySet<string> {
    return this.#link?.ownIds ?? noIds;
  }
  /** The service's time minus this machine's, once it is measured. */
  get clockOffsetMs(): number | undefined {
    return this.#link?.clock.offsetMs;
  }
  nameOf(peerId: string): string {
    return this.#riders.get(peerId)?.rider.name ?? "";
  }

  finish(timeS: number, token: string, late: boolean): void {
    this.#link?.finish(timeS, token, late);
  }
  greet(kind: 0 | 1, riderIds: readonly string[]): void {
    this.#link?.greet(kind, riderIds.map(peerOf));
  }
  /** Says a phrase to the named riders, or to everybody when none are named. */
  say(phrase: number, riderIds?: readonly string[]): void {
    this.#link?.say(phrase, riderIds?.map(peerOf));
  }

  /** Moves everybody on. Called once a step, before anything reads them. `lapM` is the rider's own place in the lap. */
  update(stepS: number, lapM: number): void {
    let isSame = true;
    let count = 0;
    for (const { rider } of this.#riders.values()) {
      rider.update(stepS);
      if (rider.snapshot.visible) isSame &&= this.visible[count++] === rider;
    }
    // A new list is made only when other riders are in sight.
    if (!isSame || count !== this.visible.length) {
      this.visible = [...this.#riders.values()].flatMap(({ rider }) => (rider.snapshot.visible ? rider : []));
      this.#figures.chooseAnew();
      for (const { id, name } of this.visible) this.#met.set(peerOf(id), name);
    }
    this.#lapM = lapM;
    this.#figures.update(stepS, this.#riders.values(), this.#gapM);
  }

  readonly #gapM = ({ ridden }: RemoteRider): number =>
    wrapGap(this.#lapM, ridden.distM, this.#route.length, this.#route.loop);

  /**
   * Everybody without a figure, to be timed over the marks: the field doesn't know them. The same list in every step.
   */
  racers(): readonly SegmentRider[] {
    let count = 0;
    for (const {
      rider: { id, snapshot },
      racer,
    } of this.#riders.values()) {
      if (this.#figures.has(id)) continue;
      racer.mainM = snapshot.visible && !snapshot.path ? snapshot.distM : null;
      this.#bodiless[count++] = racer;
    }
    this.#bodiless.length = count;
    return this.#bodiless;
  }

  /** Draws riders apart who are at the same spot. `self` has its distance in the lap. */
  makeRoom(self: Omit<Self, "id">): void {
    this.isClose =
      this.visible.length > 0 &&
      makeRoom(this.visible, { ...self, id: `net:${[...this.ownIds].at(-1)}` }, this.#route.length, this.#route.loop);
  }

  /**
   * Factor on the rider's speed in a group that keeps together: above 1 it takes the rider along, below 1 it holds
   * back.
   */
  togetherFactor(lapM: number): number {
    const { length, loop } = this.#route;
    return togetherFactor(
      this.visible
        .filter(({ stoodS, snapshot }) => !snapshot.path && stoodS < waitedForS)
        .map(({ ridden }) => wrapGap(lapM, ridden.distM, length, loop)),
    );
  }

  /**
   * Sends the rider's own row four times a second, however fast frames are drawn. `row` is only called when it goes
   * out.
   */
  tell(stepS: number, row: () => GroupRow): void {
    if (!this.#link || this.#hasLeft) return;
    this.#sinceSentS += stepS;
    if (this.#sinceSentS < sendEveryS) return;
    this.#sinceSentS = Math.min(this.#sinceSentS - sendEveryS, sendEveryS);
    this.#link.send(row());
  }

  /** Whoever stops on the way is gone for the others at once: nobody should wait for them. */
  leaveRoom(): void {
    this.#hasLeft = true;
    this.#link?.close();
  }

  /** Leaves the room and forgets who was in it: whoever waited at the line of a cancelled ride hasn't ridden along. */
  forgetAll(): void {
    this.#met.clear();
    this.leaveRoom();
  }

  dispose(): void {
    this.#disposed = true;
    this.#link?.close();
  }

  #leave(id: string): void {
    const left = this.#riders.get(id)?.rider;
    const next = left && this.#nextOf(left);
    if (this.#riders.delete(id) && !this.#disposed) this.#figures.leave(`net:${id}`);
    this.#figures.chooseAnew();
    if (next) this.#return(id, next);
  }

  /**
   * Finds the rider as whom `former` has come back: the service may notice only later that a connection is lost.
   * Somebody of the same name who came while `former` was still heard of is another rider.
   */
  #nextOf(former: RemoteRider): RemoteRider | undefined {
    const riders = [...this.#riders.values()].map(({ rider }) => rider);
    return riders
      .slice(riders.indexOf(former) + 1)
      .find(({ name, cameS }) => name === former.name && cameS >= former.toldS);
  }

  #return(formerId: string, { id, name }: RemoteRider): void {
    if (!this.#met.delete(formerId)) return;
    this.#met.set(peerOf(id), name);
    this.#onReturn?.(`net:${formerId}`, id);
  }
}

function remoteWorld(layout: WorldLayout): RemoteWorld {
  const { route } = layout;
  const known = new Map<number, Lap | undefined>();
  const lapOf = (code: number) => {
    if (!known.has(code)) known.set(code, lapFromCode(layout, code));
    return known.get(code);
  };
  return {
    loop: route.loop,
    lengthOf: (code) => (code < 0 ? route : (lapOf(code)?.route ?? route)).length,
    pathOf: (code) => (code < 0 ? undefined : lapOf(code)?.route),
    mainOf(code, distM) {
      const lap = code < 0 ? undefined : lapOf(code);
      return lap ? mainEq(lap, distM) : distM;
    },
  };
}
