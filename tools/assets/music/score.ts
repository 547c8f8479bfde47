/**
 * The chord of one bar: its lowest note, and four others that move as little as they can from one chord to the next.
 */
export interface Bar {
  root: number;
  notes: readonly [number, number, number, number];
}

const d: Bar = { root: 38, notes: [54, 57, 61, 64] };
const gOverD: Bar = { root: 38, notes: [55, 59, 62, 66] };
const b: Bar = { root: 35, notes: [54, 57, 62, 64] };
const g: Bar = { root: 43, notes: [54, 57, 59, 62] };
const aOpen: Bar = { root: 45, notes: [52, 57, 59, 62] };
const a: Bar = { root: 45, notes: [52, 57, 61, 64] };
const e: Bar = { root: 40, notes: [54, 55, 59, 62] };
const fSharp: Bar = { root: 42, notes: [52, 57, 61, 64] };

/** Chords of all bars, in D like the intro's chord. The last bar leans towards the first. */
export const bars: readonly Bar[] = [
  d,
  d,
  b,
  b,
  g,
  g,
  aOpen,
  a,
  e,
  e,
  fSharp,
  b,
  g,
  aOpen,
  fSharp,
  e,
  d,
  gOverD,
  b,
  fSharp,
  g,
  e,
  aOpen,
  aOpen,
];

/** Bar, beat in it, note, beats that it lasts. */
export const melody: readonly (readonly [bar: number, beat: number, note: number, beats: number])[] = [
  [0, 2, 69, 1],
  [0, 3, 71, 1],
  [1, 0, 74, 3],
  [2, 2, 73, 1],
  [2, 3, 71, 1],
  [3, 0, 66, 3],
  [4, 2, 69, 1],
  [4, 3, 71, 1],
  [5, 0, 76, 2],
  [5, 2, 74, 2],
  [6, 0, 71, 3],
  [7, 0, 69, 3],
  [8, 1, 67, 1],
  [8, 2, 71, 1],
  [8, 3, 74, 1],
  [9, 0, 78, 3],
  [10, 1, 76, 1.5],
  [10, 2.5, 73, 1.5],
  [11, 0, 74, 3],
  [12, 1, 71, 1],
  [12, 2, 74, 1],
  [12, 3, 78, 1],
  [13, 0, 76, 3],
  [14, 1, 73, 1.5],
  [14, 2.5, 69, 1.5],
  [15, 0, 71, 2],
  [15, 2, 67, 2],
  [18, 2, 74, 1],
  [18, 3, 73, 1],
  [19, 0, 69, 3],
  [20, 2, 71, 1],
  [20, 3, 74, 1],
  [21, 0, 78, 2],
  [21, 2, 76, 2],
  [22, 0, 74, 3],
  [23, 1, 71, 2],
];

/** Which notes of a chord the guitar plays on the eighths; 0 is the root an octave up. */
export const picking = [
  [0, 1, 2, 3, 4, 3, 2, 3],
  [0, 2, 3, 4, 3, 2, 1, 2],
  [0, 1, 3, 2, 4, 2, 3, 1],
] as const;
