import { Color, MathUtils, Vector3 } from "three";
import { luminance } from "../../../core/colour";
import type { QualityLevel } from "../../quality/tiers";
import type { ThemePreset } from "../../records";
import { BirdFlock } from "../particles/birdFlock";
import type { ParticleKind } from "../particles/particleShader";
import { type ParticleFieldOptions, type Triple, WeatherParticles } from "../particles/weatherParticles";
import { directionFromAngles } from "./directionFromAngles";
import { particleBudgets } from "./particleCounts";
import type { WeatherLighting } from "./records";

/**
 * What moves through the air of one world. Rain and snow may have a second, wider and fainter field around the first.
 */
export interface WeatherParts extends Record<ParticleKind, readonly WeatherParticles[]> {
  birds: readonly BirdFlock[];
}

/**
 * How many drops or flakes the wide field has for each one near by. Slower machines have so few near by that the wide
 * field alone makes it rain or snow.
 */
export const farTimes: Readonly<Record<"rain" | "snow", Readonly<Record<QualityLevel, number>>>> = {
  rain: { 0: 5, 1: 4, 2: 2.5 },
  snow: { 0: 6, 1: 4, 2: 2.5 },
};

export interface PartsOptions {
  theme: ThemePreset;
  level: QualityLevel;
  seed: number;
}

/** Direction of the wind, as a level vector of length 1. */
export const windVector = ({ windDir }: Pick<WeatherLighting, "windDir">): Vector3 => directionFromAngles(0, windDir);

export function makeWeatherParts(lighting: WeatherLighting, { theme, level, seed }: PartsOptions): WeatherParts {
  const { time, wind, precip, leaves, motes, birds } = lighting;
  const most = particleBudgets[level];
  const isPlain = level === 0;
  const air = airColour(lighting);
  const tinted = (red: number, green: number, blue: number, light: number) =>
    new Color(red, green, blue).multiply(air).multiplyScalar(light);
  const blown = (speedMs: number, upMs: number) => windVector(lighting).multiplyScalar(speedMs).setY(upMs);
  const usual = { additive: false, lamps: level === 2 };

  /**
   * Makes a near and a wide field of rain or snow. Without the wide one, rain would end at most 14 m from the camera,
   * and snow 11 m.
   */
  const fall = (
    kind: "rain" | "snow",
    near: ParticleFieldOptions,
    far: Partial<ParticleFieldOptions>,
    offset: number,
  ) =>
    precip === kind
      ? [
          new WeatherParticles(kind, most[kind], near, seed + offset),
          new WeatherParticles(kind, farTimes[kind][level] * most[kind], { ...near, ...far }, seed + offset + 20),
        ]
      : [];

  return {
    rain: fall(
      "rain",
      {
        ...usual,
        box: (
          [
            [19, 12, 19],
            [23, 14, 23],
            [28, 16, 28],
          ] satisfies Triple[]
        )[level],
        boxOffset: [0, isPlain ? 3 : 4, 0],
        size: [0.016, 0.7],
        velocity: blown(3 * wind, -9.5),
        color: atLeast(tinted(0.75, 0.8, 0.88, 1.3), time === "night" ? 0.075 : 0.18),
        opacity: 0.3,
      },
      { box: [54, 20, 54], boxOffset: [0, 7, 0], size: [0.026, 1], opacity: 0.34 },
      1,
    ),
    snow: fall(
      "snow",
      {
        ...usual,
        box: isPlain ? [16, 10, 16] : [22, 12, 22],
        boxOffset: [0, isPlain ? 2.5 : 3, 0],
        size: [0.05, 0.05],
        velocity: blown(0.6 + 2.2 * wind, -1.15),
        color: atLeast(whitened(tinted(1, 1, 1, 1.45)), time === "night" ? 0.15 : 0.6),
        opacity: 0.92,
      },
      { box: [40, 16, 40], boxOffset: [0, 5, 0] },
      2,
    ),
    leaves:
      leaves > 0
        ? [
            new WeatherParticles(
              "leaves",
              most.leaves,
              {
                ...usual,
                box: [44, 6, 44],
                boxOffset: [0, 3, 0],
                size: [0.085, 0.085],
                velocity: blown(1 + 4 * wind, -0.8),
                color: tinted(1, 1, 1, 1.1),
                opacity: 1,
                palette: theme.leaves.slice(0, 4).map((colour) => new Color(colour)),
              },
              seed + 3,
            ),
          ]
        : [],
    motes: motes > 0 ? [new WeatherParticles("motes", most.motes, motesOf(lighting, theme, air), seed + 4)] : [],
    birds: birds > 0 ? [new BirdFlock(most.birds, new Color(0x24282f), seed + 5)] : [],
  };
}

function motesOf(lighting: WeatherLighting, { ground }: ThemePreset, air: Color): ParticleFieldOptions {
  const { wind, moteKind } = lighting;
  const kinds = {
    fireflies: { size: 0.09, color: new Color(0.62, 1, 0.1), backlit: 0 },
    dust: { size: 0.06, color: new Color(ground.sand).multiply(air).multiplyScalar(0.5), backlit: 0.6 },
    pollen: { size: 0.022, color: new Color(1, 0.8, 0.48).multiply(air).multiplyScalar(1.1), backlit: 1 },
  };
  const { size, color, backlit } = kinds[moteKind];
  const isDust = moteKind === "dust";
  return {
    box: moteKind === "fireflies" ? [40, 6, 40] : [26, 5, 26],
    boxOffset: [0, 0.5, 0],
    size: [size, size],
    velocity: windVector(lighting)
      .multiplyScalar(isDust ? 1.5 + 3 * wind : 0.3 + 0.6 * wind)
      .setY(0.04),
    color,
    opacity: isDust ? 0.5 : 0.9,
    additive: true,
    backlit,
  };
}

/** Colour that light of sky and sun gives a white thing in the air. */
export function airColour({ sky, sunColor, sunIntensity, lightElev }: WeatherLighting): Color {
  const sun = new Color(sunColor).multiplyScalar(
    sunIntensity * 0.16 * Math.max(0.15, Math.sin(MathUtils.degToRad(lightElev))),
  );
  return new Color(sky.horizon).multiplyScalar(0.75 * sky.gain).add(sun);
}

/**
 * Takes most colour out of a flake's light. Flakes are lit from all sides: in the sky's colour alone, they would be
 * pink dots at dusk.
 */
function whitened(colour: Color): Color {
  const light = luminance([colour.r, colour.g, colour.b]);
  return colour.lerp(new Color(light, light, light), 0.8);
}

/** Brightens a colour that is darker than `light`, so that it can be seen. */
export function atLeast(colour: Color, light: number): Color {
  const own = luminance([colour.r, colour.g, colour.b]);
  return own < light ? colour.multiplyScalar(light / Math.max(own, 0.0001)) : colour;
}
