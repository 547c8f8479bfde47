import type { Vector3 } from "three";
import type { BikeFit } from "./bikeFit";
import type { Piece } from "./jointedShape";

/** A bike taken apart into what moves by itself. Places are in the bike's space, pieces in that of their joint. */
export interface SimpleBike {
  wheelRear: Vector3;
  wheelFront: Vector3;
  wheelRadius: number;
  /** Fork and bar turn about this line. */
  steer: { origin: Vector3; dir: Vector3 };
  fit: BikeFit;
  pieces: () => Record<"frame" | "steer" | "wheelRear" | "wheelFront" | "crank", Piece[]>;
}
