import type { Chance } from "../kit/chance";
import { Resonator } from "../../../src/audio/synth/resonator";
import { sampleRate } from "../kit/ogg";

type Curve = (share: number) => number;

/**
 * A sound out of a throat: pulses of air, rough or clean, through hollows that open and close. Curves run from 0 at its
 * start to 1 at its end.
 */
export interface Utterance {
  at: number;
  seconds: number;
  hz: Curve;
  level: Curve;
  /** Resonances: pitch, sharpness and gain of each. */
  hollows: readonly { hz: Curve; q: number; gain: number }[];
  /** How rough the voice is, 0 to 1: every other pulse is weaker, and none comes quite in time. */
  rough?: number;
  /** Noise of the air that rushes along, 0 to 1. */
  breath?: number;
  gain?: number;
}

const stepLength = 32;

/** Adds a sound to `out`. What passes the end goes on at the start, as in a loop. */
export function utter(
  out: Float32Array,
  { at, seconds, hz, level, hollows, rough = 0, breath = 0.1, gain = 1 }: Utterance,
  draw: Chance,
): void {
  const length = Math.round(seconds * sampleRate);
  const start = Math.round(at * sampleRate);
  const filters = hollows.map(({ hz: pitch, q }) => new Resonator(pitch(0), q, sampleRate));
  let [phase, before, pulse, wander, strength] = [0, 0, 0, 0, 1];
  let [pitch, loudness] = [0, 0];
  for (let i = 0; i < length; i++) {
    if (i % stepLength === 0) {
      const share = i / length;
      wander += draw.between(-1, 1) * 0.25 - wander * 0.08;
      pitch = hz(share) * (1 + wander * (0.006 + 0.05 * rough));
      loudness = level(share);
      hollows.forEach((hollow, k) => filters[k].set(hollow.hz(share), hollow.q, sampleRate));
    }
    phase += pitch / sampleRate;
    if (phase >= 1) {
      phase -= 1;
      pulse++;
      strength = 1 + rough * (pulse % 2 ? -0.45 : 0.3) + rough * draw.between(-0.4, 0.4);
      phase += rough * draw.between(0, 0.12);
    }
    // The vocal folds open softly and close at once.
    const open =
      phase < 0.42
        ? 0.5 - 0.5 * Math.cos((Math.PI * phase) / 0.42)
        : phase < 0.6
          ? Math.cos(((Math.PI / 2) * (phase - 0.42)) / 0.18)
          : 0;
    const source = ((open - before) * 9 * strength + draw.between(-1, 1) * breath * (0.35 + 0.65 * open)) * loudness;
    before = open;
    let y = 0;
    for (let k = 0; k < filters.length; k++) y += filters[k].step(source) * hollows[k].gain;
    const to = start + i;
    out[((to % out.length) + out.length) % out.length] += y * gain;
  }
}

/** A smooth curve through points at equal distances. */
export const through =
  (...points: readonly number[]): Curve =>
  (share) => {
    const place = Math.min(1, Math.max(0, share)) * (points.length - 1);
    const i = Math.min(points.length - 2, Math.floor(place));
    const t = place - i;
    return points[i] + (points[i + 1] - points[i]) * t * t * (3 - 2 * t);
  };

/** A curve that rises and fades within these shares of a sound. */
export const swell =
  (rise: number, fade: number): Curve =>
  (share) =>
    Math.min(1, share / rise, (1 - share) / fade) ** 1.2;
