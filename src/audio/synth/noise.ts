import { clamp } from "../../core/numbers";
import { seededRandom } from "../../core/random";
import type { Steps } from "../../core/steps";
import { Resonator } from "./resonator";

/** Samples to compute between two pauses of long work. */
export const pieceLength = 8192;

export type Random = () => number;
export type Band = readonly [hz: number, q: number, gain: number];

export const sampleCount = (rate: number, seconds: number): number => Math.max(1, Math.round(rate * seconds));

/** Samples lie between −amp and amp. */
export function fillWithNoise(data: Float32Array, random: Random, amp = 1): Float32Array {
  for (let i = 0; i < data.length; i++) data[i] = (2 * random() - 1) * amp;
  return data;
}

export function whiteNoise(rate: number, seconds: number, seed = 1): Float32Array {
  return fillWithNoise(new Float32Array(sampleCount(rate, seconds)), seededRandom(seed));
}

/** Makes the loudest sample `peak`; silence stays silent. */
export function normalizePeak(data: Float32Array, peak = 0.95): Float32Array {
  let loudest = 0;
  for (const sample of data) loudest = Math.max(loudest, Math.abs(sample));
  if (loudest > 0) for (let i = 0; i < data.length; i++) data[i] *= peak / loudest;
  return data;
}

/** Adds a burst of noise that fades out. What passes the end goes on at the start. */
export function addBurst(
  data: Float32Array,
  start: number,
  length: number,
  amp: number,
  random: Random,
  shape = 1,
): void {
  let at = start % data.length;
  if (at < 0) at += data.length;
  for (let t = 0; t < length; t++) {
    data[at] += amp * (2 * random() - 1) * (1 - t / length) ** shape;
    if (++at === data.length) at = 0;
  }
}

/**
 * Filters a loop through several resonators in parallel. All of it runs through them twice, so that they ring across
 * the seam.
 */
export function* resonatorBank(data: Float32Array, rate: number, bands: readonly Band[], dry = 0): Steps<Float32Array> {
  const mixed = new Float64Array(data.length);
  for (let i = 0; i < data.length; i++) mixed[i] = data[i] * dry;
  for (const [hz, q, gain] of bands) {
    const resonator = new Resonator(hz, q, rate);
    for (const isHeard of [false, true]) {
      for (let from = 0; from < data.length; from += pieceLength) {
        const to = Math.min(from + pieceLength, data.length);
        for (let i = from; i < to; i++) {
          const y = resonator.step(data[i]);
          if (isHeard) mixed[i] += y * gain;
        }
        yield;
      }
    }
  }
  return Float32Array.from(mixed);
}

/** A gain around 1 that rises and falls in whole turns, so that it loops. */
export function slowWobble(length: number, random: Random, depth: number, cycles: readonly number[]): Float32Array {
  const gains = new Float32Array(length).fill(1);
  for (const count of cycles) {
    const phase = random() * 2 * Math.PI;
    const amp = depth * (0.5 + 0.5 * random());
    for (let i = 0; i < length; i++) gains[i] += amp * Math.sin((2 * Math.PI * count * i) / length + phase);
  }
  return gains;
}

export function multiply(data: Float32Array, gains: Float32Array): Float32Array {
  for (let i = 0; i < data.length; i++) data[i] *= gains[i];
  return data;
}

/** Adds layers, each with its gain. */
export function mixed(layers: readonly (readonly [data: Float32Array, gain: number])[]): Float32Array {
  return layers[0][0].map((_, i) => layers.reduce((sum, [data, gain]) => sum + data[i] * gain, 0));
}

/** Turns a piece into a loop: blends its last `blend` samples into the start and cuts them off. */
export function seamless(data: Float32Array, blend: number): Float32Array {
  const length = clamp(blend, 0, Math.floor(data.length / 4));
  const end = data.length - length;
  for (let i = 0; i < length; i++) {
    const share = i / length;
    data[i] = data[i] * share + data[end + i] * (1 - share);
  }
  return data.slice(0, end);
}
