import { decorRecipes } from "../kit/decorRecipes";
import { builders, type PartsBuilder } from "../kit/modelRecipes";
import type { Recipes } from "../recipes";
import { bin, bins, grainStore } from "./bins";
import { castle, watchtower } from "./castles";
import { pylon, raisedHide, windPump } from "./frames";
import { lighthouse, lighthouses } from "./lighthouses";
import { postMill, towerMill } from "./mills";
import { steelTank, woodenTank } from "./tanks";
import { windTurbine } from "./turbine";

const towers: Record<string, PartsBuilder> = {
  windmill_a: postMill,
  fa_windmill_old: towerMill,
  fa_wind_turbine: windTurbine,
  nb_windpumpe: windPump,
  tower_stone: watchtower,
  castle_keep: castle,
  ...builders(lighthouses, lighthouse),
  ...builders(bins, bin),
  fa_grain_bins: grainStore,
  fa_water_tower: steelTank,
  nb_wasserturm: woodenTank,
  power_pylon: pylon,
  na_hochsitz: raisedHide,
};

export const names: readonly string[] = Object.keys(towers);

export const recipes: Recipes = decorRecipes(towers);
