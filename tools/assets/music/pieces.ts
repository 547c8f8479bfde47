import { chance } from "../kit/chance";
import { samplesOf, type Sound } from "../sound/finished";
import { played, type Note } from "../sound/orchestra";
import { Band, recorded, type Chord, type Sung } from "./song";

const [piano, tines, vibes, marimba, nylon, muted, upright, fingered, cello, harp, strings, flute] = [
  0, 4, 11, 12, 24, 28, 32, 33, 42, 46, 48, 73,
];

const C: Chord = [48, 60, 64, 67];
const Em: Chord = [40, 59, 64, 67];
const F: Chord = [41, 60, 65, 69];
const G: Chord = [43, 59, 62, 67];
const Am: Chord = [45, 60, 64, 69];
const Dm: Chord = [38, 62, 65, 69];
const D: Chord = [42, 57, 62, 66];
const Bm: Chord = [47, 59, 62, 66];

const four = <T>(...list: T[]): T[] => [...list, ...list];

/** Calm music for a morning: a picked guitar, and a slow tune on vibraphone and flute. */
export function morning(): Promise<Sound> {
  const verse = [C, Em, F, C, Am, Dm, F, G];
  const bridge = [F, G, Em, Am, F, C, Dm, G];
  const band = new Band(
    { bpm: 90, leadS: 0.3, bars: [C, F, C, G, ...verse, ...verse, ...bridge, C, Em, F, C, F, G, C, C] },
    "morning",
  );
  const tune: Sung[][] = [
    [
      [0, 76, 1.5],
      [1.5, 74, 0.5],
      [2, 72, 2],
    ],
    [
      [0.5, 71, 0.5],
      [1, 74, 1],
      [2, 79, 2],
    ],
    [
      [0, 77, 1.5],
      [1.5, 76, 0.5],
      [2, 72, 1],
      [3, 69, 1],
    ],
    [[0, 67, 3]],
    [
      [0, 72, 1],
      [1, 76, 1],
      [2, 81, 1.5],
      [3.5, 79, 0.5],
    ],
    [
      [0, 77, 1.5],
      [1.5, 74, 2],
    ],
    [
      [0, 72, 1],
      [1, 74, 0.5],
      [1.5, 77, 1.5],
      [3, 76, 1],
    ],
    [[0, 74, 3.5]],
  ];
  const answer: Sung[][] = [
    [
      [0, 81, 2],
      [2, 79, 0.5],
      [2.5, 77, 1.5],
    ],
    [
      [0, 79, 1.5],
      [1.5, 77, 0.5],
      [2, 74, 2],
    ],
    [
      [0, 76, 1],
      [1, 79, 1],
      [2, 83, 2],
    ],
    [[0, 81, 3]],
    [
      [0, 72, 0.5],
      [0.5, 74, 0.5],
      [1, 77, 1],
      [2, 81, 1.5],
      [3.5, 79, 0.5],
    ],
    [
      [0, 79, 1.5],
      [1.5, 76, 0.5],
      [2, 72, 2],
    ],
    [
      [0, 74, 1.5],
      [1.5, 77, 0.5],
      [2, 76, 1],
      [3, 74, 1],
    ],
    [
      [0, 71, 1],
      [1, 74, 2.5],
    ],
  ];
  const picking = [
    [0, 2, 3, 2, 4, 2, 3, 2],
    [0, 2, 4, 2, 3, 2, -1, 1],
  ];
  return recorded(
    [
      { program: nylon, pan: -0.3, notes: band.picked(0, 35, picking, 0.6) },
      {
        program: upright,
        notes: band.over(4, 34, (bar, [bass]) => {
          const isLast = bar % 4 === 3;
          return [
            band.note(bar, 0, bass, 1.8, 0.7),
            band.note(bar, 2, isLast ? bass + 7 : bass, 1.3, 0.55),
            ...(isLast ? [band.note(bar, 3.5, bass + 5, 0.4, 0.45)] : []),
          ];
        }),
      },
      { program: vibes, pan: 0.25, notes: [...band.melody(4, tune, 0.62), ...band.melody(20, answer, 0.62)] },
      { program: flute, pan: 0.1, notes: [...band.melody(12, tune, 0.55), ...band.melody(28, tune.slice(0, 4), 0.5)] },
      { program: strings, notes: [...band.pad(12, 20, 0.3), ...band.pad(20, 28, 0.4), ...band.pad(28, 36, 0.3)] },
      {
        program: 0,
        drums: true,
        notes: [
          ...band.beat(8, 32, 82, "xoxoxoxo", 0.3),
          ...band.beat(12, 32, 36, "x.....o.", 0.42),
          ...band.beat(12, 32, 37, "..x...x.", 0.28),
        ],
      },
    ],
    97.22,
    0.3,
  );
}

/** Steady music: a pattern on the marimba, a walking bass, and now and then a flute. */
export function rolling(): Promise<Sound> {
  const verse = four(Am, F, C, G);
  const bridge = [Dm, Am, F, G, Dm, Am, F, Em];
  const band = new Band(
    {
      bpm: 100,
      leadS: 0.2,
      bars: [Am, F, C, G, ...verse, ...verse, ...bridge, ...verse, ...verse, ...bridge, Am, F, C, G, Am, F, C, C],
    },
    "rolling",
  );
  const tune: Sung[][] = [
    [
      [0.5, 76, 0.5],
      [1, 76, 0.5],
      [1.5, 74, 0.5],
      [2, 72, 1.5],
    ],
    [[0, 69, 2.5]],
    [
      [0.5, 72, 0.5],
      [1, 74, 0.5],
      [1.5, 76, 1],
      [2.5, 79, 1],
    ],
    [[0, 74, 2.5]],
    [
      [0.5, 76, 0.5],
      [1, 79, 0.5],
      [1.5, 81, 1.5],
      [3, 79, 1],
    ],
    [
      [0, 77, 1],
      [1, 76, 0.5],
      [1.5, 72, 2],
    ],
    [
      [0.5, 76, 0.5],
      [1, 74, 0.5],
      [1.5, 72, 1],
      [2.5, 67, 1],
    ],
    [
      [0, 71, 1],
      [1, 74, 2],
    ],
  ];
  const answer: Sung[][] = [
    [
      [0, 77, 1.5],
      [1.5, 76, 0.5],
      [2, 74, 2],
    ],
    [[0, 76, 3]],
    [
      [0, 81, 1.5],
      [1.5, 79, 0.5],
      [2, 77, 2],
    ],
    [[0, 79, 3]],
    [
      [0, 77, 1],
      [1, 81, 1],
      [2, 84, 1.5],
      [3.5, 83, 0.5],
    ],
    [[0, 81, 3]],
    [
      [0, 72, 0.5],
      [0.5, 74, 0.5],
      [1, 76, 1],
      [2, 77, 2],
    ],
    [[0, 76, 3.5]],
  ];
  const wood = [
    [3, 2, 4, 3, 2, 4, 3, 2],
    [4, 2, 3, 4, 2, 3, -1, 2],
  ];
  return recorded(
    [
      {
        program: marimba,
        pan: -0.35,
        notes: [...band.picked(0, 36, wood, 0.5, 0.5), ...band.picked(44, 59, wood, 0.46, 0.5)],
      },
      {
        program: muted,
        pan: 0.4,
        notes: band.over(12, 56, (bar, [, ...notes]) =>
          [1.5, 3].flatMap((beat) => notes.map((note) => band.note(bar, beat, note, 0.25, 0.36))),
        ),
      },
      {
        program: fingered,
        notes: band.over(4, 58, (bar, [bass]) => [
          band.note(bar, 0, bass, 1.3, 0.72),
          band.note(bar, 1.5, bass + 12, 0.4, 0.5),
          band.note(bar, 2, bass + 7, 0.9, 0.6),
          band.note(bar, 3, bass + (bar % 2 ? 10 : 5), 0.8, 0.52),
        ]),
      },
      {
        program: tines,
        pan: 0.15,
        notes: [...band.pad(4, 36, 0.36), ...band.pad(36, 44, 0.46), ...band.pad(44, 60, 0.36)],
      },
      {
        program: vibes,
        pan: -0.1,
        notes: [...band.melody(12, tune, 0.6), ...band.melody(28, tune, 0.6), ...band.melody(44, answer, 0.55)],
      },
      {
        program: flute,
        pan: 0.2,
        notes: [...band.melody(20, answer, 0.55), ...band.melody(36, tune.slice(4), 0.46, 12)],
      },
      {
        program: 0,
        drums: true,
        notes: [
          ...band.beat(4, 56, 36, "x..o..x.x..o....", 0.5),
          ...band.beat(8, 36, 37, "....x.......x...", 0.4),
          ...band.beat(44, 56, 37, "....x.......x...", 0.4),
          ...band.beat(4, 56, 42, "o.x.o.x.o.x.o.xo", 0.26),
          ...band.beat(20, 56, 63, "..........x..o..", 0.3),
        ],
      },
    ],
    144.36,
    0.24,
  );
}

/** Music for wide land: a piano, and a cello with a tune of its own. */
export function wideLand(): Promise<Sound> {
  const verse = [G, D, Em, C, G, C, Am, D];
  const bridge = [Em, C, G, D, Em, Bm, C, D];
  const band = new Band(
    {
      bpm: 96,
      leadS: 0.1,
      bars: [G, C, G, D, ...verse, ...verse, ...bridge, ...verse, ...bridge, ...verse, G, C, G, G],
    },
    "wide land",
  );
  const tune: Sung[][] = [
    [
      [0, 62, 2],
      [2, 67, 2],
    ],
    [[0, 66, 3]],
    [
      [0, 64, 1.5],
      [1.5, 66, 0.5],
      [2, 67, 2],
    ],
    [[0, 64, 3]],
    [
      [0, 62, 1],
      [1, 67, 1],
      [2, 71, 2],
    ],
    [
      [0, 72, 1.5],
      [1.5, 71, 0.5],
      [2, 67, 2],
    ],
    [
      [0, 69, 2],
      [2, 64, 2],
    ],
    [[0, 66, 3.5]],
  ];
  const high: Sung[][] = [
    [
      [0, 79, 1.5],
      [1.5, 78, 0.5],
      [2, 76, 2],
    ],
    [
      [0, 79, 2],
      [2, 76, 1.5],
    ],
    [
      [0, 74, 1],
      [1, 79, 1],
      [2, 83, 2],
    ],
    [[0, 81, 3]],
    [
      [0, 83, 1.5],
      [1.5, 81, 0.5],
      [2, 79, 2],
    ],
    [
      [0, 78, 1.5],
      [1.5, 74, 2],
    ],
    [
      [0, 76, 1],
      [1, 79, 1],
      [2, 84, 1.5],
      [3.5, 83, 0.5],
    ],
    [[0, 81, 3.5]],
  ];
  const waves = [
    [0, 1, 2, 3, 4, 3, 2, 1],
    [0, 2, 3, 4, 3, 2, 3, 2],
  ];
  return recorded(
    [
      {
        program: piano,
        pan: -0.15,
        notes: [...band.picked(0, 55, waves, 0.5, 2), ...band.melody(20, high, 0.62), ...band.melody(36, high, 0.66)],
      },
      {
        program: cello,
        pan: 0.3,
        notes: [
          ...band.melody(4, tune, 0.6),
          ...band.melody(12, tune, 0.62),
          ...band.melody(28, tune, 0.64),
          ...band.melody(44, tune, 0.6),
        ],
      },
      {
        program: strings,
        notes: [
          ...band.pad(12, 20, 0.3),
          ...band.pad(20, 28, 0.42, 12),
          ...band.pad(28, 36, 0.36),
          ...band.pad(36, 44, 0.48, 12),
          ...band.pad(44, 56, 0.32),
        ],
      },
      {
        program: harp,
        pan: -0.45,
        notes: band.over(12, 52, (bar, [, ...notes]) =>
          bar % 2 ? [] : notes.map((note, i) => band.note(bar, 0.25 * i, note + 24, 2, 0.4)),
        ),
      },
      {
        program: upright,
        notes: band.over(8, 53, (bar, [bass]) => [
          band.note(bar, 0, bass, 2.8, 0.66),
          band.note(bar, 3, bass + 7, 0.9, 0.45),
        ]),
      },
      {
        program: 0,
        drums: true,
        notes: [
          ...band.beat(12, 51, 36, "x...o...", 0.4),
          ...band.beat(20, 51, 70, "oxoxoxox", 0.3),
          ...band.beat(20, 51, 37, "....x...", 0.26),
        ],
      },
    ],
    140.18,
    0.42,
  );
}

/** A waltz for a square in an old town: an accordion, and a fiddle with the tune. It goes round without an end. */
export async function waltz(): Promise<Sound> {
  const seconds = 20.72;
  const beatS = seconds / 48;
  const chords = [G, G, D, D, D, D, G, G, G, C, C, G, D, D, G, G];
  /** Notes on the three beats of each bar; 0 holds the note before. */
  const tune = [
    [74, 71, 67],
    [71, 0, 0],
    [69, 72, 76],
    [74, 0, 72],
    [72, 69, 66],
    [69, 0, 0],
    [71, 74, 79],
    [78, 0, 74],
    [79, 78, 79],
    [76, 0, 72],
    [72, 76, 79],
    [74, 0, 71],
    [69, 71, 72],
    [74, 72, 69],
    [67, 71, 74],
    [79, 0, 0],
  ];
  const draw = chance("waltz");
  // Seconds at which a beat is played. Nobody plays on the grid: the second beat comes early, as in every good waltz,
  // and each phrase swells.
  const at = (bar: number, beat: number) =>
    0.05 + (3 * bar + beat) * beatS - (beat === 1 ? 0.035 : 0) + draw.between(-0.012, 0.022);
  const strength = (bar: number, most: number) =>
    most * (0.78 + 0.22 * Math.sin((Math.PI * ((bar % 4) + 0.5)) / 4)) * draw.between(0.86, 1.06);
  const accordion = chords.flatMap(([bass, ...others], bar) => [
    { at: at(bar, 0), seconds: draw.between(0.6, 0.95) * beatS, note: bass + 12, strength: strength(bar, 0.7) },
    // Now and then the third beat is left out.
    ...[1, 2]
      .filter((beat) => beat === 1 || draw() < 0.8)
      .flatMap((beat) => {
        const [startS, seconds, loud] = [at(bar, beat), draw.between(0.25, 0.5) * beatS, strength(bar, 0.46)];
        return others.map((note, k) => ({ at: startS + 0.005 * k, seconds, note, strength: loud }));
      }),
  ]);
  const fiddle = tune.flatMap((notes, bar) =>
    notes.flatMap((note, beat) => {
      if (note === 0) return [];
      const held = notes.slice(beat + 1).findIndex((next) => next !== 0);
      const beats = held < 0 ? 3 - beat : held + 1;
      const [startS, loud] = [at(bar, beat) + 0.012, strength(bar, beat === 0 ? 0.82 : 0.7)];
      const slides = beats > 1 && draw() < 0.6;
      return [
        ...(slides ? [{ at: startS - 0.03, seconds: 0.07, note: note - 2, strength: 0.7 * loud }] : []),
        { at: startS + (slides ? 0.04 : 0), seconds: draw.between(0.72, 0.97) * beats * beatS, note, strength: loud },
      ];
    }),
  );
  const twice = (notes: readonly Note[]) => [...notes, ...notes.map((note) => ({ ...note, at: note.at + seconds }))];
  const [left, right] = await played(
    [
      { program: 21, pan: -0.2, notes: twice(accordion) },
      { program: 40, pan: 0.25, notes: twice(fiddle) },
    ],
    2 * seconds,
  );
  // Only the second round is kept: in it, the end of the first still rings.
  const length = samplesOf(seconds);
  return [left.map((x, i) => (x + right[i]) / 2).subarray(length, 2 * length)];
}
