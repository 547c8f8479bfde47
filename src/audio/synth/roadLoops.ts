import { seededRandom } from "../../core/random";
import { whole, type Steps } from "../../core/steps";
import {
  addBurst,
  fillWithNoise,
  mixed,
  multiply,
  normalizePeak,
  pieceLength,
  resonatorBank,
  sampleCount,
  seamless,
  slowWobble,
  type Random,
} from "./noise";

const peak = 0.9;

/**
 * Calls `blow` at uneven distances, `perS` times a second on average. `blow` may draw random numbers; the distance to
 * the next one is drawn after it.
 */
function* scatter(
  length: number,
  rate: number,
  perS: number,
  [least, spread]: readonly [number, number],
  random: Random,
  blow: (at: number) => void,
): Steps {
  let at = (random() * rate) / perS;
  for (let pauseAt = pieceLength; at < length; at += (rate / perS) * (least + spread * random())) {
    blow(Math.floor(at));
    if (at < pauseAt) continue;
    pauseAt += pieceLength;
    yield;
  }
}

export function* pinkNoiseSteps(rate: number, seconds: number, seed = 2): Steps<Float32Array> {
  const random = seededRandom(seed);
  const data = new Float32Array(sampleCount(rate, seconds));
  let [low, middle, high] = [0, 0, 0];
  for (let i = 0; i < data.length; i++) {
    const white = 2 * random() - 1;
    low = 0.99765 * low + 0.099046 * white;
    middle = 0.963 * middle + 0.2965164 * white;
    high = 0.57 * high + 1.0526913 * white;
    data[i] = low + middle + high + 0.1848 * white;
    if (i % pieceLength === 0) yield;
  }
  return normalizePeak(seamless(data, Math.round(0.05 * rate)), peak);
}

const clickAccents = [1, 0.82, 0.9];
const clickTones = [
  [3400, 900, 0.6],
  [5100, 1300, 0.35],
  [1700, 650, 0.3],
];

/** Clicks of a freewheel's pawls, each a double one. */
export function* freewheelSteps(rate: number, clicks: number, clicksPerS: number, seed = 3): Steps<Float32Array> {
  const random = seededRandom(seed);
  const data = new Float32Array(sampleCount(rate, clicks / clicksPerS));
  const spacing = data.length / clicks;
  const length = Math.round(0.007 * rate);
  const tones = clickTones.filter(([hz]) => hz < 0.45 * rate);
  for (let click = 0; click < clicks; click++) {
    const start = Math.round(click * spacing + (random() - 0.5) * spacing * 0.12);
    const loudness =
      clickAccents[click % 3] * (0.85 + 0.3 * random()) * (1 + 0.12 * Math.sin((2 * Math.PI * click) / clicks));
    for (const [offset, gain] of [
      [0, 1],
      [Math.round(0.0012 * rate), 0.3],
    ]) {
      for (let i = 0; i < length; i++) {
        const t = i / rate;
        let value = (2 * random() - 1) * 0.35 * Math.exp(-2500 * t);
        for (const [hz, decay, share] of tones) value += share * Math.sin(2 * Math.PI * hz * t) * Math.exp(-decay * t);
        data[(start + offset + i + data.length) % data.length] += loudness * gain * value;
      }
    }
    yield;
  }
  return normalizePeak(data);
}

export function* tyreGrainSteps(rate: number, seconds: number, seed = 6): Steps<Float32Array> {
  const random = seededRandom(seed);
  const data = fillWithNoise(new Float32Array(sampleCount(rate, seconds)), random, 0.25);
  const length = Math.max(2, Math.round(0.0015 * rate));
  yield* scatter(data.length, rate, 900, [0.3, 1.4], random, (at) =>
    addBurst(data, at, length, 1.2 * random() ** 2, random, 2),
  );
  const heard = yield* resonatorBank(data, rate, [
    [700, 0.8, 0.9],
    [1800, 1.6, 0.9],
    [4200, 1.4, 0.6],
  ]);
  return normalizePeak(multiply(heard, slowWobble(heard.length, random, 0.18, [3, 7, 11])), peak);
}

export function* woodDeckSteps(rate: number, seconds: number, seed = 31): Steps<Float32Array> {
  const random = seededRandom(seed);
  const planks = fillWithNoise(new Float32Array(sampleCount(rate, seconds)), random, 0.03);
  const rattles = new Float32Array(planks.length);
  yield* scatter(planks.length, rate, 20, [0.88, 0.24], random, (at) => {
    const amp = 0.55 + 0.45 * random();
    addBurst(planks, at, Math.round(0.008 * rate), amp, random, 2);
    if (random() < 0.12)
      addBurst(rattles, at + Math.round(0.004 * rate), Math.round(0.003 * rate), 0.9 * amp, random, 1.5);
  });
  return normalizePeak(
    mixed([
      [
        yield* resonatorBank(
          planks,
          rate,
          [
            [105, 5, 1.6],
            [230, 6, 1.1],
            [480, 4, 0.6],
          ],
          0.25,
        ),
        1,
      ],
      [
        yield* resonatorBank(rattles, rate, [
          [690, 14, 1],
          [1150, 12, 0.6],
        ]),
        0.6,
      ],
    ]),
    peak,
  );
}

/** A grating on girders: the tyre sings on its bars, panels thump, the plate rings. */
export function* metalDeckSteps(rate: number, seconds: number, seed = 41): Steps<Float32Array> {
  const random = seededRandom(seed);
  const length = sampleCount(rate, seconds);
  const bars = new Float32Array(length);
  const barCount = Math.max(1, Math.round(150 * seconds));
  for (let bar = 0; bar < barCount; bar++) bars[Math.round((bar * length) / barCount) % length] += 0.7 + 0.3 * random();
  const panels = new Float32Array(length);
  yield* scatter(length, rate, 7, [0.9, 0.2], random, (at) =>
    addBurst(panels, at, Math.round(0.01 * rate), 0.7 + 0.3 * random(), random, 2),
  );
  const plate = fillWithNoise(new Float32Array(length), random, 0.08);
  return normalizePeak(
    mixed([
      [
        yield* resonatorBank(
          bars,
          rate,
          [
            [300, 3, 1],
            [900, 4, 0.7],
          ],
          0.4,
        ),
        0.8,
      ],
      [
        yield* resonatorBank(
          panels,
          rate,
          [
            [85, 6, 1.4],
            [190, 8, 0.8],
          ],
          0.2,
        ),
        0.9,
      ],
      [
        yield* resonatorBank(plate, rate, [
          [655, 60, 1],
          [1130, 70, 0.8],
          [1720, 80, 0.6],
          [2480, 90, 0.4],
        ]),
        2.5,
      ],
    ]),
    peak,
  );
}

export function* wetRoadSteps(rate: number, seconds: number, seed = 8): Steps<Float32Array> {
  const random = seededRandom(seed);
  const film = fillWithNoise(new Float32Array(sampleCount(rate, seconds)), random);
  const hiss = yield* resonatorBank(film, rate, [
    [3500, 0.6, 0.8],
    [6000, 0.7, 0.6],
  ]);
  const splashes = new Float32Array(film.length);
  const length = Math.max(2, Math.round(0.001 * rate));
  yield* scatter(film.length, rate, 400, [0.2, 1.6], random, (at) =>
    addBurst(splashes, at, length, 2 * random() ** 3, random),
  );
  const drops = yield* resonatorBank(splashes, rate, [
    [2000, 3, 0.8],
    [4500, 4, 0.7],
  ]);
  return normalizePeak(
    multiply(
      mixed([
        [hiss, 1],
        [drops, 0.8],
      ]),
      slowWobble(film.length, random, 0.25, [2, 5]),
    ),
    peak,
  );
}

/** Cobbles of 12 cm at 5 m/s: each knocks with a strength of its own, and close to a regular beat. */
export function* cobbleSteps(rate: number, seconds: number, seed = 14): Steps<Float32Array> {
  const random = seededRandom(seed);
  const data = fillWithNoise(new Float32Array(sampleCount(rate, seconds)), random, 0.04);
  const stones = Math.max(1, Math.round(42 * seconds));
  for (let stone = 0; stone < stones; stone++) {
    const at = Math.round(((stone + 0.35 * (random() - 0.5)) * data.length) / stones);
    addBurst(data, at, Math.round((0.004 + 0.004 * random()) * rate), 0.35 + 0.65 * random() ** 2, random, 2);
  }
  yield;
  const heard = yield* resonatorBank(
    data,
    rate,
    [
      [105, 1.2, 0.55],
      [240, 1.3, 0.8],
      [640, 1.4, 1],
      [1700, 1.2, 1.2],
      [3900, 1.3, 0.9],
    ],
    0.14,
  );
  return normalizePeak(multiply(heard, slowWobble(heard.length, random, 0.16, [2, 5])), peak);
}

/** Hundreds of small grains a second that crunch, and among them larger ones that knock. */
export function* gravelSteps(rate: number, seconds: number, seed = 15): Steps<Float32Array> {
  const random = seededRandom(seed);
  const grit = fillWithNoise(new Float32Array(sampleCount(rate, seconds)), random, 0.05);
  yield* scatter(grit.length, rate, 650, [0.1, 1.8], random, (at) => {
    addBurst(grit, at, Math.max(2, Math.round((0.0006 + 0.0016 * random()) * rate)), 1.4 * random() ** 3, random, 1.5);
  });
  const pebbles = new Float32Array(grit.length);
  yield* scatter(grit.length, rate, 22, [0.3, 1.4], random, (at) =>
    addBurst(pebbles, at, Math.round(0.005 * rate), 0.4 + 0.6 * random(), random, 2),
  );
  const crunch = yield* resonatorBank(grit, rate, [
    [900, 0.9, 0.7],
    [2300, 1.1, 1],
    [5200, 1.2, 0.8],
  ]);
  const knocks = yield* resonatorBank(pebbles, rate, [
    [260, 2.5, 1],
    [1250, 3, 0.7],
  ]);
  return normalizePeak(
    multiply(
      mixed([
        [crunch, 1],
        [knocks, 0.55],
      ]),
      slowWobble(grit.length, random, 0.22, [3, 8]),
    ),
    peak,
  );
}

export const pinkNoiseBuffer = (rate: number, seconds: number, seed?: number): Float32Array =>
  whole(pinkNoiseSteps(rate, seconds, seed));
export const freewheelBuffer = (rate: number, clicks: number, clicksPerS: number, seed?: number): Float32Array =>
  whole(freewheelSteps(rate, clicks, clicksPerS, seed));
export const tyreGrainBuffer = (rate: number, seconds: number, seed?: number): Float32Array =>
  whole(tyreGrainSteps(rate, seconds, seed));
export const woodDeckBuffer = (rate: number, seconds: number, seed?: number): Float32Array =>
  whole(woodDeckSteps(rate, seconds, seed));
export const metalDeckBuffer = (rate: number, seconds: number, seed?: number): Float32Array =>
  whole(metalDeckSteps(rate, seconds, seed));
export const wetRoadBuffer = (rate: number, seconds: number, seed?: number): Float32Array =>
  whole(wetRoadSteps(rate, seconds, seed));
export const cobbleBuffer = (rate: number, seconds: number, seed?: number): Float32Array =>
  whole(cobbleSteps(rate, seconds, seed));
export const gravelBuffer = (rate: number, seconds: number, seed?: number): Float32Array =>
  whole(gravelSteps(rate, seconds, seed));
