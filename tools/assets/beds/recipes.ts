import type { Recipes } from "../recipes";
import { soundRecipes } from "../sound/finished";
import { cicadas, night } from "./insects";
import { bells, city, pub } from "./town";
import { lake, rain, stream, surf } from "./water";
import { desert, forest, meadow, mountainWind, winter } from "./wind";

export const recipes: Recipes = soundRecipes(
  {
    so_amb_bells: bells,
    so_amb_cicadas: cicadas,
    so_amb_city: city,
    so_amb_desert: desert,
    so_amb_forest: forest,
    so_amb_lake: lake,
    so_amb_meadow: meadow,
    so_amb_mountain_wind: mountainWind,
    so_amb_night: night,
    so_amb_pub: pub,
    so_amb_rain: rain,
    so_amb_stream: stream,
    so_amb_surf: surf,
    so_amb_winter: winter,
  },
  1,
);
