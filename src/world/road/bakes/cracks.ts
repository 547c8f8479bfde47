import type { Steps } from "../../../core/steps";
import { clamp } from "../../../core/numbers";
import { roadHalfWidthM } from "../../routes/roadProfile";
import { hash3 } from "../../space/random";
import { acrossM, alongM, type RoadImage, roadImageLengthM, roadImageWidth, rowStart } from "./roadImage";
import { tileNoise } from "../../files/bakes/tileNoise";

/**
 * Adds cracks: first those across the road, then those along its edges and wheel tracks. Random numbers are drawn in a
 * fixed order.
 */
export function* addCracks(image: RoadImage, random: () => number): Steps {
  for (let i = 0; i < 16; i++) {
    const sealed = random() < 0.5;
    const lat = (random() - 0.5) * 2 * roadHalfWidthM;
    const heading = ((random() < 0.5 ? 1 : -1) * Math.PI) / 2 + (random() - 0.5) * 0.5;
    const along = random() * roadImageLengthM;
    const length = 0.8 + random() * 4;
    image.crack(random, lat, along, heading, length, sealed ? 0.03 + random() * 0.015 : 0.012, sealed);
    if (i % 3 === 2) yield;
  }
  yield;
  for (let i = 0; i < 8; i++) {
    const sealed = random() < 0.45;
    const side = random() < 0.5 ? -1 : 1;
    const lat = side * (random() < 0.6 ? 3.8 + random() * 0.5 : 1.2 + random() * 2.2);
    const along = random() * roadImageLengthM;
    const heading = (random() - 0.5) * 0.2;
    image.crack(random, lat, along, heading, 3 + random() * 14, sealed ? 0.03 : 0.012, sealed);
    if (i % 2 === 1) yield;
  }
  yield;
}

/** Adds the joint where the two lanes meet, a little right of the middle: sealed in places, open in others. */
export function* addJoint(image: RoadImage, seed: number): Steps {
  const stepM = 0.03;
  for (let i = 0; i * stepM < roadImageLengthM; i++) {
    if (i % 500 === 499) yield;
    const along = i * stepM;
    const lat = 0.16 + Math.sin(0.7 * along) * 0.015 + (tileNoise(along / 1.5, 0.5, 48, 0, seed + 13) - 0.5) * 0.04;
    const state = tileNoise(along / 6, 3.5, 12, 0, seed + 17);
    if (state > 0.45) image.stamp("tar", lat, along, 0.017, 0.7);
    else if (state > 0.3) image.stamp("cracks", lat, along, 0.006, 0.8);
  }
  yield;
}

/** Adds worn-out spots in the wheel tracks, cracked into small cells. */
export function* addNets(image: RoadImage, random: () => number, seed: number): Steps {
  for (let i = 0; i < 3; i++) {
    const side = random() < 0.5 ? -1 : 1;
    const lat = side * (random() < 0.5 ? 1.45 : 3.15);
    const along = random() * roadImageLengthM;
    const halfAcross = 0.35 + random() * 0.3;
    const halfAlong = 0.8 + random() * 1.6;
    addNet(image, lat, along, halfAcross, halfAlong, 0.16 + random() * 0.08, seed + i);
    yield;
  }
  yield;
}

function addNet(
  image: RoadImage,
  lat: number,
  along: number,
  halfAcross: number,
  halfAlong: number,
  cellM: number,
  seed: number,
): void {
  const first = Math.max(0, Math.ceil((lat - halfAcross + roadHalfWidthM) / acrossM));
  const last = Math.min(roadImageWidth - 1, Math.floor((lat + halfAcross + roadHalfWidthM) / acrossM));
  for (let row = Math.ceil((along - halfAlong) / alongM); row <= (along + halfAlong) / alongM; row++) {
    for (let x = first, k = rowStart(row) + first; x <= last; x++, k++) {
      const [px, py] = [x * acrossM - roadHalfWidthM, row * alongM];
      const out = ((px - lat) / halfAcross) ** 2 + ((py - along) / halfAlong) ** 2;
      if (out > 1) continue;
      const value = clamp(1 - edgeDistance(px, py, cellM, seed) / 0.018, 0, 1) * (1 - out ** 2);
      if (value > image.cracks[k]) image.cracks[k] = value;
    }
  }
}

/** How much nearer the nearest cell's point is than the second: 0 on the border between two cells. */
function edgeDistance(x: number, y: number, cellM: number, seed: number): number {
  const [ix, iy] = [Math.floor(x / cellM), Math.floor(y / cellM)];
  let nearest = 9;
  let second = 9;
  for (let j = iy - 1; j <= iy + 1; j++) {
    for (let i = ix - 1; i <= ix + 1; i++) {
      const px = (i + 0.15 + 0.7 * hash3(i, j, seed)) * cellM;
      const py = (j + 0.15 + 0.7 * hash3(i, j, seed + 1)) * cellM;
      const distance = Math.hypot(px - x, py - y);
      if (distance < nearest) {
        second = nearest;
        nearest = distance;
      } else if (distance < second) second = distance;
    }
  }
  return second - nearest;
}
