import { DataTexture, LinearFilter, LinearMipmapLinearFilter } from "three";
import { clamp } from "../../../../core/numbers";
import { Painting } from "../../../files/bakes/painting";
import { seededRandom } from "../../../space/random";

const size = 256;
/** Of a spray, against its width. */
const heightShare = 0.9;

interface Spray {
  /** Of its two channels, the first: what is leaf, then how light. */
  channel: number;
  /** Tufts at the ends of its twigs. */
  tufts: number;
  /** Against the width of the spray. */
  leafLength: number;
  seed: number;
}

/** Light forms have sprays twice as wide: their leaves are as large as those of full ones. */
const sprays: readonly Spray[] = [{ channel: 0, tufts: 20, leafLength: 0.088, seed: 31 }, { channel: 2, tufts: 46, leafLength: 0.058, seed: 47 }];
const leavesInTuft = 7;

/** Twigs with leaves, each in a triangle that fills the picture. Whoever takes one disposes it. */
export function leafSprayTexture({ picture } = leafSprays): DataTexture {
  return Object.assign(new DataTexture(picture, size, size), { magFilter: LinearFilter, minFilter: LinearMipmapLinearFilter, generateMipmaps: true, needsUpdate: true });
}

/** Between the tufts one sees through, also where single leaves are too small to be seen. */
export const leafSprays = new Painting("sprays", function* () {
  const texels = new Uint8Array(4 * size * size);
  for (const { channel, tufts, leafLength, seed } of sprays) {
    for (let i = channel + 1; i < texels.length; i += 4) texels[i] = 110;
    const random = seededRandom(seed);
    const ends: [x: number, y: number][] = [];
    for (let tries = 0; ends.length < tufts && tries < 4000; tries++) {
      const [x, y] = [random(), heightShare * random()];
      const apart = 1.7 * leafLength * (1 - tries / 5000);
      if (isWithin(x, y, 0.8 * leafLength) && ends.every(([ownX, ownY]) => Math.hypot(x - ownX, y - ownY) > apart)) ends.push([x, y]);
    }
    for (const [x, y] of ends) {
      const heading = Math.atan2(y + 0.15, x - 0.5);
      for (let i = 0; i < leavesInTuft; i++) {
        // The foremost last, on top of the others.
        const turn = heading + (i % 2 ? 1 : -1) * 2.6 * (1 - i / leavesInTuft) + 0.5 * (random() - 0.5);
        drawLeaf(texels, channel, { x, y, turn, length: leafLength * (0.75 + 0.4 * random()), light: 0.3 + 0.4 * random() });
      }
      yield;
    }
  }
  return texels;
});

/** At least so far from the edges of the triangle. */
const isWithin = (x: number, y: number, edge: number) => y > edge && Math.abs(x - 0.5) < 0.5 * (1 - y / heightShare) - 1.14 * edge;

function drawLeaf(texels: Uint8Array, channel: number, { x, y, turn, length, light }: { x: number; y: number; turn: number; length: number; light: number }): void {
  const [cos, sin] = [Math.cos(turn), Math.sin(turn)];
  const texelAt = (share: number) => clamp(Math.round(share * size), 0, size - 1);
  for (let row = texelAt((y - length) / heightShare); row <= texelAt((y + length) / heightShare); row++) {
    for (let column = texelAt(x - length); column <= texelAt(x + length); column++) {
      const [dx, dy] = [(column + 0.5) / size - x, (row + 0.5) / size * heightShare - y];
      const along = (dx * cos + dy * sin) / length;
      const aside = (dy * cos - dx * sin) / length;
      const half = along > 0 && along < 1 ? 0.24 * Math.sin(Math.PI * along ** 0.8) : 0;
      const at = 4 * (row * size + column) + channel;
      if (Math.abs(aside) < half) {
        texels[at] = 255;
        texels[at + 1] = Math.round(255 * clamp(light + (aside > 0 ? 0.07 : -0.07) + 0.12 * along - (Math.abs(aside) < 0.03 ? 0.1 : 0), 0, 1));
      } else if (Math.abs(aside) < half + 0.08) {
        // Its shade on those below.
        texels[at + 1] *= 0.72;
      }
    }
  }
}
