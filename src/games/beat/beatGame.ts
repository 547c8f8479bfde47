import { translate, translateFormat } from "../../i18n/translate";
import { playingOn } from "../kit/playingOn";
import type { GameConfig, GameDefinition, GameInput, GameLogic } from "../records";
import { createGameSession } from "../stage/gameSession";
import { beatLevels, laneCaptions } from "./beatLevels";
import { createBeatRenderer } from "./beatRenderer";
import { beatLogic, createBeat, judgedTime, judgeLane, stepBeat } from "./beatRules";
import { noteResults, type BeatState } from "./beatState";
import { summarizeBeat } from "./beatSummary";

const idle: GameInput = { powerW: 0, cadenceRpm: 0, gear: 0, held: new Set<never>() };

function autoPlayNotes(state: BeatState): void {
  const now = judgedTime(state);
  for (let i = state.first; i < state.notes.length && state.notes[i].t <= now + 0.018; i++) {
    const { t, lane, res } = state.notes[i];
    if (res === noteResults.open && Math.abs(t - now) <= 0.018) judgeLane(state, lane);
  }
}

/** The game's rules for previews: it plays itself, never misses and keeps the cadence in the band. */
export const beatPreviewLogic: GameLogic<BeatState> = {
  ...beatLogic,
  step(state, input, dt) {
    autoPlayNotes(state);
    stepBeat(state, { ...input, cadenceRpm: state.bandC + 3 * Math.sin(state.t) }, dt);
  },
};

function beatUnderWay(cfg: GameConfig): BeatState {
  const state = createBeat(cfg);
  for (let i = 0; i < 480; i++) beatPreviewLogic.step(state, idle, 1 / 60);
  state.score = 0;
  state.events.length = 0;
  return state;
}

/** Plays the preview on. The song starts again before it ends. */
function playOn(state: BeatState, dt: number): void {
  if (state.t > state.p.duration - 6) Object.assign(state, beatUnderWay(state.cfg));
  beatPreviewLogic.step(state, idle, dt);
}

export const beatGame: GameDefinition = {
  id: "beat",
  name: () => "Dudivide",
  tagline: () => translate("Triff die Noten im Takt und halte die Trittfrequenz im Zielband."),
  goal: () =>
    translate("Triff die Noten genau auf der Linie und tritt dabei im grünen Band: dann zählt jeder Treffer doppelt."),
  howTo: () => [
    { keys: laneCaptions, text: translate("Noten auf den vier Spuren treffen") },
    { keys: [translate("Treten")], text: translate("Im grünen Band zählt jeder Treffer doppelt") },
    { keys: ["Z"], text: translate("Fieber zünden, wenn die Anzeige voll ist") },
    { keys: ["B"], text: translate("Pause") },
  ],
  diffHint: (difficulty) => {
    const { bpm, band } = beatLevels[difficulty];
    return translateFormat("{bpm} Schläge pro Minute, Band ±{b} U/min", { bpm, b: band });
  },
  ownSpeed: true,
  create: (cfg) => createGameSession(beatLogic, createBeatRenderer(), cfg, summarizeBeat),
  preview: (cfg) =>
    createGameSession(beatPreviewLogic, playingOn(createBeatRenderer(), playOn), cfg, summarizeBeat, beatUnderWay(cfg)),
};
