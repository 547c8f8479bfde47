import { seededRandom } from "../../../core/random";
import type { Steps } from "../../../core/steps";
import type { SectionPlacer } from "../placement/sectionPlacer";
import type { RouteEgg } from "./egg";
import { eggSpotRules, type PlannedEgg } from "./planRouteEggs";

/** How many places along the road are tried in each round: among woods and vines, gaps are rare. */
const rounds = [30, 30, 30, 70, 70, 70, 70, 70, 70];
const stepM = 14;
/** Metres between two tries for a milestone, which has to stay where its number is true. */
const milestoneStepM = 2;

/** The nearest free place in a section to where a surprise should be, on its own side or the other. */
export function* findEggSpot(
  placer: SectionPlacer,
  { kind, d, side, x: ownX, z: ownZ }: PlannedEgg,
): Steps<RouteEgg | undefined> {
  if (ownX !== undefined && ownZ !== undefined) return { kind, d, side, x: ownX, z: ownZ };
  const {
    clearM,
    lateralM: [nearest, farthest],
    roadM,
    isMilestone,
  } = eggSpotRules[kind];
  yield* placer.ground.takeBuilt(true);
  const random = seededRandom(placer.world.def.seed + 31_337 + Math.round(d));
  for (const k of rounds.flatMap((count) => [...Array(count).keys()])) {
    const atM = d + (k % 2 === 1 ? -1 : 1) * Math.ceil(k / 2) * (isMilestone ? milestoneStepM : stepM);
    const toSide = k % 4 < 2 ? side : (-side as typeof side);
    const place = placer.ground.ownSide(atM, toSide * (nearest + random() * (farthest - nearest)));
    if (place && (yield* placer.ground.seekFree(...place, clearM, roadM)))
      return { kind, d: isMilestone ? d : placer.world.route.wrap(atM), side: toSide, x: place[0], z: place[1] };
  }
  return undefined;
}
