import type { Steps } from "../../../core/steps";
import { lerp } from "../../../core/easing";
import { clamp, fract } from "../../../core/numbers";
import { hash3, seededRandom } from "../../space/random";
import { normalsFromHeight } from "./normalMap";
import { Painting } from "./painting";
import { tileNoise } from "./tileNoise";

/** A square of paving that repeats both ways. */
export interface StonePicture {
  size: number;
  /** RGBA bytes in sRGB. */
  colours: Uint8Array;
  normals: Uint8Array;
}

type Rgb = readonly [red: number, green: number, blue: number];

/**
 * Paints a picture texel by texel. `texel` gives heights from 0 to about 1; `depth` says how strongly they lean the
 * normals.
 */
function* paintStones(
  size: number,
  depth: number,
  texel: (x: number, y: number) => { colour: Rgb; height: number },
): Steps<StonePicture> {
  const colours = new Uint8Array(4 * size * size);
  const heights = new Float32Array(size * size);
  for (let y = 0, k = 0; y < size; y++) {
    for (let x = 0; x < size; x++, k++) {
      const { colour, height } = texel(x, y);
      heights[k] = height;
      for (let channel = 0; channel < 3; channel++)
        colours[4 * k + channel] = Math.round(clamp(colour[channel], 0, 255));
      colours[4 * k + 3] = 255;
    }
    if (y % 16 === 15) yield;
  }
  return { size, colours, normals: yield* normalsFromHeight(heights, size, depth) };
}

const cobbleSize = 512;
/** Metres of street in one repeat of the cobbles. */
const cobbleM = 2.4;
const courses = 16;
const stoneColours: readonly Rgb[] = [0x5d6064, 0x6b6d70, 0x55585d, 0x707070, 0x62676e, 0x77736c].map(bytesOf);
const jointColour = bytesOf(0x4a4741);

/** Where the stones of each course begin, as shares of its length. Each course is moved along by its own `offset`. */
export function cobbleCourses(): { offset: number; starts: number[] }[] {
  const random = seededRandom(7171);
  return Array.from({ length: courses }, () => {
    const widths: number[] = [];
    let sum = 0;
    while (sum < 0.93) {
      const width = (0.12 + random() * 0.09) / cobbleM;
      widths.push(width);
      sum += width;
    }
    const offset = random();
    let start = 0;
    return { offset, starts: widths.map((width) => (start += width) / sum - width / sum) };
  });
}

/** Pictures for the paving of streets and squares in towns. */
export const pavingStones = new Painting("paving", function* () {
  return { cobble: yield* cobbleSteps(), slab: yield* slabSteps(), granite: yield* graniteSteps() };
});

export function cobbleSteps(): Steps<StonePicture> {
  const layout = cobbleCourses();
  const joint = 0.012 / cobbleM / 2;
  const corner = 0.02 / cobbleM;
  const noise = (x: number, y: number, texels: number, seed: number) =>
    tileNoise(x / texels, y / texels, cobbleSize / texels, cobbleSize / texels, seed) - 0.5;
  return paintStones(cobbleSize, 3, (x, y) => {
    const across = ((y + 0.5) / cobbleSize) * courses;
    const course = Math.floor(across);
    const { offset, starts } = layout[course];
    const u = fract((x + 0.5) / cobbleSize - offset);
    const stone = starts.findLastIndex((start) => start <= u);
    const toEnd = Math.min(u - starts[stone], (starts[stone + 1] ?? 1) - u);
    const toSide = Math.min(across - course, course + 1 - across) / courses;
    // Depth into the stone, whose corners are round; negative in the joint.
    const inside =
      Math.min(toEnd, toSide) - joint - Math.hypot(Math.max(0, corner - toEnd), Math.max(0, corner - toSide));
    const own = hash3(course, stone, 7272);
    const bevel = clamp(inside / (0.03 / cobbleM), 0, 1);
    const shade = (0.92 + 0.16 * bevel * (0.6 + 0.4 * own)) * (1 + noise(x, y, 1.3, 7575) * 0.18);
    const base = stoneColours[Math.floor(hash3(course, stone, 7474) * stoneColours.length)];
    const jointShare = clamp(-inside / joint, 0, 1);
    return {
      colour: mapRgb((channel) => lerp(base[channel] * shade, jointColour[channel], jointShare)),
      height: inside > 0 ? Math.sqrt(bevel) * (0.75 + 0.25 * own) + noise(x, y, 5, 7373) * 0.15 * bevel : 0,
    };
  });
}

/** Four by four slabs of 30 cm. */
function slabSteps(): Steps<StonePicture> {
  const size = 256;
  const colour = bytesOf(0xb4b1aa);
  const noise = (x: number, y: number, texels: number, seed: number) =>
    (tileNoise(x / texels, y / texels, size / texels, size / texels, seed) - 0.5) * 0.12;
  return paintStones(size, 2, (x, y) => {
    const [across, along] = [((x + 0.5) / size) * 4, ((y + 0.5) / size) * 4];
    const [fx, fy] = [fract(across), fract(along)];
    const height = clamp((Math.min(fx, 1 - fx, fy, 1 - fy) * 0.3 - 0.003) / 0.006, 0, 1);
    const own = 0.9 + 0.14 * hash3(Math.floor(across) % 4, Math.floor(along) % 4, 8181);
    const tone = (own + noise(x, y, 1.4, 8282) + noise(x, y, 24, 8383)) * (0.62 + 0.38 * height);
    return { colour: mapRgb((channel) => colour[channel] * tone), height };
  });
}

function graniteSteps(): Steps<StonePicture> {
  const size = 128;
  return paintStones(size, 1, (x, y) => {
    const fleck = hash3(x, y, 9191);
    const height = tileNoise(x / 2, y / 2, 64, 64, 9292);
    const grey = 255 * (0.72 + (height - 0.5) * 0.12 + (fleck > 0.86 ? -0.28 : fleck < 0.06 ? 0.12 : 0));
    return { colour: [grey * 0.97, grey * 0.96, grey * 0.95], height };
  });
}

function bytesOf(hex: number): Rgb {
  return [hex >> 16, (hex >> 8) & 255, hex & 255];
}

function mapRgb(value: (channel: 0 | 1 | 2) => number): Rgb {
  return [value(0), value(1), value(2)];
}
