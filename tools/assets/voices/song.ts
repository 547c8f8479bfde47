import { chance, type Chance } from "../kit/chance";
import { sampleRate } from "../kit/ogg";
import { softened, surrounded } from "../sound/air";
import { samplesOf, type Sound } from "../sound/finished";
import { through } from "../sound/throat";

interface Syllable {
  at: number;
  seconds: number;
  /** Pitches at equal distances, joined without corners. */
  hz: readonly number[];
  gain?: number;
  /** Quick trembling of its pitch. */
  trill?: { rateHz: number; depth: number };
  /** How much of the next overtone is heard. */
  reed?: number;
  /** Share of the syllable in which it gets loud. */
  attack?: number;
}

/** A whistled tone whose pitch bends, never twice in the same way. */
export function whistle(
  out: Float32Array,
  draw: Chance,
  { at, seconds, hz, gain = 1, trill, reed = 0.05, attack = 0.2 }: Syllable,
): void {
  const length = Math.round(seconds * sampleRate);
  const start = Math.round(at * sampleRate);
  const bend = hz.map((pitch) => pitch * draw.between(0.985, 1.015));
  const pitchAt = through(...(bend.length === 1 ? [bend[0], bend[0]] : bend));
  let [phase, wander] = [draw(), 0];
  for (let i = 0; i < length && start + i < out.length; i++) {
    const share = i / length;
    wander += (draw.between(-1, 1) - wander) * 0.004;
    const sway = trill ? 1 + trill.depth * Math.sin((2 * Math.PI * trill.rateHz * i) / sampleRate) : 1;
    phase += (2 * Math.PI * pitchAt(share) * sway * (1 + 0.05 * wander)) / sampleRate;
    const swells = Math.min(1, share / attack) ** 0.8 * Math.min(1, (1 - share) / 0.35) ** 0.8;
    const loud = swells * (trill ? 0.75 + 0.25 * Math.sin((2 * Math.PI * trill.rateHz * i) / sampleRate + 1) : 1);
    if (start + i >= 0)
      out[start + i] +=
        (Math.sin(phase) + reed * Math.sin(2 * phase + 0.4) + 0.3 * reed * Math.sin(3 * phase)) *
        loud *
        gain *
        (1 + 1.5 * wander);
  }
}

/** As heard from a branch some way off, with the wood behind it. */
const fromTheWood = (out: Float32Array, draw: Chance): Sound => [
  surrounded(softened(out, 9500), draw, { seconds: 0.7, gain: 0.2, hz: 5000 }),
];

const sung = (
  name: string,
  seconds: number,
  sing: (add: (syllable: Syllable) => void, draw: Chance) => void,
): Sound => {
  const draw = chance(name);
  const out = new Float32Array(samplesOf(seconds));
  sing((syllable) => whistle(out, draw, syllable), draw);
  return fromTheWood(out, draw);
};

/** Two notes like a saw, again and again. */
export const titmouse = (name: string): Sound =>
  sung(name, 2.1, (add, draw) => {
    // The bird leans into its notes, sinks a little, and stumbles over the last ones.
    for (const [i, at] of [0.03, 0.36, 0.7, 1.08, 1.41].entries()) {
      const [high, low] = [draw.between(0.94, 1.05) - 0.015 * i, draw.between(0.95, 1.06) - 0.02 * i];
      add({
        at,
        seconds: draw.between(0.07, 0.12),
        hz: [5250, 5650 * draw.between(0.95, 1.08), 5400].map((hz) => hz * high),
        gain: draw.between(0.45, 0.75) + 0.06 * i,
      });
      if (i === 4) add({ at: at + 0.115, seconds: 0.06, hz: [5000, 4500], gain: 0.7 });
      add({
        at: at + (i === 4 ? 0.2 : draw.between(0.12, 0.15)),
        seconds: draw.between(0.12, 0.2),
        hz: [4100, 3880 * draw.between(0.94, 1.05), 3960, 3700].map((hz) => hz * low),
        gain: draw.between(0.75, 1),
        reed: 0.08,
      });
    }
  });

/** Faster and lower and faster, and a flourish that ends it. */
export const finch = (name: string): Sound =>
  sung(name, 2.18, (add, draw) => {
    let at = 0.02;
    for (let i = 0; i < 15; i++) {
      const hz = 5900 - 150 * i;
      const gap = 0.125 - 0.0045 * i;
      add({
        at,
        seconds: gap * 0.68,
        hz: i % 2 || i > 9 ? [hz * 1.16, hz * 0.78] : [hz * 0.9, hz * 1.12, hz * 0.8],
        gain: 0.45 + 0.035 * i,
        attack: 0.1,
      });
      at += gap * draw.between(0.96, 1.04);
    }
    add({ at: at + 0.01, seconds: 0.11, hz: [2900, 4600, 3900], gain: 0.95 });
    add({ at: at + 0.135, seconds: 0.085, hz: [5400, 3300], gain: 1 });
    add({ at: at + 0.235, seconds: 0.15, hz: [3200, 4900, 4300, 2700], gain: 0.9, reed: 0.1 });
  });

/** Flute-like notes in the evening, with a twitter between them. */
export const thrush = (name: string): Sound =>
  sung(name, 3.18, (add) => {
    add({ at: 0.03, seconds: 0.3, hz: [1850, 2020, 1980, 2240], gain: 0.9, attack: 0.3 });
    add({ at: 0.35, seconds: 0.24, hz: [2600, 2540, 2100], gain: 1 });
    add({
      at: 0.63,
      seconds: 0.42,
      hz: [1750, 1720, 2300, 2260, 1900],
      gain: 0.95,
      trill: { rateHz: 21, depth: 0.012 },
    });
    add({ at: 1.1, seconds: 0.16, hz: [2900, 3300, 2500], gain: 0.75 });
    for (const [i, hz] of [5600, 6900, 5100, 7400, 6100, 4800, 6600].entries())
      add({ at: 1.29 + 0.062 * i, seconds: 0.05, hz: [hz, hz * 1.2, hz * 0.8], gain: 0.28, reed: 0.15 });
    add({ at: 2.02, seconds: 0.26, hz: [2250, 2200, 2640], gain: 0.7, attack: 0.35 });
    add({ at: 2.3, seconds: 0.33, hz: [1980, 2050, 1600], gain: 0.65 });
  });

/** Small, loud and in a hurry: a rattle in the middle, sharp notes around it. */
export const wren = (name: string): Sound =>
  sung(name, 1.73, (add, draw) => {
    let at = 0.02;
    for (const hz of [5200, 6400, 4700, 6900, 5600]) {
      add({ at, seconds: 0.062, hz: [hz * 1.12, hz * 0.84], gain: 0.75, attack: 0.1 });
      at += draw.between(0.076, 0.092);
    }
    // Its trill climbs and hurries: notes one can nearly count, not a band.
    for (let i = 0; i < 10; i++) {
      const hz = (3900 + 170 * i) * draw.between(0.97, 1.03);
      add({ at, seconds: 0.034, hz: [hz * 1.28, hz * 0.84], gain: 0.5 + 0.045 * i, attack: 0.1 });
      at += 0.061 - 0.0016 * i;
    }
    at += 0.03;
    for (const hz of [6200, 5000, 7100, 4400]) {
      add({ at, seconds: 0.07, hz: [hz, hz * 1.14, hz * 0.86], gain: 0.8 });
      at += draw.between(0.085, 0.1);
    }
  });

/** Slides down a gentle slope and fades. */
export const warbler = (name: string): Sound =>
  sung(name, 2.75, (add, draw) => {
    let at = 0.03;
    for (let i = 0; i < 17; i++) {
      const hz = 5500 * 0.945 ** i + 260 * Math.sin(i * 1.9);
      const seconds = 0.075 + 0.0042 * i;
      add({
        at,
        seconds,
        hz: [hz * 1.06, hz * 0.94, hz * 0.9],
        gain: Math.min(1, 0.4 + 0.08 * i) * Math.min(1, (18 - i) / 7),
        attack: 0.25,
      });
      at += seconds + draw.between(0.028, 0.05);
    }
  });

/** Two notes that everybody knows, three times. */
export const cuckoo = (name: string): Sound =>
  sung(name, 3.5, (add, draw) => {
    for (const at of [0.04, 1.2, 2.36]) {
      add({ at, seconds: 0.17, hz: [640, 668, 655], gain: 0.95, reed: 0.11, attack: 0.25 });
      add({
        at: at + draw.between(0.315, 0.35),
        seconds: draw.between(0.21, 0.26),
        hz: [516, 541, 530],
        gain: draw.between(0.85, 1),
        reed: 0.13,
        attack: 0.3,
      });
    }
  });

/** A long call and its echo in the dark. */
export const owl = (name: string, seconds: number, hz: readonly number[]): Sound =>
  sung(name, seconds, (add) => {
    // It finds its pitch, leans into it, and lets go.
    const bend = hz.map((pitch) => 400 + 2.2 * (pitch - 400));
    add({
      at: 0.03,
      seconds: seconds * 0.84,
      hz: [bend[0] * 0.93, ...bend, bend[3] * 0.9],
      gain: 1,
      reed: 0.07,
      attack: 0.22,
      trill: { rateHz: 8.5, depth: 0.014 },
    });
  });

/** High above the slope, sharp first and then sinking. */
export const raptor = (
  name: string,
  calls: readonly (readonly [at: number, seconds: number])[],
  seconds: number,
): Sound =>
  sung(name, seconds, (add, draw) => {
    for (const [at, lasts] of calls)
      add({
        at,
        seconds: lasts * draw.between(0.85, 1),
        hz: [2300, 3150, 2950, 2500, 2080, 1700].map((hz) => hz * draw.between(0.93, 1.06)),
        gain: draw.between(0.7, 1),
        reed: 0.34,
        attack: 0.1,
        trill: { rateHz: draw.between(26, 44), depth: 0.013 },
      });
  });
