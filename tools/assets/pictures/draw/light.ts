import { type LinearColour, linearColour } from "../../../../src/core/colour";
import { onSphere, type Point } from "../../kit/vectors";

/** The hour of a picture: its sky, its sun, and what both do to colours. */
export interface Light {
  /** Direction towards the sun. */
  sun: Point;
  /**
   * Direction in which the sun's disc is painted: often not quite where the light comes from, so that people in front
   * of it don't turn black.
   */
  disc: Point;
  sunlight: LinearColour;
  /** Light that reaches the shade, from above and from below. */
  shade: LinearColour;
  ground: LinearColour;
  /** Colours of the sky, from the zenith to the horizon. */
  sky: readonly LinearColour[];
  /** Shine around the sun's disc. */
  glow: LinearColour;
  discColour: LinearColour;
  discDegrees: number;
  haze: LinearColour;
  /** Distance in metres at which the haze covers two thirds of what is there. */
  hazeM: number;
  stars?: boolean;
}

type Hour = Omit<Light, "sun" | "disc">;
const colours = (...hex: number[]) => hex.map(linearColour);
const times = (hex: number, by: number): LinearColour => linearColour(hex).map((part) => part * by) as LinearColour;

const day: Hour = {
  sunlight: times(0xfff0d2, 0.86),
  shade: times(0x7fb4cc, 0.62),
  ground: times(0x9bb0a0, 0.35),
  sky: colours(0x2f8ca6, 0x62b1bf, 0xa9d8d6, 0xe4f1e4),
  glow: times(0xfff0cf, 0.5),
  discColour: times(0xfffaf0, 1),
  discDegrees: 2.2,
  haze: linearColour(0xbfe0dd),
  hazeM: 3700,
};

const evening: Hour = {
  sunlight: times(0xffc08a, 1.1),
  shade: times(0x5aa3bd, 0.66),
  ground: times(0x8a7a80, 0.42),
  sky: colours(0x0d4252, 0x1f6a78, 0x6f9f98, 0xf0b283, 0xffc596),
  glow: times(0xff9a5c, 0.75),
  discColour: times(0xffeacb, 1),
  discDegrees: 3.2,
  haze: linearColour(0xdcb49c),
  hazeM: 6400,
};

const night: Hour = {
  sunlight: times(0xa9e2e4, 0.42),
  shade: times(0x3f8ea3, 0.46),
  ground: times(0x2a5a68, 0.36),
  sky: colours(0x041219, 0x082832, 0x0f4351, 0x1f6a74),
  glow: times(0x8ff3e3, 0.12),
  discColour: times(0xe8fbf4, 1),
  discDegrees: 3,
  haze: linearColour(0x17505c),
  hazeM: 1500,
  stars: true,
};

const hours = { day, evening, night };

/** Makes the light of a picture. Directions are in degrees: azimuth from +Z towards +X, elevation above the horizon. */
export function light(
  hour: keyof typeof hours,
  azimuth: number,
  elevation: number,
  changes: Partial<Light> = {},
): Light {
  const sun = direction(azimuth, elevation);
  return { ...hours[hour], disc: sun, ...changes, sun };
}

export const direction = (azimuth: number, elevation: number): Point =>
  onSphere(((90 - azimuth) * Math.PI) / 180, Math.sin((elevation * Math.PI) / 180));
