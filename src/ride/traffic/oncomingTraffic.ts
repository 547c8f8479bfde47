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
  /** How many there are at most, 3 to 8. */
  pool?: number;
  density?: number;
  gradeAt?: (distanceM: number) => number;
  /** For those who ride against the route. */
  cornerLimitAt?: (distanceM: number) => number;
  /** How fast each one's bike is. */
  pace?: readonly number[];
}

interface OncomingRider {
  readonly slot: TrafficSlot;
  readonly snap: RiderSnapshot;
  readonly pace: number;
  readonly nearMiss: TrafficEvent;
  active: boolean;
  /** Where they ride when nobody is in their way. */
  baseLat: number;
  /** Metres beside the road's middle, before the wobble is added. */
  lat: number;
  /** Where they are heading across the road. */
  aim: number;
  vBase: number;
  phase: number;
  missed: boolean;
}

const behindM = 150;
const slowestMs = 3.5;
const fastestMs = 15;
const brakingMs2 = 3.5;
/** Across the road, from one rider to the next one's wheel or shoulder. */
const besideM = 0.9;
/** Along the road, from one rider to the wheel behind. */
const followM = 3;
const bikeLengthM = 2.2;
/** Who talks turns so far to whom they ride beside, now and then. */
const talkRad = 0.75;
/** From there on, riders look at who is ahead. */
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
  /** What this update is about. As arguments, these numbers would leave garbage with each cyclist. */
  readonly #now = { stepS: NaN, selfM: NaN, selfLateralM: NaN, loop: true };
  /** So far ahead, nobody is on the road at first. */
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

  /** One frame further. `selfM` counts over all laps; nobody minds a rider whose lateral is far off the road. */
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

  /** Puts somebody on the road. Returns who it is, or null when all are out already. */
  place(distM: number, lateralM: number, speedMs: number): string | null {
    const free = this.#riders.find(({ active }) => !active);
    if (!free) return null;
    activate(free, distM, { lateralM, speedMs, phase: 6.28 * this.#random() });
    return free.slot.id;
  }

  /** The rider comes back to the road at another place. Who is in sight there rides on, all others come anew. */
  meetAgain(selfM: number): void {
    for (const rider of this.#riders) {
      const gapM = rider.snap.distM - selfM;
      if (rider.active && (gapM < -behindM || gapM > 900)) release(rider);
    }
    // Now the rider sees the road.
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
    // What they feel is the other way round.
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

  /** Whoever catches somebody up stays behind them. Infinite when nobody is ahead. */
  #speedBehind(rider: OncomingRider): number {
    let limitMs = Infinity;
    for (const other of this.#riders) {
      if (!other.active || other === rider) continue;
      const gapM = rider.snap.distM - other.snap.distM;
      // Of two who are level, the first one is ahead.
      const isAhead = gapM > 0 || (gapM === 0 && other.slot.id < rider.slot.id);
      if (!isAhead || gapM > watchM || !meet(rider, other)) continue;
      limitMs = Math.min(limitMs, other.snap.speedMs + (gapM - followM) * (gapM < followM ? 1 : 0.5));
    }
    return Math.max(1, limitMs);
  }

  /** On which side somebody rides beside a rider: 1 is their left, 0 nobody. */
  #talkTo(rider: OncomingRider): -1 | 0 | 1 {
    for (const other of this.#riders) {
      if (!other.active || other === rider || Math.abs(other.snap.distM - rider.snap.distM) > 1.2) continue;
      if (Math.abs(other.lat - rider.lat) < 1.6) return other.lat > rider.lat ? 1 : -1;
    }
    return 0;
  }

  /** Nobody moves across into somebody who rides beside them. */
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

  /** Returns whether a group has come. */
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

/** Past the rider's left, or past their right when the road ends there. */
function wayAround(selfLateralM: number, baseLat: number): number {
  const leftM = selfLateralM - 1.5;
  return leftM >= -4.8 ? Math.min(leftM, baseLat) : Math.max(selfLateralM + 1.5, baseLat);
}

/** Whether two are in one line, or are heading for it. */
function meet(a: OncomingRider, b: OncomingRider): boolean {
  return Math.abs(a.lat - b.lat) < besideM || Math.abs(a.aim - b.aim) < besideM;
}
