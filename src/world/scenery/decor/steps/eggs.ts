import type { Steps } from "../../../../core/steps";
import { eggRadiusM } from "../../eggs/planRouteEggs";
import { buildPlacedEgg, placeEggs } from "../../eggs/routeEggs";
import type { SectionPlacer } from "../../placement/sectionPlacer";
import type { DecorKit } from "../decorKit";
import type { EggSink } from "../eggSink";

/** Keeps the places of the route's surprises free, also those that reach over from the next section. */
export function* reserveEggs(placer: SectionPlacer): Steps {
  for (const { kind, x, z } of yield* placeEggs(placer.world, (name) => placer.shelf.has(name))) {
    placer.ground.reserve({ x, z, r: eggRadiusM(kind) });
  }
}

/** The route's surprises that belong to a section. */
export function* placeSectionEggs(placer: SectionPlacer, sink: EggSink, kit: DecorKit): Steps {
  const {
    section: { a, b },
    world,
    shelf,
  } = placer;
  for (const egg of yield* placeEggs(world, (name) => shelf.has(name))) {
    if (egg.d < a || egg.d >= b) continue;
    buildPlacedEgg(egg, { placer, kit, sink });
    yield;
  }
}
