import {
  Color,
  DataTexture,
  type FogExp2,
  Matrix4,
  type MeshStandardMaterial,
  RepeatWrapping,
  type Texture,
  type Vector3,
} from "three";
import { Disposer } from "../../../core/disposer";
import { currentQuality } from "../../quality/preset";
import type { WorldLayout } from "../../records";
import { texturePackFor, texturePackKey } from "../../terrain/surface/texturePacks";
import { windUniforms } from "../weather/windUniforms";
import { loadIcePhotos } from "./icePhotos";
import type { IceUniforms, SeaHazeUniforms, WaterKind, WaterUniforms, WaterVariant } from "./records";
import { farWoodsMaterial } from "./shading/farWoodsMaterial";
import { iceMaterial } from "./shading/iceMaterial";
import { seaHaze } from "./shading/seaHaze";
import { waterLook } from "./shading/waterLook";
import { waterMaterial } from "./shading/waterMaterial";
import { mirrorScaleForTier, waterLayersForTier } from "./shading/waterVariant";

/** Materials for the water of one world, one for each kind, and the uniforms that they share. */
export class WaterMaterials {
  readonly uniforms: WaterUniforms;
  readonly #haze: SeaHazeUniforms = { uSeaHaze: { value: new Color(0xffffff) }, uSeaDensity: { value: 0 } };
  readonly #ice: IceUniforms = {
    tIce: { value: grey(255) },
    tIceN: { value: grey(128) },
    uIceLum: { value: 1 },
    uIceS: { value: 8 },
    uIceOn: { value: 0 },
  };
  readonly #made = new Map<WaterKind, MeshStandardMaterial>();
  readonly #looks: { material: MeshStandardMaterial; variant: WaterVariant }[] = [];
  readonly #owned = new Disposer();
  #farWoods: MeshStandardMaterial | undefined;
  #isMirrored = false;
  #isGone = false;

  constructor(
    private readonly world: Pick<WorldLayout, "theme" | "def" | "waterLevel">,
    waterNormals: Texture,
    private readonly sunDir: Vector3,
  ) {
    const { theme } = world;
    const normals = this.#owned.own(waterNormals.clone());
    normals.wrapS = normals.wrapT = RepeatWrapping;
    const { uWindStrength, uWindDir } = windUniforms;
    this.uniforms = {
      uWTime: { value: 0 },
      uWind: uWindStrength,
      uWindDir,
      uWet: { value: 0 },
      uWLamp: { value: 0 },
      uWSun: { value: new Color(0) },
      uWSpec: { value: 1 },
      uMoonCol: { value: new Color(0) },
      uMoonDir: { value: sunDir },
      tWN: { value: normals },
      tMirror: { value: null },
      uMirrorMat: { value: new Matrix4() },
      uMirrorY: { value: 0 },
      uMirrorOn: { value: 0 },
    };
    this.#owned.own(this.#ice.tIce.value);
    this.#owned.own(this.#ice.tIceN.value);
    if (theme.water.ice && currentQuality().tier !== "low") void this.loadIce();
  }

  /** Loads the photos of ice, which is plain until then. Never rejects. */
  async loadIce(): Promise<void> {
    const { theme, def } = this.world;
    const photos = await loadIcePhotos(texturePackFor(texturePackKey(theme.id, def.city !== undefined)));
    if (!photos) return;
    this.#owned.own(photos.colours);
    this.#owned.own(photos.normals);
    if (this.#isGone) return;
    const { tIce, tIceN, uIceLum, uIceS, uIceOn } = this.#ice;
    tIce.value = photos.colours;
    tIceN.value = photos.normals;
    uIceLum.value = photos.luminance;
    uIceS.value = photos.sizeM;
    uIceOn.value = 1;
  }

  of(kind: WaterKind): MeshStandardMaterial {
    const known = this.#made.get(kind);
    if (known) return known;
    const variant = { ...this.#newestVariant(kind), mirror: this.#isMirrored };
    const material = this.#owned.own(this.#make(kind, variant));
    this.#made.set(kind, material);
    this.#looks.push({ material, variant });
    return material;
  }

  /**
   * Creates a material that already looks as `of` will after the next `fit`. Views compile their scene for a new
   * quality before they switch to it: with this material in the scene, no frame waits for the water's new shaders.
   */
  ahead(kind: WaterKind): MeshStandardMaterial {
    const newest = () => this.#newestVariant(kind);
    return this.#owned.own(
      this.#make(kind, {
        kind,
        lamps: newest().lamps,
        get layers() {
          return newest().layers;
        },
        get mirror() {
          return newest().mirror;
        },
      }),
    );
  }

  /** Material of the trees on a lake's far shore. */
  farWoods(): MeshStandardMaterial {
    return (this.#farWoods ??= this.#owned.own(farWoodsMaterial(this.#haze, this.sunDir)));
  }

  /**
   * Adapts all materials to the current quality. Those that change get their new shader when they are next drawn or
   * compiled.
   */
  fit(isMirrored: boolean): void {
    this.#isMirrored = isMirrored;
    const layers = waterLayersForTier(currentQuality().tier);
    for (const { material, variant } of this.#looks) {
      if (variant.layers === layers && variant.mirror === isMirrored) continue;
      Object.assign(variant, { layers, mirror: isMirrored });
      material.needsUpdate = true;
    }
  }

  /** Takes over the fog of the land, in which the sea ends and far woods stand. */
  followFog({ color, density }: FogExp2): void {
    this.#haze.uSeaHaze.value.copy(color);
    this.#haze.uSeaDensity.value = density;
  }

  dispose(): void {
    this.#isGone = true;
    this.#owned.dispose();
  }

  #newestVariant(kind: WaterKind): WaterVariant {
    const { tier, waterReflections } = currentQuality();
    return {
      kind,
      layers: waterLayersForTier(tier),
      mirror: waterReflections && mirrorScaleForTier(tier) > 0 && this.world.waterLevel === null,
      lamps: kind === "river" && this.world.def.city !== undefined,
    };
  }

  #make(kind: WaterKind, variant: Readonly<WaterVariant>): MeshStandardMaterial {
    const {
      theme,
      theme: { water },
      def,
    } = this.world;
    if (water.ice) return iceMaterial(new Color(kind === "lake" ? water.deep : water.shallow), this.#ice);
    const material = waterMaterial(variant, waterLook(kind, theme, def.city !== undefined), this.uniforms);
    return kind === "sea" ? seaHaze(material, this.#haze, this.sunDir) : material;
  }
}

function grey(level: number): DataTexture {
  const texture = new DataTexture(new Uint8Array([level, level, level, 255]), 1, 1);
  texture.needsUpdate = true;
  return texture;
}
