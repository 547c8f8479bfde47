import { smoothUnit } from "../../../src/core/easing";
import { chance } from "../kit/chance";
import { sampleRate } from "../kit/ogg";
import { samplesOf, type Sound } from "../sound/finished";
import { addBubbles, addTicks, addTo, band, below, noise, wandering, type Slow } from "./loops";

/** Water over stones: close bubbles that one could count, and many more behind them. */
export function stream(): Sound {
  const length = samplesOf(30);
  const draw = chance("stream");
  const out = new Float32Array(length);
  const [gurgle, near, far] = [wandering(length, draw, [7, 110]), wandering(length, draw, [3, 70]), wandering(length, draw, [2, 40])];
  addBubbles(out, draw, { perS: 90, hz: [170, 1300], gain: 0.3, when: (i) => 0.15 + 0.85 * gurgle(i) });
  addBubbles(out, draw, { perS: 260, hz: [260, 3200], gain: 0.42, when: (i) => 0.2 + 0.8 * near(i) });
  addBubbles(out, draw, { perS: 900, hz: [600, 7500], gain: 0.3, when: (i) => 0.35 + 0.65 * far(i) });
  addTo(out, band(noise(length, draw), 260, 0.35), (i) => 0.13 * (0.5 + 0.5 * far(i)));
  addTo(out, band(noise(length, draw), 1100, 0.35), (i) => 0.06 * (0.5 + 0.5 * near(i)));
  addTo(out, band(noise(length, draw), 4200, 0.4), (i) => 0.035 * (0.5 + 0.5 * far(i)));
  return [out];
}

/** Small waves reach the shore one by one, run up between the stones and trickle back. */
export function lake(): Sound {
  const length = samplesOf(32);
  const draw = chance("lake");
  const out = new Float32Array(length);
  const hush = noise(length, draw);
  addTo(out, below(hush, 300), 0.25);
  addTo(out, band(noise(length, draw), 1800, 0.3), 0.03);
  const waves: { start: number; length: number; size: number }[] = [];
  for (let at = 0; at < 31.2; at += draw.between(1.3, 2.6)) waves.push({ start: at * sampleRate, length: draw.between(1.4, 2.5) * sampleRate, size: draw.between(0.35, 1) });
  const swash: Slow = (i) => waves.reduce((sum, { start, length: long, size }) => {
    const share = ((i - start) % length + length) % length / long;
    return share < 1 ? sum + size * smoothUnit(share / 0.4) * smoothUnit((1 - share) / 0.8) : sum;
  }, 0);
  const levels = Float32Array.from({ length: Math.ceil(length / 64) + 1 }, (_, i) => swash(i * 64));
  const level: Slow = (i) => levels[Math.floor((i % length + length) % length / 64)];
  addTo(out, band(noise(length, draw), 420, 0.7), (i) => 0.3 * level(i));
  addTo(out, band(noise(length, draw), 1500, 0.5), (i) => 0.1 * level(i) ** 1.5);
  addBubbles(out, draw, { perS: 420, hz: [220, 4200], gain: 0.5, when: (i) => 0.75 * level(i - 0.2 * sampleRate) ** 1.3 });
  return [out];
}

/** Each wave rises, breaks along the beach, runs up in foam and sighs back over the shingle. Four of them fit into the loop. */
export function surf(): Sound {
  const length = samplesOf(36);
  const draw = chance("surf");
  const out = new Float32Array(length);
  const waves = [0.4, 9.1, 19.6, 28.2].map((at) => ({ at: at * sampleRate, size: draw.between(0.65, 1), pace: draw.between(0.9, 1.12) }));
  /** What each wave does after so many seconds. */
  const phase = (shape: (t: number) => number): Slow => {
    const values = Float32Array.from({ length: Math.ceil(length / 128) + 1 }, (_, i) => waves.reduce((sum, { at, size, pace }) => {
      const t = ((i * 128 - at) % length + length) % length / sampleRate / pace;
      return sum + size * shape(t);
    }, 0));
    return (i) => values[Math.floor((i % length + length) % length / 128)];
  };
  const rise = phase((t) => smoothUnit(t / 2.6) * smoothUnit((5.5 - t) / 2.8));
  // It doesn't break everywhere at once.
  const crash = phase((t) => [[1.9, 0.5], [2.5, 0.8], [3.3, 0.45]].reduce((sum, [from, gain]) => t < from ? sum : sum + gain * smoothUnit((t - from) / 0.9) * Math.exp(-(t - from) / 1.1), 0));
  const foam = phase((t) => t < 2.6 ? 0 : smoothUnit((t - 2.6) / 2) * Math.exp(-(t - 2.6) / 2.6));
  const back = phase((t) => smoothUnit((t - 5.2) / 1.4) * smoothUnit((10 - t) / 3));
  addTo(out, below(noise(length, draw), 130), (i) => 0.3 + 1.5 * rise(i) + 1.8 * crash(i));
  addTo(out, band(noise(length, draw), 380, 0.45), (i) => 0.04 + 0.25 * rise(i) + 0.75 * crash(i));
  addTo(out, band(noise(length, draw), 1300, 0.5), (i) => 0.02 + 0.62 * crash(i) + 0.12 * foam(i));
  addTo(out, band(noise(length, draw), 4200, 0.5), (i) => 0.015 + 0.3 * crash(i) + 0.24 * foam(i));
  addBubbles(out, draw, { perS: 1500, hz: [420, 9500], gain: 0.22, when: foam });
  // Stones roll down with the water.
  addTicks(out, draw, { perS: 420, gain: 0.5, seconds: [0.002, 0.006], when: (i) => 0.7 * back(i) });
  addTo(out, band(noise(length, draw), 2300, 0.6), (i) => 0.09 * back(i));
  // Far along the beach others break all the time.
  addTo(out, band(noise(length, draw), 300, 0.4), ((far) => (i: number) => 0.16 * (0.5 + 0.5 * far(i)))(wandering(length, draw, [2, 9])));
  return [out];
}

/** Drops on leaves, on the road and in puddles, near and far. */
export function rain(): Sound {
  const length = samplesOf(30);
  const side = (name: string): Float32Array => {
    const draw = chance(name);
    const out = new Float32Array(length);
    const [shower, squall] = [wandering(length, draw, [1, 6]), wandering(length, draw, [5, 34])];
    const more: Slow = (i) => 0.45 + 0.4 * shower(i) + 0.15 * squall(i);
    addTicks(out, draw, { perS: 260, gain: 0.5, seconds: [0.0008, 0.003], when: more });
    addTicks(out, draw, { perS: 2600, gain: 0.16, seconds: [0.0005, 0.0016], when: more });
    // What gathers on leaves falls in large drops, into puddles too.
    addTicks(out, draw, { perS: 16, gain: 1.3, seconds: [0.003, 0.009] });
    addBubbles(out, draw, { perS: 90, hz: [420, 7000], gain: 0.2, when: more });
    addTo(out, band(noise(length, draw), 4600, 0.4), (i) => 0.085 * more(i) ** 1.6);
    addTo(out, band(noise(length, draw), 900, 0.3), (i) => 0.045 * more(i));
    return below(out, 11_000);
  };
  return [side("rain left"), side("rain right")];
}
