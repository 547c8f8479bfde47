import type { Material, Object3D, Texture } from "three";
import type { BikeType, RiderFigure as Build } from "../../core/settings";

/** Where a rider is and how they sit, for one frame. NaN is as good as missing. */
export interface AvatarPose {
  x: number;
  y: number;
  z: number;
  yaw: number;
  pitch: number;
  lean: number;
  barRad?: number;
  cadenceRpm: number;
  speedMs: number;
  powerW?: number;
  crankRad?: number;
  wheelRad?: number;
  standing?: boolean;
  drops?: number;
  tuck?: number;
  headRad?: number;
}

/**
 * How a rider's figure is drawn. `blob` is the texture of its plain shadow; without one there is none. `figure`, `size`
 * and `hairStyle` take the place of what the name or the settings choose.
 */
export interface AvatarOptions {
  ghost?: Material;
  label?: string;
  blob?: Texture;
  key?: string;
  bikeType?: BikeType;
  figure?: Build;
  size?: number;
  hairStyle?: string;
}

/** How finely somebody's bike is drawn: from near by, from some way off, from afar. */
export type BikeLevel = "medium" | "low" | "far";

/** A cyclist in the world. */
export interface RiderFigure {
  readonly root: Object3D;
  update: (pose: AvatarPose, stepS: number) => void;
  setBlobShadow: (opacity: number) => void;
  /** Stretches the shadow away from the sun, in metres. */
  setBlobSun: (x: number, z: number, lengthM: number) => void;
  setEnvironment?: (environment: Texture | null, daylight: number) => void;
  /** Level at which the bike is drawn now; missing on bikes that have only one. */
  readonly bikeLevel?: BikeLevel | undefined;
  /** Returns false when the bike stays as it is, because that level isn't built yet or doesn't exist. */
  setBikeLevel?: (level: BikeLevel) => boolean;
  setBikeShadow?: (isCast: boolean) => void;
  dispose: () => void;
}
