import type { AvatarPose } from "../../records";

/**
 * Returns a pose at rest, to be changed and used again in every frame. All poses begin with the same fields, so that
 * reading them leaves no garbage.
 */
export const stillPose = (): AvatarPose => ({
  x: 0,
  y: 0,
  z: 0,
  yaw: 0,
  pitch: 0,
  lean: 0,
  barRad: 0,
  cadenceRpm: 0,
  speedMs: 0,
  powerW: NaN,
  crankRad: NaN,
  wheelRad: NaN,
  standing: undefined,
  drops: 0,
  tuck: 0,
  headRad: 0,
});
