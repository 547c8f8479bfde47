import { ClampToEdgeWrapping, Color, type IUniform, type Material, MeshStandardMaterial, type Texture } from "three";
import { type LinearColour, linearColour, luminance } from "../../../core/colour";
import type { Disposer } from "../../../core/disposer";
import { clamp, finiteOr } from "../../../core/numbers";
import type { Steps } from "../../../core/steps";
import { makeDataTexture } from "../../files/bakes/bakedTextures";
import { pavingStones } from "../../files/bakes/stones";
import type { ThemePreset } from "../../records";
import { roadHalfWidthM } from "../../routes/roadProfile";
import { shadeFromFoot } from "../../shaders/footShadow";
import { hash3 } from "../../space/random";
import type { PhotoTexturePacks } from "../../terrain/surface/photoTexturePacks";
import type { WorldTextureSet } from "../../terrain/surface/worldTextures";
import { sinkWithLand } from "../../terrain/tiles/landEnd";
import { asphaltWear } from "../bakes/asphalt";
import { grainNoiseImage, grainSize, paintMask } from "../bakes/paint";
import { asphaltTexture, paintMaskTexture } from "../bakes/roadTextures";
import { markingMaterial } from "../materials/markingMaterial";
import { applyRoadStyle, type RoadDetail, roadMaterial, roadUniforms } from "../materials/roadMaterial";
import { shoulderMaterial } from "../materials/shoulderMaterial";
import type { RoadStyle, RoadStyleId } from "../roadStyles";
import { cityPaving, type CityRoadMaterials, cityStones, villageStones } from "./cityPaving";
import { PhotoDress } from "./photoDress";
import { imageTexture, meanLuminance, type RoadPhotos } from "./roadPhotos";
import type { StructureMaterials } from "./structureMaterials";

/** One repeat of the asphalt's fine structure covers 3 m of road, both ways. */
const detailRepeat = [(2 * roadHalfWidthM) / 3, 24] as const;

/** Materials of the road and of what lies beside it. Style, theme, weather and photos reach all sections at once. */
export class RoadSurfaces {
  readonly asphalt: MeshStandardMaterial;
  readonly linkAsphalt: MeshStandardMaterial;
  readonly paint: MeshStandardMaterial;
  readonly gravel: MeshStandardMaterial;
  readonly gravelRoad: MeshStandardMaterial;
  readonly #owned: Disposer;
  readonly #structures: StructureMaterials;
  readonly #road;
  readonly #shoulder = { uMean: { value: 0.2 } };
  /** Metres along the road over which it is blurred. */
  readonly #smear: IUniform<number> = { value: 0 };
  readonly #gravelMean: LinearColour;
  readonly #photoTint: number | undefined;
  #vergeTint = linearColour(0x8a8170);
  #wet = 0;
  #styleId: RoadStyleId | undefined;
  #macro: Texture | undefined;
  #paving: CityRoadMaterials | undefined;
  #stones = villageStones;
  /** Stones that grow smoother when they are wet. */
  readonly #wetStones: { material: MeshStandardMaterial; roughness: number }[] = [];
  #photoDress: PhotoDress | undefined;

  constructor(
    set: WorldTextureSet,
    readonly terrainMat: Material,
    photos: RoadPhotos | undefined,
    structures: StructureMaterials,
    owned: Disposer,
  ) {
    const own = <T extends { dispose(): void }>(thing: T) => owned.own(thing);
    const lay = (material: MeshStandardMaterial) => own(shadeFromFoot(sinkWithLand(material)));
    this.#owned = owned;
    this.#structures = structures;
    const detail = photos ? photoDetail(photos) : drawnDetail(set);
    own(detail.map);
    own(detail.normal);
    // Stands in for the baked wear until that is there: no traces, no cracks.
    const plainMacro = own(
      makeDataTexture(
        new Uint8Array(64).map((_, at) => (at % 4 === 1 ? 128 : 0)),
        4,
        4,
        false,
        ClampToEdgeWrapping,
      ),
    );
    this.#road = roadUniforms(plainMacro, detail.mean);
    this.asphalt = lay(roadMaterial(detail, this.#road, -2, this.#smear));
    this.linkAsphalt = lay(roadMaterial(detail, this.#road, -1, this.#smear));
    this.paint = lay(markingMaterial(own(paintMaskTexture(paintMask.picture)), detail));
    this.gravel = lay(shoulderMaterial(set.gravel, this.#shoulder));
    this.gravelRoad = lay(
      new MeshStandardMaterial({
        roughness: 0.96,
        polygonOffset: true,
        polygonOffsetFactor: -2,
        polygonOffsetUnits: -2,
      }),
    );
    this.#photoTint = photos?.vergeTint;
    this.#gravelMean = photos?.gravelMean ?? [0.2, 0.2, 0.2];
    if (photos) {
      this.#shoulder.uMean.value = luminance(this.#gravelMean);
      for (const [material, repeat] of [
        [this.gravel, 1.4 / photos.vergeScale],
        [this.gravelRoad, 1],
      ] as const) {
        material.map = own(imageTexture(photos.gravel, true, repeat));
        material.normalMap = own(imageTexture(photos.gravelNor, false, repeat));
      }
    }
    this.#colourVerge();
  }

  /**
   * Bakes the road's wear and takes over style and theme. Run it before each section: the long work is done once in a
   * program's life. `seed` is the route's.
   */
  *prepare(style: RoadStyle, theme: ThemePreset, seed: number): Steps {
    this.#road.uRoute.value = 100 * hash3(seed, 0, 941);
    if (!this.#macro) {
      const bytes = yield* asphaltWear.steps();
      this.#macro ??= this.#owned.own(asphaltTexture(bytes));
      this.#road.tMacro.value = this.#macro;
    }
    if (style.id === this.#styleId) return;
    this.#styleId = style.id;
    applyRoadStyle(this.#road, style);
    this.paint.opacity = 1 - 0.35 * style.paintWear;
    this.#vergeTint = linearColour(this.#photoTint ?? theme.road.shoulder);
    this.#colourVerge();
  }

  /** Returns the materials of paved streets, baked for the first section that has any. */
  *city(): Steps<CityRoadMaterials> {
    if (this.#paving) return this.#paving;
    yield* pavingStones.steps();
    // Another section may have been faster.
    if (this.#paving) return this.#paving;
    this.#paving = cityPaving(this.#smear, (thing) => this.#owned.own(thing), this.#stones);
    for (const material of Object.values(this.#paving) as MeshStandardMaterial[])
      this.#wetStones.push({ material, roughness: material.roughness });
    this.setWet(this.#wet);
    this.#photoDress?.refresh(this.#paving, this.#smear);
    return this.#paving;
  }

  /** Sets how wet the road is, from 0, dry, to 1. */
  setWet(wetness: number): void {
    this.#wet = clamp(finiteOr(wetness, 0), 0, 1);
    this.#road.uRain.value = this.#wet;
    this.paint.roughness = 0.62 - 0.32 * this.#wet;
    this.#colourVerge();
    for (const { material, roughness } of this.#wetStones) material.roughness = roughness * (1 - 0.55 * this.#wet);
  }

  /** Sets how far the road is blurred: the metres that are ridden in the time of the blur. */
  setMotion(travelM: number): void {
    const target = Math.min(0.6, Math.max(0, finiteOr(travelM, 0)));
    this.#smear.value += (target - this.#smear.value) * 0.15;
  }

  /** Takes photos for walls, wood and paving, as they arrive. Only the first packs count. */
  usePhotos(packs: PhotoTexturePacks): void {
    if (packs.city) this.#stones = cityStones(packs.set.scale);
    if (!packs.on || this.#photoDress) return;
    const dress = (this.#photoDress = this.#owned.own(new PhotoDress(packs, this.#structures)));
    this.#owned.defer(packs.onLoad(() => dress.refresh(this.#paving, this.#smear)));
  }

  dispose(): void {
    this.#owned.dispose();
  }

  /** Colours the verge: equally bright with any photo, and darker when wet. */
  #colourVerge(): void {
    const tint = new Color(...this.#vergeTint);
    const overPhoto = 0.4 * (1 - 0.35 * this.#wet);
    const [red, green, blue] = this.#gravelMean.map((mean) => overPhoto / Math.max(0.03, mean));
    this.gravel.color.setRGB(tint.r * red, tint.g * green, tint.b * blue);
    if (this.gravelRoad.map) this.gravelRoad.color.copy(this.gravel.color);
    else this.gravelRoad.color.copy(tint).multiplyScalar(0.75 - 0.25 * this.#wet);
  }
}

function photoDetail({ asphalt, asphaltNor, asphaltMean }: RoadPhotos): RoadDetail {
  return {
    map: imageTexture(asphalt, true, ...detailRepeat),
    normal: imageTexture(asphaltNor, false, ...detailRepeat),
    mean: luminance(asphaltMean),
  };
}

function drawnDetail({ asphaltNormal }: WorldTextureSet): RoadDetail {
  const grain = grainNoiseImage();
  const map = makeDataTexture(grain, grainSize, grainSize, true);
  map.repeat.set(...detailRepeat);
  const normal = asphaltNormal.clone();
  normal.repeat.set(0.6 * detailRepeat[0], 0.6 * detailRepeat[1]);
  return { map, normal, mean: meanLuminance(grain) };
}
