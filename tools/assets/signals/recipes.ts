import type { Recipes } from "../recipes";
import { soundRecipes } from "../sound/finished";
import { bigBell, bikeBell, glasses, tramBell } from "./bells";
import { flourish, jingleSounds } from "./jingles";
import { thunder } from "./thunder";
import { touchSounds } from "./touches";
import { tramPass } from "./trams";

export const recipes: Recipes = soundRecipes({
  so_bell_big_01: () => bigBell(196, 7, "so_bell_big_01"),
  so_bell_big_02: () => bigBell(262, 8, "so_bell_big_02"),
  so_bell_big_03: () => bigBell(330, 8, "so_bell_big_03"),
  so_bike_bell_01: () => bikeBell(2240, [[0, 1], [0.145, 0.85]], 1.13, "so_bike_bell_01"),
  so_bike_bell_02: () => bikeBell(1980, [[0, 0.9], [0.09, 0.7], [0.31, 1], [0.4, 0.75]], 1.31, "so_bike_bell_02"),
  so_brass_01: flourish,
  so_glass_01: () => glasses([1210, 1385], 0.7, "so_glass_01"),
  so_glass_02: () => glasses([1060, 1490], 0.61, "so_glass_02"),
  so_thunder_01: () => thunder({ nearM: 420, lengthM: 5200, seconds: 11 }, "so_thunder_01"),
  so_thunder_02: () => thunder({ nearM: 900, lengthM: 6400, seconds: 13 }, "so_thunder_02"),
  so_thunder_03: () => thunder({ nearM: 1500, lengthM: 7200, seconds: 13 }, "so_thunder_03"),
  so_tram_bell_01: () => tramBell("so_tram_bell_01"),
  so_tram_pass_01: () => tramPass({ speedMs: 9, asideM: 7, dir: 1, squeals: false }, "so_tram_pass_01"),
  so_tram_pass_02: () => tramPass({ speedMs: 6.5, asideM: 6, dir: -1, squeals: true }, "so_tram_pass_02"),
  ...jingleSounds,
  ...touchSounds,
});
