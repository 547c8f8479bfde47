import type { GameScript } from "../preview/gameScript";
import { createGameSession } from "../stage/gameSession";
import { beatGame } from "./beatGame";
import { createBeatRenderer } from "./beatRenderer";
import { beatLogic, createBeat } from "./beatRules";
import { summarizeBeat } from "./beatSummary";
import { keenPlayer, playBeat } from "./player";

const script: GameScript = {
  def: beatGame,
  open(cfg) {
    const state = createBeat(cfg);
    const session = createGameSession(beatLogic, createBeatRenderer(), cfg, summarizeBeat, state);
    return { session, ride: (input) => playBeat(state, input, session.button, { ...keenPlayer, looseS: 0.08, skips: 0.03 }) };
  },
  stills: { start: 6 },
  films: { hit: { tag: "hit", nth: 12, beforeS: 0.3, lastsS: 1 } },
};

export default script;
