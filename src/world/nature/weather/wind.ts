import { clamp } from "../../../core/numbers";
import { smoothUnit } from "../../../core/easing";
import type { WeatherLighting } from "./records";
import { windUniforms } from "./windUniforms";

const longestFrontM = 90_000;
const longestFlagRad = 2000 * Math.PI;

/** How strong a gust is at a moment, 0 to 1. `phase` differs from world to world. */
export function gustFactor(timeS: number, phase: number): number {
  const waves =
    0.5 * Math.sin(0.2027 * timeS + phase) +
    0.32 * Math.sin(0.531 * timeS + 2.3 * phase + 1.1) +
    0.18 * Math.sin(0.897 * timeS + 3.7 * phase + 2.3);
  return smoothUnit((0.5 + 0.5 * waves - 0.35) / 0.55);
}

/** How strong the wind is in a gust and a storm, all from 0 to 1. */
export function windBend(wind: number, gust: number, storm: number): number {
  return clamp(wind * (0.8 + 0.45 * gust) + storm * (0.12 + 0.4 * gust), 0, 1);
}

/** Share of a shower's rain or snow that falls at a moment, 0 to 1. */
export function precipWave(timeS: number, phase: number): number {
  const waves =
    0.55 * Math.sin(0.1185 * timeS + phase) +
    0.3 * Math.sin(0.2167 * timeS + 1.7 * phase + 0.7) +
    0.15 * Math.sin(0.3307 * timeS + 2.9 * phase + 2.1);
  return smoothUnit((0.5 + 0.5 * waves - 0.2) / 0.6);
}

/** Lets the wind of one world rise and fall, for all that reads `windUniforms`. */
export class Wind {
  readonly phase: number;
  /** Strength of the gust in the last frame, 0 to 1. */
  gust = 0;
  strength: number;
  #frontM = 0;

  constructor(
    private readonly lighting: Readonly<Pick<WeatherLighting, "wind" | "windDir" | "storm">>,
    seed: number,
  ) {
    this.phase = ((seed % 997) / 997) * 2 * Math.PI;
    this.strength = lighting.wind;
    const towards = (lighting.windDir * Math.PI) / 180;
    windUniforms.uWindTime.value = 0;
    windUniforms.uWindStrength.value = lighting.wind;
    windUniforms.uWindDir.value.set(Math.sin(towards), Math.cos(towards));
  }

  update(stepS: number, timeS: number): void {
    const { wind, storm } = this.lighting;
    const { uWindTime, uWindStrength, uWindGust, uFlagPhase } = windUniforms;
    this.gust = gustFactor(timeS, this.phase);
    this.strength = windBend(wind, this.gust, storm);
    this.#frontM = (this.#frontM + stepS * (4 + 14 * this.strength)) % longestFrontM;
    uWindTime.value = timeS;
    uWindStrength.value = this.strength;
    uWindGust.value.set(this.gust * (0.3 + 0.7 * Math.max(wind, storm)), this.#frontM, 90);
    uFlagPhase.value = (uFlagPhase.value + stepS * (5 + 7 * this.strength)) % longestFlagRad;
  }
}
