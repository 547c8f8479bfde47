import { entry } from "./catalogEntry";

export const rocks = [
  entry("rk_boulder_a", "rock", 1.24, ["lake", "hills", "alpine", "farmland", "vineyard", "coast"], { low: true }),
  entry("rk_boulder_b", "rock", 1.32, ["lake", "hills", "alpine", "farmland"], { low: true }),
  entry("rk_boulder_mossy", "rock", 1.33, ["lake", "hills", "farmland"], { low: true }),
  entry("rk_erratic", "rock", 2.71, ["alpine", "lake", "hills"], { weight: 0.3, low: true }),
  entry("rk_slab", "rock", 0.51, ["alpine", "hills", "lake"], { weight: 0.6, low: true }),
  entry("rk_stones_small", "rock", 0.26, ["lake", "hills", "alpine", "farmland", "vineyard", "coast", "canyon"], {
    low: true,
  }),
  entry("rk_group_a", "rock", 1.45, ["alpine", "hills", "lake"], { weight: 0.6, low: true }),
  entry("rk_group_moss", "rock", 0.96, ["lake", "hills", "farmland"], { weight: 0.5, low: true }),
  entry("rk_cliff_a", "rock", 6.55, ["hills", "alpine", "lake"], { weight: 0.3, low: true }),
  entry("rk_cliff_snow", "rock", 6.54, ["winter", "alpine"], { weight: 0.3, low: true }),
  entry("rk_cliff_lime", "rock", 5.59, ["vineyard", "coast"], { weight: 0.3, low: true }),
  entry("rk_cliff_red", "rock", 7.66, ["canyon"], { weight: 0.4, low: true }),
  entry("rk_cliff_basalt", "rock", 5.27, ["coast"], { weight: 0.4, low: true }),
  entry("rk_spire", "rock", 7.29, ["alpine"], { weight: 0.25, low: true }),
  entry("rk_red_strata", "rock", 4.5, ["canyon"], { low: true }),
  entry("rk_red_boulder", "rock", 1.05, ["canyon"], { low: true }),
  entry("rk_red_hoodoo", "rock", 6.11, ["canyon"], { weight: 0.25, low: true }),
  entry("rk_snow_boulder", "rock", 1.27, ["winter", "alpine"], { low: true }),
  entry("rk_snow_group", "rock", 0.95, ["winter"], { weight: 0.6, low: true }),
  entry("rk_coast_dark", "rock", 1.27, ["coast"], { low: true }),
  entry("rk_limestone", "rock", 1.22, ["vineyard", "coast"], { low: true }),
  entry("rk_scree", "rock", 0.21, ["alpine", "canyon"], { weight: 0.5, low: true }),
  entry("rk_pebbles", "rock", 0.09, ["lake", "coast"], { weight: 0.5, low: true }),
];
