import type { CameraMode, RoutePath, RoutePoint } from "../../records";

export interface Vec {
  x: number;
  y: number;
  z: number;
}

export interface CameraInput {
  dt: number;
  time: number;
  mode: CameraMode;
  /** Road that the rider is on. `distM` is already wrapped to its length. */
  route: RoutePath;
  distM: number;
  lateralM: number;
  speedMs: number;
  cadenceRpm: number;
  powerW: number;
  /** Angle from the road's direction to the rider's, positive to the right. */
  headingRad: number;
  leanRad: number;
  curveLeanRad?: number;
  accelMs2?: number;
  /** Progress of the fly-in, 0 to 1. */
  intro: number;
  orbit: boolean;
  /** Roughness of the road, 0 to 1. */
  rough: number;
  calm: boolean;
  aspect: number;
  /** Strength of a kick in this frame, 0 to 1. It widens the view for a moment. */
  kick: number;
}

export interface CameraWorld {
  ground: (x: number, z: number) => number;
  /** The underside of the lowest deck above a height, else infinite. */
  ceiling: (x: number, z: number, y: number) => number;
  /** Metres from the first place to what stands in the way of the second, else infinite. */
  blocked?: (from: Vec, to: Vec) => number;
}

/** Where the camera is and what it sees. The same record is written again in every frame. */
export interface CameraPose {
  pos: Vec;
  look: Vec;
  roll: number;
  /** Vertical angle of view in degrees. */
  fov: number;
  hideSelf: boolean;
  /** Whether the camera has jumped here instead of moving. */
  cut: boolean;
}

/** The rider in this frame, as all views see them. */
export interface Subject {
  input: CameraInput;
  dt: number;
  point: RoutePoint;
  x: number;
  /** Altitude of the road. */
  y: number;
  z: number;
  /** The rider's own direction on the ground. */
  headX: number;
  headZ: number;
  speedMs: number;
  /** Speed, smoothed: the camera's distance follows it. */
  geoMs: number;
  accelSlow: number;
  leanRad: number;
  crankRad: number;
  inTunnel: boolean;
  /** Whether the screen is higher than wide. */
  narrow: boolean;
}

/** What a view asks of the camera in this frame. */
export interface Wish {
  pos: Vec;
  look: Vec;
  /** Direction of view that turns with the camera instead of easing towards `look`. */
  lock: { on: boolean; x: number; z: number; lengthM: number };
  /** Known velocity of `pos` on the map, in metres per second. */
  feed: { on: boolean; x: number; z: number };
  stiffness: number;
  lookRate: number;
  roll: number;
  fov: number;
  fovRate: number;
  /** Whether the camera sits exactly at `pos` instead of following it. */
  snap: boolean;
  hideSelf: boolean;
  cut: boolean;
  minAboveM: number;
  roadY: number;
  inTunnel: boolean;
  shakeM: number;
  bob: Vec;
  /** Whether the camera comes closer when something hides the rider. */
  avoidsScenery: boolean;
}

export const vec = (x = 0, y = 0, z = 0): Vec => ({ x, y, z });

export function setVec(out: Vec, x: number, y: number, z: number): void {
  out.x = x;
  out.y = y;
  out.z = z;
}

export function mixVec(out: Vec, towards: Vec, share: number): void {
  out.x += (towards.x - out.x) * share;
  out.y += (towards.y - out.y) * share;
  out.z += (towards.z - out.z) * share;
}

export const distance = (a: Vec, b: Vec): number => Math.sqrt((a.x - b.x) ** 2 + (a.y - b.y) ** 2 + (a.z - b.z) ** 2);

export function lockView({ lock }: Wish, x: number, z: number, lengthM: number): void {
  lock.on = true;
  lock.x = x;
  lock.z = z;
  lock.lengthM = lengthM;
}

export function setFeed({ feed }: Wish, x: number, z: number): void {
  feed.on = true;
  feed.x = x;
  feed.z = z;
}

/** Sets a wish back to what suits most views. */
export function resetWish(wish: Wish, { narrow, y, inTunnel }: Subject): void {
  wish.lock.on = wish.feed.on = false;
  wish.stiffness = 6;
  wish.lookRate = 9;
  wish.roll = 0;
  wish.fov = narrow ? 74 : 60;
  wish.fovRate = 2;
  wish.snap = wish.hideSelf = wish.cut = false;
  wish.minAboveM = 1;
  wish.roadY = y;
  wish.inTunnel = inTunnel;
  wish.shakeM = 0;
  wish.avoidsScenery = true;
  setVec(wish.bob, 0, 0, 0);
}
