import { Resonator } from "../../../src/audio/synth/resonator";
import { chance, type Chance } from "../kit/chance";
import { sampleRate } from "../kit/ogg";
import { lowCut, softened, surrounded } from "../sound/air";
import { samplesOf, type Sound } from "../sound/finished";
import { clack, strike, type Mode } from "../sound/struck";

const modes = (list: readonly (readonly [hz: number, gain: number, seconds: number])[]): Mode[] =>
  list.map(([hz, gain, seconds]) => ({ hz, gain, seconds }));

/** A beak on a dry branch, a little faster with each blow: the first ones get louder, the others softer. */
export function woodpecker(
  name: string,
  rolls: readonly (readonly [at: number, blows: number])[],
  seconds: number,
): Sound {
  const draw = chance(name);
  const out = new Float32Array(samplesOf(seconds));
  const branch = modes([
    [760, 1, 0.016],
    [1180, 0.9, 0.013],
    [1730, 0.75, 0.01],
    [2600, 0.5, 0.007],
    [3900, 0.3, 0.005],
  ]);
  for (const [from, blows] of rolls) {
    let at = from;
    for (let blow = 0; blow < blows; blow++) {
      const strength = Math.min(1, 0.55 + 0.25 * blow) * (1 - 0.75 * (blow / blows) ** 1.6) * draw.between(0.9, 1.08);
      // It never hits the same spot, and wood that rang on would hum instead of knocking.
      const spot = branch.map((mode) => ({
        ...mode,
        hz: mode.hz * draw.between(0.9, 1.1),
        gain: mode.gain * draw.between(0.5, 1.3),
      }));
      strike(out, spot, draw, { at, strength, contactS: 0.00012 });
      clack(out, draw, { at, strength: 0.5 * strength, hz: 3500, seconds: 0.003 });
      at += Math.max(0.045, 0.074 - 0.0022 * blow) * draw.between(0.96, 1.04);
    }
  }
  return [surrounded(softened(out, 6500), draw, { seconds: 0.8, gain: 0.45, hz: 2600 })];
}

/**
 * Bent sheet iron around an animal's neck: it clanks one to three times when the head moves, and then there is grass to
 * chew.
 */
export function cowbell(name: string, hz: number): Sound {
  const draw = chance(name);
  const out = new Float32Array(samplesOf(4));
  const iron = [
    [1, 1, 0.6],
    [1.42, 0.62, 0.42],
    [1.98, 0.5, 0.36],
    [2.71, 0.42, 0.28],
    [3.52, 0.3, 0.2],
    [4.9, 0.22, 0.13],
    [6.7, 0.12, 0.08],
  ].map(([ratio, gain, seconds]) => [hz * ratio * draw.between(0.97, 1.03), gain, seconds]);
  for (let at = 0.03; at < 3.2; at += draw.between(0.45, 1.1)) {
    for (
      let swings = Math.round(draw.between(0.6, 3.4)), strength = draw.between(0.45, 1);
      swings > 0 && at < 3.3;
      swings--, strength *= draw.between(0.3, 0.85)
    ) {
      // The clapper never meets the same place, and leans on the iron when it comes slowly.
      const modes = iron.map(([pitch, gain, seconds]) => ({
        hz: pitch,
        gain: gain * draw.between(0.25, 1.3),
        seconds: seconds * draw.between(0.5, 1.1),
      }));
      strike(out, modes, draw, { at, strength, contactS: 0.0002 + 0.0006 * (1 - strength) });
      clack(out, draw, { at, strength: 0.22 * strength, hz: 2800, seconds: 0.004 });
      at += draw.between(0.14, 0.34);
    }
  }
  return [surrounded(softened(lowCut(out, 250), 5200), draw, { seconds: 1.1, gain: 0.3, hz: 2600 })];
}

/**
 * A flock takes off, one bird after the other: wings clap over the backs, feathers whistle, and all of it flies away.
 */
export function pigeons(name: string, seconds: number, birds: number): Sound {
  const draw = chance(name);
  const out = new Float32Array(samplesOf(seconds));
  for (let bird = 0; bird < birds; bird++) {
    const one = new Float32Array(out.length);
    const near = draw.between(0.25, 1) ** 1.5;
    const whistleHz = draw.between(1500, 2300);
    let at = bird === 0 ? 0.02 : draw.between(0.04, 0.5) * seconds;
    for (let beat = 0; at < seconds - 0.1; beat++) {
      const strength = near * Math.exp(-beat / 5.5) * draw.between(0.7, 1.1);
      if (beat < 7)
        clack(one, draw, {
          at,
          strength: 1.7 * strength * draw.between(0.2, 1),
          hz: draw.between(2200, 4200),
          seconds: 0.003,
        });
      wingBeat(one, draw, { at: at + 0.006, strength, whistleHz });
      // Wings beat fastest at first.
      at += draw.between(0.93, 1.07) * (0.088 + 0.003 * Math.min(beat, 8));
    }
    const air = softened(lowCut(one, 260), 3500 + 4500 * near);
    air.forEach((x, i) => {
      out[i] += x;
    });
  }
  return [surrounded(out, draw, { seconds: 0.35, gain: 0.25, hz: 3800 })];
}

function wingBeat(
  out: Float32Array,
  draw: Chance,
  { at, strength, whistleHz }: { at: number; strength: number; whistleHz: number },
): void {
  const [start, length] = [samplesOf(at), samplesOf(draw.between(0.026, 0.036))];
  const feather = new Resonator(whistleHz, 7, sampleRate);
  let soft = 0;
  for (let i = 0; i < length && start + i < out.length; i++) {
    const air = draw.between(-1, 1);
    soft += (air - soft) * 0.18;
    out[start + i] += (0.7 * soft + 0.5 * feather.step(air)) * strength * Math.sin((Math.PI * i) / length) ** 2;
  }
}
