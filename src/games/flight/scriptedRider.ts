import type { GameScript } from "../preview/gameScript";
import { createGameSession } from "../stage/gameSession";
import { flightGame } from "./flightGame";
import { createFlightRenderer } from "./flightRenderer";
import { createFlight, flightLogic } from "./flightRules";
import { summarizeFlight } from "./flightSummary";
import { pilot } from "./pilot";

const script: GameScript = {
  def: flightGame,
  open(cfg) {
    const state = createFlight(cfg);
    return {
      session: createGameSession(flightLogic, createFlightRenderer(), cfg, summarizeFlight, state),
      ride: (input) => pilot(state, input, true),
    };
  },
  stills: { start: 3 },
  films: { ring: { tag: "ring", nth: 3, beforeS: 0.8, lastsS: 2 } },
};

export default script;
