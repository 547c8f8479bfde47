import { StepRunner, type Steps } from "../../../core/steps";
import type { WorldLayout } from "../../records";
import { ModelShelf } from "../placement/modelShelf";
import { SectionPlacer } from "../placement/sectionPlacer";
import type { EggContext, RouteEgg } from "./egg";
import { findEggSpot } from "./findEggSpot";
import { planRouteEggs } from "./planRouteEggs";
import { routeEggBuilders } from "./routeEggBuilders";

const known = new WeakMap<WorldLayout, readonly RouteEgg[]>();

/**
 * All of a route, each where it stands: found once, when the world's models are there, so that whoever asks gets the same. What has no model, or finds no room, isn't among them.
 */
export function* placeEggs(world: WorldLayout, has: (model: string) => boolean): Steps<readonly RouteEgg[]> {
  const before = known.get(world);
  if (before) return before;
  const eggs: RouteEgg[] = [];
  for (const planned of world.def.city ? [] : yield* planRouteEggs(world, has)) {
    const section = world.sections.find(({ a, b }) => planned.d >= a && planned.d < b);
    if (!section || !routeEggBuilders[planned.kind]) continue;
    const placer = new SectionPlacer({ world, groundAt: (x, z) => world.grid.heightAt(x, z), shelf: new ModelShelf(new Map()), isLow: false }, section);
    if (planned.x === undefined) yield* placer.takeGround();
    const egg = findEggSpot(placer, planned);
    if (egg) eggs.push(egg);
    yield;
  }
  // Somebody else may have been faster between two pauses.
  const first = known.get(world) ?? eggs;
  known.set(world, first);
  return first;
}

/** The same at once. */
export function listRouteEggs(world: WorldLayout, has: (model: string) => boolean): readonly RouteEgg[] {
  const runner = new StepRunner(placeEggs(world, has));
  runner.runUntil(Infinity);
  return runner.result!;
}

/** Puts one up, its front towards the road. */
export function buildPlacedEgg(egg: RouteEgg, context: EggContext): void {
  const { x, z } = egg;
  routeEggBuilders[egg.kind]?.({ x, z, yaw: context.placer.faceRoad(x, z) }, context, egg);
}
