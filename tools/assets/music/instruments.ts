import { midiToHz } from "../../../src/audio/synth/notes";
import { smoothUnit } from "../../../src/core/easing";
import { chance } from "../kit/chance";
import { sampleRate } from "../kit/ogg";
import { samplesOf } from "../sound/finished";

/** Notes are numbered as on a keyboard: 60 is the middle C. */
type Instrument = (note: number, seconds: number, seed: string) => Float32Array;

/**
 * Guitar with nylon strings. A string is a loop of samples: its pull runs round and round, and gets softer each time.
 */
export const guitar: Instrument = (note, seconds, seed) => {
  const draw = chance(seed);
  // Length of the string's loop in samples. The averaging below adds half a sample.
  const period = sampleRate / midiToHz(note) - 0.5;
  const size = Math.floor(period);
  const part = 1 - (period - size);
  // Where the string is pulled aside, as a share of its length: near the sound hole. The pull has a little of the
  // fingertip's noise.
  const pulledAt = draw.between(0.2, 0.26);
  const pull = Float32Array.from({ length: size + 1 }, (_, i) => {
    const place = i / (size + 1);
    return (place < pulledAt ? place / pulledAt : (1 - place) / (1 - pulledAt)) - 0.5 + draw.between(-0.06, 0.06);
  });
  const middle = pull.reduce((sum, value) => sum + value, 0) / pull.length;
  const string = pull.map((value) => value - middle);
  const out = new Float32Array(samplesOf(seconds));
  const loss = 0.5 ** (1 / (midiToHz(note) * (0.75 - 0.006 * (note - 50))));
  let last = 0;
  for (let i = 0, at = 0; i < out.length; i++) {
    const next = at === size ? 0 : at + 1;
    const value = string[at] * (1 - part) + string[next] * part;
    string[at] = loss * 0.5 * (value + last);
    last = value;
    at = next;
    out[i] = value * Math.min(1, i / 90) * smoothUnit((out.length - i) / samplesOf(0.4));
  }
  return out;
};

/** Electric piano: struck tines, warm and a little hollow. `seconds` is how long the key is held. */
export const tines: Instrument = (note, seconds) => {
  const out = new Float32Array(samplesOf(seconds + 1.6));
  const step = (2 * Math.PI * midiToHz(note)) / sampleRate;
  const held = samplesOf(seconds);
  for (let i = 0; i < out.length; i++) {
    const time = i / sampleRate;
    const colour = 1.1 * Math.exp(-time * 3.2) + 0.16;
    const fading = Math.exp(-time * 0.75) * (i < held ? 1 : Math.exp((-(i - held) / sampleRate) * 3.2));
    const ping = 0.06 * Math.exp(-time * 16) * Math.sin(step * 7.02 * i);
    out[i] =
      (Math.sin(step * i + colour * Math.sin(step * i)) + ping) *
      fading *
      Math.min(1, i / 130) *
      smoothUnit((out.length - i) / samplesOf(0.3));
  }
  return out;
};

const tableSize = 2048;
/** Returns one wave of a mellow string sound: the higher the note, the fewer overtones. */
function stringTable(note: number): Float32Array {
  const overtones = Math.min(14, Math.floor(3800 / midiToHz(note)));
  return Float32Array.from({ length: tableSize + 1 }, (_, i) => {
    let sum = 0;
    for (let k = 1; k <= overtones; k++) sum += Math.sin((2 * Math.PI * k * i) / tableSize + k * k) / k ** 1.75;
    return sum;
  });
}

/** Many strings that swell and fade; three players for each note, never quite in tune with each other. */
export const strings: Instrument = (note, seconds, seed) => {
  const draw = chance(seed);
  const table = stringTable(note);
  const [swell, fade] = [1.5, 2.4];
  const out = new Float32Array(samplesOf(seconds + fade));
  for (const cents of [-6, 0.5, 7]) {
    const step = (midiToHz(note + cents / 100) / sampleRate) * tableSize;
    const [tremble, phase] = [draw.between(0.13, 0.31), draw.between(0, 6)];
    let place = draw() * tableSize;
    let strength = 0;
    for (let i = 0; i < out.length; i++) {
      // Loudness changes slowly, so it is worked out only a thousand times a second.
      if (i % 44 === 0) {
        const time = i / sampleRate;
        strength =
          ((0.8 + 0.2 * Math.sin(2 * Math.PI * tremble * time + phase)) *
            smoothUnit(time / swell) *
            smoothUnit((seconds + fade - time) / fade)) /
          3;
      }
      const at = Math.floor(place);
      out[i] += (table[at] + (table[at + 1] - table[at]) * (place - at)) * strength;
      place += step;
      if (place >= tableSize) place -= tableSize;
    }
  }
  return out;
};

/** A round bass that one feels more than hears. */
export const bass: Instrument = (note, seconds) => {
  const out = new Float32Array(samplesOf(seconds + 0.5));
  const step = (2 * Math.PI * midiToHz(note)) / sampleRate;
  for (let i = 0; i < out.length; i++) {
    const time = i / sampleRate;
    const tone =
      Math.sin(step * i) +
      0.34 * Math.sin(2 * step * i) * Math.exp(-time * 1.4) +
      0.12 * Math.sin(3 * step * i) * Math.exp(-time * 3);
    out[i] = tone * smoothUnit(time / 0.03) * Math.exp(-time * 0.28) * smoothUnit((seconds + 0.5 - time) / 0.5);
  }
  return out;
};

/** One tick of a freewheel: a tiny knock on metal. */
export function tick(seed: string): Float32Array {
  const draw = chance(seed);
  const ring = (2 * Math.PI * draw.between(3900, 4700)) / sampleRate;
  const out = new Float32Array(samplesOf(0.045));
  let soft = 0;
  for (let i = 0; i < out.length; i++) {
    const time = i / sampleRate;
    soft += 0.5 * (draw.between(-1, 1) - soft);
    const noise = 0.55 * soft * Math.exp(-time * 420);
    const tone =
      0.4 * Math.sin(ring * i) * Math.exp(-time * 210) + 0.3 * Math.sin(ring * 0.37 * i) * Math.exp(-time * 150);
    out[i] = Math.min(1, i / 12) * (noise + tone);
  }
  return out;
}
