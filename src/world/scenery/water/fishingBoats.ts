import type { Steps } from "../../../core/steps";
import { deepWaterAt } from "../../landscape/groundUse";
import { hash3 } from "../../space/random";
import { propModels } from "../catalog/propModels";
import { boatsPerKm, themeDecorKits } from "../catalog/themeDecorKits";
import type { SectionPlacer } from "../placement/sectionPlacer";
import { shorelineOf } from "../placement/shoreline";
import { sideBy } from "../placement/spots";

const tries = 60;
const triesPerPause = 8;
const apartM = 40;
const driftM = 2;

/** Boats off the shore, each with its own water around it. */
export function* placeFishingBoats(placer: SectionPlacer): Steps {
  const {
    world: {
      theme,
      def: { seed },
    },
    section: { i, a, b },
    km,
    streamB,
  } = placer;
  const { name } = propModels.boat;
  if (!themeDecorKits[theme.id].boats || !placer.shelf.has(name) || !(yield* shorelineOf(placer))) return;
  const wanted = Math.floor(boatsPerKm * km + hash3(i, 5, seed));
  for (let left = tries, placed = 0; placed < wanted && left > 0; left--) {
    if (left % triesPerPause === 0) yield;
    const [x, z] = placer.ground.side(a + streamB() * (b - a), sideBy(streamB()) * (45 + 220 * streamB()));
    const level = deepWaterAt(placer.world, x, z, 1.6, 5);
    if (
      level === undefined ||
      placer.ground.isTaken(x, z, 4) ||
      placer.afloat.some((boat) => Math.hypot(boat.x - x, boat.z - z) < apartM)
    )
      continue;
    placer.float(name, x, z, 2 * Math.PI * streamB(), level, driftM, 0.9 + 0.3 * streamB());
    placed++;
  }
}
