import { clamp, finiteOr } from "../../core/numbers";
import { seededRandom } from "../../core/random";
import type { RiderSnapshot, Side, TrafficSlot } from "../../world/records";
import { emptySnapshot } from "../riders/selfRider";
import { moveTowards, TrafficClock } from "./trafficClock";

export interface JoggerOptions {
  seed: number;
  /** Greatest number of joggers at a time, 1 to 6. */
  pool?: number;
  density?: number;
  /** How much further from the road joggers run than in the country, in metres. */
  pavementM?: number;
  /** Returns how far from the road's middle there is room for joggers. */
  roomAt?: (distanceM: number, side: Side) => number;
}

interface Jogger {
  readonly slot: TrafficSlot;
  readonly snap: RiderSnapshot;
  active: boolean;
  side: Side;
  /** Distance from the road's middle when nobody is in the way. */
  base: number;
  lat: number;
  vBase: number;
}

const nobody: readonly RiderSnapshot[] = [];
/** Cyclists further than this from the road's middle ride where joggers run. */
const edgeM = 3.8;
/** A rider further than this from the road's middle is on another road. */
const offRoadM = 10;
const asideM = 6.3;
/** Joggers who are closer than `meetM` along the road and `shoulderM` across it have to get past each other. */
const meetM = 6;
const shoulderM = 0.8;

/** People who run along both edges of the road. */
export class JoggerTraffic {
  readonly slots: readonly TrafficSlot[];
  readonly snaps: readonly RiderSnapshot[];
  readonly #joggers: readonly Jogger[];
  readonly #random: () => number;
  readonly #clock: TrafficClock;
  readonly #pavementM: number;
  readonly #roomAt: (distanceM: number, side: Side) => number;

  constructor({ seed, pool = 3, density = 1, pavementM = 0, roomAt = () => Infinity }: JoggerOptions) {
    this.#random = seededRandom((seed ^ 12433) >>> 0);
    this.#clock = new TrafficClock(density, { meanS: 35, retryS: 4 }, this.#random);
    this.#pavementM = pavementM;
    this.#roomAt = roomAt;
    this.#joggers = Array.from({ length: clamp(Math.round(finiteOr(pool, 3)), 1, 6) }, (_, i) => jogger(i));
    this.slots = this.#joggers.map(({ slot }) => slot);
    this.snaps = this.#joggers.map(({ snap }) => snap);
  }

  get active(): number {
    return this.#joggers.filter(({ active }) => active).length;
  }

  /** Moves the joggers on by one frame. They make room for the rider and for `oncoming` cyclists. */
  update(
    stepS: number,
    selfM: number,
    selfLateralM: number,
    lapM: number,
    loop: boolean,
    oncoming = nobody,
  ): readonly RiderSnapshot[] {
    const h = clamp(finiteOr(stepS, 0), 0, 0.5);
    const jumpM = this.#clock.lapJump(selfM, lapM, loop);
    if (jumpM !== 0) for (const one of this.#joggers) if (one.active) one.snap.distM += jumpM;
    const { density, isRunning } = this.#clock;
    if (!isRunning) {
      if (density > 0) this.#spawn(selfM + 120 + 200 * this.#random(), selfM, lapM, loop);
      this.#clock.start();
    }
    if (this.#clock.isDue(h))
      this.#clock.wait(density > 0 && this.#spawn(selfM + 250 + 350 * this.#random(), selfM, lapM, loop));
    for (const one of this.#joggers) if (one.active) this.#run(one, h, selfM, selfLateralM, lapM, loop, oncoming);
    return this.snaps;
  }

  /** Puts a jogger beside the road. Returns their id, or null when all joggers are out already. */
  place(distM: number, side: Side, alongRoute: boolean, speedMs: number): string | null {
    const free = this.#joggers.find(({ active }) => !active);
    if (!free) return null;
    const { snap } = free;
    free.active = true;
    free.side = side;
    free.base = 5 + 0.4 * this.#random() + this.#pavementM;
    free.lat = Math.min(free.base, this.#roomAt(distM, side));
    free.vBase = speedMs;
    snap.distM = distM;
    snap.lateralM = side * free.lat;
    snap.speedMs = speedMs;
    snap.reverse = !alongRoute;
    snap.visible = true;
    return free.slot.id;
  }

  #run(
    one: Jogger,
    h: number,
    selfM: number,
    selfLateralM: number,
    lapM: number,
    loop: boolean,
    oncoming: readonly RiderSnapshot[],
  ): void {
    const { snap, side } = one;
    const gapM = snap.distM - selfM;
    const outM = selfLateralM * side;
    const isSelfClose = outM > edgeM && outM < offRoadM && gapM > -3 && gapM < 45;
    const wishM = isSelfClose || isOnTheEdge(oncoming, snap.distM, side) ? asideM + this.#pavementM : one.base;
    one.lat = moveTowards(one.lat, this.#pastOthers(one, Math.min(wishM, this.#roomAt(snap.distM, side))), 3 * h);
    snap.lateralM = side * one.lat;

    const wantedMs = !isSelfClose ? one.vBase : Math.abs(gapM) < 14 ? 0 : one.vBase / 2;
    snap.speedMs += (wantedMs - snap.speedMs) * Math.min(1, 2.5 * h);
    snap.distM += (snap.reverse ? -1 : 1) * snap.speedMs * h;
    if (gapM >= -120 && gapM <= 900 && (loop || (snap.distM >= 0 && snap.distM <= lapM))) return;
    one.active = false;
    snap.visible = false;
    snap.speedMs = 0;
  }

  /**
   * Returns the line on which a jogger gets past the others: over the verge, or over the road where the verge has no
   * room.
   */
  #pastOthers(one: Jogger, wishM: number): number {
    for (const other of this.#joggers) {
      // Only one of two joggers gives way: the later one in the list.
      if (other === one) break;
      if (
        !other.active ||
        other.side !== one.side ||
        Math.abs(other.snap.distM - one.snap.distM) > meetM ||
        Math.abs(other.lat - wishM) > shoulderM
      )
        continue;
      const outM = other.lat + shoulderM;
      return outM <= this.#roomAt(one.snap.distM, one.side) ? outM : other.lat - shoulderM;
    }
    return wishM;
  }

  #spawn(atM: number, selfM: number, lapM: number, loop: boolean): boolean {
    if (this.#joggers.every(({ active }) => active) || (!loop && (atM > lapM - 5 || atM < selfM + 100))) return false;
    const side = this.#random() < 0.6 ? 1 : -1;
    return this.place(atM, side, this.#random() < 0.5, 2.7 + 0.9 * this.#random()) !== null;
  }
}

function jogger(i: number): Jogger {
  const snap = Object.assign(emptySnapshot(), { lateralM: 5, visible: false });
  return { slot: { id: `jogger${i}`, look: i, snap }, snap, active: false, side: 1, base: 5, lat: 5, vBase: 3 };
}

/** Whether a cyclist comes so far out on that side that somebody on foot is in their way. */
function isOnTheEdge(oncoming: readonly RiderSnapshot[], distM: number, side: Side): boolean {
  for (const { visible, lateralM, distM: atM } of oncoming)
    if (visible && lateralM * side > edgeM && Math.abs(atM - distM) < 30) return true;
  return false;
}
