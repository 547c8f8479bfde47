import { readFileSync } from "node:fs";
import { Resonator } from "../../../src/audio/synth/resonator";
import { chance, type Chance } from "../kit/chance";
import { sampleRate } from "../kit/ogg";
import { lowCut, softened, surrounded } from "../sound/air";
import { samplesOf, type Sound } from "../sound/finished";
import { swell, through, utter, type Utterance } from "../sound/throat";

type Add = (call: Utterance) => void;

const called = (
  name: string,
  seconds: number,
  call: (add: Add, draw: Chance) => void,
  { softHz = 7000, lowHz = 320, echo = 0.3 } = {},
): Sound => {
  const draw = chance(name);
  const out = new Float32Array(samplesOf(seconds));
  call((utterance) => {
    const one = new Float32Array(out.length);
    utter(one, utterance, draw);
    // `utter` continues at the start what passes the end, as loops need it: here that part is left out.
    const from = Math.max(0, samplesOf(utterance.at));
    for (let i = from; i < out.length; i++) out[i] += one[i];
  }, draw);
  // Small bodies give no low tones.
  const small = lowCut(lowCut(out, lowHz), lowHz);
  return [surrounded(softened(small, softHz), draw, { seconds: 0.55, gain: echo, hz: 3600 })];
};

/** A throat that trembles, 0 to 1: no two of its waves last equally long. */
function quaver(draw: Chance, rateHz: number, seconds: number, uneven = 0.75): (share: number) => number {
  let turn = draw();
  const turns = Array.from({ length: 26 }, (_, i) =>
    i === 0 ? turn : (turn += ((rateHz * seconds) / 24) * draw.between(1 - uneven, 1 + uneven)),
  );
  return (share) => {
    const i = Math.floor(share * 24);
    return 0.5 + 0.5 * Math.sin(2 * Math.PI * (turns[i] + (turns[i + 1] - turns[i]) * (share * 24 - i)));
  };
}

/** A curve through shares of a pitch, each of which is hit only roughly. */
const about = (draw: Chance, hz: number, ...shares: readonly number[]) =>
  through(...shares.map((share) => hz * share * draw.between(0.94, 1.06)));

/** A single bleat: it scrapes, shakes through a narrow mouth that opens only once, and hums through the nose. */
export const sheep = (name: string, seconds: number, hz: number): Sound =>
  called(
    name,
    seconds,
    (add, draw) => {
      const lasts = seconds * 0.9;
      const [shape, shake, pitch] = [
        swell(0.08, 0.5),
        quaver(draw, draw.between(8.2, 9.2), lasts, 0.35),
        about(draw, hz, 1, 1.03, 1, 0.96, 0.9),
      ];
      const size = draw.between(0.93, 1.08);
      add({
        at: 0.012,
        seconds: lasts,
        hz: (share) => pitch(share) * (0.93 + 0.1 * shake(share)),
        level: (share) => shape(share) * (0.25 + 0.75 * shake(share)),
        rough: draw.between(0.5, 0.7),
        breath: 0.7,
        hollows: [
          { hz: about(draw, size, 520, 680, 700, 640, 520), q: 4, gain: 0.5 },
          { hz: about(draw, size, 1400, 1750, 1800, 1700, 1450), q: 6, gain: 1.3 },
          { hz: about(draw, size, 2350, 2520, 2420), q: 7, gain: 1.5 },
          { hz: about(draw, size, 3700, 3850, 3700), q: 6, gain: 0.6 },
        ],
      });
      // The vocal folds scrape before they swing.
      add({
        at: 0.004,
        seconds: 0.13,
        hz: () => 0.5 * hz,
        level: swell(0.15, 0.7),
        rough: 1,
        breath: 1.2,
        gain: 0.3,
        hollows: [
          { hz: () => 700 * size, q: 2, gain: 0.7 },
          { hz: () => 1550 * size, q: 3, gain: 1 },
          { hz: () => 2700 * size, q: 3, gain: 0.8 },
        ],
      });
    },
    { lowHz: 750 },
  );

/** Each wave of its voice is a small cry of its own. */
export const goat = (name: string, seconds: number, hz: number): Sound =>
  called(name, seconds, (add, draw) => {
    const lasts = seconds * 0.84;
    const [shape, shake, pitch] = [
      swell(0.2, 0.4),
      quaver(draw, draw.between(7.5, 9.5), lasts),
      about(draw, hz, 0.8, 1.06, 1.1, 1, 0.8),
    ];
    add({
      at: 0.015,
      seconds: lasts,
      hz: (share) => pitch(share) * (0.86 + 0.24 * shake(share)),
      level: (share) => shape(share) * (0.03 + 0.97 * shake(share) ** 1.6),
      rough: 0.25,
      breath: 0.35,
      hollows: [
        { hz: (share) => 640 + 380 * shake(share), q: 4, gain: 1 },
        { hz: about(draw, 1, 1600, 2050, 2150, 1800), q: 5, gain: 1.1 },
        { hz: about(draw, 1, 2900, 3300, 3100), q: 6, gain: 0.7 },
      ],
    });
  });

/** Two barks and, after a look around, a third: each is half voice, half cough. */
export const dog = (name: string): Sound =>
  called(
    name,
    1.97,
    (add, draw) => {
      for (const [at, lasts, strength, high] of [
        [0.03, 0.13, 0.75, 0.92],
        [0.36, 0.2, 1, 1.06],
        [1.27, 0.16, 0.85, 0.98],
      ]) {
        const hz = 400 * high;
        const body = {
          at,
          seconds: lasts,
          level: (share: number) => strength * Math.min(1, share / 0.09) * (1 - share) ** 0.9,
        };
        add({
          ...body,
          hz: about(draw, hz, 0.62, 1.22, 1.34, 1.05, 0.55),
          rough: draw.between(0.4, 0.8),
          breath: 0.9,
          hollows: [
            { hz: about(draw, high, 420, 860, 780, 430), q: 2.6, gain: 1.3 },
            { hz: about(draw, high, 950, 1650, 1400, 1000), q: 3.5, gain: 1 },
            { hz: about(draw, 1, 2300, 2800, 2500), q: 3, gain: 0.45 },
          ],
        });
        // The chest pushes, and the jaw shuts.
        add({
          ...body,
          at: at + 0.012,
          hz: () => 61,
          rough: 1,
          breath: 1,
          gain: 0.4,
          hollows: [
            { hz: () => 330, q: 1.2, gain: 1 },
            { hz: () => 1300, q: 1, gain: 0.5 },
          ],
        });
      }
    },
    { softHz: 5200, lowHz: 200, echo: 0.38 },
  );

/** Climbs at once, holds, shakes more and more while it tumbles down, and breathes out through the nose. */
export const horse = (name: string): Sound =>
  called(
    name,
    1.34,
    (add, draw) => {
      const lasts = 0.94;
      const shake = quaver(draw, 11.5, lasts);
      const [pitch, shape] = [through(760, 1650, 1980, 1900, 1930, 1480, 1090, 640), swell(0.07, 0.3)];
      const depth = (share: number) => 0.02 + 0.2 * share ** 1.5;
      add({
        at: 0.02,
        seconds: lasts,
        hz: (share) => pitch(share) * (1 + depth(share) * (shake(share) - 0.5)),
        level: (share) => shape(share) * (1 - (0.15 + 0.8 * share) * (1 - shake(share))),
        rough: 0.3,
        breath: 0.9,
        hollows: [
          { hz: () => 1700, q: 2, gain: 1 },
          { hz: about(draw, 1, 2400, 2900, 2500), q: 3, gain: 1 },
          { hz: () => 4100, q: 4, gain: 0.4 },
        ],
      });
      // A second, lower voice under the first.
      add({
        at: 0.12,
        seconds: 0.8,
        hz: (share) => 0.37 * pitch(0.1 + 0.85 * share) * (1 + depth(share) * (shake(share) - 0.5)),
        level: (share) => swell(0.3, 0.4)(share) * shake(share),
        rough: 0.5,
        breath: 0.5,
        gain: 0.45,
        hollows: [
          { hz: () => 620, q: 2, gain: 1 },
          { hz: () => 1500, q: 2, gain: 0.8 },
        ],
      });
      add({
        at: 0.95,
        seconds: 0.34,
        hz: () => 27,
        level: swell(0.12, 0.7),
        rough: 1,
        breath: 1.6,
        gain: 0.6,
        hollows: [
          { hz: () => 480, q: 1.1, gain: 1 },
          { hz: () => 1500, q: 1, gain: 0.9 },
          { hz: () => 3300, q: 1.2, gain: 0.4 },
        ],
      });
    },
    { softHz: 6500, lowHz: 300 },
  );

/** Cries of a gull: each breaks upwards somewhere else, and one in three is hoarse. */
export const gull = (
  name: string,
  seconds: number,
  cries: readonly (readonly [at: number, seconds: number, hz: number])[],
): Sound =>
  called(
    name,
    seconds,
    (add, draw) => {
      for (const [at, lasts, hz] of cries) {
        const [breaks, falls] = [draw.between(0.1, 0.3), draw.between(0.18, 0.4)];
        const [low, lean] = [draw.between(0.58, 0.74), about(draw, 1, 1.12, 1.2, 1.1, 1.02)];
        const isHoarse = draw() < 0.35;
        const pitch = (share: number) => {
          const up = through(0, 1)(Math.min(1, share / breaks) ** 2);
          return hz * (low + (lean(share) - low) * up) * (1 - (falls * Math.max(0, share - 0.55) ** 1.5) / 0.3);
        };
        const body = { at: at + draw.between(0, 0.03), seconds: lasts * draw.between(0.86, 1), hz: pitch };
        add({
          ...body,
          level: swell(draw.between(0.07, 0.2), draw.between(0.25, 0.45)),
          rough: isHoarse ? 0.75 : draw.between(0.12, 0.3),
          breath: isHoarse ? 0.8 : 0.35,
          gain: draw.between(0.6, 1),
          hollows: [
            { hz: about(draw, 1, 1150, 1950, 2100, 1500), q: 2.4, gain: 1.2 },
            { hz: about(draw, 1, 2500, 3400, 2900), q: 3.5, gain: 1 },
            { hz: () => 5200, q: 4, gain: 0.4 },
          ],
        });
      }
    },
    { softHz: 7500, lowHz: 600, echo: 0.35 },
  );

/** A bag that fills and rattles: knocks one could nearly count, faster and louder until the air is out. */
export const frog = (
  name: string,
  seconds: number,
  croaks: readonly (readonly [at: number, seconds: number])[],
  hz: number,
): Sound =>
  called(
    name,
    seconds,
    (add, draw) => {
      for (const [at, lasts] of croaks) {
        const knocks = quaver(draw, draw.between(24, 31), lasts);
        const [shape, pace] = [through(0, 0.35, 0.6, 0.9, 1, 0.15), draw.between(92, 125)];
        const strength = draw.between(0.6, 1);
        add({
          at,
          seconds: lasts * draw.between(0.85, 1),
          hz: about(draw, pace, 0.8, 1, 1.15, 1.1),
          level: (share) => strength * shape(share) * knocks(share) ** 3,
          rough: 0.35,
          breath: 0.3,
          hollows: [
            { hz: about(draw, hz, 0.8, 1, 1.08, 1), q: 5, gain: 0.8 },
            { hz: about(draw, hz, 2, 2.35, 2.5, 2.3), q: 6, gain: 1.2 },
            { hz: about(draw, hz, 3.5, 3.9), q: 6, gain: 0.4 },
          ],
        });
      }
    },
    { softHz: 6000, lowHz: 700, echo: 0.25 },
  );

let crowCall: Float32Array | undefined;

/**
 * A recorded crow, which calls again and again: higher or lower, cut short or drawn out, with its beak wide open or
 * nearly shut.
 */
export function crow(
  name: string,
  seconds: number,
  calls: readonly (readonly [at: number, rate: number, gain: number])[],
): Sound {
  if (!crowCall) {
    const file = readFileSync("tools/assets/voices/recordings/crow.wav");
    const data = file.subarray(file.indexOf("data", 0, "latin1") + 8);
    crowCall = Float32Array.from({ length: Math.floor(data.length / 2) }, (_, i) => data.readInt16LE(2 * i) / 32_768);
  }
  const one = crowCall;
  const draw = chance(name);
  const out = new Float32Array(samplesOf(seconds));
  for (const [at, rate, gain] of calls) {
    const caw = new Float32Array(out.length);
    const start = samplesOf(at);
    const bend = through(...[0, 0, 0, 0].map(() => draw.between(0.9, 1.1)));
    const [from, until, attack] = [draw.between(0, 0.08), draw.between(0.62, 1), draw.between(0.02, 0.12)];
    for (let i = 0, place = from * one.length; start + i < out.length && place < until * one.length - 1; i++) {
      const share = (place / one.length - from) / (until - from);
      const k = Math.floor(place);
      caw[start + i] =
        (one[k] + (one[k + 1] - one[k]) * (place - k)) * gain * Math.min(1, share / attack, (1 - share) / 0.2);
      place += rate * bend(share);
    }
    const beak = new Resonator(draw.between(950, 2100), 3, sampleRate);
    const open = draw.between(0.3, 1.4);
    softened(caw, draw.between(3200, 9000)).forEach((x, i) => {
      out[i] += x + open * beak.step(x);
    });
  }
  return [surrounded(softened(out, 6500), draw, { seconds: 0.6, gain: 0.3, hz: 3000 })];
}
