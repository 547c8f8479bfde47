import type { Chance } from "../kit/chance";
import { sampleRate } from "../kit/ogg";

/** Low-pass filter at `hz`, as a way through the air softens a sound: high tones go first. */
export function softened(data: Float32Array, hz: number): Float32Array {
  const share = 1 - Math.exp((-2 * Math.PI * hz) / sampleRate);
  const out = new Float32Array(data.length);
  let [a, b] = [0, 0];
  for (let i = 0; i < data.length; i++) {
    a += (data[i] - a) * share;
    b += (a - b) * share;
    out[i] = b;
  }
  return out;
}

/** High-pass filter at `hz`: takes out rumble that no speaker gives and no ear misses. */
export function lowCut(data: Float32Array, hz: number): Float32Array {
  const share = 1 - Math.exp((-2 * Math.PI * hz) / sampleRate);
  let low = 0;
  return data.map((x) => x - (low += (x - low) * share));
}

/**
 * Adds reverb, as from leaves, stones and walls all around: hundreds of small echoes, softer and duller the later they
 * come, and none that one could count.
 */
export function surrounded(
  data: Float32Array,
  draw: Chance,
  { seconds, gain, hz }: { seconds: number; gain: number; hz: number },
): Float32Array {
  const out = Float32Array.from(data);
  const early = softened(data, hz);
  const late = softened(early, hz / 2);
  const answers = Math.round(500 * seconds);
  // Gain of a single echo: all together are as loud as `gain` says.
  const size = gain / Math.sqrt(0.11 * answers);
  for (let k = 0; k < answers; k++) {
    const share = (k + draw()) / answers;
    const from = share < 0.3 ? early : late;
    const delay = Math.round((0.009 + seconds * share) * sampleRate);
    const strength = (draw() < 0.5 ? -size : size) * Math.exp(-4.6 * share);
    for (let i = delay; i < out.length; i++) out[i] += from[i - delay] * strength;
  }
  return out;
}
