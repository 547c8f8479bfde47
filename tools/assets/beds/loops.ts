import type { Chance } from "../kit/chance";
import { sampleRate } from "../kit/ogg";

/** Samples of a sound that repeats without a seam. */
export type Loop = Float32Array;
/** A value that changes slowly over a loop, for any of its samples. */
export type Slow = (sample: number) => number;

export const noise = (length: number, draw: Chance): Loop => Float32Array.from({ length }, () => draw.between(-1, 1));

/** Filters a loop without a seam: the filter first runs through the loop's last second. */
function settled(data: Loop, step: (x: number) => number): Loop {
  for (let i = Math.max(0, data.length - sampleRate); i < data.length; i++) step(data[i]);
  return data.map(step);
}

export function band(data: Loop, hz: number, q: number): Loop {
  const turn = (2 * Math.PI * hz) / sampleRate;
  const alpha = Math.sin(turn) / (2 * q);
  const [b, a1, a2] = [alpha / (1 + alpha), (-2 * Math.cos(turn)) / (1 + alpha), (1 - alpha) / (1 + alpha)];
  let [x1, x2, y1, y2] = [0, 0, 0, 0];
  return settled(data, (x) => {
    const y = b * (x - x2) - a1 * y1 - a2 * y2;
    [x2, x1, y2, y1] = [x1, x, y1, y];
    return y;
  });
}

export function below(data: Loop, hz: number): Loop {
  const share = 1 - Math.exp((-2 * Math.PI * hz) / sampleRate);
  let [a, b] = [0, 0];
  return settled(data, (x) => {
    a += (x - a) * share;
    b += (a - b) * share;
    return b;
  });
}

/**
 * Wanders between 0 and 1 and comes back to where it began. `slowest` and `fastest` tell how often its slowest and
 * fastest wave swing within the loop.
 */
export function wandering(length: number, draw: Chance, [slowest, fastest]: readonly [number, number]): Slow {
  const waves = Array.from({ length: 7 }, (_, i) => {
    const turns = Math.round(slowest + (fastest - slowest) * (i / 6) ** 1.5);
    return { turns, phase: draw.between(0, 2 * Math.PI), size: 1 / (1 + 0.6 * i) };
  });
  const grain = 256;
  const values = Float32Array.from({ length: Math.ceil(length / grain) + 2 }, (_, i) =>
    waves.reduce(
      (sum, { turns, phase, size }) => sum + size * Math.sin((2 * Math.PI * turns * i * grain) / length + phase),
      0,
    ),
  );
  const [least, most] = values.reduce(
    ([low, high], value) => [Math.min(low, value), Math.max(high, value)],
    [Infinity, -Infinity],
  );
  return (sample) => {
    const place = (((sample % length) + length) % length) / grain;
    const i = Math.floor(place);
    return (values[i] + (values[i + 1] - values[i]) * (place - i) - least) / (most - least);
  };
}

export function addTo(out: Loop, data: Loop, gain: Slow | number): void {
  if (typeof gain === "number") for (let i = 0; i < out.length; i++) out[i] += data[i] * gain;
  else for (let i = 0; i < out.length; i++) out[i] += data[i] * gain(i);
}

interface Bubbles {
  perS: number;
  /** Pitch of the biggest and of the smallest bubbles. Most lie between. */
  hz: readonly [number, number];
  gain: number;
  /** Share of the bubbles that are heard at a sample, 0 to 1. */
  when?: Slow;
}

/**
 * Air under water rings while it rises, higher and higher, and is gone at once: thousands of them are what water sounds
 * like.
 */
export function addBubbles(out: Loop, draw: Chance, { perS, hz: [deep, high], gain, when }: Bubbles): void {
  const count = Math.round((perS * out.length) / sampleRate);
  for (let bubble = 0; bubble < count; bubble++) {
    const start = Math.floor(draw() * out.length);
    const chance = draw();
    const pitch = deep * (high / deep) ** ((draw() + draw() + draw()) / 3);
    const loud = draw() ** 3;
    const rises = draw() < 0.6 ? draw.between(0, 0.12) : 0;
    if (when && chance > when(start)) continue;
    const damping = (0.13 * pitch) / 3 + 0.0014 * pitch ** 1.5;
    const length = Math.min(out.length, Math.round((6 / damping) * sampleRate));
    const size = gain * (0.15 + 0.85 * loud) * Math.sqrt(deep / pitch);
    // Whatever begins faster than it swings would click.
    const riseS = Math.max(0.0003, 0.7 / pitch);
    let phase = 0;
    for (let i = 0; i < length; i++) {
      const t = i / sampleRate;
      phase += (2 * Math.PI * pitch * (1 + rises * damping * t)) / sampleRate;
      out[(start + i) % out.length] += Math.sin(phase) * Math.exp(-damping * t) * Math.min(1, t / riseS) * size;
    }
  }
}

/** Short knocks of noise, such as drops on leaves. */
export function addTicks(
  out: Loop,
  draw: Chance,
  { perS, gain, seconds, when }: { perS: number; gain: number; seconds: readonly [number, number]; when?: Slow },
): void {
  const count = Math.round((perS * out.length) / sampleRate);
  for (let tick = 0; tick < count; tick++) {
    const start = Math.floor(draw() * out.length);
    const chance = draw();
    const length = Math.round(draw.between(...seconds) * sampleRate);
    const size = gain * (0.1 + draw() ** 4);
    if (when && chance > when(start)) continue;
    for (let i = 0; i < length; i++)
      out[(start + i) % out.length] += draw.between(-1, 1) * size * (1 - i / length) ** 2;
  }
}
