import type { Side } from "../../records";
import type { DecorKit } from "../decor/decorKit";
import type { EggSink } from "../decor/eggSink";
import type { SectionPlacer } from "../placement/sectionPlacer";

/**
 * Every route outside of the city has one of each where it fits. They are planned in this order: each keeps away from
 * those before it.
 */
export const routeEggKinds = ["kmGnome", "bigBike", "cows", "tandemBear", "whale"] as const;
export type RouteEggKind = (typeof routeEggKinds)[number];

/** A small surprise somewhere along a route. */
export interface RouteEgg {
  kind: RouteEggKind;
  /** Route distance. */
  d: number;
  side: Side;
  /** Place in the world. */
  x: number;
  z: number;
}

/** Its front looks along (sin yaw, cos yaw). */
export interface EggSpot {
  x: number;
  z: number;
  yaw: number;
}
export interface EggContext {
  placer: SectionPlacer;
  kit: DecorKit;
  sink: EggSink;
}

/** Leaves its shapes in the context's sink; what moves follows the time alone and leaves no garbage. */
export type EggBuilder = (spot: EggSpot, context: EggContext) => void;
export type RouteEggBuilder = (spot: EggSpot, context: EggContext, egg: RouteEgg) => void;
