import { roundTo } from "../../core/numbers";
import type { GameConfig } from "../records";

/** Settings for previews, pictures and tests, where nobody rides. */
export const defaultGameConfig: GameConfig = {
  difficulty: "medium",
  ftpW: 200,
  massKg: 83,
  seed: 1,
  minGradePct: -8,
  maxGradePct: 12,
  gearRatios: Array.from({ length: 24 }, (_, i) => roundTo(0.75 * (5.5 / 0.75) ** (i / 23), 0.001)),
  wheelM: 2.105,
};
