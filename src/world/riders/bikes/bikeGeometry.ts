import { Vector3 } from "three";

// Metres. The bike faces +Z and stands on the ground, +X is the rider's left; its chain runs on the right.
export const at = (x: number, y: number, z: number): Vector3 => new Vector3(x, y, z);

/** A point moved some metres along each direction. */
export const moved = (from: Vector3, ...steps: readonly (readonly [metres: number, along: Vector3])[]): Vector3 =>
  steps.reduce((point, [metres, along]) => point.addScaledVector(along, metres), from.clone());

/** Direction in the bike's middle plane, so many degrees above straight ahead. */
export const upward = (degrees: number) =>
  at(0, Math.sin((degrees * Math.PI) / 180), Math.cos((degrees * Math.PI) / 180));

const [headAngleDeg, seatAngleDeg] = [73, 73.5];
export const steerAxis = upward(180 - headAngleDeg);
/** Forward and up, square to the steering axis. */
export const steerNormal = upward(90 - headAngleDeg);
export const seatAxis = upward(180 - seatAngleDeg);
export const seatNormal = upward(90 - seatAngleDeg);
export const stemDirection = upward(6);

export const bottomBracket = at(0, 0.27, -0.09);
export const rearAxle = at(0, 0.34, -0.495);
export const frontAxle = at(0, 0.34, 0.495);
export const steerPivot = at(0, 0.565, 0.385).add(bottomBracket);
export const headBottom = moved(steerPivot, [-0.15, steerAxis]);
export const barCentre = moved(steerPivot, [0.044, steerAxis], [0.11, stemDirection]);
export const hoodPoint = at(0.21, 0.036, 0.092).add(barCentre);

/** What fitting a rider to the road bike needs. */
export const bikeGeometry = {
  wheelRadius: 0.34,
  wheelbase: 0.99,
  headAngleDeg,
  seatAngleDeg,
  crankLength: 0.1725,
  pedalX: 0.12,
  pedalTop: 0.012,
  bottomBracket,
  saddleHeightDefault: 0.725,
  saddleHeightMin: 0.54,
  saddleHeightMax: 0.84,
  hood: hoodPoint,
};

export const chainPitch = 0.0127;
export const pitchRadius = (teeth: number): number => chainPitch / (2 * Math.sin(Math.PI / teeth));
export const cogs = [11, 12, 13, 14, 15, 16, 17, 19, 21, 24, 27, 30] as const;
/** Place of a cog across the bike; the smallest one is the outermost. */
export const cogX = (cog: number): number => -0.064 + 0.0038 * cog;
export const rotorX = { rear: 0.0565, front: 0.0445 };

export const palette = {
  carbon: 0x1c1d21,
  grey: 0x2a2c31,
  hood: 0x1d1e21,
  silver: 0xb9bec5,
  darkMetal: 0x50555c,
  tyre: 0x1f2023,
  tan: 0xa7804e,
  rim: 0x18191c,
};
