import type { GameScript } from "../preview/gameScript";
import { createGameSession } from "../stage/gameSession";
import { avalancheGame } from "./avalancheGame";
import { createAvalancheRenderer } from "./avalancheRenderer";
import { avalancheLogic, createAvalanche } from "./avalancheRules";
import { avalancheGap, type AvalancheState } from "./avalancheState";
import { summarizeAvalanche } from "./avalancheSummary";
import { climb } from "./climber";

/**
 * Power of a moody rider, as a share of FTP: strong at first, later weak until the snow is at their heels, then a
 * sprint away from it, and so on. Riders who give up stop fighting after a minute.
 */
function moody(givesUp: boolean) {
  let sprints = false;
  return (state: AvalancheState) => {
    const gap = avalancheGap(state);
    if (gap < 7) sprints = true;
    else if (gap > 26) sprints = false;
    if (givesUp && state.t > 60) return 0.4;
    return state.t < 25 ? 1 : sprints ? 1.7 : 0.7;
  };
}

export default {
  def: avalancheGame,
  open: (cfg) => {
    const state = createAvalanche(cfg);
    const session = createGameSession(avalancheLogic, createAvalancheRenderer(), cfg, summarizeAvalanche, state);
    const power = moody(cfg.seed % 2 === 0);
    // They don't jump over the third obstacle, so that a crash can be shown.
    const jumps = () => state.clears !== 2 || state.crashes > 0;
    return {
      session,
      ride: (input) =>
        climb(state, input, { power: power(state), jumpS: jumps() ? 0.35 : undefined, itemGapM: 12 }, session.action),
    };
  },
  stills: { start: 2, jump: 29.2, close: 64, steep: 92.3 },
  films: {
    jump: { tag: "hop", beforeS: 0.5, lastsS: 1.4 },
    crash: { tag: "crash", beforeS: 0.2, lastsS: 1.2 },
    summit: { tag: "summit", beforeS: 0.3, lastsS: 2.4 },
  },
} satisfies GameScript;
