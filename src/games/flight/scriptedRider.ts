import type { GameScript } from "../preview/gameScript";
import { createGameSession } from "../stage/gameSession";
import { flightGame } from "./flightGame";
import { createFlightRenderer } from "./flightRenderer";
import { createFlight, flightLogic } from "./flightRules";
import type { FlightState } from "./flightState";
import { summarizeFlight } from "./flightSummary";
import { pilot } from "./pilot";

/** Whether to raise a shield: with two at hand, there is no need to go round the next storm. */
const wantsShield = ({ shields, storms, x, speed }: FlightState) =>
  shields === 2 && storms.some((storm) => !storm.hit && storm.x > x && storm.x - x < 1.8 * speed);

const script: GameScript = {
  def: flightGame,
  open(cfg) {
    const state = createFlight(cfg);
    const session = createGameSession(flightLogic, createFlightRenderer(), cfg, summarizeFlight, state);
    return {
      session,
      ride(input) {
        if (wantsShield(state)) session.action("special");
        pilot(state, input, state.shieldT <= 0);
      },
    };
  },
  stills: { start: 3, storm: 41, wind: 58 },
  films: {
    ring: { tag: "ring", nth: 3, beforeS: 0.8, lastsS: 1.8 },
    shield: { tag: "zap", beforeS: 1.2, lastsS: 2 },
    crash: { tag: "crash", beforeS: 0.5, lastsS: 1.8 },
    landing: { tag: "end", beforeS: 0.3, lastsS: 4 },
  },
};

export default script;
