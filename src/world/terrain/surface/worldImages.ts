import { clamp, fract } from "../../../core/numbers";
import type { Steps } from "../../../core/steps";
import { normalsFromHeight } from "../../files/bakes/normalMap";
import { Painting } from "../../files/bakes/painting";
import { latticeHash, noiseField } from "./periodicNoise";

type Texel = (k: number, u: number, v: number) => readonly [red: number, green: number, blue: number, alpha?: number];

function image(size: number, texel: Texel): Uint8Array {
  const bytes = new Uint8Array(4 * size * size);
  for (let k = 0; k < size * size; k++) {
    const [red, green, blue, alpha = 255] = texel(k, (k % size) / size, Math.floor(k / size) / size);
    bytes[4 * k] = red;
    bytes[4 * k + 1] = green;
    bytes[4 * k + 2] = blue;
    bytes[4 * k + 3] = alpha;
  }
  return bytes;
}

const noise = (size: number, frequency: number, octaves: number, seed: number) =>
  noiseField(size, { frequency, octaves, seed });

/** Rises from 0 at a tile's edge to 1, within a `width`-th of the tile. */
const rim = (place: number, width: number) => Math.min(1, place * width);
const rims = (place: number, width: number) => rim(place, width) * rim(1 - place, width);

/** One layer of noise in each channel: spots, veins, grain and clouds. */
export function detailImage(size: number): Uint8Array {
  const [spots, softSpots] = [noise(size, 64, 3, 11), noise(size, 16, 3, 12)];
  const [ridges, softRidges] = [noise(size, 8, 4, 21), noise(size, 32, 4, 22)];
  const [grain, softGrain] = [noise(size, 96, 2, 31), noise(size, 12, 3, 32)];
  const clouds = noise(size, 4, 3, 41);
  return image(size, (k) => [
    255 * (0.6 * spots[k] + 0.4 * softSpots[k]),
    255 * (0.55 * (1 - Math.abs(2 * ridges[k] - 1)) ** 5 + 0.45 * softRidges[k]),
    255 * (0.5 * grain[k] + 0.5 * softGrain[k]),
    255 * clouds[k],
  ]);
}

/** What a small copy of `detailImage` would show: its fine half is grey there. */
export function softDetailImage(size: number): Uint8Array {
  const [spots, ridges, softRidges, grain, clouds] = [
    noise(size, 16, 2, 12),
    noise(size, 8, 3, 21),
    noise(size, 32, 1, 22),
    noise(size, 12, 2, 32),
    noise(size, 4, 3, 41),
  ];
  return image(size, (k) => [
    255 * (0.3 + 0.4 * spots[k]),
    255 * (0.55 * (1 - Math.abs(2 * ridges[k] - 1)) ** 5 + 0.45 * softRidges[k]),
    255 * (0.25 + 0.5 * grain[k]),
    255 * clouds[k],
  ]);
}

export const softDetailSize = 64;

/** Soft noise that stays in memory, for code that looks places up in it. */
export const softDetail = new Painting("soft detail", function* () {
  yield;
  return softDetailImage(softDetailSize);
});

export function gravelImage(size: number): Uint8Array {
  const soft = noise(size, 64, 2, 71);
  return image(size, (k, u, v) => {
    const grain = latticeHash(Math.floor(128 * u), Math.floor(128 * v), 128, 72);
    const grey = 120 + 70 * (soft[k] - 0.5) + 50 * (grain - 0.5);
    return [grey + 12, grey + 4, grey - 8];
  });
}

function plasterImage(size: number): Uint8Array {
  const soft = noise(size, 32, 4, 81);
  return image(size, (k) => {
    const white = 225 + 34 * (soft[k] - 0.5);
    return [white, white, white - 4];
  });
}

/** Sixteen rows of twelve tiles, every other row shifted by half a tile. */
function roofImage(size: number): Uint8Array {
  const soft = noise(size, 32, 3, 91);
  return image(size, (k, u, v) => {
    const row = Math.floor(16 * v);
    const down = 16 * v - row;
    const across = 12 * u + 0.5 * (row % 2);
    const edge = rim(down, 6) * rim(1 - down, 14) * rims(fract(across), 18);
    const own = latticeHash(Math.floor(across), row, 12, 92);
    const grey = (150 + 40 * (soft[k] - 0.5) + 40 * (own - 0.5)) * (0.55 + 0.45 * edge) * (0.8 + 0.25 * down);
    return [grey, grey, grey];
  });
}

/** Eight boards. Their grain isn't seamless from left to right, but the picture's sides lie in a gap between boards. */
function woodImage(size: number): Uint8Array {
  const grain = noiseField(size, { frequency: 8, octaves: 4, seed: 101, part: [0.25, 4] });
  return image(size, (k, u) => {
    const brown = (140 + 70 * (grain[k] - 0.5)) * (0.6 + 0.4 * rims(fract(8 * u), 20));
    return [brown, 0.78 * brown, 0.58 * brown];
  });
}

/** Needs the heights of the same wall. */
function stoneImage(size: number, height: Float32Array): Uint8Array {
  return image(size, (k, u, v) => {
    const own = latticeHash(Math.floor(5 * u), Math.floor(7 * v), 7, 113);
    const grey = 90 + 77 * height[k] + 30 * (own - 0.5);
    return [grey + 6, grey + 2, grey - 4];
  });
}

function blobImage(size: number): Uint8Array {
  return image(size, (_, u, v) => [0, 0, 0, 200 * clamp(1 - 2 * Math.hypot(u - 0.5, v - 0.5), 0, 1) ** 1.6]);
}

/** What the normal maps are made from. */
const heightFields = {
  terrain: (size: number) => blend(0.6, noise(size, 32, 4, 51), noise(size, 128, 2, 52)),
  asphalt: (size: number) => noise(size, 128, 3, 61),
  water: (size: number) => noiseField(size, { frequency: 8, octaves: 5, seed: 131, persistence: 0.55 }),
  /** Seven courses of five stones. */
  stone(size: number): Float32Array {
    const soft = noise(size, 16, 3, 112);
    return soft.map((rough, k) => {
      const course = (7 * Math.floor(k / size)) / size;
      const along = fract((5 * (k % size)) / size + 0.8 * latticeHash(Math.floor(course), 0, 7, 111));
      return rims(fract(course), 20) * rims(along, 30) * (0.7 + 0.3 * rough);
    });
  },
};

function blend(share: number, a: Float32Array, b: Float32Array): Float32Array {
  return a.map((value, k) => share * value + (1 - share) * b[k]);
}

/** Pictures that the materials of all worlds use, each of them square. */
export const worldImages = new Painting("world", function* () {
  const stoneHeight = heightFields.stone(256);
  return {
    terrainDetail: yield* paused(detailImage(512)),
    terrainNormal: yield* normalsFromHeight(heightFields.terrain(512), 512, 2.2),
    // Any stronger, and a road without photos looks like rubble.
    asphaltNormal: yield* normalsFromHeight(heightFields.asphalt(512), 512, 1.4),
    gravel: yield* paused(gravelImage(256)),
    plaster: yield* paused(plasterImage(256)),
    roof: yield* paused(roofImage(256)),
    wood: yield* paused(woodImage(256)),
    stone: yield* paused(stoneImage(256, stoneHeight)),
    stoneNormal: yield* normalsFromHeight(stoneHeight, 256, 4),
    waterNormals: yield* normalsFromHeight(heightFields.water(256), 256, 6),
    blob: blobImage(64),
  };
});

function* paused(image: Uint8Array): Steps<Uint8Array> {
  yield;
  return image;
}
