import type { BufferGeometry, Material } from "three";
import { Disposer } from "../../core/disposer";
import { thinShadowMaterial } from "../shaders/thinThings";
import type { WorldTextureSet } from "../terrain/surface/worldTextures";
import { type KitShapes, kitShapes } from "./kit/kitShapes";
import type { RoadPhotos } from "./kit/roadPhotos";
import { RoadSurfaces } from "./kit/roadSurfaces";
import { type StructureMaterials, structureMaterials } from "./kit/structureMaterials";

export { type CityRoadMaterials } from "./kit/cityPaving";
export { loadRoadPhotos, type RoadPhotos } from "./kit/roadPhotos";

/** The materials and shapes that all road sections of a world share. */
export type RoadKit = RoadSurfaces &
  Readonly<KitShapes> &
  Readonly<StructureMaterials> & {
    /** Whether the road builds its own kilometre stones; false where models of them stand. */
    hasKmStones: boolean;
    /** Draws the posts of fences into shadow maps. */
    postShadow: Material;
  };

/**
 * `terrainMat` is the ground's material, which isn't disposed of with the kit. Without photos, the road is drawn from
 * noise.
 */
export function createRoadKit(set: WorldTextureSet, terrainMat: Material, photos?: RoadPhotos): RoadKit {
  const owned = new Disposer();
  const structures = structureMaterials(set, (material) => owned.own(material));
  const shapes = kitShapes(<T extends BufferGeometry>(shape: T) => owned.own(shape));
  return Object.assign(new RoadSurfaces(set, terrainMat, photos, structures, owned), structures, shapes, {
    hasKmStones: true,
    postShadow: owned.own(thinShadowMaterial(structures.postWood.map)),
  });
}
