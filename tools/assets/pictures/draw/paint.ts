import type { LinearColour } from "../../../../src/core/colour";

/** A place on a surface. The record is used again for the next pixel. */
export interface Spot {
  x: number;
  y: number;
  z: number;
  /** Upward part of the normal. */
  up: number;
  /** The mesh's own number. */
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
  /** Its hills and mountains throw shadows, its small bumps don't. */
  isGround?: boolean;
  /** Share of its distance by which it wins against what lies on the same place. */
  lift?: number;
  /** Share of the haze that reaches it. */
  haze?: number;
}
