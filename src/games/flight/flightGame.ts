import type { ControllerButton } from "../../core/records";
import { translate, translateFormat } from "../../i18n/translate";
import { playingOn } from "../kit/playingOn";
import type { GameConfig, GameDefinition } from "../records";
import { createGameSession } from "../stage/gameSession";
import { flightLevels } from "./flightLevels";
import { createFlightRenderer } from "./flightRenderer";
import { createFlight, flightLogic, stepFlight } from "./flightRules";
import { powerForAltitude, type FlightState } from "./flightState";
import { summarizeFlight } from "./flightSummary";
import { pilot } from "./pilot";

const noButtons: ReadonlySet<never> = new Set<never>();

/** Returns a flight in progress for the preview, with the first rings ahead. */
function flightUnderWay(cfg: GameConfig) {
  const state = createFlight(cfg);
  for (let i = 0; i < 260; i++)
    stepFlight(
      state,
      { powerW: cfg.ftpW * (0.7 + 0.2 * Math.sin(i / 40)), cadenceRpm: 85, gear: 9, held: noButtons },
      1 / 60,
    );
  state.score = 0;
  state.events.length = 0;
  return state;
}

function flyOn() {
  const input = { powerW: 0, cadenceRpm: 85, gear: 9, held: new Set<ControllerButton>() };
  return (state: FlightState, dt: number) => {
    pilot(state, input, true);
    // The clock is held, so that the flight never ends.
    state.t = 0.3 * state.p.duration;
    stepFlight(state, input, dt);
  };
}

export const flightGame: GameDefinition = {
  id: "flight",
  name: () => "Ruvavaz",
  tagline: () => translate("Fliege mit Muskelkraft durch Ringe. Deine Leistung bestimmt die Höhe."),
  goal: () => translate("Triff mit deiner Leistung die Höhe der Ringe und weiche Gewittern aus."),
  howTo: () => [
    { keys: [translate("Treten")], text: translate("Mehr Leistung steigt, weniger sinkt") },
    { keys: ["↑", "↓"], text: translate("Kurz ausweichen") },
    { keys: ["Y"], text: translate("Schild nach 5 Ringen in Folge") },
    { keys: ["B"], text: translate("Pause") },
  ],
  diffHint: (difficulty, ftpW) => {
    const watts = (altitude: number) => Math.round(powerForAltitude(altitude, ftpW, flightLevels[difficulty]));
    return translateFormat("Flughöhe von {lo} bis {hi} W", { lo: watts(0), hi: watts(100) });
  },
  create: (cfg) => createGameSession(flightLogic, createFlightRenderer(), cfg, summarizeFlight),
  preview: (cfg) =>
    createGameSession(
      flightLogic,
      playingOn(createFlightRenderer(true), flyOn()),
      cfg,
      summarizeFlight,
      flightUnderWay(cfg),
    ),
};
