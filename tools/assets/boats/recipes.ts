import { decorRecipes } from "../kit/decorRecipes";
import { builders, type PartsBuilder } from "../kit/modelRecipes";
import type { Recipes } from "../recipes";
import { anchor, fishBucket, lounger, parasol, parasols, ropeCoil, sandcastle } from "./beach";
import { ballBuoy, lightBuoy } from "./buoys";
import { canoe, canoes, kayak } from "./canoes";
import { bathingRaft, lifeBelt } from "./lake";
import { pier, piers } from "./piers";
import { rowingBoat, rowingBoats } from "./rowing";
import { sailingBoat, sailingBoats } from "./sailing";
import { motorBoat, motorBoats } from "./working";
import { wreck } from "./wreck";

const boats: Record<string, PartsBuilder> = {
  ...builders(rowingBoats, rowingBoat),
  ...builders(sailingBoats, sailingBoat),
  ...builders(motorBoats, motorBoat),
  ...builders(piers, pier),
  pr_buoy: lightBuoy,
  pr_buoy_ball: ballBuoy,
  ...builders(canoes, canoe),
  nb_kajak: kayak,
  nb_wrack: wreck,
  na_badeinsel: bathingRaft,
  na_rettungsring: lifeBelt,
  ...builders(parasols, parasol),
  nb_liege: lounger,
  nb_anker: anchor,
  nb_tau: ropeCoil,
  nb_fischeimer: fishBucket,
  nb_sandburg: sandcastle,
};

export const names: readonly string[] = Object.keys(boats);

export const recipes: Recipes = decorRecipes(boats);
