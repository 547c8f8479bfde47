type Stroke = readonly [ax: number, ay: number, bx: number, by: number];

const a: readonly Stroke[] = [
  [0, 0, 0.3, 1],
  [0.3, 1, 0.6, 0],
  [0.13, 0.35, 0.47, 0.35],
];
const e: readonly Stroke[] = [
  [0, 0, 0, 1],
  [0, 1, 0.58, 1],
  [0, 0.52, 0.45, 0.52],
  [0, 0, 0.58, 0],
];
const o: readonly Stroke[] = [
  [0, 0, 0, 1],
  [0, 1, 0.6, 1],
  [0.6, 1, 0.6, 0],
  [0.6, 0, 0, 0],
];
const u: readonly Stroke[] = [
  [0, 1, 0, 0],
  [0, 0, 0.6, 0],
  [0.6, 0, 0.6, 1],
];
const dots: readonly Stroke[] = [
  [0.1, 1.24, 0.2, 1.24],
  [0.4, 1.24, 0.5, 1.24],
];

/** Capitals as bars, 0.6 wide and 1 high. Dots and accents rise above that. */
export const strokeLetters: Readonly<Record<string, readonly Stroke[]>> = {
  A: a,
  E: e,
  O: o,
  U: u,
  Ä: [...a, ...dots],
  Ö: [...o, ...dots],
  Ü: [...u, ...dots],
  É: [...e, [0.2, 1.16, 0.42, 1.28]],
  B: [
    [0, 0, 0, 1],
    [0, 1, 0.52, 1],
    [0, 0.52, 0.58, 0.52],
    [0, 0, 0.58, 0],
    [0.52, 1, 0.52, 0.52],
    [0.58, 0.52, 0.58, 0],
  ],
  C: [
    [0.58, 1, 0, 1],
    [0, 1, 0, 0],
    [0, 0, 0.58, 0],
  ],
  D: [
    [0, 0, 0, 1],
    [0, 1, 0.42, 1],
    [0.42, 1, 0.6, 0.75],
    [0.6, 0.75, 0.6, 0.25],
    [0.6, 0.25, 0.42, 0],
    [0.42, 0, 0, 0],
  ],
  F: [
    [0, 0, 0, 1],
    [0, 1, 0.58, 1],
    [0, 0.52, 0.45, 0.52],
  ],
  G: [
    [0.58, 1, 0, 1],
    [0, 1, 0, 0],
    [0, 0, 0.6, 0],
    [0.6, 0, 0.6, 0.48],
    [0.6, 0.48, 0.32, 0.48],
  ],
  H: [
    [0, 0, 0, 1],
    [0.6, 0, 0.6, 1],
    [0, 0.5, 0.6, 0.5],
  ],
  I: [[0.3, 0, 0.3, 1]],
  K: [
    [0, 0, 0, 1],
    [0, 0.45, 0.58, 1],
    [0.16, 0.58, 0.6, 0],
  ],
  L: [
    [0, 1, 0, 0],
    [0, 0, 0.56, 0],
  ],
  M: [
    [0, 0, 0, 1],
    [0, 1, 0.3, 0.4],
    [0.3, 0.4, 0.6, 1],
    [0.6, 1, 0.6, 0],
  ],
  N: [
    [0, 0, 0, 1],
    [0, 1, 0.6, 0],
    [0.6, 0, 0.6, 1],
  ],
  P: [
    [0, 0, 0, 1],
    [0, 1, 0.58, 1],
    [0.58, 1, 0.58, 0.48],
    [0.58, 0.48, 0, 0.48],
  ],
  R: [
    [0, 0, 0, 1],
    [0, 1, 0.58, 1],
    [0.58, 1, 0.58, 0.5],
    [0.58, 0.5, 0, 0.5],
    [0.22, 0.5, 0.6, 0],
  ],
  S: [
    [0.6, 1, 0, 1],
    [0, 1, 0, 0.52],
    [0, 0.52, 0.6, 0.52],
    [0.6, 0.52, 0.6, 0],
    [0.6, 0, 0, 0],
  ],
  T: [
    [0, 1, 0.6, 1],
    [0.3, 1, 0.3, 0],
  ],
  V: [
    [0, 1, 0.3, 0],
    [0.3, 0, 0.6, 1],
  ],
  W: [
    [0, 1, 0.15, 0],
    [0.15, 0, 0.3, 0.7],
    [0.3, 0.7, 0.45, 0],
    [0.45, 0, 0.6, 1],
  ],
  Z: [
    [0, 1, 0.6, 1],
    [0.6, 1, 0, 0],
    [0, 0, 0.6, 0],
  ],
};

/** Corners of a bar along a stroke. Like all measures here, its width is a share of the letter's height. */
export function barCorners([ax, ay, bx, by]: Stroke, wide: number): [x: number, y: number][] {
  const half = wide / 2 / Math.hypot(bx - ax, by - ay);
  const [sx, sy] = [(ay - by) * half, (bx - ax) * half];
  return [
    [ax + sx, ay + sy],
    [ax - sx, ay - sy],
    [bx - sx, by - sy],
    [bx + sx, by + sy],
  ];
}

/** Space between two letters, as a share of their height. */
const gap = 0.32;
/** Where an I begins within the width of other letters, and how wide it is. */
const [thinFrom, thinWidth] = [0.25, 0.1];

/** Finds the letters of a word, and where each begins, as a multiple of their height. */
export function wordLetters(text: string): [letter: string, x: number][] {
  let x = 0;
  return text.split("").map((letter) => {
    const isThin = letter === "I";
    const at = isThin ? x - thinFrom : x;
    x += (isThin ? thinWidth : 0.6) + gap;
    return [letter, at];
  });
}

/** Width of a word, as a multiple of its letters' height. */
export const wordWidth = (text: string): number =>
  text.split("").reduce((width, letter) => width + (letter === "I" ? thinWidth : 0.6) + gap, -gap);
