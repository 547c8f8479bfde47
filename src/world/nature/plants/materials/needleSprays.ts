import { clamp } from "../../../../core/numbers";
import { Painting } from "../../../files/bakes/painting";
import { seededRandom } from "../../../space/random";

const size = 256;
/** Twiglets on each side of each twig of a bough. */
const sideTwiglets = 4;
/** Needles along a twig that is as long as the bough is wide. */
const needles = 52;

interface Bough {
  /** First of the bough's two channels in the picture: it says where needles are, the next one how light they are. */
  channel: number;
  /** Height of the triangle that the bough fills, as a share of its width. */
  height: number;
  /** Twigs on each side. */
  twigs: number;
  /** Half the width of a twig with its needles, as a share of the bough's width. */
  wide: number;
  seed: number;
}

/**
 * Full forms have slender twigs. Light ones have broad boughs, each with a few such twigs and the sky between them:
 * closed, they would be smooth plates that grow a fringe as one nears them.
 */
const boughs: readonly Bough[] = [
  { channel: 0, height: 1.5, twigs: 8, wide: 0.019, seed: 53 },
  { channel: 2, height: 0.95, twigs: 5, wide: 0.018, seed: 59 },
];

interface Twig {
  x: number;
  y: number;
  turn: number;
  length: number;
  wide: number;
  light: number;
}

/**
 * Boughs of spruces and their like, each in a triangle that fills the picture with its tip up. The channels are those
 * of `leafSprays`.
 */
export const needleSprays = new Painting("needles", function* () {
  const texels = new Uint8Array(4 * size * size);
  for (const { channel, height, twigs, wide, seed } of boughs) {
    for (let i = channel + 1; i < texels.length; i += 4) texels[i] = 110;
    const random = seededRandom(seed);
    const draw = (twig: Twig) => {
      drawTwig(texels, channel, height, twig);
    };
    for (let i = 0; i < 2 * twigs; i++) {
      const side = i % 2 ? 1 : -1;
      const y = height * (-0.1 + (0.98 * (i + 0.6 * random())) / (2 * twigs));
      const turn = side * (0.95 + 0.2 * (random() - 0.5));
      // Twigs end at the edge of the triangle.
      const length =
        Math.min(
          0.62,
          (0.5 - (0.5 * Math.max(0, y)) / height) / (Math.abs(Math.sin(turn)) + (0.5 * Math.cos(turn)) / height),
        ) *
        (0.86 + 0.14 * random());
      const light = 0.22 + 0.3 * random();
      for (let k = 0; k < 2 * sideTwiglets; k++) {
        const along = ((k + 0.5) / (2 * sideTwiglets)) * 0.9 * length;
        const apart = (k % 2 ? 0.75 : -0.75) + 0.2 * (random() - 0.5);
        draw({
          x: 0.5 + along * Math.sin(turn),
          y: y + along * Math.cos(turn),
          turn: turn + apart,
          length: 0.36 * (length - along) + 0.05,
          wide,
          light,
        });
      }
      draw({ x: 0.5, y, turn, length, wide: 1.2 * wide, light: light + 0.1 });
      yield;
    }
    draw({ x: 0.5, y: 0, turn: 0, length: 0.97 * height, wide, light: 0.5 });
  }
  return texels;
});

/** Draws a twig: a comb of needles on both sides, narrow at its tip. */
function drawTwig(
  texels: Uint8Array,
  channel: number,
  height: number,
  { x, y, turn, length, wide, light }: Twig,
): void {
  const [sin, cos] = [Math.sin(turn), Math.cos(turn)];
  const [endX, endY] = [x + sin * length, y + cos * length];
  const texelAt = (share: number) => clamp(Math.round(share * size), 0, size - 1);
  const rim = 1.6 * wide;
  const lastRow = texelAt((Math.max(y, endY) + rim) / height);
  for (let row = texelAt((Math.min(y, endY) - rim) / height); row <= lastRow; row++) {
    const dy = ((row + 0.5) / size) * height - y;
    // A row of the picture meets only a few texels of a slanting twig.
    const [middle, reach] =
      Math.abs(cos) > 0.2 ? [x + (dy * sin) / cos, rim / Math.abs(cos)] : [(x + endX) / 2, length];
    const lastColumn = texelAt(Math.min(Math.max(x, endX) + rim, middle + reach));
    for (let column = texelAt(Math.max(Math.min(x, endX) - rim, middle - reach)); column <= lastColumn; column++) {
      const dx = (column + 0.5) / size - x;
      const along = dx * sin + dy * cos;
      const aside = Math.abs(dx * cos - dy * sin);
      if (along < 0 || along > length) continue;
      const half = wide * Math.min(1, 0.35 + 3 * (1 - along / length));
      // Needles point towards the tip of their twig.
      const comb = (((needles * (along - 0.8 * aside)) % 1) + 1) % 1;
      const at = 4 * (row * size + column) + channel;
      if (aside < half * (comb < 0.62 ? 1 : 0.5)) {
        texels[at] = 255;
        texels[at + 1] = Math.round(
          255 *
            clamp(
              light + (0.36 * along) / length - (aside < 0.16 * wide ? 0.12 : 0) + (comb < 0.3 ? 0.06 : -0.03),
              0,
              1,
            ),
        );
      } else if (aside < half + 0.4 * wide) {
        // Shade of the twig on those below it.
        texels[at + 1] *= 0.75;
      }
    }
  }
}
