import { Vector3 } from "three";

/** Direction towards a place in the sky, given in degrees; azimuth counts from +z towards +x. */
export function directionFromAngles(elevation: number, azimuth: number, target = new Vector3()): Vector3 {
  const [up, around] = [(elevation * Math.PI) / 180, (azimuth * Math.PI) / 180];
  return target.set(Math.cos(up) * Math.sin(around), Math.sin(up), Math.cos(up) * Math.cos(around));
}
