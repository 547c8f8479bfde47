import { ClampToEdgeWrapping, type DataTexture } from "three";
import { seededRandom } from "../../../../core/random";
import { whole } from "../../../../core/steps";
import { makeDataTexture } from "../../../files/bakes/bakedTextures";
import { normalsFromHeight } from "../../../files/bakes/normalMap";
import { lockFence, lockFencePx } from "./lockFence";

const archPx = 64;

/**
 * Normals of a steel beam's side: a broad raised band with a row of rivets along each of its edges. `v` runs across it.
 * The rivets are as far apart as real ones: closer together, they would run into flickering stripes.
 */
export function makeArchNormalMap(): DataTexture {
  const height = Float32Array.from({ length: archPx ** 2 }, (_, k) =>
    Math.floor(k / archPx) >= 4 && Math.floor(k / archPx) < archPx - 4 ? 0.6 : 0,
  );
  for (const row of [8, 55]) for (let column = 4; column < archPx; column += 16) addRivet(height, row, column);
  return Object.assign(
    acrossOnce(makeDataTexture(whole(normalsFromHeight(height, archPx, 0.5)), archPx, archPx, false)),
    { anisotropy: 4 },
  );
}

function addRivet(height: Float32Array, row: number, column: number): void {
  const radius = 2.6;
  for (let y = -3; y <= 3; y++) {
    for (let x = -3; x <= 3; x++) {
      const inside = radius ** 2 - x * x - y * y;
      if (inside > 0) height[(row + y) * archPx + ((column + x + archPx) % archPx)] += 0.9 * Math.sqrt(inside);
    }
  }
}

/** Gravel with a sleeper in it. `u` runs along the track, once for each sleeper. */
export function makeBallastTexture(): DataTexture {
  const random = seededRandom(99);
  const [width, height] = [32, 64];
  const bytes = new Uint8Array(4 * width * height);
  for (let row = 0, k = 0; row < height; row++) {
    for (let column = 0; column < width; column++, k += 4) {
      const grain = 40 * random();
      const isSleeper = column >= 10 && column <= 21 && row >= 6 && row <= 57;
      bytes.set(
        isSleeper
          ? [120 + 0.3 * grain, 114 + 0.3 * grain, 106 + 0.3 * grain, 255]
          : [96 + grain, 88 + grain, 80 + grain, 255],
        k,
      );
    }
  }
  return Object.assign(makeDataTexture(bytes, width, height, true), { anisotropy: 4 });
}

/** Makes a texture of the fence full of padlocks. All such textures show the same picture. `v` runs down. */
export function makeLockFenceTexture(): DataTexture {
  return Object.assign(acrossOnce(makeDataTexture(lockFence.picture, ...lockFencePx, true)), { anisotropy: 4 });
}

/** Lets a texture repeat along `u` alone. */
function acrossOnce(texture: DataTexture): DataTexture {
  texture.wrapT = ClampToEdgeWrapping;
  return texture;
}
