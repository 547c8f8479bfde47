import type { Steps } from "../../../core/steps";
import type { BuildSite, SectionBuilder } from "../../landscape/buildSite";
import { houseModel } from "../placement/houseModel";
import { ModelShelf } from "../placement/modelShelf";
import { faceRoad } from "../placement/roadside";
import { BuildingKit } from "./buildingKit";
import { buildVillageBuildings } from "./buildVillageBuildings";

/** Houses for which there is no model. */
// eslint-disable-next-line require-yield -- its few materials are made at once
export function* createBuildings(site: BuildSite): Steps<SectionBuilder> {
  const { layout, layout: { def, scenery, theme }, models, groundAt, lampGlow } = site;
  const kit = new BuildingKit(site);
  const shelf = new ModelShelf(models);
  const group = kit.samples();
  return {
    group,
    section: ({ i, villages }) => {
      const houses = villages.flatMap((village) => scenery.houses(village)).filter((house) => def.city || !houseModel(shelf, theme, house));
      return buildVillageBuildings(kit, houses, def.seed + 101 * i, groundAt, (x, z) => faceRoad(layout, x, z));
    },
    update: () => kit.setGlow(lampGlow.value),
    dispose: () => kit.dispose(),
  };
}
