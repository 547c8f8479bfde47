import { decorRecipes } from "../kit/decorRecipes";
import { builders, type PartsBuilder } from "../kit/modelRecipes";
import type { Recipes } from "../recipes";
import { balloon, balloons } from "./balloons";
import { brokenCart, cart, carts, wheelbarrow } from "./carts";
import { pickup, pickups } from "./pickups";
import { engine, track, wagon, wagons } from "./railway";
import { tractor, tractors } from "./tractors";
import { trailer, trailers } from "./trailers";

const vehicles: Record<string, PartsBuilder> = {
  ...builders(tractors, tractor),
  ...builders(trailers, trailer),
  ...builders(carts, cart),
  nb_schubkarre: wheelbarrow,
  nb_karren_kaputt: brokenCart,
  ...builders(balloons, balloon),
  ...builders(pickups, pickup),
  nb_lok: engine,
  ...builders(wagons, wagon),
  nb_gleis: track,
};

export const names: readonly string[] = Object.keys(vehicles);

export const recipes: Recipes = decorRecipes(vehicles);
