import { Matrix4 } from "three";
import type { Triple } from "../../mesh/polygons";
import type { ClipName } from "../../riders/crowd/records";

/** A thing in its place, before there is any mesh. Its front looks along (sin yaw, cos yaw) in x and z. */
export interface Placed {
  /** Of its model; a "#" with a number behind it tells variants apart. */
  name: string;
  x: number;
  y: number;
  z: number;
  yaw: number;
  scale: number | Readonly<Triple>;
  /** How far it climbs on each metre along its own x axis. Fences, hedges and barriers follow the ground by that, and their posts stay upright. */
  rise?: number;
  /** The same towards its front. */
  riseAhead?: number;
  /** Nobody comes near: bars and boards need no shadow there. */
  isFar?: boolean;
}

/** An animal. One whose model can move may be shown moving. */
export interface PlacedAnimal extends Placed {
  scale: number;
  heightM: number;
  swims: boolean;
}

/** A boat, a buoy or a balloon. It rises and falls with what carries it. */
export interface PlacedAfloat extends Placed {
  scale: number;
  /** How far it may drift from its place. */
  driftM: number;
  /** How much it rolls: 1, or nothing said, is a rowboat. */
  roll?: number;
}

/** Somebody who stands there. Their name is that of the full model. */
export interface PlacedPerson extends Placed {
  scale: number;
  /** Decides what they wear. */
  key: number;
  /** Others stand in front of them. */
  isBehind: boolean;
  /** They sit on something that stands there, without the chair of their model. */
  hasSeat?: true;
  /** What they do as soon as somebody comes near; without it they always stand still. */
  clip?: ClipName;
}

/** Seen from `origin`: far from the world's middle, graphics cards count too coarsely. */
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
