import { entry } from "./catalogEntry";

export const people = [
  entry("pp_fan_clap_f", "prop", 1.66, "all", { low: true }),
  entry("pp_fan_clap_m", "prop", 1.78, "all", { low: true }),
  entry("pp_fan_wave_f", "prop", 1.75, "all", { low: true }),
  entry("pp_fan_wave_m", "prop", 1.94, "all", { low: true }),
  entry("pp_fan_flag_f", "prop", 2.63, "all", { low: true }),
  entry("pp_fan_flag_m", "prop", 2.75, "all", { low: true }),
  entry("pp_fan_cheer_m", "prop", 1.96, "all", { low: true }),
  entry("pp_fan_stand_f", "prop", 1.66, "all", { low: true }),
  entry("pp_walker_f", "prop", 1.69, "all", { low: true }),
  entry("pp_walker_m", "prop", 1.77, "all", { low: true }),
  entry("pp_walker_senior", "prop", 1.74, "all", { low: true }),
  entry("pp_jogger_f", "prop", 1.52, "all", { low: true }),
  entry("pp_jogger_m", "prop", 1.63, "all", { low: true }),
  entry("pp_dogwalker_f", "prop", 1.68, "all", { low: true }),
  entry("pp_dogwalker_m", "prop", 1.87, "all", { low: true }),
  entry("pp_child_wave", "prop", 1.27, "all", { low: true }),
  entry("pp_child_cheer", "prop", 1.4, "all", { low: true }),
  entry("pp_cafe_guest_f", "prop", 1.34, ["lake", "hills", "alpine", "coast", "vineyard", "canyon", "farmland"], {
    low: true,
  }),
  entry("pp_cafe_guest_m", "prop", 1.4, ["lake", "hills", "alpine", "coast", "vineyard", "canyon", "farmland"], {
    low: true,
  }),
  entry("pp_cafe_table", "prop", 0.74, ["lake", "hills", "alpine", "coast", "vineyard", "canyon", "farmland"], {
    low: true,
  }),
  entry("pp_marshal_flag", "prop", 2.65, "all", { low: true }),
  entry("pp_marshal_sign", "prop", 1.8, "all", { low: true }),
  entry("pp_photographer", "prop", 1.76, "all", { low: true }),
  entry("pp_photographer_kneel", "prop", 1.25, "all", { low: true }),
];
