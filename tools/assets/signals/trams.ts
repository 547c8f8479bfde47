import { smoothUnit } from "../../../src/core/easing";
import { chance } from "../kit/chance";
import { sampleRate } from "../kit/ogg";
import { samplesOf, type Sound } from "../sound/finished";
import { softened } from "../sound/air";
import { strike } from "../sound/struck";
import { through } from "../sound/throat";

const soundMs = 343;

interface Pass {
  /** Along the street, in metres a second. */
  speedMs: number;
  /** Distance between the ear and the rails. */
  asideM: number;
  /** 1 from left to right, −1 from right to left. */
  dir: 1 | -1;
  squeals: boolean;
}

/**
 * A tram goes by: wheels roar, motors whine, each axle knocks over the joint. All of it comes nearer from one side, and
 * leaves on the other.
 */
export function tramPass({ speedMs, asideM, dir, squeals }: Pass, name: string): Sound {
  const draw = chance(name);
  const length = samplesOf(11);
  const out = [new Float32Array(length), new Float32Array(length)] as const;
  const middleS = 5.4;
  const add = (source: Float32Array, offsetM: number, strength: number) => {
    const soft = softened(source, 900);
    for (let i = 0; i < length; i++) {
      const alongM = (i / sampleRate - middleS) * speedMs + offsetM;
      const distanceM = Math.hypot(alongM, asideM);
      const from = i - (distanceM / soundMs) * sampleRate;
      const at = Math.floor(from);
      if (at < 1 || at + 1 >= length) continue;
      const share = from - at;
      const near = asideM / distanceM;
      // High tones are heard only close by.
      const bright = near ** 1.2;
      const x =
        (source[at] * bright + soft[at] * (1 - bright)) * (1 - share) +
        (source[at + 1] * bright + soft[at + 1] * (1 - bright)) * share;
      const pan = (dir * alongM) / distanceM;
      const gain = strength * near ** 1.1;
      out[0][i] += x * gain * Math.sqrt(0.5 - 0.45 * pan);
      out[1][i] += x * gain * Math.sqrt(0.5 + 0.45 * pan);
    }
  };
  for (const [bogie, offsetM] of [-12, -4, 4, 12].entries()) add(roar(length, draw, bogie), offsetM, 1);
  for (const offsetM of [-12, 4]) add(whine(length, draw, speedMs), offsetM, 0.05);
  add(knocks(length, draw, speedMs), 0, 1.6);
  if (squeals) add(squeal(length, draw), 9, 0.1);
  const edge = samplesOf(1.2);
  for (const side of out)
    for (let i = 0; i < edge; i++) {
      side[i] *= smoothUnit(i / edge);
      side[length - 1 - i] *= smoothUnit(i / edge);
    }
  return out;
}

type Draw = ReturnType<typeof chance>;

/** Steel on steel: noise through the plates of a wheel and the floor above it. */
function roar(length: number, draw: Draw, bogie: number): Float32Array {
  const noise = Float32Array.from({ length }, () => draw.between(-1, 1));
  const deep = softened(noise, 260);
  const middle = softened(noise, 1500);
  const swing = draw.between(0.5, 0.9);
  return deep.map(
    (x, i) =>
      (x * 3.4 + middle[i] * 0.5 + noise[i] * 0.02) *
      (1 + 0.18 * Math.sin((2 * Math.PI * swing * i) / sampleRate + bogie * 1.7)),
  );
}

/** Gears of a motor, a little unsteady. */
function whine(length: number, draw: Draw, speedMs: number): Float32Array {
  const out = new Float32Array(length);
  let wander = 0;
  const phases = [0, 0, 0];
  const pull = through(...Array.from({ length: 5 }, () => draw.between(0.8, 1.12)));
  for (let i = 0; i < length; i++) {
    wander += (draw.between(-1, 1) - wander) * 0.0002;
    // The pitch drifts, as the driver lets the tram roll and speeds up again.
    const hz = 38 * speedMs * (1 + 0.6 * wander) * pull(i / length);
    [1, 2.02, 3.95].forEach((ratio, k) => {
      phases[k] += (2 * Math.PI * hz * ratio) / sampleRate;
      out[i] += Math.sin(phases[k]) * [0.5, 0.8, 0.3][k];
    });
  }
  return out;
}

/** Knocks of each axle on each gap in the rails. */
function knocks(length: number, draw: Draw, speedMs: number): Float32Array {
  const out = new Float32Array(length);
  const modes = [
    [84, 1, 0.22],
    [187, 0.8, 0.16],
    [410, 0.5, 0.1],
    [930, 0.25, 0.06],
    [2150, 0.08, 0.04],
  ].map(([hz, gain, seconds]) => ({ hz, gain, seconds }));
  for (const axleM of [-13, -11.1, -5, -3.1, 3, 4.9, 11, 12.9]) {
    for (const gapM of [-19, 0.5, 20])
      strike(out, modes, draw, {
        at: 5.4 + (gapM - axleM) / speedMs,
        strength: draw.between(1.6, 2.6),
        contactS: 0.002,
      });
  }
  return out;
}

/** In a bend the wheels slip sideways and sing. */
function squeal(length: number, draw: Draw): Float32Array {
  const out = new Float32Array(length);
  let [phase, level, bend] = [0, 0, 0];
  for (let i = 0; i < length; i++) {
    const t = i / sampleRate;
    const wish = Math.sin(t * 2.1) + Math.sin(t * 5.3 + 1) > 0.9 ? 1 : 0;
    level += (wish - level) * 0.0006;
    bend += (draw.between(-1, 1) - bend) * 0.001;
    phase += (2 * Math.PI * (2380 + 60 * Math.sin(t * 3) + 500 * bend)) / sampleRate;
    out[i] = (Math.sin(phase) + 0.4 * Math.sin(2 * phase) + 0.2 * Math.sin(3 * phase)) * level;
  }
  return out;
}
