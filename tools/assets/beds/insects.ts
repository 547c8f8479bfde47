import { chance, type Chance } from "../kit/chance";
import { sampleRate } from "../kit/ogg";
import { samplesOf, type Sound } from "../sound/finished";
import { addTo, band, below, noise, wandering, type Loop, type Slow } from "./loops";

/** One song of an animal, by its first sample in the loop and its length. */
interface Song {
  start: number;
  samples: number;
}

/**
 * Songs of one animal, with rests between them. They begin at a random place in the loop, so that neighbours don't sing
 * in step.
 */
function songs(
  length: number,
  draw: Chance,
  singsS: readonly [number, number],
  restsS: readonly [number, number],
): Song[] {
  const list: Song[] = [];
  const offset = Math.floor(draw() * length);
  for (let at = 0; at < length;) {
    const samples = Math.min(length - at, samplesOf(draw.between(...singsS)));
    list.push({ start: offset + at, samples });
    at += samples + samplesOf(draw.between(...restsS));
  }
  return list;
}

const within = (place: number, length: number) => ((place % length) + length) % length;

/**
 * A field cricket draws its wing three or four times, rests, and begins again. Each has a pitch and a pace of its own.
 */
function cricket(out: Loop, draw: Chance, gain: number, [low, high]: readonly [number, number]): void {
  const hz = draw.between(low, high);
  const everyS = 1 / draw.between(1.3, 2.9);
  const strokes = Math.round(draw.between(3, 4.4));
  const strokeS = draw.between(0.03, 0.044);
  for (const { start: from, samples } of songs(out.length, draw, [2.5, 7], [0.7, 3.5])) {
    for (let atS = 0; atS < samples / sampleRate - 0.2; atS += everyS * draw.between(0.9, 1.14)) {
      // It begins softly, until it is sure of itself.
      const warm = Math.min(1, 0.45 + atS / 2);
      const tone = hz * draw.between(0.992, 1.008);
      for (let stroke = 0; stroke < strokes; stroke++) {
        const start = from + Math.round((atS + stroke * strokeS) * sampleRate);
        const length = Math.round(0.62 * strokeS * sampleRate);
        const size = warm * gain * (0.5 + (0.5 * stroke) / strokes) * draw.between(0.8, 1);
        let phase = 0;
        for (let i = 0; i < length; i++) {
          const share = i / length;
          phase += (2 * Math.PI * tone * (1.03 - 0.07 * share)) / sampleRate;
          out[within(start + i, out.length)] +=
            (Math.sin(phase) + 0.08 * Math.sin(2 * phase)) * size * Math.sin(Math.PI * share) ** 0.7;
        }
      }
    }
  }
}

/** A tree cricket: one soft, long trill from the bushes, and then nothing. */
function treeCricket(out: Loop, draw: Chance, gain: number): void {
  const [hz, beats] = [draw.between(2350, 3050), draw.between(38, 52)];
  for (const { start, samples } of songs(out.length, draw, [0.8, 2.2], [0.5, 1.8])) {
    let phase = 0;
    for (let i = 0; i < samples; i++) {
      const [t, share] = [i / sampleRate, i / samples];
      phase += (2 * Math.PI * hz * (1 + 0.012 * Math.sin(Math.PI * share) + 0.006 * Math.sin(t * 5))) / sampleRate;
      const beat = Math.max(0, Math.sin(2 * Math.PI * beats * t)) ** 0.8;
      out[within(start + i, out.length)] +=
        Math.sin(phase) *
        gain *
        beat *
        Math.min(1, t / 0.25, (samples - i) / sampleRate / 0.12) *
        (0.8 + 0.2 * Math.sin(t * 7));
    }
  }
}

/** A bush cricket rasps: no tone at all, only a comb over an edge, ten times a second. */
function bushCricket(out: Loop, draw: Chance, gain: number): void {
  const comb = band(noise(out.length, draw), draw.between(7400, 11_000), 2.4);
  const rasps = draw.between(8, 13);
  for (const { start, samples } of songs(out.length, draw, [1.5, 5], [1, 4])) {
    for (let i = 0; i < samples; i++) {
      const t = i / sampleRate;
      const stroke = (t * rasps * (1 + 0.02 * Math.sin(t * 2))) % 1;
      // The way back is shorter and softer.
      const force = stroke < 0.42 ? Math.sin((Math.PI * stroke) / 0.42) : stroke > 0.55 && stroke < 0.75 ? 0.4 : 0;
      const to = within(start + i, out.length);
      out[to] += comb[to] * gain * force * Math.min(1, t / 0.4, (samples - i) / sampleRate / 0.2);
    }
  }
}

export function night(): Sound {
  const length = samplesOf(10.5);
  const draw = chance("night");
  const out = new Float32Array(length);
  // Two crickets near enough to walk to, and other insects beyond the hedge.
  cricket(out, draw, 0.2, [4000, 4350]);
  cricket(out, draw, 0.11, [4600, 5050]);
  for (const gain of [0.035, 0.02]) treeCricket(out, draw, gain);
  for (const gain of [0.15, 0.1, 0.06]) bushCricket(out, draw, gain);
  const far = new Float32Array(length);
  for (let i = 0; i < 9; i++) cricket(far, draw, 0.05 * draw.between(0.3, 1), [3300, 5300]);
  addTo(out, below(far, 4200), 1);
  const breeze = wandering(length, draw, [1, 5]);
  addTo(out, below(noise(length, draw), 260), (i) => 0.1 + 0.12 * breeze(i));
  addTo(out, band(noise(length, draw), 900, 0.4), (i) => 0.006 + 0.012 * breeze(i));
  addTo(out, band(noise(length, draw), 3400, 0.5), (i) => 0.002 + 0.008 * breeze(i - 9000) ** 2);
  return [out];
}

/**
 * A cicada: drums of skin that click a hundred times a second, in a long roll that winds itself up, or in short ones,
 * five a second.
 */
function cicada(out: Loop, draw: Chance, gain: number, isShort: boolean): void {
  const tone = band(noise(out.length, draw), draw.between(3900, 8200), draw.between(3, 6));
  const clicksHz = draw.between(88, 134);
  const rolls = draw.between(4.1, 6.2);
  for (const { start, samples } of songs(out.length, draw, [3.5, 8], [1.2, 5])) {
    const swelling: Slow = (i) =>
      Math.min(1, i / sampleRate / (isShort ? 0.6 : 2.2)) ** 1.5 * Math.min(1, (samples - i) / sampleRate / 0.9);
    for (let i = 0; i < samples; i++) {
      const t = i / sampleRate;
      const click = (t * clicksHz * (1 + 0.02 * Math.sin(t * 3))) % 1;
      const roll = (t * rolls * (1 + 0.03 * Math.sin(t * 1.7))) % 1;
      const beat = isShort
        ? roll < 0.55
          ? Math.sin((Math.PI * roll) / 0.55) ** 0.6
          : 0.03
        : 0.8 + 0.2 * Math.sin(t * 9);
      const to = within(start + i, out.length);
      out[to] += tone[to] * gain * swelling(i) * beat * Math.exp(-6 * click);
    }
  }
}

/** One begins, others join, and all fall silent at their own time. */
export function cicadas(): Sound {
  const length = samplesOf(24);
  const draw = chance("cicadas");
  const out = new Float32Array(length);
  for (const [gain, isShort] of [
    [1, true],
    [0.55, false],
    [0.4, true],
  ] as const)
    cicada(out, draw, gain, isShort);
  const far = new Float32Array(length);
  for (let animal = 0; animal < 5; animal++) cicada(far, draw, draw.between(0.12, 0.4), animal % 2 > 0);
  addTo(out, below(far, 6000), 1);
  const air = wandering(length, draw, [1, 7]);
  addTo(out, below(noise(length, draw), 300), (i) => 0.03 + 0.05 * air(i));
  addTo(out, band(noise(length, draw), 1400, 0.4), (i) => 0.01 + 0.02 * air(i));
  return [out];
}
