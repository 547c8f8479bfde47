import { seededRandom } from "../../core/random";
import type { Pickup } from "../../world/records";

export const ringSpacingM = 1000;

type PickupPlace = Pick<Pickup, "distM" | "latM" | "kind">;

/**
 * Places a ring after every kilometre of each lap, but none so late that it would disturb the finish. Boosts, which the
 * seed scatters, only come with `hasBoosts`.
 */
export function placePickups(totalM: number, lapM = totalM, seed = 0, hasBoosts = false): Pickup[] {
  const endM = totalM - 120;
  const places: PickupPlace[] = [];
  for (let lapStartM = 0; lapStartM < endM; lapStartM += lapM) {
    for (let inLapM = ringSpacingM; inLapM < lapM - 20 && lapStartM + inLapM < endM; inLapM += ringSpacingM) {
      places.push({ distM: lapStartM + inLapM, latM: 0, kind: "ring" });
    }
  }
  if (hasBoosts) places.push(...placeBoosts(places, endM, seededRandom(seed)));
  return places.sort((a, b) => a.distM - b.distM).map((place, id) => ({ id, ...place, taken: false }));
}

function placeBoosts(rings: readonly PickupPlace[], endM: number, random: () => number): PickupPlace[] {
  const boostsM: number[] = [];
  for (let distM = 500 + 300 * random(); distM < endM; distM += 1000 + 500 * random()) {
    const ring = rings.find((one) => Math.abs(one.distM - distM) < 200);
    const freeM = ring ? ring.distM + 300 : distM;
    if (freeM < endM) boostsM.push(freeM);
  }
  return boostsM.map((distM) => ({ distM, latM: Math.round(350 * random()) / 100, kind: "boost" }));
}

const boostReachM = 1.25;
const inReach = ({ kind, latM }: Pickup, lateralM: number) =>
  kind === "ring" || Math.abs(lateralM - latM) <= boostReachM;
const none: readonly never[] = [];

/** Hands out the pickups that a rider passes. */
export class PickupTrack {
  /** Index of the next pickup that hasn't been passed. */
  cursor = 0;

  constructor(readonly pickups: readonly Pickup[]) {}

  pass(fromM: number, toM: number, lateralM: number): readonly Pickup[] {
    let taken: Pickup[] | undefined;
    for (; this.cursor < this.pickups.length && this.pickups[this.cursor].distM <= toM; this.cursor++) {
      const pickup = this.pickups[this.cursor];
      // Pickups that a side road has cut out stay where they are.
      if (pickup.distM <= fromM - 0.01 || pickup.taken || !inReach(pickup, lateralM)) continue;
      pickup.taken = true;
      (taken ??= []).push(pickup);
    }
    return taken ?? none;
  }

  reset(): void {
    this.cursor = 0;
    for (const pickup of this.pickups) {
      pickup.taken = false;
      delete pickup.takenAt;
    }
  }
}

export type RingHit = { kind: "fastest"; bonus: 20 } | { kind: "count"; n: number };

const isRingMilestone = (n: number) => n === 5 || (n > 0 && n % 10 === 0);

/** Praises the fastest stretch between two rings, and round numbers. */
export class RingScorer {
  count = 0;
  lastSplitS = 0;
  #lastM = 0;
  #lastS = 0;
  #bestMs = 0;

  hit(pickup: Pickup, distanceM: number, timeS: number): RingHit[] {
    if (pickup.kind !== "ring") return [];
    this.count++;
    const splitS = timeS - this.#lastS;
    const speedMs = splitS > 0 ? (distanceM - this.#lastM) / splitS : 0;
    const hits: RingHit[] = [];
    if (this.count > 1 && speedMs > this.#bestMs) hits.push({ kind: "fastest", bonus: 20 });
    if (isRingMilestone(this.count)) hits.push({ kind: "count", n: this.count });
    this.#bestMs = Math.max(this.#bestMs, speedMs);
    this.lastSplitS = splitS;
    this.#lastM = distanceM;
    this.#lastS = timeS;
    return hits;
  }
}

const boostLastsS = 10;
const mostCharges = 2;

/**
 * Boosts that the rider has collected. Each makes the road feel less steep for a moment. World rides have no way to
 * gain any yet.
 */
export class BoostCharges {
  charges = 0;
  until = -1;

  /** False when there is no room for another one. */
  add(): boolean {
    if (this.charges >= mostCharges) return false;
    this.charges++;
    return true;
  }

  trigger(timeS: number): boolean {
    if (this.charges === 0 || this.active(timeS)) return false;
    this.charges--;
    this.until = timeS + boostLastsS;
    return true;
  }

  active(timeS: number): boolean {
    return timeS < this.until;
  }
  remaining(timeS: number): number {
    return Math.max(0, this.until - timeS);
  }
  apply(gradePct: number, timeS: number): number {
    return this.active(timeS) ? gradePct - 2 : gradePct;
  }

  reset(): void {
    this.charges = 0;
    this.until = -1;
  }
}
