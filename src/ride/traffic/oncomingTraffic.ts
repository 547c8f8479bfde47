import { smoothStep } from "../../core/easing";
import { clamp, finiteOr } from "../../core/numbers";
import { seededRandom } from "../../core/random";
import { defaultRiderModel, positionWeights } from "../../core/riderModel";
import { powerAtSpeed } from "../../core/ridePhysics";
import type { RiderSnapshot, TrafficSlot } from "../../world/records";
import { oncomingLooks } from "../../world/riders/looks";
import { emptySnapshot } from "../riders/selfRider";
import { oncomingGroup, type GroupMember } from "./oncomingGroups";
import { moveTowards, TrafficClock } from "./trafficClock";

export interface TrafficEvent {
  type: "nearMiss";
  readonly id: string;
  distM: number;
  lateralM: number;
}

export interface OncomingOptions {
  seed: number;
  /** Greatest number of cyclists at a time, 3 to 8. */
  pool?: number;
  density?: number;
  gradeAt?: (distanceM: number) => number;
  /** Returns the highest speed through corners in m/s, for cyclists who ride against the route. */
  cornerLimitAt?: (distanceM: number) => number;
  /** Speed factor of each cyclist's bike; 1 is a road bike. */
  pace?: readonly number[];
}

interface OncomingRider {
  readonly slot: TrafficSlot;
  readonly snap: RiderSnapshot;
  readonly pace: number;
  readonly nearMiss: TrafficEvent;
  active: boolean;
  /** Lateral position when nobody is in the way. */
  baseLat: number;
  /** Current lateral position, before the wobble is added. */
  lat: number;
  /** Lateral position to which the cyclist is moving. */
  aim: number;
  vBase: number;
  phase: number;
  missed: boolean;
}

const behindM = 150;
const slowestMs = 3.5;
const fastestMs = 15;
const brakingMs2 = 3.5;
/** Cyclists closer than this across the road ride in one line, or touch when they are side by side. */
const besideM = 0.9;
/** Distance that a cyclist keeps to the one ahead in the same line. */
const followM = 3;
const bikeLengthM = 2.2;
/** How far cyclists turn their heads now and then to talk to whoever rides beside them. */
const talkRad = 0.75;
/** Distance from which on cyclists adapt their speed to whoever is ahead. */
const watchM = 40;

/** Cyclists who come the other way, on their half of the road. */
export class OncomingTraffic {
  readonly slots: readonly TrafficSlot[];
  readonly snaps: readonly RiderSnapshot[];
  /** What happened in the latest update. */
  readonly events: TrafficEvent[] = [];
  readonly #riders: readonly OncomingRider[];
  readonly #random: () => number;
  readonly #clock: TrafficClock;
  readonly #gradeAt: (distanceM: number) => number;
  readonly #cornerLimitAt: (distanceM: number) => number;
  /** Arguments of the current update. Passing them on to a function for each cyclist would create garbage. */
  readonly #now = { stepS: NaN, selfM: NaN, selfLateralM: NaN, loop: true };
  /** Length of road ahead of the rider that stays empty when the first cyclists are placed. */
  #emptyM = 150;

  constructor({
    seed,
    pool = 6,
    density = 1,
    gradeAt = () => 0,
    cornerLimitAt = () => Infinity,
    pace = [],
  }: OncomingOptions) {
    this.#random = seededRandom(seed ^ 23063);
    this.#clock = new TrafficClock(density, { meanS: 22, retryS: 3 }, this.#random);
    this.#gradeAt = gradeAt;
    this.#cornerLimitAt = cornerLimitAt;
    const firstLook = Math.floor(oncomingLooks.length * this.#random());
    this.#riders = Array.from({ length: clamp(Math.round(finiteOr(pool, 6)), 3, 8) }, (_, i) =>
      oncomingRider(i, firstLook, clamp(finiteOr(pace[i], 1), 0.3, 1.5)),
    );
    this.slots = this.#riders.map(({ slot }) => slot);
    this.snaps = this.#riders.map(({ snap }) => snap);
  }

  get active(): number {
    return this.#riders.filter(({ active }) => active).length;
  }

  /**
   * Moves the cyclists on by one frame. `selfM` counts over all laps. Nobody reacts to a rider whose lateral position
   * is far off the road.
   */
  update(stepS: number, selfM: number, selfLateralM: number, lapM: number, loop: boolean): readonly RiderSnapshot[] {
    const h = clamp(finiteOr(stepS, 0), 0, 0.5);
    this.events.length = 0;
    const jumpM = this.#clock.lapJump(selfM, lapM, loop);
    if (jumpM !== 0) for (const rider of this.#riders) if (rider.active) rider.snap.distM += jumpM;
    if (!this.#clock.isRunning) {
      this.#prefill(selfM, lapM, loop);
      this.#clock.start();
    }
    if (this.#clock.isDue(h)) {
      this.#clock.wait(this.#clock.density > 0 && this.#spawn(selfM + 500 + 400 * this.#random(), selfM, lapM, loop));
    }
    const now = this.#now;
    now.stepS = h;
    now.selfM = selfM;
    now.selfLateralM = selfLateralM;
    now.loop = loop;
    for (const rider of this.#riders) if (rider.active) this.#ride(rider);
    return this.snaps;
  }

  /** Puts a cyclist on the road. Returns their id, or null when all are out already. */
  place(distM: number, lateralM: number, speedMs: number): string | null {
    const free = this.#riders.find(({ active }) => !active);
    if (!free) return null;
    activate(free, distM, { lateralM, speedMs, phase: 6.28 * this.#random() });
    return free.slot.id;
  }

  /**
   * Call this when the rider comes back to the road at another place. Cyclists in sight of it ride on, and new ones
   * take the place of all others.
   */
  meetAgain(selfM: number): void {
    for (const rider of this.#riders) {
      const gapM = rider.snap.distM - selfM;
      if (rider.active && (gapM < -behindM || gapM > 900)) release(rider);
    }
    // The rider already sees the road, so nobody may appear close ahead.
    this.#emptyM = 350;
    this.#clock.isRunning = false;
  }

  #ride(rider: OncomingRider): void {
    const { snap } = rider;
    const { stepS: h, selfM, selfLateralM, loop } = this.#now;
    this.#pedal(rider);
    snap.distM -= snap.speedMs * h;

    const gapM = snap.distM - selfM;
    const isInTheWay = gapM > -4 && gapM < 60 && Math.abs(selfLateralM - rider.baseLat) < 1.5;
    rider.aim = isInTheWay ? wayAround(selfLateralM, rider.baseLat) : rider.baseLat;
    const lat = moveTowards(rider.lat, rider.aim, 1.6 * h);
    if (this.#hasRoom(rider, lat)) rider.lat = lat;
    rider.phase += 0.7 * h;
    snap.lateralM = rider.lat + 0.12 * Math.sin(rider.phase);
    snap.headRad = talkRad * this.#talkTo(rider) * smoothStep(0.1, 0.6, Math.sin(1.4 * rider.phase));

    if (!rider.missed && Math.abs(gapM) < 3 && Math.abs(snap.lateralM - selfLateralM) < 1) {
      rider.missed = true;
      rider.nearMiss.distM = snap.distM;
      rider.nearMiss.lateralM = snap.lateralM;
      this.events.push(rider.nearMiss);
    }
    if (gapM < -behindM || (!loop && snap.distM < 0)) release(rider);
  }

  #pedal(rider: OncomingRider): void {
    const { snap, vBase } = rider;
    const { stepS: h } = this.#now;
    // They ride against the route: its climbs are their descents.
    const gradePct = -this.#gradeAt(snap.distM);
    const cornerMs = this.#cornerLimitAt(snap.distM);
    const freeMs = Math.max(slowestMs, Math.min(clamp(vBase * (1 - 0.06 * gradePct), slowestMs, fastestMs), cornerMs));
    const behindMs = this.#speedBehind(rider);
    const targetMs = Math.min(freeMs, behindMs);
    const mustBrake = snap.speedMs > targetMs + 0.3 && (cornerMs < Infinity || behindMs < freeMs);
    snap.speedMs = mustBrake
      ? Math.max(targetMs, snap.speedMs - brakingMs2 * h)
      : snap.speedMs + (targetMs - snap.speedMs) * Math.min(1, 0.8 * h);

    const isCoasting = snap.speedMs > 12.5 && gradePct < -2;
    snap.cadenceRpm = isCoasting ? 0 : gradePct > 3 ? 74 : 86;
    snap.powerW = isCoasting ? 0 : Math.max(0, powerAtSpeed(defaultRiderModel, snap.speedMs, gradePct));
    positionWeights(snap.speedMs, gradePct, snap);
  }

  /** Returns the speed at which a cyclist stays behind whoever is ahead; infinite when nobody is. */
  #speedBehind(rider: OncomingRider): number {
    let limitMs = Infinity;
    for (const other of this.#riders) {
      if (!other.active || other === rider) continue;
      const gapM = rider.snap.distM - other.snap.distM;
      // Of two who are level, the one with the lower id counts as ahead.
      const isAhead = gapM > 0 || (gapM === 0 && other.slot.id < rider.slot.id);
      if (!isAhead || gapM > watchM || !meet(rider, other)) continue;
      limitMs = Math.min(limitMs, other.snap.speedMs + (gapM - followM) * (gapM < followM ? 1 : 0.5));
    }
    return Math.max(1, limitMs);
  }

  /** Returns on which side of a rider somebody rides level with them: 1 left, −1 right, 0 nobody. */
  #talkTo(rider: OncomingRider): -1 | 0 | 1 {
    for (const other of this.#riders) {
      if (!other.active || other === rider || Math.abs(other.snap.distM - rider.snap.distM) > 1.2) continue;
      if (Math.abs(other.lat - rider.lat) < 1.6) return other.lat > rider.lat ? 1 : -1;
    }
    return 0;
  }

  /** Whether a rider can move to the lateral position `lat` without touching somebody beside them. */
  #hasRoom(rider: OncomingRider, lat: number): boolean {
    for (const other of this.#riders) {
      if (!other.active || other === rider || Math.abs(other.snap.distM - rider.snap.distM) > bikeLengthM) continue;
      const toOther = Math.abs(lat - other.lat);
      if (toOther < besideM && toOther < Math.abs(rider.lat - other.lat)) return false;
    }
    return true;
  }

  #prefill(selfM: number, lapM: number, loop: boolean): void {
    let atM = selfM + this.#emptyM;
    for (let left = Math.round(2 * this.#clock.density); left > 0; left--) {
      atM += 120 + 260 * this.#random();
      if (atM > selfM + 900) return;
      this.#spawn(atM, selfM, lapM, loop);
    }
  }

  /** Sends a group onto the road. Returns false if nobody is free, or if the road ends too close ahead of the rider. */
  #spawn(atM: number, selfM: number, lapM: number, loop: boolean): boolean {
    const free = this.#riders.filter(({ active }) => !active);
    const fromM = loop ? atM : Math.min(atM, lapM - 1);
    if (free.length === 0 || (!loop && fromM < selfM + 250)) return false;
    oncomingGroup(
      free.map(({ pace }) => pace),
      this.#random,
    ).forEach((member, i) => {
      const distM = fromM + member.backM;
      activate(free[i], loop ? distM : Math.min(distM, lapM), member);
    });
    return true;
  }
}

function activate(rider: OncomingRider, distM: number, { lateralM, speedMs, phase }: Omit<GroupMember, "backM">): void {
  const { snap } = rider;
  rider.active = true;
  rider.baseLat = rider.lat = rider.aim = lateralM;
  rider.vBase = speedMs;
  rider.phase = phase;
  rider.missed = false;
  snap.distM = distM;
  snap.lateralM = lateralM;
  snap.speedMs = speedMs;
  snap.cadenceRpm = 86;
  snap.powerW = 0;
  snap.visible = true;
}

function oncomingRider(i: number, firstLook: number, pace: number): OncomingRider {
  const id = `oncoming${i}`;
  const snap = Object.assign(emptySnapshot(), { lateralM: -2.2, visible: false, reverse: true });
  return {
    slot: { id, look: (firstLook + i) % oncomingLooks.length, snap },
    snap,
    pace,
    nearMiss: { type: "nearMiss", id, distM: 0, lateralM: 0 },
    active: false,
    baseLat: -2.2,
    lat: -2.2,
    aim: -2.2,
    vBase: 8,
    phase: 0,
    missed: false,
  };
}

function release(rider: OncomingRider): void {
  rider.active = false;
  rider.snap.visible = false;
  rider.snap.speedMs = 0;
}

/**
 * Returns the line on which a cyclist passes the rider: on the rider's left, or on the right if the road ends before
 * that.
 */
function wayAround(selfLateralM: number, baseLat: number): number {
  const leftM = selfLateralM - 1.5;
  return leftM >= -4.8 ? Math.min(leftM, baseLat) : Math.max(selfLateralM + 1.5, baseLat);
}

/** Whether two are in one line, or are heading for it. */
function meet(a: OncomingRider, b: OncomingRider): boolean {
  return Math.abs(a.lat - b.lat) < besideM || Math.abs(a.aim - b.aim) < besideM;
}
