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
  so_bike_bell_01: () =>
    bikeBell(
      2240,
      [
        [0, 1],
        [0.145, 0.85],
      ],
      1.13,
      "so_bike_bell_01",
    ),
  so_bike_bell_02: () =>
    bikeBell(
      1980,
      [
        [0, 0.9],
        [0.09, 0.7],
        [0.31, 1],
        [0.4, 0.75],
      ],
      1.31,
      "so_bike_bell_02",
    ),
  so_brass_01: flourish,
  so_glass_01: () => glasses([1210, 1385], 0.7, "so_glass_01"),
  so_glass_02: () => glasses([1060, 1490], 0.61, "so_glass_02"),
  so_thunder_01: () =>
    thunder(
      {
        branches: [
          { atS: 0, nearM: 420, lengthM: 3600, gain: 1 },
          { atS: 4.1, nearM: 1300, lengthM: 1500, gain: 0.3 },
        ],
        risesS: 0.05,
        seconds: 11,
      },
      "so_thunder_01",
    ),
  so_thunder_02: () =>
    thunder(
      {
        branches: [
          { atS: 0, nearM: 1700, lengthM: 1500, gain: 0.3 },
          { atS: 2.7, nearM: 900, lengthM: 2600, gain: 1 },
          { atS: 6.4, nearM: 1500, lengthM: 2200, gain: 0.6 },
        ],
        risesS: 1.2,
        seconds: 13,
      },
      "so_thunder_02",
    ),
  so_thunder_03: () =>
    thunder(
      {
        branches: [
          { atS: 0, nearM: 2300, lengthM: 2600, gain: 0.5 },
          { atS: 3.8, nearM: 1900, lengthM: 3200, gain: 0.8 },
          { atS: 5.2, nearM: 1500, lengthM: 1800, gain: 1 },
        ],
        risesS: 3.2,
        seconds: 13,
      },
      "so_thunder_03",
    ),
  so_tram_bell_01: () => tramBell("so_tram_bell_01"),
  so_tram_pass_01: () => tramPass({ speedMs: 9, asideM: 7, dir: 1, squeals: false }, "so_tram_pass_01"),
  so_tram_pass_02: () => tramPass({ speedMs: 6.5, asideM: 6, dir: -1, squeals: true }, "so_tram_pass_02"),
  ...jingleSounds,
  ...touchSounds,
});
