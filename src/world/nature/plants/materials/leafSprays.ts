import { DataTexture, LinearFilter, LinearMipmapLinearFilter } from "three";
import { clamp } from "../../../../core/numbers";
import { Painting } from "../../../files/bakes/painting";
import { seededRandom } from "../../../space/random";

const size = 256;
/** Height of a spray as a share of its width. */
const heightShare = 0.9;

interface Spray {
  /** First of the spray's two channels in the picture: it says where leaves are, the next one how light they are. */
  channel: number;
  shoots: number;
  /** Length of a leaf as a share of the spray's width. */
  leafLength: number;
  seed: number;
}

/**
 * One for full forms of trees and one for light forms. Light forms have sprays twice as wide: their leaves are as large
 * as those of full ones.
 */
const sprays: readonly Spray[] = [
  { channel: 0, shoots: 36, leafLength: 0.082, seed: 31 },
  { channel: 2, shoots: 92, leafLength: 0.05, seed: 47 },
];
const leavesOnShoot = 6;

/** Makes a texture of twigs with leaves, each in a triangle that fills the picture. The caller disposes of it. */
export function leafSprayTexture({ picture } = leafSprays): DataTexture {
  return Object.assign(new DataTexture(picture, size, size), {
    magFilter: LinearFilter,
    minFilter: LinearMipmapLinearFilter,
    generateMipmaps: true,
    needsUpdate: true,
  });
}

/** Paints the sprays, with gaps between the shoots that are seen even where single leaves are too small. */
export const leafSprays = new Painting("sprays", function* () {
  const texels = new Uint8Array(4 * size * size);
  for (const { channel, shoots, leafLength, seed } of sprays) {
    for (let i = channel + 1; i < texels.length; i += 4) texels[i] = 110;
    const random = seededRandom(seed);
    const feet: [x: number, y: number][] = [];
    for (let tries = 0; feet.length < shoots && tries < 6000; tries++) {
      const [x, y] = [random(), heightShare * random()];
      const apart = 1.25 * leafLength * (1 - tries / 7000);
      if (
        isWithin(x, y, leafLength * (0.6 + 2.4 * random() ** 2)) &&
        feet.every(([ownX, ownY]) => Math.hypot(x - ownX, y - ownY) > apart)
      )
        feet.push([x, y]);
    }
    for (const [i, [x, y]] of feet.entries()) {
      // Shoots that are drawn first lie behind the others, in their shade: a spray is no flat thing.
      const depth = i / feet.length;
      const light = 0.16 + 0.64 * depth + 0.2 * (random() - 0.5);
      const heading = Math.atan2(y + 0.2, x - 0.5) + 1.3 * (random() - 0.5);
      const stem = leafLength * (0.7 + 0.5 * random());
      for (let leaf = 0; leaf < leavesOnShoot; leaf++) {
        const along = leaf / (leavesOnShoot - 1) - 0.5;
        drawLeaf(texels, channel, {
          x: x + Math.cos(heading) * along * stem,
          y: y + Math.sin(heading) * along * stem,
          turn:
            heading +
            (leaf === leavesOnShoot - 1 ? 0 : leaf % 2 ? 1 : -1) * (0.95 - 0.3 * along) +
            0.7 * (random() - 0.5),
          length: leafLength * (0.62 + 0.42 * random()),
          wide: 0.1 + 0.16 * Math.sqrt(random()),
          light: light + 0.34 * (random() - 0.5),
        });
      }
      yield;
    }
  }
  return texels;
});

/** Whether a place in the triangle is at least `edge` away from its sides. */
const isWithin = (x: number, y: number, edge: number) =>
  y > edge && Math.abs(x - 0.5) < 0.5 * (1 - y / heightShare) - 1.14 * edge;

/** A leaf in the picture. `wide` is half its width as a share of its length: seen from its edge, a leaf is narrow. */
interface Leaf {
  x: number;
  y: number;
  turn: number;
  length: number;
  wide: number;
  light: number;
}

function drawLeaf(texels: Uint8Array, channel: number, { x, y, turn, length, wide, light }: Leaf): void {
  const [cos, sin] = [Math.cos(turn), Math.sin(turn)];
  const texelAt = (share: number) => clamp(Math.round(share * size), 0, size - 1);
  for (let row = texelAt((y - length) / heightShare); row <= texelAt((y + length) / heightShare); row++) {
    for (let column = texelAt(x - length); column <= texelAt(x + length); column++) {
      const [dx, dy] = [(column + 0.5) / size - x, ((row + 0.5) / size) * heightShare - y];
      const along = (dx * cos + dy * sin) / length;
      const aside = (dy * cos - dx * sin) / length;
      const half = along > 0 && along < 1 ? wide * Math.sin(Math.PI * along ** 0.8) : 0;
      const at = 4 * (row * size + column) + channel;
      if (Math.abs(aside) < half) {
        texels[at] = 255;
        texels[at + 1] = Math.round(
          255 * clamp(light + (aside > 0 ? 0.07 : -0.07) + 0.12 * along - (Math.abs(aside) < 0.03 ? 0.1 : 0), 0, 1),
        );
      } else if (Math.abs(aside) < half + 0.08) {
        // Shade of the leaf on those below it.
        texels[at + 1] *= 0.72;
      }
    }
  }
}
