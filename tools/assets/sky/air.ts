import type { LinearColour } from "../../../src/core/colour";
import { clamp } from "../../../src/core/numbers";
import { dot, type Point } from "../kit/vectors";

const groundM = 6_360_000;
const spaceM = 6_420_000;
const eyeM = 2;
// Share of light that is scattered or absorbed per metre, in red, green and blue; haze scatters all colours alike.
const byAir = [5.8e-6, 13.5e-6, 33.1e-6];
const byHaze = 6e-6;
const byOzone = [0.65e-6, 1.88e-6, 0.085e-6];
const forward = 0.76;

/** How much air, haze and ozone a ray of light passes, as metres at their full density. */
type Passed = [air: number, haze: number, ozone: number];

/**
 * The light of a cloudless sky in direction `to`: sunlight scattered once, in a round atmosphere. `haze` 1 is a clear
 * day.
 */
export function airLight(to: Point, sun: Point, haze: number): LinearColour {
  const up = Math.max(to[1], 0.003);
  const throughM = exitM(eyeM, up);
  const cos = dot(to, sun);
  const airPhase = (3 / (16 * Math.PI)) * (1 + cos * cos);
  const hazePhase =
    ((3 / (8 * Math.PI)) * (1 - forward ** 2) * (1 + cos * cos)) /
    ((2 + forward ** 2) * (1 + forward ** 2 - 2 * forward * cos) ** 1.5);
  const light: LinearColour = [0, 0, 0];
  const behind: Passed = [0, 0, 0];
  const steps = 20;
  for (let step = 0; step < steps; step++) {
    // Short steps near the eye, where the air is thick.
    const [fromM, toM] = [throughM * (step / steps) ** 2, throughM * ((step + 1) / steps) ** 2];
    const [atM, lengthM] = [(fromM + toM) / 2, toM - fromM];
    const heightM = heightAfter(eyeM, up, atM);
    const here = thickness(heightM).map((share) => share * lengthM);
    here.forEach((metres, i) => {
      behind[i] += metres;
    });
    const sunUp = ((groundM + eyeM) * sun[1] + atM * cos) / (groundM + heightM);
    const before = sunlightPath(heightM, sunUp);
    for (let i = 0; i < 3; i++) {
      const left = Math.exp(
        -byAir[i] * (behind[0] + before[0]) -
          1.1 * byHaze * haze * (behind[1] + before[1]) -
          byOzone[i] * (behind[2] + before[2]),
      );
      // The small part (0.035) is light that was scattered more than once.
      light[i] += left * (byAir[i] * here[0] * (airPhase + 0.035) + byHaze * haze * here[1] * hazePhase);
    }
  }
  return light;
}

function sunlightPath(heightM: number, sunUp: number): Passed {
  const passed: Passed = [0, 0, 0];
  const [lengthM, steps] = [exitM(heightM, sunUp), 8];
  for (let step = 0; step < steps; step++) {
    const atM = heightAfter(heightM, sunUp, (lengthM * (step + 0.5)) / steps);
    if (atM < -400) return [Infinity, Infinity, Infinity];
    thickness(Math.max(0, atM)).forEach((share, i) => {
      passed[i] += (share * lengthM) / steps;
    });
  }
  return passed;
}

const thickness = (heightM: number): Passed => [
  Math.exp(-heightM / 8000),
  Math.exp(-heightM / 1200),
  clamp(1 - Math.abs(heightM - 25_000) / 15_000, 0, 1),
];

/** Metres until a ray leaves the atmosphere. */
function exitM(heightM: number, up: number): number {
  const [radius, along] = [groundM + heightM, (groundM + heightM) * up];
  return -along + Math.sqrt(along * along - radius * radius + spaceM * spaceM);
}

function heightAfter(heightM: number, up: number, metres: number): number {
  const radius = groundM + heightM;
  return Math.sqrt(radius * radius + metres * metres + 2 * radius * metres * up) - groundM;
}
