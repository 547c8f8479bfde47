import { decorRecipes } from "../kit/decorRecipes";
import { builders } from "../kit/modelRecipes";
import type { Recipes } from "../recipes";
import { barnForms } from "./barnForms";
import { barn } from "./barns";
import { canopy } from "./canopy";
import { churchForms } from "./churchForms";
import { church } from "./churches";
import { hayHuts, siloBarn } from "./clusters";
import { coop, coopForms } from "./coops";
import { busStop, greenhouse, polytunnel } from "./clearHouses";
import { farmhouse } from "./farmhouse";
import { home } from "./home";
import { farmhouseForms, homeForms } from "./homeForms";
import { villageHouse } from "./homes";
import { villageHouseForms } from "./homesForms";
import { hutForms } from "./hutForms";
import { hut } from "./huts";
import { pavilion, pavilionForms } from "./pavilions";
import { finishArch, grandstand } from "./raceday";
import { shepherdsWagon } from "./shepherdsWagon";

const houses = {
  ...builders(homeForms, home),
  ...builders(farmhouseForms, farmhouse),
  ...builders(villageHouseForms, villageHouse),
  ...builders(churchForms, church),
  ...builders(barnForms, barn),
  ...builders(hutForms, hut),
  ...builders(pavilionForms, pavilion),
  fa_greenhouse: greenhouse,
  fa_polytunnel: polytunnel,
  pr_bus_stop: busStop,
  pr_tent_canopy: canopy,
  ...builders(coopForms, coop),
  nb_huetten: hayHuts,
  silo_house: siloBarn,
  na_schaeferwagen: shepherdsWagon,
  pr_grandstand: grandstand,
  pr_arch_finish: finishArch,
};

export const names: readonly string[] = Object.keys(houses);

export const recipes: Recipes = decorRecipes(houses);
