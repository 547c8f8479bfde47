import type { ControllerButton } from "../../core/records";
import { hash01 } from "../kit/numbers";
import type { ScriptedInput } from "../preview/gameScript";
import { beatConstants, beatLaneButtons } from "./beatLevels";
import { judgedTime } from "./beatRules";
import { noteResults, type BeatState } from "./beatState";

export interface PlayingStyle {
  /** How far a press may be off the beat, and how late it comes on average. */
  looseS: number;
  lateS: number;
  /** Share of notes that they don't press for. */
  skips: number;
  /** How far from the middle of the band they pedal. */
  offRpm: number;
  lightsFever: boolean;
}

export const keenPlayer: PlayingStyle = { looseS: 0.05, lateS: 0, skips: 0, offRpm: 0, lightsFever: true };

/** Plays in the given style: pedals, presses once for each note that isn't skipped, and lights the fever. */
export function playBeat(
  state: BeatState,
  input: ScriptedInput,
  press: (id: ControllerButton, down: boolean) => void,
  { looseS, lateS, skips, offRpm, lightsFever }: PlayingStyle,
): void {
  input.cadenceRpm = state.bandC + offRpm;
  const now = judgedTime(state);
  for (let i = state.first; i < state.notes.length && state.notes[i].t <= now + beatConstants.hitWindowS; i++) {
    const note = state.notes[i];
    const chance = hash01(i + 0.5 * state.cfg.seed);
    const atS = note.t + lateS + looseS * (2 * hash01(i + 0.31) - 1);
    if (note.res !== noteResults.open || chance < skips || now < atS || now > atS + 0.02) continue;
    press(beatLaneButtons[note.lane][0], true);
    press(beatLaneButtons[note.lane][0], false);
  }
  // The full meter is noticed only after a moment, as by somebody out of breath.
  if (lightsFever && state.feverIdle % 4 > 1.5) press("z", true);
}
