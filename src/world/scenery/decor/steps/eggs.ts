import type { Steps } from "../../../../core/steps";
import { seededRandom } from "../../../space/random";
import { eggSpotRules } from "../../catalog/landmarkProps";
import type { EggSpot, RouteEgg } from "../../eggs/egg";
import { buildPlacedEgg, placeEggs } from "../../eggs/routeEggs";
import type { SectionPlacer } from "../../placement/sectionPlacer";
import type { DecorKit } from "../decorKit";
import type { EggSink } from "../eggSink";

const tries = 30;
const stepM = 14;
/** One that is known by its distance stays there. */
const gnomeStepM = 2;

/** The route's surprises that belong to a section. */
export function* placeSectionEggs(placer: SectionPlacer, sink: EggSink, kit: DecorKit): Steps {
  const { section: { a, b }, world, shelf } = placer;
  for (const egg of yield* placeEggs(world, (name) => shelf.has(name))) {
    if (egg.d < a || egg.d >= b) continue;
    const spot = eggSpot(placer, egg);
    if (spot) buildPlacedEgg(egg, spot, { placer, kit, sink });
    yield;
  }
}

/** The nearest free place to where an egg should be, on its own side or the other. */
export function eggSpot(placer: SectionPlacer, { kind, d, side, x: ownX, z: ownZ }: RouteEgg): EggSpot | undefined {
  if (ownX !== undefined && ownZ !== undefined) return { x: ownX, z: ownZ, yaw: placer.faceRoad(ownX, ownZ) };
  const { clearM, lateralM: [nearest, farthest], roadM } = eggSpotRules[kind];
  const random = seededRandom(placer.world.def.seed + 31_337 + Math.round(d));
  for (let k = 0; k < tries; k++) {
    const atM = d + (k % 2 === 1 ? -1 : 1) * Math.ceil(k / 2) * (kind === "kmGnome" ? gnomeStepM : stepM);
    const [x, z] = placer.side(atM, (k % 4 < 2 ? side : -side) * (nearest + random() * (farthest - nearest)));
    if (!placer.ok(x, z, clearM, roadM)) continue;
    placer.mark(x, z, clearM);
    return { x, z, yaw: placer.faceRoad(x, z) };
  }
  return undefined;
}
