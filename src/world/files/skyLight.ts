import { Vector3 } from "three";
import { luminance, type LinearColour } from "../../core/colour";

/**
 * Upper half of a panorama: red, green, blue and alpha as light. The first row lies straight up, and the middle column
 * towards +x.
 */
export interface UpperSky {
  width: number;
  /** Number of rows down to the horizon. */
  rows: number;
  texels: Float32Array;
}

/** Colour just above the horizon: the mean of the band from 1° to 4°. */
export function horizonColour({ width, rows, texels }: UpperSky): LinearColour {
  const [first, end] = [4, 1].map((degrees) => Math.round(rows * (1 - degrees / 90)));
  const sum: LinearColour = [0, 0, 0];
  const [from, to] = [Math.min(first, rows - 1) * width, Math.max(first + 1, end) * width];
  for (let i = from; i < to; i++) {
    for (const channel of [0, 1, 2]) sum[channel] += texels[4 * i + channel] / (to - from);
  }
  return sum;
}

/** Colour of the air between the clouds, from 6° to 10° above the horizon. */
export function clearSkyColour({ width, rows, texels }: UpperSky): LinearColour {
  const [first, end] = [10, 6].map((degrees) => Math.round(rows * (1 - degrees / 90)));
  return colourBetweenClouds(texels.subarray(4 * first * width, 4 * Math.max(first + 1, end) * width));
}

/** Mean of the darker half: clouds by day are brighter than the air between them. */
export function colourBetweenClouds(texels: Float32Array): LinearColour {
  const all = Array.from({ length: texels.length / 4 }, (_, i): LinearColour => [
    texels[4 * i],
    texels[4 * i + 1],
    texels[4 * i + 2],
  ]);
  const dark = all.sort((a, b) => luminance(a) - luminance(b)).slice(0, Math.ceil(all.length / 2));
  return dark.reduce<LinearColour>(
    (sum, colour) => [0, 1, 2].map((k) => sum[k] + colour[k] / dark.length) as LinearColour,
    [0, 0, 0],
  );
}

/** Finds the direction to the sun: the middle of all texels near the brightest one that are at least half as bright. */
export function sunDirection({ width, rows, texels }: UpperSky): Vector3 {
  const light = Float32Array.from({ length: width * rows }, (_, i) =>
    luminance([texels[4 * i], texels[4 * i + 1], texels[4 * i + 2]]),
  );
  const brightest = light.reduce((best, value, i) => (value > light[best] ? i : best), 0);
  const towards = (i: number, out: Vector3) => {
    const [up, around] = [
      ((1 - (Math.floor(i / width) + 0.5) / rows) * Math.PI) / 2,
      (((i % width) + 0.5) / width - 0.5) * 2 * Math.PI,
    ];
    return out.set(Math.cos(up) * Math.cos(around), Math.sin(up), Math.cos(up) * Math.sin(around));
  };
  const centre = towards(brightest, new Vector3());
  const sum = new Vector3();
  const to = new Vector3();
  light.forEach((value, i) => {
    if (value < light[brightest] / 2 || towards(i, to).dot(centre) < nearSun) return;
    // Texels get narrower towards the zenith.
    sum.addScaledVector(to, value * Math.hypot(to.x, to.z));
  });
  return sum.lengthSq() > 0 ? sum.normalize() : centre;
}

const nearSun = Math.cos((8 * Math.PI) / 180);
