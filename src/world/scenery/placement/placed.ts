import { Matrix4 } from "three";
import type { Triple } from "../../mesh/polygons";
import type { ClipName } from "../../riders/crowd/records";

/** A thing in its place, before there is any mesh. Its front looks along (sin yaw, cos yaw) in x and z. */
export interface Placed {
  /** Name of its model; a "#" with a number behind it tells variants apart. */
  name: string;
  x: number;
  y: number;
  z: number;
  yaw: number;
  scale: number | Readonly<Triple>;
  /**
   * How far it climbs on each metre along its own x axis. Fences, hedges and barriers follow the ground by that, and
   * their posts stay upright.
   */
  rise?: number;
  /** How far it climbs on each metre towards its front. */
  riseAhead?: number;
  /** Whether nobody comes near: bars and boards need no shadow there. */
  isFar?: boolean;
}

/** An animal whose model can move. All others are placed like any other thing. */
export interface PlacedAnimal extends Placed {
  scale: number;
  heightM: number;
  swims: boolean;
}

/** A boat, a buoy or a balloon. It rises and falls with what carries it. */
export interface PlacedAfloat extends Placed {
  scale: number;
  /** Metres that it may drift from its place. */
  driftM: number;
  /** How much it rolls: 1, or nothing said, is a rowboat. */
  roll?: number;
}

/** A person in their place. `name` is that of the full model; from afar, a lighter one is shown. */
export interface PlacedPerson extends Placed {
  scale: number;
  /** A number that decides what they wear. */
  key: number;
  /** Whether others stand in front of them. */
  isBehind: boolean;
  /** Whether they sit on something else, such as a grandstand. The chair of their model is left out then. */
  hasSeat?: true;
  /** What they do as soon as somebody comes near; without it they always stand still. */
  clip?: ClipName;
}

/**
 * Fills `out` with a thing's matrix, relative to `origin`: far from the world's middle, the 32-bit numbers of graphics
 * cards are too coarse.
 */
export function placeMatrix(
  out: Matrix4,
  { x, y, z, yaw, scale, rise = 0, riseAhead = 0 }: Placed,
  origin: { x: number; y: number; z: number },
): Matrix4 {
  const [sx, sy, sz] = typeof scale === "number" ? [scale, scale, scale] : scale;
  const cos = Math.cos(yaw);
  const sin = Math.sin(yaw);
  return out.set(
    cos * sx,
    0,
    sin * sz,
    x - origin.x,
    rise * sx,
    sy,
    riseAhead * sz,
    y - origin.y,
    -sin * sx,
    0,
    cos * sz,
    z - origin.z,
    0,
    0,
    0,
    1,
  );
}
