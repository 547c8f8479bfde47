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

  /** Takes all rides, since it forgets those that aren't among them. Rides that can't be read are left out. */
  sync(rides: readonly RideMeta[]): Promise<PowerCurveEntry[]> {
    return this.#inTurn(async () => {
      const curves = this.#read();
      const known = new Map<string, Curve>();
      const entries: PowerCurveEntry[] = [];
      for (const { id, startedAt, ftpW, durationS } of rides) {
        const curve = curves.get(id) ?? await this.#work(id);
        if (!curve) continue;
        known.set(id, curve);
        entries.push({ id, startedAt, ftpW, durationS, ...curve });
      }
      if (known.size !== curves.size || [...known.keys()].some((id) => !curves.has(id))) this.#write(known);
      return entries;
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
export const syncPowerCurves = (rides: readonly RideMeta[]): Promise<PowerCurveEntry[]> => curves.sync(rides);
export const dropPowerCurve = (rideId: string): Promise<void> => curves.drop(rideId);
