import { Group } from "three";
import type { Steps } from "../../../core/steps";
import type { BuildSite, SectionBuilder } from "../../landscape/buildSite";
import { houseModel } from "../placement/houseModel";
import { ModelShelf } from "../placement/modelShelf";
import { faceRoad } from "../placement/roadside";
import { villageHomes } from "../villages/homes";
import { BuildingKit } from "./buildingKit";
import { houseDresses } from "./houseDress";
import { type BuiltThings, buildVillageBuildings } from "./buildVillageBuildings";

/** Houses (outside of the city, only those for which there is no model), wind turbines, and boats on lakes. */
export function* createBuildings(site: BuildSite): Steps<SectionBuilder> {
  const {
    layout,
    layout: { def, scenery, theme },
    models,
    groundAt,
    lampGlow,
  } = site;
  // Where turbines and boats have room takes long to find out, and plants and sections ask for it in the middle of a
  // ride.
  for (const mills of layout.windGroups.keys()) {
    scenery.windmills(mills);
    yield;
  }
  for (const lake of theme.water.ice ? [] : layout.lakes.keys()) {
    scenery.lakeBoats(lake);
    yield;
  }
  const kit = new BuildingKit(site, def.city ? undefined : houseDresses[theme.id]);
  const shelf = new ModelShelf(models);
  const build = (things: BuiltThings, seed: number) =>
    buildVillageBuildings(kit, things, seed, groundAt, (x, z) => faceRoad(layout, x, z));
  const group = kit.samples();
  const around = yield* build(
    { houses: [], windmills: [], boats: theme.water.ice ? [] : scenery.legacyBoats() },
    def.seed,
  );
  const all = new Group().add(group, ...(around ? [around.group] : []));
  return {
    group: all,
    section: ({ i, villages, windGroups, lakes }) =>
      build(
        {
          schools: villages.flatMap((village) => villageHomes(layout, village).school ?? []),
          houses: villages
            .flatMap((village) => villageHomes(layout, village).houses)
            .filter((house) => def.city || !houseModel(shelf, theme, house)),
          windmills: windGroups.flatMap((mills) => scenery.windmills(mills)),
          boats: theme.water.ice ? [] : lakes.flatMap((lake) => scenery.lakeBoats(lake)),
        },
        def.seed + 101 * i,
      ),
    update(timeS) {
      kit.setGlow(lampGlow.value);
      around?.update?.(timeS);
    },
    dispose() {
      around?.dispose();
      kit.dispose();
    },
  };
}
