import { Scene, type Vector3, type WebGLRenderer } from "three";
import { Disposer } from "../../src/core/disposer";
import type { QualityPreset } from "../../src/world/quality/preset";
import type { WorldLayout } from "../../src/world/records";
import { createRoadKit, loadRoadPhotos, type RoadKit } from "../../src/world/road/roadKit";
import { PhotoTexturePacks } from "../../src/world/terrain/surface/photoTexturePacks";
import { TerrainMaterial } from "../../src/world/terrain/surface/terrainMaterial";
import { texturePackFor, texturePackKey } from "../../src/world/terrain/surface/texturePacks";
import { acquireWorldTextures, releaseWorldTextures } from "../../src/world/terrain/surface/worldTextures";
import { Terrain } from "../../src/world/terrain/terrain";
import { WorldLight } from "../../src/world/view/light/worldLight";
import { shadowCascadeSpec } from "../../src/world/view/shadows/cascadeSpec";
import { PlainWater } from "./plainWater";
import { RoadSections } from "./roadSections";

/** Ground, road and flat water in the world's own light, built as the camera moves. */
export class BareWorld {
  readonly scene = new Scene();
  readonly terrain: Terrain;
  readonly #owned = new Disposer();
  readonly #light: WorldLight;
  readonly #water: PlainWater;
  #road?: { kit: RoadKit; sections: RoadSections };
  #isDressed = false;

  constructor(renderer: WebGLRenderer, world: WorldLayout, quality: QualityPreset) {
    const own = <T extends { dispose(): void }>(thing: T) => this.#owned.own(thing);
    const { def, theme } = world;
    const isCity = def.city !== undefined;
    const set = texturePackFor(texturePackKey(theme.id, isCity));
    const textures = acquireWorldTextures();
    this.#owned.defer(releaseWorldTextures);

    this.#light = own(new WorldLight(renderer, this.scene, theme, world.route.minAlt, async () => {}));
    this.#light.shadows.configure(shadowCascadeSpec(quality));
    const light = this.#light.setup(quality.skyHires);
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
    void Promise.all([light, road, ground.loadPhotos(), photos.ready()]).then(() => { this.#isDressed = true; });
  }

  /** Goes on for about `budgetMs`. True once all around the place that the eye looks at is there. */
  update(eye: Vector3, place: Vector3, movedM: number, budgetMs: number): boolean {
    this.#light.follow(eye, 0);
    this.#light.shadows.update(place, place.clone().sub(eye).setY(0).normalize(), this.#light.sunDir);
    this.#water.update(place.x, place.z);
    this.#road?.kit.setMotion(movedM);
    const isGroundThere = this.terrain.update(place.x, place.z, budgetMs);
    const isRoadThere = this.#road?.sections.update(place.x, place.z, budgetMs) ?? false;
    return isGroundThere && isRoadThere && this.#isDressed;
  }

  dispose(): void {
    this.#owned.dispose();
  }
}
