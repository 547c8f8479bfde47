import { smoothUnit } from "../../../src/core/easing";
import { chance, type Chance } from "../kit/chance";
import { sampleRate } from "../kit/ogg";
import { samplesOf, type Sound } from "../sound/finished";
import { lowCut, softened, surrounded } from "../sound/air";

const soundMs = 343;
const stepM = 7;

/** One branch of a flash: when it is heard first, how near it comes, and how long it is. */
interface Branch {
  atS: number;
  nearM: number;
  lengthM: number;
  gain: number;
}
interface Band {
  hz: number;
  sides: readonly [Float32Array, Float32Array];
}

interface Thunder {
  branches: readonly Branch[];
  /** Seconds in which it gets loud, as if there were hills in between. */
  risesS: number;
  seconds: number;
}

/**
 * All pieces of a flash sound at the same moment, but are heard one after the other, as they are at different
 * distances: this makes the rumble.
 */
export function thunder({ branches, risesS, seconds }: Thunder, name: string): Sound {
  const draw = chance(name);
  const length = samplesOf(seconds);
  // The farther a piece, the fewer high tones are left: pieces are gathered by distance, and each group is softened as
  // one.
  const bands = [3400, 1300, 620, 330, 190].map((hz) => ({
    hz,
    sides: [new Float32Array(length), new Float32Array(length)] as const,
  }));
  for (const branch of branches) addBranch(bands, branch, draw);
  const sides = [0, 1].map((side) => {
    const out = new Float32Array(length);
    for (const { hz, sides: both } of bands)
      softened(both[side], hz).forEach((x, i) => {
        out[i] += x * Math.sqrt(1000 / hz);
      });
    // Echoes from hills, ever later, deeper and softer.
    const heard = surrounded(lowCut(out, 28), draw, { seconds: 2.2, gain: 0.7, hz: 1500 });
    const deep = [420, 260, 170].map((hz) => softened(out, hz));
    for (let echo = 0, laterS = 0.5; laterS < seconds; echo++, laterS += draw.between(0.25, 0.75)) {
      const later = samplesOf(laterS + 0.13 * side);
      const gain = 0.34 * Math.exp(-laterS / 4.2) * draw.between(0.6, 1.1);
      const soft = deep[Math.min(2, Math.floor(laterS / 2.5))];
      for (let i = later; i < length; i++) heard[i] += soft[i - later] * gain * (echo % 2 ? 1 : -1);
    }
    const fade = samplesOf(2.5);
    return heard.map(
      (x, i) => x * Math.min(1, (length - i) / fade) * smoothUnit((i / sampleRate + 0.01) / (risesS + 0.01)),
    );
  });
  return [sides[0], sides[1]];
}

function addBranch(bands: readonly Band[], { atS: fromS, nearM, lengthM, gain: strength }: Branch, draw: Chance): void {
  const flash = { x: nearM, y: 0, z: 0 };
  let [headX, headY, headZ] = [0.1, 1, 0];
  const pieces = Math.round(lengthM / stepM);
  for (let piece = 0; piece < pieces; piece++) {
    // The flash runs upwards first, then along below the cloud, with many a turn.
    const isInCloud = flash.y > 1400;
    if (draw() < 0.16)
      [headX, headY, headZ] = [
        draw.between(-0.9, 1.1),
        isInCloud ? draw.between(-0.25, 0.2) : draw.between(0.5, 1.3),
        draw.between(-1, 1),
      ];
    const norm = Math.hypot(headX, headY, headZ) || 1;
    const goesM = stepM * draw.between(0.4, 1.6);
    flash.x += (headX / norm) * goesM;
    flash.y += (headY / norm) * goesM;
    flash.z += (headZ / norm) * goesM;
    const distanceM = Math.hypot(flash.x, flash.y, flash.z);
    // Sound from far away arrives on many paths of slightly different length, which spreads it in time.
    const atS =
      fromS +
      Math.max(0, distanceM - nearM) / soundMs +
      0.02 +
      (draw() ** 2 * distanceM) / 9000 +
      (draw() * Math.max(0, nearM - 450)) / 700;
    // A piece that lies across the view is heard as one blow, one that points at the listener as a long one.
    const across = 1 - 0.85 * Math.abs((headX * flash.x + headY * flash.y + headZ * flash.z) / (norm * distanceM));
    const gain = ((strength * across * nearM) / distanceM) * draw.between(0.3, 1) * (draw() < 0.04 ? 3 : 1);
    const place = Math.min(bands.length - 1.001, distanceM / 650);
    const pan = Math.max(-1, Math.min(1, flash.z / 1500));
    for (const [band, share] of [
      [Math.floor(place), 1 - (place % 1)],
      [Math.floor(place) + 1, place % 1],
    ]) {
      addShock(bands[band].sides[0], atS, share * gain * Math.sqrt(0.5 - 0.4 * pan), across);
      addShock(bands[band].sides[1], atS, share * gain * Math.sqrt(0.5 + 0.4 * pan), across);
    }
  }
}

/** Adds a shock wave: the pressure jumps up, then falls below the normal one. */
function addShock(out: Float32Array, atS: number, gain: number, across: number): void {
  const start = Math.round(atS * sampleRate);
  const length = Math.round((0.004 + 0.012 * (1 - across)) * sampleRate);
  for (let i = 0; i < length && start + i < out.length; i++) out[start + i] += gain * (1 - (2 * i) / length);
}
