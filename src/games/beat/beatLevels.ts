import type { ControllerButton } from "../../core/records";
import type { GameDifficulty } from "../records";

export interface BeatLevel {
  bpm: number;
  /** Seconds that a note is on its way to the hit line. */
  travel: number;
  /** Half the width of the cadence band, rpm. */
  band: number;
  /** Length of the level in seconds. */
  duration: number;
  /** Chance of a note on a beat, of another one half a beat later, and of a second one at the same time. */
  density: number;
  eighths: number;
  chords: number;
  /** Where the cadence band may lie, rpm. */
  centers: readonly number[];
  /** Lowest and highest grade of a section, in %. */
  grades: readonly [min: number, max: number];
}

export const beatLevels: Readonly<Record<GameDifficulty, BeatLevel>> = {
  easy: {
    bpm: 88,
    travel: 1.9,
    band: 10,
    duration: 150,
    density: 0.58,
    eighths: 0,
    chords: 0,
    centers: [75, 85, 95],
    grades: [0.5, 2.5],
  },
  medium: {
    bpm: 100,
    travel: 1.6,
    band: 7,
    duration: 165,
    density: 0.72,
    eighths: 0.13,
    chords: 0.05,
    centers: [75, 85, 95, 105],
    grades: [1, 3.5],
  },
  hard: {
    bpm: 112,
    travel: 1.35,
    band: 5,
    duration: 180,
    density: 0.84,
    eighths: 0.3,
    chords: 0.12,
    centers: [70, 80, 90, 100, 110],
    grades: [1.5, 4.5],
  },
};

export const beatConstants = {
  firstNoteS: 3,
  warmUpBeats: 16,
  /** Seconds that a press comes after the sound it answers. Presses are judged as if they came that much earlier. */
  judgingDelayS: 0.04,
  hitWindowS: 0.13,
  perfectWindowS: 0.06,
  /** Hits in a row from which the loss of a combo is felt, seen and heard. */
  proudCombo: 8,
  bandGlideS: 3,
  feverS: 8,
  gradeRatePctS: 0.8,
} as const;

export const beatLaneButtons: readonly (readonly ControllerButton[])[] = [
  ["left", "up"],
  ["right", "down"],
  ["y"],
  ["a"],
];
export const beatFeverButtons: readonly ControllerButton[] = ["z", "powerUpL", "powerUpR"];
export const laneCaptions = ["←", "→", "Y", "A"] as const;
