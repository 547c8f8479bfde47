import type { Steps } from "../../core/steps";
import { whiteNoise } from "../synth/noise";
import { pinkNoiseSteps } from "../synth/roadLoops";
import { bufferOf } from "../synth/voice";

/** Noise from which wind, water and animals are synthesised. */
export interface NoiseBuffers {
  white: AudioBuffer;
  pink: AudioBuffer;
}

export function* noiseBuffers(ctx: BaseAudioContext): Steps<NoiseBuffers> {
  const white = bufferOf(ctx, whiteNoise(ctx.sampleRate, 3, 71), ctx.sampleRate);
  yield;
  return { white, pink: bufferOf(ctx, yield* pinkNoiseSteps(ctx.sampleRate, 8, 73), ctx.sampleRate) };
}
