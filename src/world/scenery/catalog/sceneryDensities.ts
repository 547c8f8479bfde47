/** How many of each a kilometre of road gets, on average. */
export const sceneryDensities = {
  roadside: 1.6,
  bale: 1,
  field: 0.35,
  orchard: 0.35,
  mill: 0.12,
  /** Silos and water towers that stand away from farms. */
  tower: 0.15,
  jetty: 0.6,
  boat: 1.4,
  buoy: 0.8,
  /** Birds on the water. */
  birds: 1,
  tractor: 0.25,
  /** All animals of the beach. */
  seals: 0.5,
  /** Birds in the air. */
  sky: 0.5,
} as const;

/** How many of each group a kilometre of road gets in mountains, coast, canyon and farmland. */
export const southGroupDensities = {
  stadel: 0.9,
  trog: 0.35,
  nadel: 0.3,
  strandgut: 1.6,
  boot: 0.35,
  garten: 2.6,
  pumpe: 0.15,
  wrack: 0.3,
  formation: 0.5,
  ranch: 0.35,
  garben: 0.6,
  heu: 0.35,
  geroell: 1.2,
  huette: 0.2,
  duene: 3,
  kakteen: 3,
  scheuche: 0.3,
} as const;

/** Share of these numbers that slow machines get. */
const lowShare = 0.45;

/** How many a stretch of road gets. `chance`, from 0 to 1, decides about the last one. */
export function wantedCount(perKm: number, km: number, chance: number, isLow = false): number {
  return Math.floor(perKm * (isLow ? lowShare : 1) * km + chance);
}
