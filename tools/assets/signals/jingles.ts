import type { Sound } from "../sound/finished";
import { played, type Note, type Part } from "../sound/orchestra";

/** Instruments as General MIDI numbers them, from 0. */
const [glockenspiel, marimba, pizzicato, timpani, strings, trumpet, trombone, tuba, horns, clarinet] = [
  9, 12, 45, 47, 48, 56, 57, 58, 60, 71,
];

const chord = (at: number, seconds: number, strength: number, ...notes: number[]): Note[] =>
  notes.map((note) => ({ at, seconds, strength, note }));
const run = (from: number, step: number, seconds: number, strength: number, ...notes: number[]): Note[] =>
  notes.map((note, k) => ({
    at: from + step * k,
    seconds,
    strength: strength * (0.9 + (0.1 * k) / notes.length),
    note,
  }));

/**
 * Jingles for the program's signals: a short run of notes, then a chord. They end early, since the program adds its own
 * reverb.
 */
const jingles: Readonly<Record<string, readonly Part[]>> = {
  so_jingle_up_01: [
    { program: marimba, notes: run(0, 0.06, 0.2, 0.85, 67, 72) },
    { program: horns, notes: chord(0.115, 0.34, 0.85, 60, 67, 72, 76) },
    { program: glockenspiel, pan: 0.2, notes: chord(0.12, 0.4, 0.75, 88) },
    { program: pizzicato, pan: -0.2, notes: chord(0.115, 0.3, 0.8, 48, 55) },
  ],
  so_jingle_up_02: [
    { program: marimba, notes: run(0, 0.075, 0.2, 0.85, 67, 72, 76) },
    { program: horns, notes: chord(0.22, 0.45, 0.8, 64, 67, 72, 79) },
    { program: glockenspiel, pan: 0.2, notes: run(0.22, 0.07, 0.5, 0.7, 84, 91) },
    { program: pizzicato, pan: -0.2, notes: chord(0.22, 0.4, 0.8, 48, 60) },
  ],
  so_jingle_down_01: [
    { program: marimba, notes: run(0, 0.13, 0.25, 0.75, 76, 72) },
    { program: clarinet, notes: chord(0.26, 0.4, 0.6, 64, 67) },
    { program: pizzicato, notes: chord(0.26, 0.3, 0.6, 48, 55) },
  ],
  so_jingle_win_01: [
    { program: trumpet, notes: [...run(0, 0.09, 0.08, 0.85, 67, 67), ...chord(0.18, 0.6, 0.95, 72, 76)] },
    { program: trombone, pan: -0.2, notes: chord(0.18, 0.6, 0.85, 55, 60, 64) },
    { program: timpani, notes: [...run(0, 0.09, 0.1, 0.5, 43, 43), ...chord(0.18, 0.5, 0.8, 48)] },
    { program: glockenspiel, pan: 0.25, notes: chord(0.19, 0.6, 0.6, 84, 88) },
  ],
  so_jingle_win_02: [
    { program: trumpet, notes: [...run(0, 0.07, 0.07, 0.85, 67, 72, 76), ...chord(0.21, 0.5, 0.95, 79, 72)] },
    { program: horns, pan: -0.2, notes: chord(0.21, 0.5, 0.85, 60, 64, 67) },
    { program: timpani, notes: chord(0.21, 0.45, 0.8, 48) },
    { program: glockenspiel, pan: 0.25, notes: run(0.22, 0.05, 0.5, 0.6, 84, 91) },
  ],
  so_jingle_win_03: [
    { program: trumpet, notes: [...run(0, 0.065, 0.06, 0.9, 67, 72, 76), ...chord(0.195, 0.68, 1, 79, 84)] },
    { program: trombone, pan: -0.25, notes: chord(0.195, 0.68, 0.9, 48, 55, 64) },
    { program: horns, pan: 0.1, notes: chord(0.195, 0.68, 0.85, 60, 67, 72, 76) },
    { program: strings, notes: chord(0.15, 0.72, 0.8, 72, 76, 84) },
    { program: timpani, notes: [...run(0, 0.065, 0.08, 0.5, 43, 43, 43), ...chord(0.195, 0.6, 0.95, 48)] },
    { program: glockenspiel, pan: 0.3, notes: run(0.2, 0.045, 0.6, 0.65, 84, 88, 91, 96) },
    { program: 0, drums: true, notes: [{ at: 0.19, seconds: 0.7, note: 49, strength: 0.5 }] },
  ],
};

export const jingleSounds = Object.fromEntries(
  Object.entries(jingles).map(([id, parts]) => [id, async (): Promise<Sound> => played(parts, 1.2)]),
);

/** Fanfare of a carnival band: a roll on the drum, then twice two short chords and a long one. */
export async function flourish(): Promise<Sound> {
  const blows = (...notes: number[]): Note[] => {
    const higher = notes.map((note) => note + 5);
    return [
      ...chord(0.5, 0.13, 0.85, ...notes),
      ...chord(0.74, 0.13, 0.85, ...notes),
      ...chord(0.98, 0.5, 0.95, ...notes),
      ...chord(1.72, 0.13, 0.85, ...higher),
      ...chord(1.96, 0.13, 0.85, ...higher),
      ...chord(2.2, 2.9, 1, ...notes),
    ];
  };
  // Nobody in a street band hits a note exactly together.
  const loose = (notes: readonly Note[], late: number, off: number): Note[] =>
    notes.map((each, i) => ({
      ...each,
      at: each.at + late + 0.008 * Math.sin(i * 2.7 + late * 90),
      note: each.note + off,
    }));
  const roll = Array.from({ length: 12 }, (_, i): Note => ({
    at: 0.04 * i,
    seconds: 0.04,
    note: 38,
    strength: 0.28 + 0.035 * i,
  }));
  const drumAndCymbal = [0.5, 0.74, 0.98, 1.72, 1.96, 2.2].flatMap((at): Note[] => [
    { at, seconds: 0.2, note: 36, strength: 0.9 },
    { at, seconds: 0.4, note: 49, strength: at === 2.2 ? 0.8 : 0.35 },
  ]);
  const [left, right] = await played(
    [
      { program: trumpet, pan: -0.35, notes: loose(blows(72, 76), 0.004, 0.07) },
      { program: trumpet, pan: 0.3, notes: loose(blows(79), 0.013, -0.09) },
      { program: trombone, pan: 0.45, notes: loose(blows(60, 64), 0.017, 0.05) },
      { program: clarinet, pan: -0.5, notes: loose(blows(84), 0.009, 0.1) },
      { program: tuba, notes: loose(blows(48), 0.02, 0) },
      { program: 0, drums: true, notes: [...roll, ...drumAndCymbal] },
    ],
    6,
  );
  return [left.map((x, i) => (x + right[i]) / 2)];
}
