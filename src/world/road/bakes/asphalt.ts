import type { Steps } from "../../../core/steps";
import { clamp } from "../../../core/numbers";
import { textHash } from "../../../core/random";
import { Painting } from "../../files/bakes/painting";
import { NoiseRows } from "../../files/bakes/tileNoise";
import { roadHalfWidthM } from "../../routes/roadProfile";
import { seededRandom } from "../../space/random";
import { addCracks, addJoint, addNets } from "./cracks";
import { addPatches } from "./patches";
import { acrossM, alongM, RoadImage, roadImageHeight, roadImageWidth } from "./roadImage";

/**
 * Picture of 72 m of worn road, whose two ends fit together: red has the traces of wheels, green the tone, blue cracks,
 * alpha tar.
 */
export const asphaltWear = new Painting("asphalt", asphaltSteps);

export function* asphaltSteps(): Steps<Uint8Array> {
  const seed = textHash("tarnwell-asphalt");
  const random = seededRandom(seed);
  const image = new RoadImage();
  yield* layAsphalt(image, seed);
  yield* addPatches(image, random, seed + 11);
  yield* addCracks(image, random);
  yield* addJoint(image, seed);
  yield* addNets(image, random, seed + 100);
  return yield* pack(image);
}

/** Lays asphalt with two wheel tracks in each lane, and spots of slightly different tone. */
function* layAsphalt(image: RoadImage, seed: number): Steps {
  const columns = Array.from({ length: roadImageWidth }, (_, column) => (column + 0.5) * acrossM);
  const fromMiddle = columns.map((lat) => Math.abs(lat - roadHalfWidthM));
  const bell = (x: number, middle: number, width: number) => Math.exp(-(((x - middle) / width) ** 2));
  const wheel = fromMiddle.map((x) => Math.max(bell(x, 1.45, 0.3), bell(x, 3.15, 0.3)));
  const ridge = fromMiddle.map((x) => 0.05 * bell(x, 2.3, 0.35));
  const edge = fromMiddle.map((x) => 0.07 * clamp((x - 3.9) / 0.6, 0, 1));
  const noise = (spotM: number, rows: number, offset: number) =>
    new NoiseRows(
      columns.map((lat) => lat / spotM),
      Math.ceil((2 * roadHalfWidthM) / spotM),
      rows,
      seed + offset,
    );
  const wearAlong = new NoiseRows([0.5], 1, 16, seed + 3);
  const [spots, clouds, grains] = [noise(1.1, 30, 5), noise(3.5, 8, 7), noise(0.35, 120, 9)];

  for (let row = 0; row < roadImageHeight; row++) {
    const along = (row + 0.5) * alongM;
    const [wear] = wearAlong.at(along / 4.5);
    const [spot, cloud, grain] = [spots.at(along / 2.4), clouds.at(along / 9), grains.at(along / 0.6)];
    for (let x = 0, k = row * roadImageWidth; x < roadImageWidth; x++, k++) {
      image.wheel[k] = wheel[x] * (0.7 + 0.3 * wear);
      image.tone[k] =
        0.5 +
        (spot[x] - 0.5) * 0.1 +
        (cloud[x] - 0.5) * 0.14 +
        (grain[x] - 0.5) * 0.04 +
        edge[x] -
        ridge[x] * (0.5 + wear);
    }
    if (row % 64 === 63) yield;
  }
}

function* pack({ wheel, tone, cracks, tar }: RoadImage): Steps<Uint8Array> {
  const bytes = new Uint8Array(4 * wheel.length);
  const byteOf = (value: number) => Math.round(255 * clamp(value, 0, 1));
  for (let k = 0; k < wheel.length; k++) {
    bytes[4 * k] = byteOf(wheel[k]);
    bytes[4 * k + 1] = byteOf(tone[k]);
    bytes[4 * k + 2] = byteOf(cracks[k]);
    bytes[4 * k + 3] = byteOf(tar[k]);
    if (k % 65_536 === 65_535) yield;
  }
  return bytes;
}
