import { clamp } from "../../core/numbers";
import { seededRandom } from "../../core/random";
import { whole, type Steps } from "../../core/steps";
import { normalizePeak, type Random } from "./noise";
import { Resonator } from "./resonator";

/** The two lowest resonances of a mouth, for six vowels. */
const vowels = [
  [730, 1090],
  [530, 1840],
  [270, 2290],
  [570, 840],
  [440, 1020],
  [660, 1700],
] as const;
const voices = 14;
const clapsPerS = 26;

/** People who cheer: voices, claps and two whistles. */
export function* crowdCheerSteps(rate: number, seconds: number, seed = 5): Steps<Float32Array> {
  const random = seededRandom(seed);
  const data = new Float32Array(Math.round(rate * seconds));
  for (let voice = 0; voice < voices; voice++) {
    addVoice(data, rate, seconds, voice, random);
    yield;
  }
  addClaps(data, rate, seconds, random);
  yield;
  for (let whistle = 0; whistle < 2; whistle++) addWhistle(data, rate, seconds, random);
  for (let i = 0; i < data.length; i++) {
    const t = i / rate;
    data[i] *= Math.min(1, t / 0.35) * Math.min(1, (seconds - t) / (0.45 * seconds));
  }
  return normalizePeak(data, 0.9);
}

export const crowdCheerBuffer = (rate: number, seconds: number, seed?: number): Float32Array =>
  whole(crowdCheerSteps(rate, seconds, seed));

function addVoice(data: Float32Array, rate: number, seconds: number, voice: number, random: Random): void {
  const [low, high] = vowels[Math.floor(random() * vowels.length)];
  const scale = 0.8 + 0.5 * random();
  const startS = 0.5 * random();
  const lengthS = seconds * (0.55 + 0.4 * random());
  const hz = 140 + 160 * random();
  const swell = 3 + 4 * random();
  const gain = 0.5 + 0.5 * random();
  const throat = new Resonator(low * scale, 5, rate);
  const mouth = new Resonator(high * scale, 7, rate);
  let phase = 0;
  for (let i = 0; i < data.length; i++) {
    const t = i / rate - startS;
    if (t < 0 || t > lengthS) continue;
    const loudness =
      Math.min(1, t / 0.25) *
      Math.min(1, (lengthS - t) / (0.5 * lengthS)) *
      (0.75 + 0.25 * Math.sin(swell * t + voice));
    phase = (phase + (hz * (1 + 0.04 * Math.sin(6 * t + voice))) / rate) % 1;
    const source = (2 * phase - 1) * 0.6 + (2 * random() - 1) * 0.5;
    data[i] += (1.2 * throat.step(source) + 0.8 * mouth.step(source)) * loudness * gain;
  }
}

function addClaps(data: Float32Array, rate: number, seconds: number, random: Random): void {
  const claps = new Float32Array(data.length);
  const length = Math.round(0.012 * rate);
  for (let clap = Math.round(clapsPerS * seconds); clap > 0; clap--) {
    const at = Math.floor(random() * data.length * 0.9);
    const amp = 0.4 + 0.6 * random();
    const end = clamp(data.length - at, 0, length);
    for (let i = 0; i < end; i++) claps[at + i] += amp * (2 * random() - 1) * Math.exp(-i / (0.25 * length));
  }
  const hands = new Resonator(1500, 1.5, rate);
  for (let i = 0; i < data.length; i++) data[i] += hands.step(claps[i]) * 2.2;
}

function addWhistle(data: Float32Array, rate: number, seconds: number, random: Random): void {
  const start = Math.floor((0.3 + 0.4 * seconds * random()) * rate);
  const baseHz = 1800 + 900 * random();
  const lengthS = 0.7;
  let phase = 0;
  for (let i = 0; i < lengthS * rate && start + i < data.length; i++) {
    const t = i / rate;
    phase += (t < 0.25 ? baseHz + 2400 * t : baseHz + 600 - 900 * (t - 0.25)) / rate;
    data[start + i] += Math.sin(2 * Math.PI * phase) * 0.09 * Math.min(1, t / 0.03) * Math.min(1, (lengthS - t) / 0.2);
  }
}
