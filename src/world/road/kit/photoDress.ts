import { Color, type IUniform, type MeshStandardMaterial, type Texture } from "three";
import type { PhotoEntry } from "../../terrain/surface/packPhotos";
import { usePackChannel } from "../../terrain/surface/photoSurface";
import type { PhotoTexturePacks } from "../../terrain/surface/photoTexturePacks";
import { type CityRoadMaterials, layPaving } from "./cityPaving";
import { textureMeanColour } from "./roadPhotos";
import { stoneColour, type StructureMaterials } from "./structureMaterials";

interface Dress {
  photo: Texture;
  copies: readonly Texture[];
}

/** Puts photos on a road's materials as they arrive. Each material keeps the colour that it had on average. */
export class PhotoDress {
  readonly #packs: PhotoTexturePacks;
  readonly #colours = new Map<MeshStandardMaterial, Color>();
  readonly #worn = new Map<MeshStandardMaterial, Dress>();
  readonly #channels: readonly (() => void)[];

  constructor(
    packs: PhotoTexturePacks,
    readonly structures: StructureMaterials,
  ) {
    this.#packs = packs;
    const { concrete, tunnelInner, woodMat, postWood } = structures;
    for (const material of [concrete, tunnelInner, woodMat, postWood]) material.color.copy(this.#colourOf(material));
    this.#channels = [
      usePackChannel(concrete, packs.tBuild2, packs.mBuild2, 1, 3),
      usePackChannel(tunnelInner, packs.tBuild2, packs.mBuild2, 1, 2.5),
      usePackChannel(woodMat, packs.tBuild, packs.mBuild, 3, 1.5, alongPlank),
      usePackChannel(postWood, packs.tBuild, packs.mBuild, 3, 1.5, alongPlank),
    ];
  }

  refresh(paving: CityRoadMaterials | undefined, smear: IUniform<number>): void {
    for (const refresh of this.#channels) refresh();
    const {
      road: { stone, walk, cobble },
      set: { scale, wall },
    } = this.#packs;
    // Walls take the photo of old masonry, except in a town: there they are of cut blocks, as low parapets would show
    // only half a stone of the photo and its stains.
    if (stone && !this.#packs.city) this.#wear(this.structures.stoneMat, stone, 1.2 / scale.wall, wall.tint);
    if (!paving) return;
    const pave = (kind: keyof CityRoadMaterials, photo: PhotoEntry | undefined, repeat: number) => {
      if (photo && this.#wear(paving[kind], photo, repeat)) layPaving(kind, paving[kind], smear);
    };
    pave("walk", walk, 0.6 / scale.walk);
    pave("cobble", cobble, 1.2 / scale.cobble);
    pave("gutter", cobble, 1.2 / scale.cobble);
  }

  dispose(): void {
    for (const { copies } of this.#worn.values()) for (const copy of copies) copy.dispose();
    this.#worn.clear();
  }

  /**
   * Puts a photo on a material. Returns false when the material already shows it. `tint` takes the place of the stone's
   * own colour.
   */
  #wear(material: MeshStandardMaterial, photo: PhotoEntry, repeat: number, tint?: number): boolean {
    const worn = this.#worn.get(material);
    if (worn?.photo === photo.map) return false;
    const copyOf = (texture: Texture) => {
      const copy = texture.clone();
      copy.repeat.set(repeat, repeat);
      return copy;
    };
    const target = this.#colourOf(material).clone();
    if (tint !== undefined) target.multiply(divided(new Color(tint), new Color(stoneColour)));
    material.color.copy(divided(target, new Color(...photo.rgb), 0.02));
    material.map = copyOf(photo.map);
    material.normalMap = photo.normal ? copyOf(photo.normal) : null;
    // The green of a photo's normals points up the picture, whose rows run down.
    material.normalScale.y = photo.normal ? -Math.abs(material.normalScale.y) : Math.abs(material.normalScale.y);
    material.needsUpdate = true;
    for (const copy of worn?.copies ?? []) copy.dispose();
    this.#worn.set(material, {
      photo: photo.map,
      copies: [material.map, material.normalMap].filter((copy) => copy !== null),
    });
    return true;
  }

  /** Mean colour of a material, with that of its texture. */
  #colourOf(material: MeshStandardMaterial): Color {
    let colour = this.#colours.get(material);
    if (!colour)
      this.#colours.set(
        material,
        (colour = material.color.clone().multiply(new Color(...textureMeanColour(material.map)))),
      );
    return colour;
  }
}

/**
 * Turns and cuts a photo for planks: its twelve planks lie across the picture, those of a fence along it. A rail is one
 * of them.
 */
function alongPlank(photo: Texture): void {
  photo.rotation = Math.PI / 2;
  photo.repeat.y = 0.6;
  photo.offset.y = 0.142;
}

function divided(colour: Color, by: Color, least = 0): Color {
  return new Color(
    colour.r / Math.max(least, by.r),
    colour.g / Math.max(least, by.g),
    colour.b / Math.max(least, by.b),
  );
}
