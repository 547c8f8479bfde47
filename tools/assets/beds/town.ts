import { smoothUnit } from "../../../src/core/easing";
import { chance, type Chance } from "../kit/chance";
import { sampleRate } from "../kit/ogg";
import { samplesOf, type Sound } from "../sound/finished";
import { surrounded } from "../sound/air";
import { strike } from "../sound/struck";
import { swell, through, utter } from "../sound/throat";
import { bigBell } from "../signals/bells";
import { inHall } from "../music/hall";
import { Track } from "../music/track";
import { addTo, band, below, noise, wandering, type Loop } from "./loops";

/** Streets behind the houses: tyres and engines that never come near. */
export function city(): Sound {
  const length = samplesOf(32);
  const cars = Array.from({ length: 15 }, (_, i) => {
    const draw = chance(`car ${i}`);
    return {
      start: draw() * length,
      lasts: draw.between(6, 12) * sampleRate,
      gain: draw.between(0.2, 1),
      from: draw.between(-0.9, 0.9),
      to: draw.between(-0.9, 0.9),
    };
  });
  const yard = backyards(length);
  return [0, 1].map((side) => {
    const draw = chance(`city ${side}`);
    const out = new Float32Array(length);
    const traffic = wandering(length, draw, [1, 8]);
    addTo(out, below(noise(length, draw), 130), (i) => 0.9 * (0.4 + 0.6 * traffic(i)));
    addTo(out, band(noise(length, draw), 420, 0.4), (i) => 0.1 * (0.4 + 0.6 * traffic(i)));
    const [tyres, engines, hiss] = [
      band(noise(length, draw), 950, 0.6),
      band(noise(length, draw), 210, 0.8),
      band(noise(length, draw), 2900, 0.5),
    ];
    for (const { start, lasts, gain, from, to } of cars) {
      for (let i = 0; i < lasts; i++) {
        const share = i / lasts;
        const place = Math.floor((start + i) % length);
        const pan = from + (to - from) * share;
        const level =
          gain * smoothUnit(2 * Math.min(share, 1 - share)) ** 2 * Math.sqrt(0.5 + (side ? 0.45 : -0.45) * pan);
        out[place] += (tyres[place] * 0.24 + engines[place] * 0.3 + hiss[place] * 0.2 * level) * level;
      }
    }
    addTo(out, yard[side], 0.2);
    return out;
  }) as unknown as Sound;
}

/** Doors, crates and shutters somewhere in the backyards, so soft that they only tell how large the town is. */
function backyards(length: number): readonly Loop[] {
  const draw = chance("backyards");
  const sides = [new Float32Array(length), new Float32Array(length)];
  for (let thing = 0; thing < 34; thing++) {
    const [low, hard, start, pan] = [
      draw.between(140, 520),
      draw.between(0.0005, 0.003),
      Math.floor(draw() * length),
      draw.between(-0.9, 0.9),
    ];
    const one = new Float32Array(samplesOf(1.6));
    const modes = [1, 1.7, 2.6, 4.3].map((ratio, k) => ({
      hz: low * ratio * draw.between(0.9, 1.1),
      gain: 1 / (1 + k),
      seconds: draw.between(0.05, 0.2),
    }));
    for (
      let at = 0.01, knocks = Math.round(draw.between(0.6, 3.4));
      knocks > 0;
      knocks--, at += draw.between(0.09, 0.4)
    ) {
      strike(one, modes, draw, { at, strength: draw.between(0.1, 1), contactS: hard });
    }
    const far = surrounded(one, draw, { seconds: 1.1, gain: 1.2, hz: 1700 });
    far.forEach((x, i) => {
      sides.forEach((side, s) => {
        side[(start + i) % length] += x * Math.sqrt(0.5 + (s ? 0.45 : -0.45) * pan);
      });
    });
  }
  return sides;
}

const vowels = [
  [320, 800],
  [300, 2200],
  [700, 1150],
  [480, 1850],
  [500, 950],
  [560, 1500],
] as const;

/** One guest who talks for a while and then listens. Nobody understands a word. */
function talk(out: Loop, draw: Chance, gain: number): void {
  const isHigh = draw() < 0.45;
  const [voiceHz, size] = isHigh ? [draw.between(185, 240), 1.16] : [draw.between(95, 140), 1];
  const loopS = out.length / sampleRate;
  for (let at = draw.between(0, 3); at < loopS; at += draw.between(1, 4)) {
    const lively = draw.between(0.85, 1.25);
    for (let syllables = Math.round(draw.between(4, 13)); syllables > 0; syllables--) {
      const seconds = draw.between(0.11, 0.26);
      const [from, to] = [draw.pick(vowels), draw.pick(vowels)];
      const pitch = voiceHz * lively * draw.between(0.88, 1.18);
      utter(
        out,
        {
          at,
          seconds,
          gain: gain * draw.between(0.6, 1),
          hz: through(pitch, pitch * draw.between(0.86, 1.1)),
          level: swell(0.2, 0.35),
          breath: 0.25,
          rough: 0.05,
          hollows: [
            { hz: through(from[0] * size, to[0] * size), q: 6, gain: 1.4 },
            { hz: through(from[1] * size, to[1] * size), q: 10, gain: 0.9 },
            { hz: () => 2700 * size, q: 12, gain: 0.4 },
          ],
        },
        draw,
      );
      at += seconds * draw.between(0.85, 1.1);
    }
  }
}

/** Thirty people in a low room, and glasses on wood. */
export function pub(): Sound {
  const length = samplesOf(18);
  const draw = chance("pub");
  const room = new Track(length);
  const dry = new Track(length);
  for (let guest = 0; guest < 30; guest++) {
    const voice = new Float32Array(length);
    const distance = guest < 5 ? 1 : draw.between(1.8, 5);
    talk(voice, draw, 1 / distance);
    const pan = draw.between(-0.9, 0.9);
    dry.add(0, distance > 1 ? below(voice, 3400) : voice, 0.8 / distance ** 0.5, pan);
    room.add(0, voice, 0.7, pan);
  }
  for (let glass = 0; glass < 11; glass++) {
    const ping = new Float32Array(samplesOf(0.5));
    const hz = draw.between(1500, 2600);
    const tones = [
      [1, 1, 0.16],
      [2.4, 0.6, 0.12],
      [4.1, 0.3, 0.07],
    ].map(([ratio, gain, seconds]) => ({ hz: hz * ratio, gain, seconds }));
    strike(ping, tones, draw, { strength: draw.between(0.02, 0.09) });
    const [at, pan] = [draw() * length, draw.between(-0.9, 0.9)];
    dry.add(at, ping, 1, pan);
    room.add(at, ping, 1.5, pan);
  }
  dry.mix(inHall(room, 0.9), 0.7);
  return dry.channels;
}

/** A town rings in the evening, beyond the fields. */
export function bells(): Sound {
  const length = samplesOf(28);
  const draw = chance("far bells");
  const out = new Float32Array(length);
  [
    [196, 2.55],
    [247, 2.15],
    [294, 1.85],
  ].forEach(([hz, everyS], bell) => {
    const [one] = bigBell(hz, 8, `far bell ${bell}`);
    const strokes = Math.round(28 / everyS);
    for (let stroke = 0; stroke < strokes; stroke++) {
      const start = Math.round(((stroke + 0.3 * bell + draw.between(-0.015, 0.015)) / strokes) * length);
      const gain = draw.between(0.75, 1);
      for (let i = 0; i < one.length; i++) out[(((start + i) % length) + length) % length] += one[i] * gain;
    }
  });
  return [below(out, 1900)];
}
