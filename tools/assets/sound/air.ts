import { sampleRate } from "../kit/ogg";

/** What a way through the air leaves of a sound: highs go first. */
export function softened(data: Float32Array, hz: number): Float32Array {
  const share = 1 - Math.exp(-2 * Math.PI * hz / sampleRate);
  const out = new Float32Array(data.length);
  let [a, b] = [0, 0];
  for (let i = 0; i < data.length; i++) {
    a += (data[i] - a) * share;
    b += (a - b) * share;
    out[i] = b;
  }
  return out;
}

/** Takes out what is lower: rumble that no speaker gives and no ear misses. */
export function lowCut(data: Float32Array, hz: number): Float32Array {
  const share = 1 - Math.exp(-2 * Math.PI * hz / sampleRate);
  let low = 0;
  return data.map((x) => x - (low += (x - low) * share));
}

/** Houses, trees or slopes that answer: `seconds` later, so loud, so much softer. */
export function answered(data: Float32Array, echoes: readonly (readonly [seconds: number, gain: number, hz: number])[]): Float32Array {
  const out = Float32Array.from(data);
  for (const [seconds, gain, hz] of echoes) {
    const later = Math.round(seconds * sampleRate);
    const soft = softened(data, hz);
    for (let i = later; i < out.length; i++) out[i] += soft[i - later] * gain;
  }
  return out;
}
