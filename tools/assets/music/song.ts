import { chance, type Chance } from "../kit/chance";
import { Track } from "./track";
import { inHall } from "./hall";
import { samplesOf, type Sound } from "../sound/finished";
import { played, type Note, type Part } from "../sound/orchestra";

/** Bass note and three notes above it. */
export type Chord = readonly [bass: number, low: number, middle: number, high: number];
/** Beat within its bar, note, and how many beats it lasts. */
export type Sung = readonly [beat: number, note: number, beats: number];

export interface Song {
  bpm: number;
  /** Seconds before the first beat: two pieces blend into each other there. */
  leadS: number;
  bars: readonly Chord[];
}

/** Writes notes as people play them: often a little late, harder or softer, and the same in every run. */
export class Band {
  readonly #draw: Chance;
  readonly #beatS: number;

  constructor(
    readonly song: Song,
    name: string,
  ) {
    this.#draw = chance(name);
    this.#beatS = 60 / song.bpm;
  }

  note(bar: number, beat: number, note: number, beats: number, strength: number, looseS = 0.012): Note {
    const late = this.#draw.between(-0.4, 1) * looseS;
    const at = this.song.leadS + (bar * 4 + beat) * this.#beatS + Math.max(0, late);
    return { at, seconds: beats * this.#beatS, note, strength: Math.min(1, strength * this.#draw.between(0.86, 1.1)) };
  }

  /** Collects what `play` returns for each bar from `from` up to, but not including, `to`. */
  over(from: number, to: number, play: (bar: number, chord: Chord) => readonly Note[]): Note[] {
    return Array.from({ length: to - from }, (_, i) => play(from + i, this.song.bars[from + i])).flat();
  }

  melody(from: number, phrase: readonly (readonly Sung[])[], strength: number, up = 0): Note[] {
    return phrase.flatMap((sung, i) =>
      sung.map(([beat, note, beats]) =>
        this.note(from + i, beat, note + up, beats * 0.94, strength * (beat === 0 ? 1.06 : 0.96), 0.02),
      ),
    );
  }

  /**
   * Notes of the chord one after the other: 0 the bass an octave up, then low, middle and high; 4 is the low one an
   * octave up.
   */
  picked(
    from: number,
    to: number,
    patterns: readonly (readonly number[])[],
    strength: number,
    ringBeats = 1.6,
  ): Note[] {
    return this.over(from, to, (bar, chord) => {
      const pattern = patterns[bar % patterns.length];
      const step = 4 / pattern.length;
      return pattern.flatMap((string, i) => {
        if (string < 0) return [];
        const note = string === 0 ? chord[0] + 12 : string === 4 ? chord[1] + 12 : chord[string as 1 | 2 | 3];
        return [this.note(bar, i * step, note, ringBeats, strength * (i === 0 ? 1.1 : i % 2 ? 0.8 : 0.92))];
      });
    });
  }

  pad(from: number, to: number, strength: number, up = 0): Note[] {
    return this.over(from, to, (bar, [, ...notes]) =>
      notes.map((note) => this.note(bar, 0, note + up, 4.05, strength, 0.03)),
    );
  }

  /** Drum hits by a pattern, which is one bar long: "x" loud, "o" soft, "." nothing. */
  beat(from: number, to: number, drum: number, pattern: string, strength: number): Note[] {
    return this.over(from, to, (bar) =>
      pattern
        .split("")
        .flatMap((sign, i) =>
          sign === "."
            ? []
            : [this.note(bar, (i * 4) / pattern.length, drum, 0.2, strength * (sign === "x" ? 1 : 0.6), 0.006)],
        ),
    );
  }
}

/** Plays the parts on recorded instruments, in a room. Nothing of the end is heard at the start, unlike in a loop. */
export async function recorded(parts: readonly Part[], seconds: number, wet: number): Promise<Sound> {
  const dry = await played(parts, seconds);
  const room = new Track(samplesOf(seconds + 4));
  dry.forEach((channel, side) => room.channels[side].set(channel));
  const hall = inHall(room, 2.2);
  return [0, 1].map((side) => dry[side].map((x, i) => x + hall.channels[side][i] * wet)) as unknown as Sound;
}
