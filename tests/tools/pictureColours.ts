import type { Pixels } from "./pictures";

/** Part of a picture, as shares of its width and height. */
type Area = readonly [left: number, top: number, right: number, bottom: number];
/**
 * `most` is the strongest of the pixel's channels, `light` how bright the eye sees it: both 0 to 255. `hue` is in
 * degrees.
 */
interface Tone {
  most: number;
  saturation: number;
  hue: number;
  light: number;
}

const road: readonly Area[] = [
  [0.35, 0.62, 0.45, 0.8],
  [0.55, 0.62, 0.65, 0.8],
];
const landAtEdges: readonly Area[] = [
  [0, 0.5, 0.3, 1],
  [0.7, 0.5, 1, 1],
];
const sky: readonly Area[] = [[0, 0, 1, 0.25]];
/** All but the lower middle, where rings and riders may be brighter than any snow. */
const world: readonly Area[] = [
  [0, 0, 1, 0.38],
  [0, 0.38, 0.42, 1],
  [0.58, 0.38, 1, 1],
];
/** Far end of the valley in pictures of the start of falkenjoch-runde, where haze shows. */
const valleyEnd: readonly Area[] = [[0.46, 0.375, 0.53, 0.4]];

/** Measures a picture that the chase camera took. Undefined if it doesn't show what is measured, such as a meadow. */
const measures = {
  meadow(pixels: Pixels) {
    const all = tones(pixels, landAtEdges);
    const green = all.filter(({ hue, saturation }) => saturation > 0.1 && hue >= 50 && hue <= 150);
    if (green.length < 0.1 * all.length) return undefined;
    return median(
      green
        .sort((a, b) => b.light - a.light)
        .slice(0, green.length / 2)
        .map(({ saturation }) => saturation),
    );
  },
  asphalt: (pixels: Pixels) => median(tones(pixels, road).map(({ saturation }) => saturation)),
  white: (pixels: Pixels) =>
    quantile(
      tones(pixels, world).map(({ light }) => light),
      0.999,
    ),
  haze: (pixels: Pixels) => deviation(tones(pixels, valleyEnd).map(({ light }) => light)),
  wetRoad: (pixels: Pixels) =>
    mean(tones(pixels, road).map(({ light }) => light)) / mean(tones(pixels, sky).map(({ light }) => light)),
};

/** Range of each measurement in which a picture looks natural. */
export type ColourGoals = Partial<Record<keyof typeof measures, readonly [least: number, most: number]>>;

/** One line that tells how the colours of a picture measure up, and which of them miss their goals. */
export function judgeColours(pixels: Pixels, goals: ColourGoals): string {
  const parts = Object.entries(goals).flatMap(([name, [least, most]]) => {
    const value = measures[name as keyof typeof measures](pixels);
    if (value === undefined) return [];
    const shown = short(value);
    const text = `${name} ${shown}`;
    return Number(shown) >= least && Number(shown) <= most
      ? text
      : `${text} (!, ${most === Infinity ? `${least} and more` : `${least} to ${most}`})`;
  });
  return parts.join(", ");
}

const short = (value: number) => value.toFixed(value < 3 ? 2 : value < 30 ? 1 : 0);

function tones({ width, height, data }: Pixels, areas: readonly Area[]): Tone[] {
  const found: Tone[] = [];
  for (const [left, top, right, bottom] of areas) {
    for (let y = Math.round(top * height); y < Math.round(bottom * height); y++) {
      for (let x = Math.round(left * width); x < Math.round(right * width); x++) {
        const at = 3 * (y * width + x);
        found.push(tone(data[at], data[at + 1], data[at + 2]));
      }
    }
  }
  return found;
}

function tone(red: number, green: number, blue: number): Tone {
  const most = Math.max(red, green, blue);
  const range = most - Math.min(red, green, blue);
  const sixth =
    range === 0
      ? 0
      : most === red
        ? (green - blue) / range
        : most === green
          ? 2 + (blue - red) / range
          : 4 + (red - green) / range;
  return {
    most,
    saturation: most === 0 ? 0 : range / most,
    hue: (60 * sixth + 360) % 360,
    light: 0.2126 * red + 0.7152 * green + 0.0722 * blue,
  };
}

const mean = (values: readonly number[]) => values.reduce((sum, value) => sum + value, 0) / values.length;
const quantile = (values: readonly number[], share: number) =>
  Float64Array.from(values).sort()[Math.floor(share * (values.length - 1))];
const median = (values: readonly number[]) => quantile(values, 0.5);

function deviation(values: readonly number[]): number {
  const middle = mean(values);
  return Math.sqrt(mean(values.map((value) => (value - middle) ** 2)));
}
