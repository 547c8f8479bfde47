import type { Steps } from "../../core/steps";
import { whiteNoise } from "../synth/noise";
import {
  cobbleSteps,
  freewheelSteps,
  gravelSteps,
  metalDeckSteps,
  pinkNoiseSteps,
  tyreGrainSteps,
  wetRoadSteps,
  woodDeckSteps,
} from "../synth/roadLoops";
import { grounds, stoneSteps } from "../synth/stoneLoops";
import { bufferOf } from "../synth/voice";

export type BikeLoop =
  | "noise"
  | "tyre"
  | "wind"
  | "free"
  | "cobble"
  | "gravel"
  | "wet"
  | "wood"
  | "metal"
  | "grit"
  | "rattle"
  | "stones";

/** How each loop is made, in the order in which a ride needs them. */
const recipes: readonly (readonly [BikeLoop, (rate: number, fullRate: number) => Steps<Float32Array>])[] = [
  ["tyre", (rate) => tyreGrainSteps(rate, 2.1, 16)],
  ["wind", (rate) => pinkNoiseSteps(rate, 3.1, 12)],
  ["free", (_, fullRate) => freewheelSteps(fullRate, 48, 40, 13)],
  ["wet", (rate) => wetRoadSteps(rate, 2.2, 17)],
  ["cobble", (rate) => cobbleSteps(rate, 1.9, 14)],
  ["gravel", (rate) => gravelSteps(rate, 1.6, 15)],
  ["grit", (rate) => stoneSteps(rate, 15, grounds.asphalt, 21)],
  ["stones", (rate) => stoneSteps(rate, 13, grounds.gravel, 22)],
  ["rattle", (rate) => stoneSteps(rate, 12, grounds.cobble, 23)],
  ["metal", (rate) => metalDeckSteps(rate, 2, 41)],
  ["wood", (rate) => woodDeckSteps(rate, 2, 31)],
];

export const loopRate = (ctx: BaseAudioContext): number => Math.min(ctx.sampleRate, 24_000);

export const bikeNoise = (ctx: BaseAudioContext): AudioBuffer =>
  bufferOf(ctx, whiteNoise(loopRate(ctx), 2.3, 11), loopRate(ctx));

/** Makes all loops of a bike, and tells of each as soon as it is there. */
export function* bikeLoops(ctx: BaseAudioContext, onLoop: (name: BikeLoop, buffer: AudioBuffer) => void): Steps {
  for (const [name, steps] of recipes) {
    const data = yield* steps(loopRate(ctx), ctx.sampleRate);
    onLoop(name, bufferOf(ctx, data, name === "free" ? ctx.sampleRate : loopRate(ctx)));
    yield;
  }
}
