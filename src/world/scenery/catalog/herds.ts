import { animalHabitat, herdSize } from "./animalTraits";
import type { CatalogEntry } from "./catalogEntry";
import type { PropSpec } from "./propSpec";

export interface HerdSpec {
  def: PropSpec;
  /** Herds on a kilometre of road. */
  perKm: number;
  /** Animals in a herd. */
  min: number;
  max: number;
  /** Metres from one end of the herd to the other. */
  spread?: number;
  /** Metres from the road's middle. */
  off?: readonly [nearest: number, farthest: number];
  /** Whether the herd never stands behind a fence. */
  free?: true;
  wild?: true;
}

/** Herds of all the catalog's animals together, on a kilometre. */
const herdDensity = { pasture: 0.8, wild: 0.45 } as const;

/** Shares a theme's pastures and woods among the animals that it has. */
export function catalogHerdSpecs(animals: readonly Pick<CatalogEntry, "name" | "heightM" | "weight">[]): HerdSpec[] {
  const isWild = (name: string) => animalHabitat(name) !== "Weide";
  const total = (wild: boolean) =>
    animals.reduce((sum, { name, weight = 1 }) => (isWild(name) === wild ? sum + weight : sum), 0);
  const totals = { pasture: total(false), wild: total(true) };
  return animals.map(({ name, heightM, weight = 1 }): HerdSpec => {
    const kind = isWild(name) ? "wild" : "pasture";
    const [min, max] = herdSize(name, heightM >= 1 ? [2, 5] : heightM >= 0.5 ? [3, 8] : [3, 7]);
    const herd = { def: { name, h: heightM }, perKm: (herdDensity[kind] * weight) / totals[kind], min, max };
    if (kind === "wild") return { ...herd, spread: 10 + 2 * max, off: [24, 90], free: true, wild: true };
    return heightM >= 0.5
      ? { ...herd, spread: heightM >= 1 ? 22 : 16 }
      : { ...herd, spread: 6, off: [10, 30], free: true };
  });
}
