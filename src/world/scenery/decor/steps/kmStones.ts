import type { Steps } from "../../../../core/steps";
import { hasKmStoneModel } from "../../../road/kmStoneModel";
import { treadGround } from "../../../terrain/troddenGround";
import { placementGroups } from "../../catalog/placementGroups";
import type { SectionPlacer } from "../../placement/sectionPlacer";

const besideRoadM = 6.6;

/** A stone at every whole kilometre, on the right. */
export function* placeKmStones(placer: SectionPlacer): Steps {
  const {
    world: { theme },
    section: { a, b },
    shelf,
  } = placer;
  const stone = placementGroups(theme.id)
    .get("kmstone")
    ?.find(({ name }) => shelf.has(name));
  if (!stone || !hasKmStoneModel(shelf.models)) return;
  for (let atM = Math.max(1, Math.ceil(a / 1000)) * 1000; atM < b; atM += 1000) {
    const [x, z] = placer.ground.side(atM, besideRoadM);
    // Around it the verge is kept free of high grass and of rocks.
    if (placer.isRoadsideFree(atM, x, z, 0.3) && placer.put(stone.name, x, z, placer.ground.faceRoad(x, z)))
      treadGround(placer.world, x, z);
    yield;
  }
}
