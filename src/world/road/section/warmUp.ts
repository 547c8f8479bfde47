import type { Steps } from "../../../core/steps";
import type { JunctionLink, WorldLayout } from "../../records";
import { besideRoute } from "../../routes/besideRoute";

/** Works out the ground beside the road piece by piece, so that no later step waits for much of it. */
export function* warmUp(world: WorldLayout, from: number, to: number, link?: JunctionLink): Steps {
  const route = link?.route ?? world.route;
  for (let d = from - 120; d < to + 120; d += 60) {
    if (!route.loop && (d + 60 < 0 || d > route.length)) continue;
    if (!link) {
      const start = route.wrap(d);
      world.bridges.scan(start, start + 60);
      yield;
    }
    yield* warmGround(world, besideRoute(route, d, -9.1), besideRoute(route, d, 9.1));
  }
}

export function* warmGround({ grid }: WorldLayout, ...places: readonly { x: number; z: number }[]): Steps {
  for (const { x, z } of places) {
    grid.heightAt(x, z);
    yield;
  }
}
