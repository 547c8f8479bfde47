import { decorRecipes } from "../kit/decorRecipes";
import { builders, type PartsBuilder } from "../kit/modelRecipes";
import type { Recipes } from "../recipes";
import {
  baleStack,
  haystack,
  oneSquareBale,
  roundBale,
  roundBaleGroup,
  roundBales,
  sheaf,
  sheaves,
  squareBales,
} from "./bales";
import { barrelBench, giantBarrel, lyingBarrel, standingBarrel, standingBarrels, winePress } from "./barrels";
import { christmasTree } from "./christmasTree";
import { crate, crates, grapeCrates } from "./crates";
import { beehives, pumpkin, pumpkins, scarecrow, scarecrows, vineStakes } from "./garden";
import { pile, piles, stack, stacks } from "./logs";
import { skull } from "./skull";
import { sledge, sledges, snowHeap, snowman, snowmen } from "./winter";
import { feedingRack, firePlace } from "./woods";

const yards: Record<string, PartsBuilder> = {
  ...builders(roundBales, roundBale),
  ...builders(squareBales, oneSquareBale),
  ...builders(sheaves, sheaf),
  nb_heuhaufen: haystack,
  fa_bale_stack: baleStack,
  fa_bale_round_group: roundBaleGroup,
  ...builders(piles, pile),
  ...builders(stacks, stack),
  ...builders(standingBarrels, standingBarrel),
  na_weinfass_liegend: lyingBarrel,
  na_weinfass_bank: barrelBench,
  ...builders(crates, crate),
  na_traubenkisten: grapeCrates,
  na_riesenfass: giantBarrel,
  na_kelter: winePress,
  ...builders(pumpkins, pumpkin),
  ...builders(scarecrows, scarecrow),
  fa_beehives: beehives,
  na_rebpfaehle: vineStakes,
  na_futterkrippe: feedingRack,
  na_feuerstelle: firePlace,
  ...builders(snowmen, snowman),
  ...builders(sledges, sledge),
  na_schneehaufen: snowHeap,
  na_christbaum: christmasTree,
  nb_rinderschaedel: skull,
};

export const names: readonly string[] = Object.keys(yards);

export const recipes: Recipes = decorRecipes(yards);
