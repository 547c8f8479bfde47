import type { Steps } from "../../../core/steps";
import type { Side, WorldLayout } from "../../records";
import type { eggSpotRules } from "../catalog/landmarkProps";
import type { DecorKit } from "../decor/decorKit";
import type { EggSink } from "../decor/eggSink";
import type { SectionPlacer } from "../placement/sectionPlacer";

/** A small surprise somewhere along a route. */
export interface RouteEgg {
  kind: keyof typeof eggSpotRules;
  /** Route distance. */
  d: number;
  side: Side;
  /** Only of one that has a place of its own, away from the road. */
  x?: number;
  z?: number;
}

/** Its front looks along (sin yaw, cos yaw). */
export interface EggSpot { x: number; z: number; yaw: number }
export interface EggContext { placer: SectionPlacer; kit: DecorKit; sink: EggSink }

/** All of a route, the same for each of its sections. No route has any so far. */
// eslint-disable-next-line require-yield -- there is nothing to look for yet
export function* placeEggs(_world: WorldLayout, _has: (model: string) => boolean): Steps<readonly RouteEgg[]> {
  return [];
}

/** Puts one up. There is none to be built so far. */
export function buildPlacedEgg(_egg: RouteEgg, _spot: EggSpot, _context: EggContext): void {}
