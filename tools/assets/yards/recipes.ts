import { decorRecipes } from "../kit/decorRecipes";
import { builders, type PartsBuilder } from "../kit/modelRecipes";
import type { Recipes } from "../recipes";
import { baleStack, heap, heaps, oneSquareBale, roundBale, roundBaleGroup, roundBales, squareBales } from "./bales";
import { barrelBench, lyingBarrel, standingBarrel, standingBarrels } from "./barrels";
import { crate, crates, grapeCrates } from "./crates";
import { pile, piles, stack, stacks } from "./logs";

const yards: Record<string, PartsBuilder> = {
  ...builders(roundBales, roundBale), ...builders(squareBales, oneSquareBale), ...builders(heaps, heap), fa_bale_stack: baleStack, fa_bale_round_group: roundBaleGroup,
  ...builders(piles, pile), ...builders(stacks, stack),
  ...builders(standingBarrels, standingBarrel), na_weinfass_liegend: lyingBarrel, na_weinfass_bank: barrelBench,
  ...builders(crates, crate), na_traubenkisten: grapeCrates,
};

export const names: readonly string[] = Object.keys(yards);

export const recipes: Recipes = decorRecipes(yards);
