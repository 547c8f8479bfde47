import { Resonator } from "../../../src/audio/synth/resonator";
import { chance } from "../kit/chance";
import { sampleRate } from "../kit/ogg";
import { samplesOf, type Sound } from "../sound/finished";
import { farSongs } from "./farSongs";
import { addTo, band, below, noise, wandering, type Loop, type Slow } from "./loops";

const sides = (make: (side: number) => Loop): Sound => [make(0), make(1)];
const later =
  (curve: Slow, seconds: number): Slow =>
  (sample) =>
    curve(sample - seconds * sampleRate);
/** Strength of a quick quiver, as of leaves, while a gust lasts. */
const fluttering =
  (gust: Slow, quick: Slow, power: number): Slow =>
  (sample) =>
    gust(sample) ** power * (0.55 + 0.45 * quick(sample));

/** Gusts take seconds to come; trunks, twigs and leaves answer one after the other, near trees before far ones. */
export function forest(): Sound {
  const length = samplesOf(32);
  const gust = wandering(length, chance("forest gusts"), [1, 9]);
  const birds = farSongs(length, chance("forest birds"), 13, [1900, 6200]);
  return sides((side) => {
    const draw = chance(`forest ${side}`);
    const out = new Float32Array(length);
    addTo(out, below(noise(length, draw), 190), (i) => 0.6 * (0.4 + 0.6 * gust(i)));
    addTo(out, band(noise(length, draw), 520, 0.6), (i) => 0.32 * (0.35 + 0.65 * gust(i - 0.4 * sampleRate)));
    for (const [hz, gain, lateS, power] of [
      [1500, 0.2, 0.8, 1.3],
      [3600, 0.24, 1.1, 1.7],
      [6800, 0.15, 1.4, 2.2],
    ]) {
      const leaves = fluttering(later(gust, lateS + 0.45 * side), wandering(length, draw, [60, 260]), power);
      addTo(out, band(noise(length, draw), hz, 0.8), (i) => gain * (0.1 + 0.9 * leaves(i)));
    }
    addTo(out, birds[side], 0.09);
    return out;
  });
}

/** Grass whispers high and softly. */
export function meadow(): Sound {
  const length = samplesOf(32);
  const gust = wandering(length, chance("meadow gusts"), [1, 7]);
  const larks = farSongs(length, chance("meadow birds"), 6, [2600, 6000]);
  return sides((side) => {
    const draw = chance(`meadow ${side}`);
    const out = new Float32Array(length);
    addTo(out, below(noise(length, draw), 240), (i) => 0.3 * (0.5 + 0.5 * gust(i)));
    addTo(out, band(noise(length, draw), 900, 0.5), (i) => 0.1 * (0.4 + 0.6 * gust(i)));
    const [quick, slow] = [wandering(length, draw, [90, 420]), later(gust, 0.5 + 0.7 * side)];
    addTo(out, band(noise(length, draw), 5200, 0.6), (i) => 0.2 * (0.16 + 0.84 * fluttering(slow, quick, 1.5)(i)));
    for (let hopper = 0; hopper < 5; hopper++) grasshopper(out, draw, 0.02 * draw.between(0.3, 1));
    addTo(out, larks[side], 0.035);
    return out;
  });
}

/** One far grasshopper: bars of fast rasps with rests between them. */
function grasshopper(out: Loop, draw: ReturnType<typeof chance>, gain: number): void {
  const tone = band(noise(out.length, draw), draw.between(6500, 9200), 5);
  const songs = Math.round(draw.between(5, 11));
  const rasps = draw.between(17, 26);
  const offset = draw();
  for (let song = 0; song < songs; song++) {
    const start = Math.round(((song + offset + draw.between(-0.2, 0.2)) / songs) * out.length);
    const length = Math.round(draw.between(0.5, 1.6) * sampleRate);
    for (let i = 0; i < length; i++) {
      const stroke = ((i / sampleRate) * rasps) % 1;
      const to = (((start + i) % out.length) + out.length) % out.length;
      out[to] += tone[to] * gain * Math.max(0, 1 - 1.8 * stroke) * Math.min(1, i / 4000, (length - i) / 3000) * 4;
    }
  }
}

/** An edge that sings: its pitch follows the wind. */
function edge(
  out: Loop,
  draw: ReturnType<typeof chance>,
  gust: Slow,
  [low, high]: readonly [number, number],
  gain: number,
): void {
  const air = noise(out.length, draw);
  const rock = new Resonator(low, 8, sampleRate);
  // The first time round it only starts to ring.
  for (const isHeard of [false, true]) {
    for (let i = 0; i < out.length; i++) {
      const strength = gust(i);
      if (i % 64 === 0) rock.set(low + (high - low) * strength, 8, sampleRate);
      const y = rock.step(air[i]);
      if (isHeard) out[i] += y * gain * Math.max(0, strength - 0.3) ** 1.4;
    }
  }
}

/**
 * A gust roars up the valley first, then hisses past through grass and stones, and leaves in the same order. Rock
 * whistles where its edges are sharp.
 */
export function mountainWind(): Sound {
  const length = samplesOf(30);
  const draw = chance("mountain wind");
  const [valley, slope] = [wandering(length, draw, [1, 9]), wandering(length, draw, [2, 13])];
  const out = new Float32Array(length);
  addTo(out, below(noise(length, draw), 150), (i) => 1.1 * (0.25 + 0.75 * valley(i)));
  const steps = 8;
  for (let k = 0; k < steps; k++) {
    const share = k / (steps - 1);
    const data = band(noise(length, draw), 230 * 2 ** (k * 0.62), 1.3);
    // The higher the pitch, the later a gust is heard, and the more each band has a wind of its own.
    const [late, own] = [later(valley, 2.4 * share), wandering(length, draw, [3 + 2 * k, 22 + 14 * k])];
    addTo(
      out,
      data,
      (i) =>
        0.3 *
        (1 - 0.62 * share) *
        (0.06 + ((1 - share) * late(i) + share * slope(i)) ** (1.2 + share) * (0.35 + 0.65 * own(i))),
    );
  }
  edge(out, draw, later(valley, 0.8), [380, 760], 0.07);
  edge(out, draw, slope, [820, 1500], 0.05);
  return [out];
}

/** Warm air over stone, and sand that runs before it. */
export function desert(): Sound {
  const length = samplesOf(32);
  const draw = chance("desert");
  const gust = wandering(length, draw, [1, 6]);
  const out = new Float32Array(length);
  addTo(out, below(noise(length, draw), 170), (i) => 0.6 * (0.35 + 0.65 * gust(i)));
  addTo(out, band(noise(length, draw), 430, 0.6), (i) => 0.32 * (0.2 + 0.8 * gust(i)));
  addTo(out, band(noise(length, draw), 850, 0.9), (i) => 0.16 * later(gust, 0.5)(i) ** 1.6);
  const grains = wandering(length, draw, [120, 600]);
  addTo(out, band(noise(length, draw), 6100, 0.7), (i) => 0.11 * later(gust, 1)(i) ** 2.4 * (0.4 + 0.6 * grains(i)));
  return [out];
}

/** Wind over snow, which swallows all high sounds. */
export function winter(): Sound {
  const length = samplesOf(32);
  const gust = wandering(length, chance("winter gusts"), [1, 5]);
  return sides((side) => {
    const draw = chance(`winter ${side}`);
    const out = new Float32Array(length);
    addTo(out, below(noise(length, draw), 210), (i) => 0.9 * (0.4 + 0.6 * gust(i)));
    addTo(
      out,
      band(noise(length, draw), 480, 0.7),
      (i) => 0.2 * (0.15 + 0.85 * later(gust, 0.4 + 0.5 * side)(i) ** 1.4),
    );
    // Crystals that drift over the crust.
    const drift = wandering(length, draw, [30, 160]);
    addTo(out, band(noise(length, draw), 4300, 0.8), (i) => 0.045 * later(gust, 1.2)(i) ** 2 * (0.3 + 0.7 * drift(i)));
    return out;
  });
}
