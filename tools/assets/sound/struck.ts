import type { Chance } from "../kit/chance";
import { sampleRate } from "../kit/ogg";

/** One of the tones in which a body rings. */
export interface Mode {
  hz: number;
  gain: number;
  /** Seconds until it is 60 dB softer. */
  seconds: number;
  /** Beats per second: each tone consists of two that differ by so much. Drawn at random if left out. */
  beatHz?: number;
}

interface Blow {
  /** Seconds after the sound's beginning. */
  at?: number;
  strength?: number;
  /** How long the clapper touches the body: a soft one wakes no high tones. */
  contactS?: number;
}

/** Adds one blow onto a body that rings. No body is perfectly round: each tone is two that beat slowly. */
export function strike(
  out: Float32Array,
  modes: readonly Mode[],
  draw: Chance,
  { at = 0, strength = 1, contactS = 0.0004 }: Blow = {},
): void {
  const start = Math.round(at * sampleRate);
  for (const { hz, gain, seconds, beatHz } of modes) {
    if (hz > 15_000) continue;
    const awake = 1 / (1 + (hz * contactS * 2) ** 2);
    const fade = 0.001 ** (1 / (seconds * sampleRate));
    const width = Math.min(1, hz / 400);
    const pair =
      beatHz === undefined
        ? [draw.between(-0.35, 0) * width, draw.between(0, 0.45) * width]
        : [-beatHz / 2, beatHz / 2];
    for (const [offHz, share] of [
      [pair[0], 0.62],
      [pair[1], 0.38],
    ]) {
      const turn = (2 * Math.PI * (hz + offHz)) / sampleRate;
      const [cos, sin] = [Math.cos(turn), Math.sin(turn)];
      const phase = draw.between(-0.4, 0.4);
      let [x, y] = [Math.cos(phase), Math.sin(phase)];
      let level = gain * share * strength * awake;
      for (let i = start; i < out.length && level > 1e-6; i++) {
        out[i] += y * level;
        [x, y] = [x * cos - y * sin, x * sin + y * cos];
        level *= fade;
      }
    }
  }
}

interface Clack {
  at?: number;
  strength?: number;
  hz?: number;
  seconds?: number;
}

/** The short noise of the blow itself. */
export function clack(
  out: Float32Array,
  draw: Chance,
  { at = 0, strength = 1, hz = 3000, seconds = 0.004 }: Clack = {},
): void {
  const start = Math.round(at * sampleRate);
  const length = Math.round(seconds * 5 * sampleRate);
  const share = 1 - Math.exp((-2 * Math.PI * hz) / sampleRate);
  let soft = 0;
  for (let i = 0; i < length && start + i < out.length; i++) {
    soft += (draw.between(-1, 1) - soft) * share;
    out[start + i] += soft * strength * Math.exp(-i / (seconds * sampleRate));
  }
}
