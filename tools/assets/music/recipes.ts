import { ogg } from "../kit/ogg";
import type { Recipes } from "../recipes";
import { soundRecipes } from "../sound/finished";
import { horizonLoop } from "./horizonLoop";
import { morning, rolling, waltz, wideLand } from "./pieces";

export const recipes: Recipes = {
  "music/tarnwell-horizon-loop.ogg": () => ogg(horizonLoop(), 4),
  ...soundRecipes({
    so_music_ride_01: morning,
    so_music_ride_02: rolling,
    so_music_ride_03: wideLand,
    so_music_street_01: waltz,
  }),
};
