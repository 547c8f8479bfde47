import { decorRecipes } from "../kit/decorRecipes";
import { builders, type PartsBuilder } from "../kit/modelRecipes";
import type { Recipes } from "../recipes";
import { logBench } from "./benches";
import { shrine, snowPole, summitCross, waysideCross } from "./crosses";
import { featherFlag, flagPole } from "./flags";
import { bowlFountain, trunkTrough, villageFountain } from "./fountains";
import { armLamp, armLamps, modernLamp, modernLamps } from "./lamps";
import { lantern, lanterns } from "./lanterns";
import { marketStall } from "./market";
import { postbox, postboxes } from "./postboxes";
import { farmBench, paintedBench, plankBench } from "./ruralBenches";
import { cairnSignpost, carvedSignpost, hikingSignpost, roofedSignpost } from "./signposts";
import { slatBench, slatBenches, snowyBench } from "./slatBenches";
import { concreteTable, crossedTable, trunkTable } from "./tables";
import { bikeRack, kilometreStone, litterBin } from "./village";
import { pulleyWell, roofedWell } from "./wells";

const street: Record<string, PartsBuilder> = {
  ...builders(armLamps, armLamp),
  ...builders(modernLamps, modernLamp),
  ...builders(lanterns, lantern),
  bench_wood: logBench,
  ...builders(slatBenches, slatBench),
  nb_bank_lehne: farmBench,
  nb_bank_einfach: plankBench,
  na_bank_bemalt: paintedBench,
  na_bank_schnee: snowyBench,
  picnic_table: crossedTable,
  pr_picnic_table: concreteTable,
  na_picknick: trunkTable,
  signpost_wood: carvedSignpost,
  pr_signpost: hikingSignpost,
  nb_wegweiser_a: roofedSignpost,
  nb_wegweiser_b: cairnSignpost,
  ...builders(postboxes, postbox),
  pr_km_stone: kilometreStone,
  pr_bin: litterBin,
  pr_bike_rack: bikeRack,
  pr_flag_pole: flagPole,
  pr_flag_feather: featherFlag,
  nb_gipfelkreuz: summitCross,
  na_wegkreuz: waysideCross,
  na_bildstock: shrine,
  na_schneestange: snowPole,
  fountain: villageFountain,
  pr_fountain: bowlFountain,
  well: roofedWell,
  nb_ziehbrunnen: pulleyWell,
  nb_brunnentrog: trunkTrough,
  market_stall: marketStall,
};

export const names: readonly string[] = Object.keys(street);

export const recipes: Recipes = decorRecipes(street);
