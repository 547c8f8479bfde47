import { animalClips } from "../../../src/world/scenery/catalog/animalTraits";
import { figureRecipes } from "../kit/decorRecipes";
import type { Model } from "../kit/model";
import type { Recipes } from "../recipes";
import { bird } from "./birds";
import { cattle } from "./cattle";
import { farmyard } from "./farmyard";
import { flock } from "./flock";
import { horses } from "./horses";
import { poultry } from "./poultry";
import { grazing, quadruped } from "./quadruped";
import { wild } from "./wild";

const onFourLegs = { ...cattle, ...flock, ...horses, ...farmyard, ...wild };

/** Those that the program never moves stand as they would in the middle of a clip. */
const still: Record<string, (isLow: boolean) => Model> = { sheep: () => grazing("sheep", flock.an_sheep), horse: () => grazing("horse", horses.an_horse) };

const figures: Record<string, (isLow: boolean) => Model> = {
  ...Object.fromEntries(Object.entries(onFourLegs).map(([name, form]) => [name, (isLow: boolean) => quadruped(name, form, animalClips.get(name) ?? [], isLow)])),
  ...Object.fromEntries(Object.entries(poultry).map(([name, form]) => [name, () => bird(name, form, animalClips.get(name) ?? [])])),
  ...still,
};

export const names: readonly string[] = Object.keys(figures);

export const recipes: Recipes = Object.assign({}, ...Object.entries(figures).map(([name, build]) => figureRecipes(name, build))) as Recipes;
