import { seededRandom } from "../../core/random";
import type { Steps } from "../../core/steps";
import { pieceLength, resonatorBank } from "./noise";
import { freewheelSteps } from "./roadLoops";

const clicksPerTurn = 24;
const turns = 2;
const power = (data: Float32Array) => data.reduce((sum, x) => sum + x * x, 0);

/**
 * A freewheel as it is heard, 40 clicks a second. Clicks that ring alike make a chord out of a fast wheel, which passes for squealing brakes:
 * here each is a dry tick of its own, and no hub runs so true that all are equally hard.
 */
export function* ratchetSteps(rate: number, seed: number): Steps<Float32Array> {
  const random = seededRandom(seed + 100);
  const clicks = yield* freewheelSteps(rate, clicksPerTurn * turns, 40, seed);
  const ticks = new Float32Array(clicks.length);
  for (let i = 0; i < ticks.length; i++) {
    ticks[i] = clicks[i] * (2 * random() - 1) * (1 + 0.55 * Math.sin(2 * Math.PI * turns * i / ticks.length));
    if (i % pieceLength === 0) yield;
  }
  const heard = yield* resonatorBank(ticks, rate, [[1100, 0.7, 0.5], [3200, 0.6, 1]]);
  // As loud as the clicks they are made of.
  const gain = Math.sqrt(power(clicks) / power(heard));
  return heard.map((x) => x * gain);
}
