import { Group, LOD, type Object3D } from "three";
import { sleep } from "../../src/core/sleep";
import { settled, type Steps } from "../../src/core/steps";
import { loadFacadeDetailPhotos } from "../../src/world/city/atlas/facadeDetail";
import { CityKit, prepareCityKit } from "../../src/world/city/kit";
import type { DetailLevel } from "../../src/world/city/mesh/atlasMeshes";
import { loadWorldModel } from "../../src/world/files/models/worldModels";
import type { SectionPiece } from "../../src/world/landscape/buildSite";
import { disposeGeometries } from "../../src/world/mesh/disposeGeometries";
import type { ModelSite } from "../../src/world/view/preview/models/studio";
import type { Model } from "./models";

/** What a builder of the city gets, with a kit of its own. */
export interface CityStand extends ModelSite {
  kit: CityKit;
}

type Made = Object3D | (Partial<SectionPiece> & Pick<SectionPiece, "group">);

interface CityModelOptions extends Partial<Pick<Model, "levels" | "momentsS">> {
  /** Metres by which the model is raised, to show what reaches below the ground. */
  upM?: number;
  /** Degrees to the left, for a front that doesn't look towards +z. */
  turn?: number;
}

/**
 * Something of the city to look at: `npm run pictures city-` shows all of them. An object with levels of its own needs
 * no care for `level`.
 */
export const cityModel = (
  name: string,
  build: (stand: CityStand, level: DetailLevel) => Made | Steps<Made>,
  { upM = 0, turn = 0, levels = ["high", "low"], momentsS }: CityModelOptions = {},
): Model => ({
  name: `city-${name}`,
  levels,
  momentsS,
  *build(site, level) {
    yield* prepareCityKit();
    yield* settled(Promise.all([loadFacadeDetailPhotos(8), loadWorldModel("tl_linde")]));
    const kit = new CityKit(site);
    // The tree comes a moment after its file.
    yield* settled(sleep(0));
    kit.updateLight(null);
    const steps = build({ ...site, kit }, level as DetailLevel);
    const made = "next" in steps ? yield* steps : steps;
    const piece: Partial<SectionPiece> = "group" in made ? made : {};
    const thing = "group" in made ? made.group : made;
    thing.traverse((part) => {
      if (part instanceof LOD) showLevel(part, level === "low");
    });
    const group = new Group().add(thing);
    group.position.y = upM;
    group.rotation.y = (turn * Math.PI) / 180;
    return {
      group,
      update: piece.update?.bind(made),
      dispose() {
        if (piece.dispose) piece.dispose();
        else disposeGeometries(thing);
        kit.dispose();
      },
    };
  },
});

function showLevel(lod: LOD, isLow: boolean): void {
  lod.autoUpdate = false;
  lod.levels.forEach(({ object }, i) => {
    object.visible = i === (isLow ? lod.levels.length - 1 : 0);
  });
}
