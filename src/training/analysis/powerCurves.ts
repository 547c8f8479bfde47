import { scopedKey } from "../../core/accountStorage";
import { parseJson } from "../../core/json";
import { roundTo } from "../../core/numbers";
import { oneByOne } from "../../core/oneByOne";
import { pageStore, type TextStore } from "../../core/storage";
import { loadSavedRide } from "../record/rideHistory";
import type { RideMeta, RideRecord } from "../records";
import { bestDurations, bestPowers, headlineDurations, normalizedPower, type BestPowers } from "./power";

interface Curve {
  np: number;
  bests: BestPowers;
}

export interface PowerCurveEntry extends Curve {
  id: string;
  startedAt: number;
  ftpW: number;
  durationS: number;
}

const storageKey = "quenmark.training.curve.v2";
/** Milliseconds of work after which the results so far are stored. */
const portionMs = 1000;

function isCurve(stored: unknown): stored is Curve {
  const { np, bests } = (stored ?? {}) as Partial<Curve>;
  return (
    typeof np === "number" &&
    typeof bests === "object" &&
    bests !== null &&
    bestDurations.every((durationS) => bests[durationS] === null || typeof bests[durationS] === "number")
  );
}

/** Normalised power and best powers of all rides, worked out once for each and stored. */
export class PowerCurves {
  /** Several screens may ask at once. They take turns, so that the second finds what the first has worked out. */
  readonly #inTurn = oneByOne();

  constructor(
    private readonly store: Pick<TextStore, "get" | "set">,
    private readonly load: (id: string) => Promise<RideRecord | null>,
    private readonly steadyMs = () => performance.now(),
  ) {}

  /**
   * Returns the curves of all rides, except those that can't be read. Pass every ride: what is stored of others is
   * deleted.
   */
  async sync(rides: readonly RideMeta[]): Promise<PowerCurveEntry[]> {
    const ids = new Set(rides.map(({ id }) => id));
    /**
     * Results of this call, also those that aren't stored: null for rides that can't be read, and curves for which the
     * storage is full.
     */
    const worked = new Map<string, Curve | null>();
    for (let stored = this.#read(); ;) {
      const missing = rides.filter(({ id }) => !stored.has(id) && !worked.has(id));
      const gone = [...stored.keys()].filter((id) => !ids.has(id));
      if (missing.length + gone.length === 0) {
        return rides.flatMap(({ id, startedAt, ftpW, durationS }) => {
          const curve = stored.get(id) ?? worked.get(id);
          return curve ? [{ id, startedAt, ftpW, durationS, ...curve }] : [];
        });
      }
      // Years of rides take a slow machine minutes, so results are stored in portions. A page that was closed before
      // the end goes on from there, and whoever deletes a ride meanwhile needn't wait for all of them.
      stored = await this.#change(async (known) => {
        for (const id of gone) known.delete(id);
        const endMs = this.steadyMs() + portionMs;
        for (const { id } of missing) {
          const curve = known.get(id) ?? (await this.#work(id));
          worked.set(id, curve);
          if (curve) known.set(id, curve);
          if (this.steadyMs() >= endMs) break;
        }
      });
    }
  }

  async drop(id: string): Promise<void> {
    await this.#change((known) => {
      known.delete(id);
    });
  }

  #change(change: (known: Map<string, Curve>) => void | Promise<void>): Promise<Map<string, Curve>> {
    return this.#inTurn(async () => {
      const known = this.#read();
      await change(known);
      this.#write(known);
      return known;
    });
  }

  async #work(id: string): Promise<Curve | null> {
    const ride = await this.load(id);
    const watts = ride?.samples.map(({ powerW }) => powerW);
    return watts ? { np: roundTo(normalizedPower(watts)), bests: bestPowers(watts) } : null;
  }

  #read(): Map<string, Curve> {
    const stored = parseJson(this.store.get(scopedKey(storageKey))) ?? {};
    return new Map(Object.entries(stored).filter((entry): entry is [string, Curve] => isCurve(entry[1])));
  }

  #write(curves: ReadonlyMap<string, Curve>): void {
    this.store.set(scopedKey(storageKey), JSON.stringify(Object.fromEntries(curves)));
  }
}

export interface PersonalBest {
  watts: number;
  rideId: string;
  startedAt: number;
}
export type PersonalBests = Readonly<Record<number, PersonalBest | null>>;

/** Finds the highest power for each duration in seconds. Of equal ones, the first in the list counts. */
export function personalBests(entries: readonly PowerCurveEntry[]): PersonalBests {
  return Object.fromEntries(
    bestDurations.map((durationS) => {
      let best: PersonalBest | null = null;
      for (const { id, startedAt, bests } of entries) {
        const watts = bests[durationS];
        if (watts !== null && (best === null || watts > best.watts)) best = { watts, rideId: id, startedAt };
      }
      return [durationS, best];
    }),
  );
}

/** The headline durations at which a ride beat all others. */
export function newBests(bests: BestPowers, others: PersonalBests): number[] {
  return headlineDurations.filter((durationS) => (bests[durationS] ?? 0) > (others[durationS]?.watts ?? 0));
}

const curves = new PowerCurves(pageStore, loadSavedRide);
export const syncPowerCurves = (rides: readonly RideMeta[]): Promise<PowerCurveEntry[]> => curves.sync(rides);
export const dropPowerCurve = (rideId: string): Promise<void> => curves.drop(rideId);
