import { ogg } from "../kit/ogg";
import type { Recipes } from "../recipes";
import { horizonLoop } from "./horizonLoop";

export const recipes: Recipes = {
  "music/tarnwell-horizon-loop.ogg": () => ogg(horizonLoop(), 4),
};
