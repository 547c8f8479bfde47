import { animals } from "./animals";

/**
 * Where an animal is met: on pastures, in yards, at the edge of woods, among rocks, on water, on a beach or in the air.
 */
export type Habitat = "Weide" | "Hof" | "Waldrand" | "Fels" | "Wasser" | "Strand" | "Himmel";
export type AnimalClip = "Idle" | "Eat" | "Walk" | "Run" | "Swim" | "Fly" | "Glide";

export interface AnimalTraits {
  habitat: Habitat;
  herd: readonly [least: number, most: number];
  /** Animations in the model's file; one without any stands still. */
  clips: readonly AnimalClip[];
  /** Share of a swimmer's height that is below the water. */
  sink?: number;
  /** Metres above the ground. */
  flightM?: readonly [lowest: number, highest: number];
}

const grazing = ["Idle", "Eat", "Walk", "Run"] as const;
const swimming = ["Idle", "Eat", "Swim"] as const;
const flying = ["Fly", "Glide"] as const;

const row = (
  habitat: Habitat,
  least: number,
  most: number,
  clips: AnimalTraits["clips"],
  more?: Pick<AnimalTraits, "sink" | "flightM">,
): AnimalTraits => ({ habitat, herd: [least, most], clips, ...more });

/** Traits of animals by the name of their model. */
export const animalTraits: Readonly<Record<string, AnimalTraits>> = {
  an_cow: row("Weide", 3, 8, grazing),
  an_cow_black: row("Weide", 3, 8, grazing),
  an_cow_cream: row("Weide", 3, 8, grazing),
  an_cow_spotted: row("Weide", 3, 8, ["Idle", "Walk", "Run"]),
  an_bull: row("Weide", 1, 1, grazing),
  an_horse: row("Weide", 2, 4, grazing),
  an_horse_white: row("Weide", 1, 3, grazing),
  an_horse_black: row("Weide", 1, 3, grazing),
  an_donkey: row("Weide", 1, 3, grazing),
  an_alpaca: row("Weide", 3, 6, grazing),
  an_sheep: row("Weide", 5, 12, ["Idle"]),
  an_sheep_black: row("Weide", 1, 2, ["Idle"]),
  an_goat: row("Weide", 3, 7, []),
  an_pig: row("Hof", 2, 5, ["Idle"]),
  an_chicken: row("Hof", 4, 9, []),
  an_chicken_brown: row("Hof", 3, 7, []),
  an_deer: row("Waldrand", 1, 4, grazing),
  an_stag: row("Waldrand", 1, 1, grazing),
  an_reindeer: row("Waldrand", 3, 8, grazing),
  an_boar: row("Waldrand", 2, 5, ["Idle"]),
  an_fox: row("Waldrand", 1, 1, grazing),
  an_rabbit: row("Waldrand", 1, 3, ["Idle", "Walk"]),
  an_ibex: row("Fels", 2, 6, []),
  an_marmot: row("Fels", 1, 4, ["Idle", "Eat"]),
  an_duck: row("Wasser", 2, 6, swimming, { sink: 0.3 }),
  an_duck_f: row("Wasser", 2, 6, swimming, { sink: 0.3 }),
  an_swan: row("Wasser", 1, 3, swimming, { sink: 0.12 }),
  an_seal: row("Strand", 2, 6, ["Idle", "Eat"]),
  an_eagle: row("Himmel", 1, 1, flying, { flightM: [60, 160] }),
  an_buzzard: row("Himmel", 1, 2, flying, { flightM: [30, 90] }),
  an_gull: row("Himmel", 2, 6, flying, { flightM: [8, 40] }),
};

const traitsOf = (name: string): AnimalTraits | undefined =>
  Object.hasOwn(animalTraits, name) ? animalTraits[name] : undefined;

/** Which animations each animal's file has. */
export const animalClips: ReadonlyMap<string, readonly AnimalClip[]> = new Map(
  animals.map(({ name }) => [name, animalTraits[name].clips]),
);

/** Whether an animal's model can move. */
export function hasClips(name: string): boolean {
  return (animalClips.get(name)?.length ?? 0) > 0;
}

export function animalHabitat(name: string): Habitat {
  return traitsOf(name)?.habitat ?? (/duck|swan|goose|ente|schwan|gans/i.test(name) ? "Wasser" : "Weide");
}

const landHabitats: readonly Habitat[] = ["Weide", "Waldrand", "Fels"];

/** Whether an animal lives in herds on land, away from yards. */
export function isLandAnimal(name: string): boolean {
  return landHabitats.includes(animalHabitat(name));
}

export function herdSize(name: string, usual: AnimalTraits["herd"]): AnimalTraits["herd"] {
  return traitsOf(name)?.herd ?? usual;
}
