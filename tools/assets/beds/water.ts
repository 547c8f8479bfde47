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
  const [gurgle, near, far] = [
    wandering(length, draw, [7, 110]),
    wandering(length, draw, [3, 70]),
    wandering(length, draw, [2, 40]),
  ];
  // More water comes, and less, and now and then it slaps against a stone.
  const [surge, slaps] = [wandering(length, draw, [1, 9]), wandering(length, draw, [24, 130])];
  const splash: Slow = (i) => slaps(i) ** 4 * (0.3 + 0.7 * surge(i));
  addBubbles(out, draw, {
    perS: 100,
    hz: [130, 1300],
    gain: 0.3,
    when: (i) => (0.1 + 0.9 * gurgle(i)) * (0.35 + 0.65 * surge(i)),
  });
  addBubbles(out, draw, {
    perS: 300,
    hz: [260, 3200],
    gain: 0.42,
    when: (i) => (0.15 + 0.85 * near(i)) * (0.3 + 0.7 * surge(i)),
  });
  addBubbles(out, draw, { perS: 900, hz: [600, 9500], gain: 0.3, when: (i) => 0.2 + 0.5 * far(i) + 0.3 * surge(i) });
  addTo(out, band(noise(length, draw), 7200, 0.5), (i) => 0.02 + 0.16 * splash(i));
  addTo(out, band(noise(length, draw), 2600, 0.5), (i) => 0.16 * splash(i - 900));
  addTo(out, below(noise(length, draw), 160), (i) => 0.16 + 0.2 * surge(i));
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
  for (let at = 0; at < 31.2; at += draw.between(1.3, 2.6))
    waves.push({ start: at * sampleRate, length: draw.between(1.4, 2.5) * sampleRate, size: draw.between(0.35, 1) });
  const swash: Slow = (i) =>
    waves.reduce((sum, { start, length: long, size }) => {
      const share = ((((i - start) % length) + length) % length) / long;
      return share < 1 ? sum + size * smoothUnit(share / 0.4) * smoothUnit((1 - share) / 0.8) : sum;
    }, 0);
  const levels = Float32Array.from({ length: Math.ceil(length / 64) + 1 }, (_, i) => swash(i * 64));
  const level: Slow = (i) => levels[Math.floor((((i % length) + length) % length) / 64)];
  addTo(out, band(noise(length, draw), 420, 0.7), (i) => 0.3 * level(i));
  addTo(out, band(noise(length, draw), 1500, 0.5), (i) => 0.1 * level(i) ** 1.5);
  addBubbles(out, draw, {
    perS: 420,
    hz: [220, 4200],
    gain: 0.5,
    when: (i) => 0.75 * level(i - 0.2 * sampleRate) ** 1.3,
  });
  return [out];
}

interface Wave {
  atS: number;
  size: number;
  /** Factor on the time that the whole wave takes. */
  pace: number;
  /** Seconds that the wave takes to fall over. */
  breaksS: number;
}

/** A big one, two smaller ones that run their course faster, and one that takes its time. */
const waves: readonly Wave[] = [
  { atS: 0.6, size: 1, pace: 1.2, breaksS: 0.3 },
  { atS: 12.2, size: 0.34, pace: 0.62, breaksS: 0.6 },
  { atS: 18.3, size: 0.72, pace: 0.85, breaksS: 0.4 },
  { atS: 26.4, size: 0.5, pace: 1.05, breaksS: 0.5 },
];

/**
 * Each wave gathers, falls over at once, and its foam hisses up the beach and runs out long after. Four of them fit
 * into the loop.
 */
export function surf(): Sound {
  const length = samplesOf(36);
  const draw = chance("surf");
  const out = new Float32Array(length);
  /**
   * Sum of what all waves do: `shape` gives the strength of one at `t`, the seconds since it began, divided by its
   * pace.
   */
  const phase = (shape: (t: number, wave: Wave) => number): Slow => {
    const values = Float32Array.from({ length: Math.ceil(length / 128) + 1 }, (_, i) =>
      waves.reduce((sum, wave) => {
        const t = (((((i * 128) / sampleRate - wave.atS) % 36) + 36) % 36) / wave.pace;
        return sum + wave.size * shape(t, wave);
      }, 0),
    );
    return (i) => values[Math.floor((((i % length) + length) % length) / 128)];
  };
  const falls = (t: number, fromS: number, riseS: number, fadeS: number) =>
    t < fromS ? 0 : (1 - Math.exp(-(t - fromS) / riseS)) * Math.exp(-(t - fromS) / fadeS);
  const rise = phase((t) => smoothUnit(t / 2.3) ** 2 * smoothUnit((3.4 - t) / 1));
  // It doesn't break everywhere at once.
  const crash = phase(
    (t, { breaksS }) =>
      falls(t, 2.1, breaksS, 0.6) + 0.5 * falls(t, 2.5 + breaksS, breaksS, 0.5) + 0.3 * falls(t, 3.3, breaksS, 0.8),
  );
  const foam = phase((t, { breaksS }) => falls(t, 2.3, 1.5 * breaksS, 3) * smoothUnit((14 - t) / 4));
  // Bubbles burst last where the water was highest.
  const fizz = phase((t, { breaksS }) => falls(t, 2.6, 2.5 * breaksS, 3.8) * smoothUnit((15 - t) / 4));
  const back = phase((t) => smoothUnit((t - 5.6) / 1.6) * smoothUnit((10.5 - t) / 3.5));
  const patches = wandering(length, draw, [20, 150]);
  addTo(out, below(noise(length, draw), 130), (i) => 0.26 + 0.8 * rise(i) + 2 * crash(i));
  addTo(out, band(noise(length, draw), 380, 0.45), (i) => 0.03 + 0.12 * rise(i) + 0.85 * crash(i));
  addTo(out, band(noise(length, draw), 1300, 0.5), (i) => 0.015 + 0.7 * crash(i) + 0.1 * foam(i));
  addTo(
    out,
    band(noise(length, draw), 3600, 0.5),
    (i) => 0.008 + 0.2 * crash(i) + 0.42 * foam(i) * (0.7 + 0.3 * patches(i)),
  );
  addTo(out, band(noise(length, draw), 7600, 0.6), (i) => 0.004 + 0.5 * fizz(i) * (0.5 + 0.5 * patches(i - 9000)));
  addBubbles(out, draw, { perS: 1700, hz: [1800, 13_000], gain: 0.14, when: (i) => fizz(i) ** 1.4 });
  // Stones roll down with the water.
  addTicks(out, draw, { perS: 420, gain: 0.5, seconds: [0.002, 0.006], when: (i) => 0.7 * back(i) });
  addTo(out, band(noise(length, draw), 2300, 0.6), (i) => 0.06 * back(i));
  // Far along the beach others break all the time.
  addTo(
    out,
    band(noise(length, draw), 300, 0.4),
    (
      (far) => (i: number) =>
        0.14 * (0.5 + 0.5 * far(i))
    )(wandering(length, draw, [2, 9])),
  );
  return [out];
}

/** Drops on leaves, on the road and in puddles, near and far. */
export function rain(): Sound {
  const length = samplesOf(30);
  const side = (name: string): Float32Array => {
    const draw = chance(name);
    const out = new Float32Array(length);
    const [shower, squall] = [wandering(length, chance("rain showers"), [1, 5]), wandering(length, draw, [7, 40])];
    // It pours for a while, and nearly stops.
    const more: Slow = (i) => 0.07 + 0.73 * shower(i) ** 1.6 + 0.2 * squall(i);
    addTicks(out, draw, { perS: 300, gain: 0.5, seconds: [0.0008, 0.003], when: more });
    addTicks(out, draw, { perS: 3200, gain: 0.16, seconds: [0.0005, 0.0016], when: more });
    // What gathers on leaves falls in large drops, in one place and then in another.
    const gutter = wandering(length, draw, [9, 70]);
    addTicks(out, draw, { perS: 34, gain: 1.1, seconds: [0.002, 0.014], when: (i) => gutter(i) ** 2 });
    // Puddles ring seldom and low, wet leaves often and high.
    addBubbles(out, draw, { perS: 7, hz: [300, 2600], gain: 0.12, when: (i) => gutter(i - 40_000) });
    addBubbles(out, draw, { perS: 130, hz: [1300, 13_000], gain: 0.15, when: more });
    addTo(out, band(noise(length, draw), 5200, 0.4), (i) => 0.1 * more(i) ** 1.5);
    addTo(out, band(noise(length, draw), 900, 0.3), (i) => 0.045 * more(i));
    return below(out, 11_000);
  };
  return [side("rain left"), side("rain right")];
}
