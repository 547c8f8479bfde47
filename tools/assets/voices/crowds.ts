import { smoothUnit } from "../../../src/core/easing";
import { chance, type Chance } from "../kit/chance";
import { sampleRate } from "../kit/ogg";
import { softened, surrounded } from "../sound/air";
import { samplesOf, type Sound } from "../sound/finished";
import { swell, through, utter } from "../sound/throat";
import { whistle } from "./song";

interface Person {
  pan: number;
  distance: number;
}

const people = (count: number, draw: Chance): Person[] =>
  Array.from({ length: count }, (_, i) => ({ pan: draw.between(-1, 1), distance: 1 + 5 * (i / count) ** 1.4 }));

/** Places what one person does beside the road. */
function place(out: readonly [Float32Array, Float32Array], one: Float32Array, { pan, distance }: Person): void {
  const far = distance > 2.5 ? softened(one, 9000 / distance) : one;
  const gains = [Math.sqrt(0.5 - 0.45 * pan), Math.sqrt(0.5 + 0.45 * pan)];
  const late = Math.round(distance * 0.006 * sampleRate);
  out.forEach((side, s) => {
    for (let i = late; i < side.length; i++) side[i] += (far[i - late] * gains[s]) / distance ** 0.8;
  });
}

/** Hands that meet, each pair at its own pace and with its own hollow. */
function claps(out: Float32Array, draw: Chance, from: number, to: number, gain: number): void {
  const everyS = 1 / draw.between(3.1, 5.2);
  const [hollowHz, sharp] = [520 * 5 ** draw(), draw.between(0.15, 0.5)];
  for (let at = from + draw.between(0, everyS); at < to; at += everyS * draw.between(0.9, 1.12)) {
    const start = Math.round(at * sampleRate);
    const length = Math.round(0.02 * sampleRate);
    const strength = gain * draw.between(0.6, 1) * Math.min(1, (to - at) / 1.2);
    const turn = (2 * Math.PI * hollowHz * draw.between(0.82, 1.2)) / sampleRate;
    let soft = 0;
    for (let i = 0; i < length && start + i < out.length; i++) {
      const fade = Math.exp(-i / (0.0035 * sampleRate));
      soft += (draw.between(-1, 1) - soft) * (0.25 + sharp);
      out[start + i] += (soft + 0.35 * Math.sin(turn * i)) * fade * strength;
    }
  }
}

export function applause(name: string, hands: number): Sound {
  const draw = chance(name);
  const out = [new Float32Array(samplesOf(5)), new Float32Array(samplesOf(5))] as const;
  for (const person of people(hands, draw)) {
    const one = new Float32Array(out[0].length);
    claps(one, draw, draw.between(0, 0.7), draw.between(3.4, 4.9), 1);
    place(out, one, person);
  }
  return inTheStreet(out, draw);
}

/** Adds the echoes of a street: fronts stand on both sides, and people swallow high tones. */
const inTheStreet = ([left, right]: readonly [Float32Array, Float32Array], draw: Chance): Sound => [
  surrounded(left, draw, { seconds: 0.5, gain: 0.4, hz: 3000 }),
  surrounded(right, draw, { seconds: 0.5, gain: 0.4, hz: 3000 }),
];

const shouts = [
  {
    vowels: [
      [340, 850],
      [560, 1250],
      [760, 1250],
    ],
    seconds: 0.75,
  },
  {
    vowels: [
      [420, 2050],
      [560, 1800],
      [330, 2200],
    ],
    seconds: 0.5,
  },
  {
    vowels: [
      [350, 780],
      [330, 720],
      [340, 760],
    ],
    seconds: 0.8,
  },
  {
    vowels: [
      [760, 1250],
      [720, 1150],
      [480, 900],
    ],
    seconds: 0.7,
  },
] as const;

/** People who cheer in a bend, each of whom shouts something else. */
export function cheer(name: string, voices: number): Sound {
  const draw = chance(name);
  const out = [new Float32Array(samplesOf(5)), new Float32Array(samplesOf(5))] as const;
  people(2 * voices, draw).forEach((person, i) => {
    const one = new Float32Array(out[0].length);
    const isHigh = draw() < 0.5;
    const [base, size] = isHigh
      ? [draw.between(290, 520), draw.between(1.1, 1.3)]
      : [draw.between(150, 330), draw.between(0.92, 1.06)];
    const rough = draw.between(0.3, 0.9);
    // A few see the rider first, and the others join in.
    for (let at = 0.05 + 1.1 * draw() ** 0.7; at < 3.9; at += draw.between(0.3, 1.4)) {
      const { vowels, seconds } = draw.pick(shouts);
      const lasts = Math.min(4.8 - at, seconds * draw.between(0.35, 1.2));
      const hz = base * draw.between(0.9, 1.25);
      utter(
        one,
        {
          at,
          seconds: lasts,
          hz: through(...[0.8, 1.12, 1.1, 0.95, 0.72].map((share) => hz * share * draw.between(0.88, 1.12))),
          level: swell(draw.between(0.08, 0.25), 0.45),
          rough,
          breath: 0.9,
          gain: Math.min(1, (4.6 - at) / 2.2),
          hollows: [
            { hz: through(...vowels.map(([low]) => low * size)), q: 3.5, gain: 1.2 },
            { hz: through(...vowels.map(([, high]) => high * size)), q: 5, gain: 1.1 },
            { hz: () => 2900 * size, q: 4, gain: 0.8 },
          ],
        },
        draw,
      );
      at += lasts;
    }
    if (i % 2 === 0) claps(one, draw, draw.between(0.1, 1.4), draw.between(3.2, 4.95), draw.between(1, 2.2));
    place(out, one, person);
  });
  for (let fingers = 0; fingers < 3; fingers++) {
    const one = new Float32Array(out[0].length);
    const at = draw.between(0.3, 2.8);
    whistle(one, draw, { at, seconds: 0.28, hz: [1500, 2900, 2700], gain: 0.35, reed: 0.02 });
    whistle(one, draw, { at: at + 0.3, seconds: 0.5, hz: [2500, 3050, 2100, 1500], gain: 0.4, reed: 0.02 });
    place(out, one, { pan: draw.between(-0.9, 0.9), distance: draw.between(1.5, 3) });
  }
  // Gets loud as the rider comes near, and fades as the crowd stays behind.
  for (const side of out)
    side.forEach((x, i) => {
      side[i] = x * smoothUnit(i / samplesOf(1.1)) ** 0.7 * smoothUnit((side.length - i) / samplesOf(2.2));
    });
  return inTheStreet(out, draw);
}
