import type { Steps } from "../../../core/steps";
import { clamp } from "../../../core/numbers";
import { roadHalfWidthM } from "../../routes/roadProfile";
import { acrossM, alongM, type RoadImage, roadImageLengthM, roadImageWidth, rowStart } from "./roadImage";
import { tileNoise } from "../../files/bakes/tileNoise";

interface Patch {
  /** Both edges, in metres from the road's middle. */
  from: number;
  to: number;
  length: number;
}

/** Adds mended places: younger ones are dark, older ones pale. Random numbers are drawn in a fixed order. */
export function* addPatches(image: RoadImage, random: () => number, seed: number): Steps {
  for (let i = 0; i < 11; i++) {
    const { from, to, length } = drawPatch(random);
    const start = random() * roadImageLengthM;
    const isFresh = random() < 0.6;
    const tone = isFresh ? 0.28 + random() * 0.08 : 0.58 + random() * 0.06;
    fill(
      image,
      { from: Math.max(-roadHalfWidthM, from), to: Math.min(roadHalfWidthM, to), length },
      start,
      isFresh,
      tone,
      seed,
    );
    if (i === 3 || i === 7) yield;
  }
  yield;
}

function drawPatch(random: () => number): Patch {
  const kind = random();
  if (kind < 0.55) {
    const width = 0.5 + random() * 1.3;
    const beside = random() < 0.6 ? (random() < 0.5 ? 1.45 : 3.15) : random() * 4;
    const middle = beside * (random() < 0.5 ? -1 : 1);
    return { from: middle - width / 2, to: middle + width / 2, length: 0.5 + random() * 2 };
  }
  const isLeft = random() < 0.5;
  // The patch runs along the edge, or over one lane and a little more.
  const isStrip = kind < 0.85;
  const width = isStrip ? 0.7 + random() * 1.1 : roadHalfWidthM + 0.05;
  const span = isLeft
    ? { from: -roadHalfWidthM, to: -roadHalfWidthM + width }
    : { from: roadHalfWidthM - width, to: roadHalfWidthM };
  return { ...span, length: isStrip ? 4 + random() * 14 : 1.2 + random() * 2.5 };
}

function fill(
  image: RoadImage,
  { from, to, length }: Patch,
  start: number,
  isFresh: boolean,
  tone: number,
  seed: number,
): void {
  const first = clamp(Math.round((from + roadHalfWidthM) / acrossM), 0, roadImageWidth - 1);
  const last = clamp(Math.round((to + roadHalfWidthM) / acrossM), 0, roadImageWidth - 1);
  const firstRow = Math.round(start / alongM);
  const lastRow = Math.round((start + length) / alongM);
  // Nothing is sealed where the patch ends with the road.
  const seamLeft = from <= -roadHalfWidthM + 0.01 ? first : first + 2;
  const seamRight = to >= roadHalfWidthM - 0.01 ? last : last - 2;
  for (let row = firstRow; row <= lastRow; row++) {
    const isSeamRow = row === firstRow || row === lastRow;
    for (let x = first, k = rowStart(row) + first; x <= last; x++, k++) {
      const grain = tileNoise((x * acrossM - roadHalfWidthM) / 0.4, (row * alongM) / 0.4, 0, 0, seed);
      image.tone[k] = tone + (grain - 0.5) * 0.04;
      image.cracks[k] = 0;
      image.tar[k] = isSeamRow || x < seamLeft || x > seamRight ? 0.85 : 0;
      if (isFresh) image.wheel[k] *= 0.5;
    }
  }
}
