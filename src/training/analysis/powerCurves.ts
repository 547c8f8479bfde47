import { scopedKey } from "../../core/accountStorage";
import { parseJson } from "../../core/json";
import { roundTo } from "../../core/numbers";
import { oneByOne } from "../../core/oneByOne";
import { pageStore, type TextStore } from "../../core/storage";
import { loadSavedRide } from "../record/rideHistory";
import type { RideMeta, RideRecord } from "../records";
import { bestDurations, bestPowers, headlineDurations, normalizedPower, type BestPowers } from "./power";

interface Curve { np: number; bests: BestPowers }

export interface PowerCurveEntry extends Curve {
  id: string;
  startedAt: number;
  ftpW: number;
  durationS: number;
}

const storageKey = "quenmark.training.curve.v2";
/** So many are worked out before they are kept. */
const portion = 20;

function isCurve(stored: unknown): stored is Curve {
  const { np, bests } = (stored ?? {}) as Partial<Curve>;
  return typeof np === "number" && typeof bests === "object" && bests !== null
    && bestDurations.every((durationS) => bests[durationS] === null || typeof bests[durationS] === "number");
}

/** What the history compares of all rides, worked out once for each. */
export class PowerCurves {
  /** Several screens ask together; the second finds what the first has worked out. */
  readonly #inTurn = oneByOne();

  constructor(private readonly store: Pick<TextStore, "get" | "set">, private readonly load: (id: string) => Promise<RideRecord | null>) {}

  /** Takes all rides, since it forgets those that aren't among them. Rides that can't be read are left out. Those known so far are told at once, and more as they come. */
  sync(rides: readonly RideMeta[], onMore?: (known: PowerCurveEntry[]) => void): Promise<PowerCurveEntry[]> {
    return this.#inTurn(async () => {
      const curves = this.#read();
      const entries = () => rides.flatMap(({ id, startedAt, ftpW, durationS }): PowerCurveEntry[] => {
        const curve = curves.get(id);
        return curve ? [{ id, startedAt, ftpW, durationS, ...curve }] : [];
      });
      const missing = rides.filter(({ id }) => !curves.has(id));
      for (const [i, { id }] of missing.entries()) {
        // Years of rides take a slow machine minutes. Whoever leaves before goes on from here.
        if (i % portion === 0) {
          if (i > 0) this.#write(curves);
          onMore?.(entries());
        }
        const curve = await this.#work(id);
        if (curve) curves.set(id, curve);
      }
      const ids = new Set(rides.map(({ id }) => id));
      // A history that can't be read looks empty.
      const gone = rides.length > 0 ? [...curves.keys()].filter((id) => !ids.has(id)) : [];
      for (const id of gone) curves.delete(id);
      if (missing.length + gone.length > 0) this.#write(curves);
      return entries();
    });
  }

  drop(id: string): Promise<void> {
    return this.#inTurn(() => {
      const curves = this.#read();
      if (curves.delete(id)) this.#write(curves);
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

export interface PersonalBest { watts: number; rideId: string; startedAt: number }
export type PersonalBests = Readonly<Record<number, PersonalBest | null>>;

/** By duration in seconds. Of equal ones the first in the list stays. */
export function personalBests(entries: readonly PowerCurveEntry[]): PersonalBests {
  return Object.fromEntries(bestDurations.map((durationS) => {
    let best: PersonalBest | null = null;
    for (const { id, startedAt, bests } of entries) {
      const watts = bests[durationS];
      if (watts !== null && (best === null || watts > best.watts)) best = { watts, rideId: id, startedAt };
    }
    return [durationS, best];
  }));
}

/** The headline durations at which a ride beat all others. */
export function newBests(bests: BestPowers, others: PersonalBests): number[] {
  return headlineDurations.filter((durationS) => (bests[durationS] ?? 0) > (others[durationS]?.watts ?? 0));
}

const curves = new PowerCurves(pageStore, loadSavedRide);
export const syncPowerCurves: PowerCurves["sync"] = (rides, onMore) => curves.sync(rides, onMore);
export const dropPowerCurve = (rideId: string): Promise<void> => curves.drop(rideId);
