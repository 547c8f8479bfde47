import { chance, type Chance } from "../kit/chance";
import { sampleRate } from "../kit/ogg";
import { samplesOf, type Sound } from "../sound/finished";
import { addTo, band, below, noise, type Loop } from "./loops";

/** A cricket draws its wing three or four times, rests, and again: each at its own pitch, place and pace. */
function cricket(out: Loop, draw: Chance, gain: number): void {
  const hz = draw.between(3900, 5100);
  const chirps = Math.round(out.length / sampleRate * draw.between(1.3, 2.9));
  const strokes = Math.round(draw.between(3, 4.4));
  const strokeS = draw.between(0.03, 0.041);
  const offset = draw();
  for (let chirp = 0; chirp < chirps; chirp++) {
    if (draw() < 0.06) continue;
    const startS = (chirp + offset + draw.between(-0.06, 0.06)) / chirps * out.length / sampleRate;
    for (let stroke = 0; stroke < strokes; stroke++) {
      const start = Math.round((startS + stroke * strokeS) * sampleRate);
      const length = Math.round(0.62 * strokeS * sampleRate);
      const size = gain * (0.55 + 0.45 * stroke / strokes) * draw.between(0.85, 1);
      let phase = 0;
      for (let i = 0; i < length; i++) {
        const share = i / length;
        phase += 2 * Math.PI * hz * (1.02 - 0.045 * share) / sampleRate;
        const to = ((start + i) % out.length + out.length) % out.length;
        out[to] += (Math.sin(phase) + 0.06 * Math.sin(2 * phase)) * size * Math.sin(Math.PI * share) ** 0.7;
      }
    }
  }
}

export function night(): Sound {
  const length = samplesOf(10.5);
  const draw = chance("night");
  const out = new Float32Array(length);
  // Three one could walk to, and a meadow full of them.
  for (const gain of [0.3, 0.2, 0.13]) cricket(out, draw, gain);
  const far = new Float32Array(length);
  for (let i = 0; i < 26; i++) cricket(far, draw, 0.05 * draw.between(0.3, 1));
  addTo(out, below(far, 4200), 1);
  const air = noise(length, draw);
  addTo(out, below(air, 260), 0.16);
  addTo(out, band(air, 5200, 1.2), 0.006);
  return [out];
}

/** Drums of skin that click a hundred times a second. One begins, others join, and all fall silent at their own time. */
export function cicadas(): Sound {
  const length = samplesOf(24);
  const draw = chance("cicadas");
  const out = new Float32Array(length);
  for (let animal = 0; animal < 9; animal++) {
    const tone = band(noise(length, draw), draw.between(4600, 7200), 3.5);
    const clicksHz = draw.between(88, 134);
    const gain = animal < 2 ? 1 : draw.between(0.12, 0.45);
    const songs = Math.round(draw.between(2, 4.4));
    const offset = draw();
    for (let song = 0; song < songs; song++) {
      const start = Math.round((song + offset + draw.between(-0.12, 0.12)) / songs * length);
      const lasts = Math.round(draw.between(3.6, 7) * sampleRate);
      for (let i = 0; i < lasts; i++) {
        const t = i / sampleRate;
        const click = (t * clicksHz * (1 + 0.02 * Math.sin(t * 3))) % 1;
        // It winds itself up, and runs down at the end.
        const force = Math.min(1, t / 1.6) ** 1.5 * Math.min(1, (lasts - i) / sampleRate / 1.1) * (0.82 + 0.18 * Math.sin(t * 9 + animal));
        const to = ((start + i) % length + length) % length;
        out[to] += tone[to] * gain * force * Math.exp(-6 * click);
      }
    }
  }
  addTo(out, below(noise(length, draw), 300), 0.05);
  return [out];
}
