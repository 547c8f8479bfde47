import { chance } from "../kit/chance";
import { sampleRate } from "../kit/ogg";
import { answered, softened } from "../sound/air";
import { samplesOf, type Sound } from "../sound/finished";
import { clack, strike, type Mode } from "../sound/struck";

const modes = (list: readonly (readonly [hz: number, gain: number, seconds: number])[]): Mode[] => list.map(([hz, gain, seconds]) => ({ hz, gain, seconds }));

/** A beak on a dry branch, a little faster and softer with each blow. */
export function woodpecker(name: string, rolls: readonly (readonly [at: number, blows: number])[], seconds: number): Sound {
  const draw = chance(name);
  const out = new Float32Array(samplesOf(seconds));
  const branch = modes([[760, 1, 0.05], [1180, 0.8, 0.04], [1730, 0.55, 0.03], [2600, 0.3, 0.018], [3900, 0.14, 0.01]]);
  for (const [from, blows] of rolls) {
    let at = from;
    for (let blow = 0; blow < blows; blow++) {
      const strength = Math.min(1, 0.55 + 0.25 * blow) * (1 - 0.75 * (blow / blows) ** 1.6) * draw.between(0.9, 1.08);
      strike(out, branch, draw, { at, strength, contactS: 0.00012 });
      clack(out, draw, { at, strength: 0.3 * strength, hz: 3500, seconds: 0.002 });
      at += (0.058 - 0.0008 * blow) * draw.between(0.98, 1.02);
    }
  }
  return [answered(softened(out, 6500), [[0.055, 0.16, 2400], [0.101, 0.12, 1900], [0.166, 0.09, 1500], [0.262, 0.05, 1200]])];
}

/** Bent sheet iron around an animal's neck: it clanks when the head moves, two or three times and then not for a while. */
export function cowbell(name: string, hz: number): Sound {
  const draw = chance(name);
  const out = new Float32Array(samplesOf(4));
  const iron = modes([[1, 1, 0.75], [1.42, 0.62, 0.5], [1.98, 0.5, 0.42], [2.71, 0.42, 0.34], [3.52, 0.3, 0.26], [4.9, 0.22, 0.17], [6.7, 0.12, 0.1]].map(([ratio, gain, seconds]) => [hz * ratio * draw.between(0.985, 1.015), gain, seconds]));
  for (let at = 0.03; at < 3; at += draw() < 0.3 ? draw.between(0.5, 0.8) : draw.between(0.19, 0.38)) {
    const strength = draw.between(0.35, 1);
    strike(out, iron, draw, { at, strength, contactS: 0.0003 });
    clack(out, draw, { at, strength: 0.16 * strength, hz: 2200, seconds: 0.003 });
  }
  return [answered(softened(out, 6000), [[0.12, 0.07, 2600], [0.29, 0.05, 1700], [0.53, 0.03, 1200]])];
}

/** A flock takes off: wings clap at first, and whistle as the birds gain height. */
export function pigeons(name: string, seconds: number, birds: number): Sound {
  const draw = chance(name);
  const out = new Float32Array(samplesOf(seconds));
  for (let bird = 0; bird < birds; bird++) {
    const [startS, beats] = [draw.between(0, 0.32), draw.between(8.6, 10.8)];
    const near = draw.between(0.3, 1);
    for (let beat = 0; startS + beat / beats < seconds - 0.1; beat++) {
      const fade = near * Math.exp(-beat / draw.between(6, 9));
      const at = Math.round((startS + beat / beats * draw.between(0.985, 1.015)) * sampleRate);
      const length = Math.round(0.06 * sampleRate);
      let [soft, low] = [0, 0];
      for (let i = 0; i < length && at + i < out.length; i++) {
        const share = i / length;
        soft += (draw.between(-1, 1) - soft) * 0.32;
        low += (soft - low) * 0.05;
        out[at + i] += (soft - low) * fade * Math.sin(Math.PI * share) ** 2 * 0.5;
      }
      if (beat < 5) clack(out, draw, { at: at / sampleRate + 0.028, strength: fade * 0.8, hz: 1900, seconds: 0.004 });
    }
  }
  return [answered(softened(out, 7000), [[0.022, 0.12, 4000], [0.049, 0.08, 2600]])];
}
