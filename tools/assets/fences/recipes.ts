import { decorRecipes } from "../kit/decorRecipes";
import { builders, type PartsBuilder } from "../kit/modelRecipes";
import type { Recipes } from "../recipes";
import { crowdBarrier, guardrail, stripedBarrier } from "./barriers";
import { dryWall, wallForms } from "./dryWalls";
import { boardForms, lathForms, leaningLaths, oddBoards } from "./laths";
import { paleForms, pales, picketForms, pickets, railForms, rails } from "./pales";
import { pasture, pastureForms } from "./rails";
import { wattle } from "./wattle";
import { wireFence } from "./wire";

const fences: Record<string, PartsBuilder> = {
  ...builders(paleForms, pales),
  ...builders(picketForms, pickets),
  ...builders(railForms, rails),
  ...builders(wallForms, dryWall),
  ...builders(pastureForms, pasture),
  ...builders(lathForms, leaningLaths),
  ...builders(boardForms, oddBoards),
  pr_fence_wattle: wattle,
  pr_fence_wire: wireFence,
  pr_guardrail: guardrail,
  pr_barrier_crowd: crowdBarrier,
  pr_barrier_stripe: stripedBarrier,
};

export const names: readonly string[] = Object.keys(fences);

export const recipes: Recipes = decorRecipes(fences);
