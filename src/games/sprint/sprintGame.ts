import type { ControllerButton } from "../../core/records";
import { translate, translateFormat } from "../../i18n/translate";
import { playingOn } from "../kit/playingOn";
import type { GameConfig, GameDefinition } from "../records";
import { createGameSession } from "../stage/gameSession";
import { sprintDifficulties } from "./sprintLevels";
import { createSprint, sprintLogic, stepSprint } from "./sprintRules";
import { createSprinter } from "./sprinter";
import { heatDistance, type SprintState } from "./sprintState";
import { summarizeSprint } from "./sprintSummary";
import { createSprintRenderer } from "./track/sprintRenderer";

const noButtons: ReadonlySet<never> = new Set<never>();

/**
 * Returns a race in progress for the preview: shortly before the line, with the rider right behind the second and in
 * the next lane.
 */
function sprintUnderWay(cfg: GameConfig) {
  const state = createSprint(cfg);
  const goalM = heatDistance(state) - 62;
  for (let i = 0; i < 2400 && Math.max(...state.racers.map(({ x }) => x)) < goalM; i++) {
    stepSprint(
      state,
      {
        powerW: 1.1 * cfg.ftpW,
        cadenceRpm: 95,
        gear: Math.min(20, 3 + Math.floor(Math.max(0, i - 200) / 28)),
        held: noButtons,
      },
      1 / 60,
    );
  }
  const [player, ...others] = state.racers;
  const [, second] = others.sort((a, b) => b.x - a.x);
  const lane = second.lane === 0 ? 1 : second.lane - 1;
  Object.assign(player, { x: second.x - 3.2, v: second.v, lane, laneY: lane });
  state.events.length = 0;
  return state;
}

/** Plays the preview on: to the line and a little beyond, again and again. */
function raceOn(start: SprintState) {
  const begins = structuredClone(start);
  const input = { powerW: 0, cadenceRpm: 0, gear: start.gear, held: new Set<ControllerButton>() };
  const sprinter = () => createSprinter({ power: 1, kick: 1.3, shifts: "keen", drafts: true });
  let ride = sprinter();
  return (state: SprintState, dt: number) => {
    const { finishT } = state.racers[0];
    if ((finishT !== null && state.raceT > finishT + 1.5) || state.phase !== "race") {
      Object.assign(state, structuredClone(begins));
      input.gear = begins.gear;
      ride = sprinter();
    }
    ride(state, input);
    stepSprint(state, input, dt);
  };
}

export const sprintGame: GameDefinition = {
  id: "sprint",
  name: () => translate("Sprint-Duell"),
  tagline: () => translate("Drei Läufe gegen drei Gegner. Startampel, Schalten, Windschatten."),
  goal: () => translate("Gewinne möglichst viele der drei Läufe gegen Kira, Mats und Juno."),
  howTo: () => [
    { keys: [translate("Treten")], text: translate("Leistung bringt Tempo") },
    { keys: [translate("Schalten")], text: translate("Trittfrequenz im grünen Bereich halten") },
    { keys: ["←", "→"], text: translate("Spur wechseln: hinter einem Gegner Schwung holen, dann ausscheren") },
    { keys: ["Y"], text: translate("Antritt, einmal pro Lauf") },
    { keys: ["B"], text: translate("Pause") },
  ],
  diffHint: (difficulty, ftpW) => {
    const { botPower, distances } = sprintDifficulties[difficulty];
    return translateFormat("Gegner mit {w} W, {d} m", { w: Math.round(ftpW * botPower), d: distances.join(" / ") });
  },
  ownSpeed: true,
  ownCountdown: true,
  needsGears: true,
  create: (cfg) => createGameSession(sprintLogic, createSprintRenderer(), cfg, summarizeSprint),
  preview(cfg) {
    const state = sprintUnderWay(cfg);
    return createGameSession(
      sprintLogic,
      playingOn(createSprintRenderer(), raceOn(state)),
      cfg,
      summarizeSprint,
      state,
    );
  },
};
