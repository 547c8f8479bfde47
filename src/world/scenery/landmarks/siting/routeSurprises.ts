import type { Circle, WorldLayout } from "../../../records";

/** A surprise, or the sight that a region shows once: where it stands, and where riders pass it. */
export interface RouteSurprise extends Circle {
  at: number;
  /** Metres beside the road, positive to the right. */
  lat: number;
}

const nowhere: readonly RouteSurprise[] = [];
const known = new WeakMap<WorldLayout, readonly RouteSurprise[]>();

/**
 * Surprises that have found their places, for whoever keeps the view of them free. Empty until a world's things are
 * laid out.
 */
export const routeSurprises = (world: WorldLayout): readonly RouteSurprise[] => known.get(world) ?? nowhere;

export function tellSurprises(world: WorldLayout, surprises: readonly RouteSurprise[]): void {
  known.set(world, surprises);
}
