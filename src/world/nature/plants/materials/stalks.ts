import { DataArrayTexture, LinearFilter, LinearMipmapLinearFilter, RepeatWrapping } from "three";
import { clamp } from "../../../../core/numbers";
import { lerp } from "../../../../core/easing";
import { Painting } from "../../../files/bakes/painting";
import { seededRandom } from "../../../space/random";

const [width, height] = [512, 256];
/** Metres of a field that one picture shows. Its left and right sides fit together. */
export const stalksM = 1.7;
/** Height of the longest stalks against the usual height of their crop. */
export const longest = 1.2;

interface Stroke {
  /** Metres from the picture's lower left corner. */
  from: readonly [x: number, y: number];
  to: readonly [x: number, y: number];
  /** Half its width in metres, at both ends. */
  thick: readonly [from: number, to: number];
  /** Brightness, 0 to 1. */
  light: number;
  /** 1 has the colour that the field has from afar, 0 that of its stalks. */
  ripe: number;
}

/** One plant; `depth` is 0 for the farthest and 1 for the nearest of a picture. */
type Growth = (draw: (stroke: Stroke) => void, random: () => number, depth: number) => void;

/**
 * Height and brightness of the plants at a place, 0 to 1. They stand in small bunches: from a few metres on, one sees
 * those and no stalks.
 */
const bunch = (x: number) =>
  0.5 + 0.25 * Math.sin((22 * Math.PI * x) / stalksM + 1.3) + 0.25 * Math.sin((38 * Math.PI * x) / stalksM);

const blade = (
  draw: (stroke: Stroke) => void,
  [x, y]: readonly [number, number],
  reachM: number,
  riseM: number,
  halfM: number,
  look: Pick<Stroke, "light" | "ripe">,
) => {
  const at = (t: number): [number, number] => [x + reachM * t, y + riseM * (1.9 * t - 1.5 * t * t)];
  const pieces = 6;
  for (let i = 0; i < pieces; i++) {
    const [t, next] = [i / pieces, (i + 1) / pieces];
    const thick = (share: number) => halfM * Math.sqrt(Math.max(0, 1 - share)) * Math.min(1, 0.5 + 3 * share);
    draw({ from: at(t), to: at(next), thick: [thick(t), thick(next)], ...look, light: look.light * (1.1 - 0.25 * t) });
  }
};

const growths: readonly { tallM: number; plants: number; grow: Growth }[] = [
  // Wheat: an ear on each stalk, bent by its weight.
  {
    tallM: 0.8,
    plants: 150,
    grow(draw, random, depth) {
      const x = stalksM * random();
      const own = bunch(x);
      const top = 0.8 * (0.82 + 0.14 * own + 0.22 * random() ** 1.5);
      const lean = 0.1 * (random() - 0.5);
      const light = lerp(0.12, 0.5, depth) + 0.16 * own + 0.1 * random();
      const neck: [number, number] = [x + lean, top - 0.1];
      draw({ from: [x, 0], to: neck, thick: [0.0045, 0.0035], light: 0.9 * light, ripe: 0.25 });
      if (random() < 0.35)
        blade(draw, [x + 0.5 * lean, 0.5 * top], 0.22 * (random() - 0.5), 0.1, 0.006, {
          light: 0.8 * light,
          ripe: 0.3,
        });
      const nod = (random() - 0.5) * 0.1;
      const middle: [number, number] = [neck[0] + 0.35 * nod, neck[1] + 0.055];
      const end: [number, number] = [neck[0] + nod, neck[1] + 0.1 - 0.5 * Math.abs(nod)];
      draw({ from: neck, to: middle, thick: [0.006, 0.01], light: light * 1.1, ripe: 1 });
      draw({ from: middle, to: end, thick: [0.01, 0.003], light: light * 1.3, ripe: 1 });
      draw({ from: end, to: [end[0] + 0.5 * nod, end[1] + 0.05], thick: [0.003, 0.001], light: light * 1.4, ripe: 1 });
    },
  },
  // Young maize: broad leaves that hang over.
  {
    tallM: 0.95,
    plants: 16,
    grow(draw, random, depth) {
      const x = stalksM * random();
      const top = 0.95 * (0.82 + 0.2 * random());
      const light = lerp(0.28, 0.6, depth);
      draw({ from: [x, 0], to: [x, 0.75 * top], thick: [0.014, 0.008], light, ripe: 0.3 });
      for (let k = 0; k < 9; k++) {
        const side = k % 2 ? 1 : -1;
        const y = top * (0.1 + 0.08 * k);
        blade(draw, [x, y], side * (0.34 - 0.02 * k + 0.1 * random()), 0.16 + 0.04 * k + 0.14 * random(), 0.02, {
          light: light * (0.75 + 0.5 * random()),
          ripe: 0.2 + 0.7 * random(),
        });
      }
    },
  },
  // Rape: blossoms at the ends of its branches, and leaves below.
  {
    tallM: 0.85,
    plants: 46,
    grow(draw, random, depth) {
      const x = stalksM * random();
      const top = 0.85 * (0.82 + 0.3 * random());
      const light = lerp(0.3, 0.6, depth);
      draw({ from: [x, 0], to: [x + 0.03, top - 0.12], thick: [0.007, 0.004], light: 0.7 * light, ripe: 0 });
      for (let k = 0; k < 3; k++)
        blade(draw, [x, top * (0.15 + 0.15 * k)], 0.24 * (random() - 0.5), 0.1, 0.014, {
          light: 0.75 * light,
          ripe: 0,
        });
      for (let k = 0; k < 4; k++) {
        const [ex, ey] = [x + 0.2 * (random() - 0.5), top - 0.13 * random()];
        draw({
          from: [x + 0.02, top - 0.3],
          to: [ex, ey - 0.03],
          thick: [0.003, 0.003],
          light: 0.8 * light,
          ripe: 0.1,
        });
        for (let i = 0; i < 7; i++) {
          const at: [number, number] = [ex + 0.045 * (random() - 0.5), ey - 0.075 * random()];
          draw({
            from: at,
            to: [at[0] + 0.008, at[1]],
            thick: [0.009, 0.009],
            light: light * (1 + 0.5 * random()),
            ripe: 1,
          });
        }
      }
    },
  },
  // Young grain (`green`): fine, upright blades.
  {
    tallM: 0.4,
    plants: 280,
    grow(draw, random, depth) {
      const light = lerp(0.28, 0.62, depth) + 0.1 * random();
      blade(draw, [stalksM * random(), 0], 0.2 * (random() - 0.5), 0.4 * (1.3 + 0.6 * random()), 0.0045, {
        light,
        ripe: random(),
      });
    },
  },
];

/**
 * Pictures of all crops, one after the other. Red is how light a place is, green how ripe, and alpha how much of it is
 * covered.
 */
export const stalkPictures = new Painting("stalks", function* () {
  const texels = new Uint8Array(4 * width * height * growths.length);
  for (const [k, { tallM, plants, grow }] of growths.entries()) {
    const picture = texels.subarray(4 * width * height * k, 4 * width * height * (k + 1));
    for (let at = 0; at < picture.length; at += 4) {
      picture[at] = 120;
      picture[at + 1] = at > 2.6 * width * height ? 230 : 90;
    }
    const random = seededRandom(61 + k);
    const draw = (stroke: Stroke) => {
      drawStroke(picture, longest * tallM, stroke);
    };
    for (let plant = 0; plant < plants; plant++) {
      grow(draw, random, plant / plants);
      if (plant % 16 === 0) yield;
    }
  }
  return texels;
});

/** Makes a texture of all pictures. The caller disposes of it. */
export function stalkTexture(): DataArrayTexture {
  return Object.assign(new DataArrayTexture(stalkPictures.picture, width, height, growths.length), {
    wrapS: RepeatWrapping,
    magFilter: LinearFilter,
    minFilter: LinearMipmapLinearFilter,
    generateMipmaps: true,
    anisotropy: 4,
    needsUpdate: true,
  });
}

function drawStroke(
  picture: Uint8Array,
  highM: number,
  { from: [x0, y0], to: [x1, y1], thick: [half0, half1], light, ripe }: Stroke,
): void {
  const [cellX, cellY] = [stalksM / width, highM / height];
  const softM = 0.5 * (cellX + cellY);
  const rim = Math.max(half0, half1) + softM;
  const [dx, dy] = [x1 - x0, y1 - y0];
  const perLengthSq = 1 / (dx * dx + dy * dy || 1);
  const isSteep = Math.abs(dy) > Math.abs(dx);
  const lastRow = Math.min(height - 1, Math.ceil((Math.max(y0, y1) + rim) / cellY));
  for (let row = Math.max(0, Math.floor((Math.min(y0, y1) - rim) / cellY)); row <= lastRow; row++) {
    const y = (row + 0.5) * cellY - y0;
    // A row of the picture cuts only a short piece of a steep stroke.
    const middle = isSteep ? x0 + dx * clamp(y / dy, 0, 1) : x0 + 0.5 * dx;
    const reach = isSteep ? 1.5 * rim : 0.5 * Math.abs(dx) + rim;
    const last = Math.ceil((middle + reach) / cellX);
    for (let column = Math.floor((middle - reach) / cellX); column <= last; column++) {
      const x = (column + 0.5) * cellX - x0;
      const along = clamp((x * dx + y * dy) * perLengthSq, 0, 1);
      const [offX, offY] = [x - along * dx, y - along * dy];
      const cover = Math.min(1, (half0 + (half1 - half0) * along - Math.sqrt(offX * offX + offY * offY)) / softM + 0.5);
      if (cover <= 0) continue;
      const at = 4 * (row * width + ((column + width) % width));
      picture[at] += (255 * Math.min(1, light) - picture[at]) * cover;
      picture[at + 1] += (255 * ripe - picture[at + 1]) * cover;
      picture[at + 3] = Math.max(picture[at + 3], 255 * cover);
    }
  }
}
