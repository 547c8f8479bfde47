import { Scene, type Vector3 } from "three";
import { Disposer } from "../../src/core/disposer";
import type { QualityPreset } from "../../src/world/quality/preset";
import type { WorldLayout } from "../../src/world/records";
import { createRoadKit, loadRoadPhotos, type RoadKit } from "../../src/world/road/roadKit";
import { PhotoTexturePacks } from "../../src/world/terrain/surface/photoTexturePacks";
import { TerrainMaterial } from "../../src/world/terrain/surface/terrainMaterial";
import { texturePackFor, texturePackKey } from "../../src/world/terrain/surface/texturePacks";
import { acquireWorldTextures, releaseWorldTextures } from "../../src/world/terrain/surface/worldTextures";
import { Terrain } from "../../src/world/terrain/terrain";
import { PlainLight } from "./plainLight";
import { PlainWater } from "./plainWater";
import { RoadSections } from "./roadSections";

/** Ground, road and flat water under a plain sun, built as the camera moves. */
export class BareWorld {
  readonly scene = new Scene();
  readonly terrain: Terrain;
  readonly #owned = new Disposer();
  readonly #light: PlainLight;
  readonly #water: PlainWater;
  #road?: { kit: RoadKit; sections: RoadSections };
  #arePhotosThere = false;

  constructor(world: WorldLayout, quality: QualityPreset) {
    const own = <T extends { dispose(): void }>(thing: T) => this.#owned.own(thing);
    const { def, theme } = world;
    const isCity = def.city !== undefined;
    const set = texturePackFor(texturePackKey(theme.id, isCity));
    const textures = acquireWorldTextures();
    this.#owned.defer(releaseWorldTextures);

    this.#light = own(new PlainLight(this.scene, theme, quality));
    this.#water = own(new PlainWater(world));
    const photos = own(new PhotoTexturePacks(quality.tier, isCity, set));
    const ground = own(new TerrainMaterial({ theme, seed: def.seed, textures, set, photos }));
    this.terrain = own(new Terrain(world, ground.material));
    Object.assign(this.terrain, { minLod: quality.terrainMinLod, near0: quality.terrainNear0, near1: quality.terrainNear1 });
    this.scene.add(this.#water.group, this.terrain.group);

    const road = loadRoadPhotos(set).then((roadPhotos) => {
      const kit = own(createRoadKit(textures, ground.material, roadPhotos));
      kit.usePhotos(photos);
      const sections = own(new RoadSections(world, kit));
      this.scene.add(sections.group);
      this.#road = { kit, sections };
    });
    void Promise.all([road, ground.loadPhotos(), photos.ready()]).then(() => { this.#arePhotosThere = true; });
  }

  /** Goes on for about `budgetMs`. True once all around the place is there. */
  update(place: Vector3, movedM: number, budgetMs: number): boolean {
    this.#light.follow(place);
    this.#water.update(place.x, place.z);
    this.#road?.kit.setMotion(movedM);
    const isGroundThere = this.terrain.update(place.x, place.z, budgetMs);
    const isRoadThere = this.#road?.sections.update(place.x, place.z, budgetMs) ?? false;
    return isGroundThere && isRoadThere && this.#arePhotosThere && this.#light.isThere;
  }

  dispose(): void {
    this.#owned.dispose();
  }
}
