import { clamp } from "../../core/numbers";
import { seededRandom } from "../../core/random";
import type { Steps } from "../../core/steps";
import { addBurst, normalizePeak, pieceLength, sampleCount, slowWobble, type Random } from "./noise";

type Span = readonly [least: number, most: number];

/**
 * Single events on one kind of road, such as a stone under the wheel, over ground that is firm here and loose there.
 */
interface Ground {
  /** Events per second, where the ground is firm and where it is loose. */
  perS: Span;
  /** How many knocks follow each other in one event. */
  knocks: Span;
  gapS: Span;
  lengthS: Span;
  /** Pitch of the largest and of the smallest stone. */
  hz: Span;
  ringS: Span;
  ring: number;
  /** Seconds after which the back wheel hits a larger stone, too. Without it, the back wheel isn't heard. */
  wheelbaseS?: number;
}

export const grounds = {
  /** Stones that crunch, roll under the tyre or jump away. */
  gravel: {
    perS: [0.8, 21],
    knocks: [2, 10],
    gapS: [0.004, 0.016],
    lengthS: [0.005, 0.024],
    hz: [480, 4600],
    ringS: [0.002, 0.009],
    ring: 0.3,
  },
  /** Rattling chain, cables and bottle, whenever a stone stands higher than the others. */
  cobble: {
    perS: [2, 11],
    knocks: [2, 6],
    gapS: [0.013, 0.034],
    lengthS: [0.004, 0.014],
    hz: [950, 5200],
    ringS: [0.003, 0.012],
    ring: 0.35,
  },
  /** Seams, cracks, and grit that somebody has carried onto the road. */
  asphalt: {
    perS: [0.2, 2.4],
    knocks: [1, 2],
    gapS: [0.004, 0.02],
    lengthS: [0.003, 0.016],
    hz: [260, 3800],
    ringS: [0.003, 0.016],
    ring: 0.5,
    wheelbaseS: 0.125,
  },
} as const satisfies Readonly<Record<string, Ground>>;

const within = ([least, most]: Span, share: number) => least + (most - least) * share;

function addRing(data: Float32Array, start: number, rate: number, hz: number, ringS: number, amp: number): void {
  const length = Math.round(5 * ringS * rate);
  for (let i = 0; i < length; i++)
    data[(start + i) % data.length] += amp * Math.sin((2 * Math.PI * hz * i) / rate) * Math.exp(-i / (ringS * rate));
}

function addStone(
  data: Float32Array,
  at: number,
  rate: number,
  { knocks, gapS, lengthS, hz, ringS, ring, wheelbaseS }: Ground,
  random: Random,
): void {
  // Many small stones and few large ones, which sound lower.
  const size = random() ** 2.5;
  const pitch = hz[1] * (hz[0] / hz[1]) ** clamp(0.6 * size + 0.55 * random(), 0, 1);
  let [place, amp] = [at, 0.12 + 0.88 * size];
  for (let knock = Math.round(within(knocks, random())); knock > 0; knock--) {
    const length = Math.max(2, Math.round(within(lengthS, random()) * rate));
    const ringsAt = pitch * (0.8 + 0.4 * random());
    for (const [laterS, share] of wheelbaseS && size > 0.2
      ? [
          [0, 1],
          [wheelbaseS, 0.7],
        ]
      : [[0, 1]]) {
      const start = Math.floor(place + laterS * rate);
      addBurst(data, start, length, share * amp * (1 - ring), random, 2);
      addRing(data, start, rate, ringsAt, within(ringS, random()), share * amp * ring);
    }
    place += within(gapS, random()) * rate;
    amp *= 0.45 + 0.6 * random();
  }
}

/**
 * Makes a loop of single events to play over a surface's even noise. It has to be so long that nobody hears it come
 * round.
 */
export function* stoneSteps(rate: number, seconds: number, ground: Ground, seed: number): Steps<Float32Array> {
  const random = seededRandom(seed);
  const data = new Float32Array(sampleCount(rate, seconds));
  const looseness = slowWobble(512, random, 0.6, [2, 3, 7, 13]);
  let pauseAt = pieceLength;
  for (let at = 0; at < data.length;) {
    addStone(data, at, rate, ground, random);
    at += Math.ceil(
      (rate / within(ground.perS, clamp(looseness[Math.floor((512 * at) / data.length)] / 2, 0, 1) ** 2)) *
        (0.15 + 1.7 * random()),
    );
    if (at < pauseAt) continue;
    pauseAt = at + pieceLength;
    yield;
  }
  return normalizePeak(data, 0.9);
}
