import { clamp } from "../../core/numbers";
import { cornerBits, mixBits } from "./random";
import { fade } from "./valueNoise";

/** Sixteen directions, none along an axis. */
const directionX = new Float64Array(16);
const directionY = new Float64Array(16);
for (let i = 0; i < 16; i++) {
  const angle = ((i + 0.37) / 16) * 2 * Math.PI;
  directionX[i] = Math.cos(angle);
  directionY[i] = Math.sin(angle);
}

/** Factor that brings the peaks close to −1 and 1. All heights of all worlds depend on it. */
const gain = 1.414;

export interface NoiseSlope {
  x: number;
  y: number;
}

function gradientIndex(x: number, y: number, seed: number): number {
  const h = mixBits(cornerBits(x, y, seed));
  return (h ^ (h >>> 16)) & 15;
}

/** Noise from about −1 to 1, which is 0 at whole coordinates. */
export function gradientNoise(x: number, y: number, seed: number): number {
  const ix = Math.floor(x);
  const iy = Math.floor(y);
  const u = x - ix;
  const v = y - iy;
  const g00 = gradientIndex(ix, iy, seed);
  const g10 = gradientIndex(ix + 1, iy, seed);
  const g01 = gradientIndex(ix, iy + 1, seed);
  const g11 = gradientIndex(ix + 1, iy + 1, seed);
  const a = directionX[g00] * u + directionY[g00] * v;
  const b = directionX[g10] * (u - 1) + directionY[g10] * v;
  const c = directionX[g01] * u + directionY[g01] * (v - 1);
  const d = directionX[g11] * (u - 1) + directionY[g11] * (v - 1);
  const fu = fade(u);
  const near = a + (b - a) * fu;
  const far = c + (d - c) * fu;
  return gain * (near + (far - near) * fade(v));
}

/** The same noise as `gradientNoise`. Also fills `slope`. */
export function gradientNoiseDeriv(x: number, y: number, seed: number, slope: NoiseSlope): number {
  const ix = Math.floor(x);
  const iy = Math.floor(y);
  const u = x - ix;
  const v = y - iy;
  const g00 = gradientIndex(ix, iy, seed);
  const g10 = gradientIndex(ix + 1, iy, seed);
  const g01 = gradientIndex(ix, iy + 1, seed);
  const g11 = gradientIndex(ix + 1, iy + 1, seed);
  const a = directionX[g00] * u + directionY[g00] * v;
  const b = directionX[g10] * (u - 1) + directionY[g10] * v;
  const c = directionX[g01] * u + directionY[g01] * (v - 1);
  const d = directionX[g11] * (u - 1) + directionY[g11] * (v - 1);
  const fu = fade(u);
  const fv = fade(v);
  const near = a + (b - a) * fu;
  const far = c + (d - c) * fu;
  const nearX = directionX[g00] + (directionX[g10] - directionX[g00]) * fu + (b - a) * fadeSlope(u);
  const farX = directionX[g01] + (directionX[g11] - directionX[g01]) * fu + (d - c) * fadeSlope(u);
  const nearY = directionY[g00] + (directionY[g10] - directionY[g00]) * fu;
  const farY = directionY[g01] + (directionY[g11] - directionY[g01]) * fu;
  slope.x = gain * (nearX + (farX - nearX) * fv);
  slope.y = gain * (nearY + (farY - nearY) * fv + (far - near) * fadeSlope(v));
  return gain * (near + (far - near) * fv);
}

function fadeSlope(t: number): number {
  return 30 * t * t * (t * (t - 2) + 1);
}

/** Each octave is turned, so that no direction of the lattice shows through. */
export function rotatedFbm(x: number, y: number, seed: number, octaves = 4, gainPerOctave = 0.5): number {
  let sum = 0;
  let total = 0;
  let amplitude = 1;
  for (let k = 0; k < octaves; k++) {
    sum += gradientNoise(x, y, seed + 1013 * k) * amplitude;
    total += amplitude;
    amplitude *= gainPerOctave;
    const turned = 2.01 * (0.8 * x - 0.6 * y);
    y = 2.01 * (0.6 * x + 0.8 * y);
    x = turned;
  }
  return sum / total;
}

/** Steep ground gets less of the finer octaves, as if rain had smoothed it. */
export function erodedFbm(x: number, y: number, seed: number, octaves = 5, erosion = 1): number {
  let sum = 0;
  let total = 0;
  let amplitude = 1;
  let slopeX = 0;
  let slopeY = 0;
  const noiseSlope: NoiseSlope = { x: 0, y: 0 };
  for (let k = 0; k < octaves; k++) {
    const value = gradientNoiseDeriv(x, y, seed + 1013 * k, noiseSlope);
    slopeX += noiseSlope.x * amplitude;
    slopeY += noiseSlope.y * amplitude;
    sum += (amplitude * value) / (1 + erosion * (slopeX * slopeX + slopeY * slopeY));
    total += amplitude;
    amplitude *= 0.5;
    const turned = 2.01 * (0.8 * x - 0.6 * y);
    y = 2.01 * (0.6 * x + 0.8 * y);
    x = turned;
  }
  return sum / total;
}

/** Noise from 0 to 1: crests that carry finer crests, above smooth valleys. */
export function ridgedMulti(x: number, y: number, seed: number, octaves = 5, power = 2): number {
  let sum = 0;
  let total = 0;
  let amplitude = 1;
  let weight = 1;
  for (let k = 0; k < octaves; k++) {
    const crest = 1 - Math.abs(gradientNoise(x, y, seed + 733 * k));
    const ridge = (power === 2 ? crest * crest : crest ** power) * weight;
    weight = clamp(1.6 * ridge, 0, 1);
    sum += ridge * amplitude;
    total += amplitude;
    amplitude *= 0.5;
    const turned = 2.03 * (0.8 * x - 0.6 * y);
    y = 2.03 * (0.6 * x + 0.8 * y);
    x = turned;
  }
  return sum / total;
}
