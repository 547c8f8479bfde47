import { playNoise, playTone } from "../synth/voice";
import type { AmbienceShot } from "./callPlanner";
import { madeCall } from "./callVoices";
import type { NoiseBuffers } from "./noiseBuffers";
import { callTrimsDb } from "./trims";
import { dbToGain } from "../mixer/curves";

/**
 * Plays a synthesised call into `dest` at context time `t`, and returns its length in seconds. Sounds that pass by move
 * `panner`.
 */
export function synthCall(
  { kind, rate, pan }: AmbienceShot,
  dest: GainNode,
  panner: StereoPannerNode | null,
  { white, pink }: NoiseBuffers,
  random: () => number,
  t: number,
): number {
  const ctx = dest.context;
  const trim = new GainNode(ctx, { gain: dbToGain(callTrimsDb[kind]) });
  trim.connect(dest);
  const out = { ctx, dest: trim, t, noise: white, random };
  const { voices, lengthS, passesS } = madeCall(kind, rate, random);
  for (const voice of voices) {
    if ("hz" in voice) playTone(out, voice);
    else playNoise(voice.pink ? { ...out, noise: pink } : out, voice);
  }
  if (passesS !== undefined && panner) {
    const side = 0.6 * (Math.sign(pan) || 1);
    panner.pan.setValueAtTime(-side, t);
    panner.pan.linearRampToValueAtTime(side, t + passesS);
  }
  return lengthS;
}
