import type { LinearColour } from "../../../../src/core/colour";

/** A place on a surface. The same object is filled anew for each pixel. */
export interface Spot {
  x: number;
  y: number;
  z: number;
  /** Upward part of the normal. */
  up: number;
  /** The mesh's shade at this place. */
  shade: number;
  distance: number;
}

export interface Paint {
  colour: LinearColour | ((spot: Readonly<Spot>) => Readonly<LinearColour>);
  /** Shines by itself: no light or shade on it. */
  glows?: boolean;
  /** Light and shade flow into each other, as on clouds. */
  isSoft?: boolean;
  isShadowless?: boolean;
  /** Whether this is the ground, whose hills and mountains throw shadows while its small bumps don't. */
  isGround?: boolean;
  /** Share of its distance by which a surface counts as nearer, so that it covers what lies in the same place. */
  lift?: number;
  /** Share of the haze that reaches it. */
  haze?: number;
}
