import { soundContract } from "../sound/soundContract";

export const contract = soundContract(
  ["so_bell_big_", "so_bike_bell_", "so_brass_", "so_glass_", "so_thunder_", "so_tram_", "so_jingle_", "so_ui_"],
  "so_glass_01",
);
