import { translate, translateFormat } from "../../i18n/translate";
import type { GameConfig, GameDefinition } from "../records";
import { createGameSession } from "../stage/gameSession";
import { avalancheLevels } from "./avalancheLevels";
import { createAvalancheRenderer } from "./avalancheRenderer";
import { avalancheLogic, createAvalanche, stepAvalanche } from "./avalancheRules";
import { summarizeAvalanche } from "./avalancheSummary";

const noButtons: ReadonlySet<never> = new Set<never>();

/** Returns a run in progress for the preview: the rider is some way up the pass, and the avalanche is rolling. */
function climbUnderWay(cfg: GameConfig) {
  const state = createAvalanche(cfg);
  for (let i = 0; i < 400; i++)
    stepAvalanche(state, { powerW: 0.9 * cfg.ftpW, cadenceRpm: 85, gear: 9, held: noButtons }, 1 / 60);
  state.score = 0;
  state.events.length = 0;
  return state;
}

export const avalancheGame: GameDefinition = {
  id: "avalanche",
  name: () => translate("Zodaruvurezuz"),
  tagline: () => translate("Fahr den Pass hinauf, bevor dich die Lawine einholt."),
  goal: () => translate("Halte die Lawine auf Abstand und spring sauber über Steine und Stämme bis zum Gipfel."),
  howTo: () => [
    { keys: [translate("Treten")], text: translate("Mehr Leistung, mehr Abstand zur Lawine") },
    { keys: ["A"], text: translate("Über Steine und Stämme springen") },
    { keys: ["Y"], text: translate("Extra einsetzen: Eis oder Rückenwind") },
    { keys: ["B"], text: translate("Pause") },
  ],
  diffHint: (difficulty) => {
    const [lo, hi] = avalancheLevels[difficulty].grades;
    return translateFormat("Steigung {lo} bis {hi} %", { lo, hi });
  },
  ownSpeed: true,
  create: (cfg) => createGameSession(avalancheLogic, createAvalancheRenderer(), cfg, summarizeAvalanche),
  preview: (cfg) =>
    createGameSession(avalancheLogic, createAvalancheRenderer(), cfg, summarizeAvalanche, climbUnderWay(cfg)),
};
