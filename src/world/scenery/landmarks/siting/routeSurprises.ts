import type { Circle, WorldLayout } from "../../../records";

/** Where a surprise stands, or what a region shows once, and where one passes it. */
export interface RouteSurprise extends Circle {
  at: number;
  /** Metres beside the road, positive to the right. */
  lat: number;
}

const nowhere: readonly RouteSurprise[] = [];
const known = new WeakMap<WorldLayout, readonly RouteSurprise[]>();

/** Those that have found their places, for whoever keeps the view of them free. None before a world's things are laid out. */
export const routeSurprises = (world: WorldLayout): readonly RouteSurprise[] => known.get(world) ?? nowhere;

export function tellSurprises(world: WorldLayout, surprises: readonly RouteSurprise[]): void {
  known.set(world, surprises);
}
