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
    // The rider misses some notes and leaves the cadence band for a while, so that pictures show both.
    return {
      session,
      ride: (input) =>
        playBeat(state, input, session.button, {
          ...keenPlayer,
          looseS: 0.08,
          skips: 0.03,
          offRpm: state.t % 60 > 56 ? -16 : 0,
        }),
    };
  },
  stills: { start: 6, band: 59, combo: 69.2, fever: 56 },
  films: {
    hit: { tag: "hit", nth: 12, beforeS: 0.3, lastsS: 1 },
    miss: { tag: "miss", nth: 3, beforeS: 0.15, lastsS: 0.9 },
    fever: { tag: "fever", beforeS: 0.3, lastsS: 2 },
    end: { tag: "end", beforeS: 0.2, lastsS: 1.4 },
  },
};

export default script;
