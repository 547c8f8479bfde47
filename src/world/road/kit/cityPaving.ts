import { type IUniform, MeshStandardMaterial, type Texture } from "three";
import { luminance } from "../../../core/colour";
import { stoneTextures } from "../../files/bakes/bakedTextures";
import { pavingStones, type StonePicture } from "../../files/bakes/stones";
import { shadeFromFoot } from "../../shaders/footShadow";
import { sinkWithLand } from "../../terrain/tiles/landEnd";
import { addSetts } from "../materials/settsMaterial";
import { addStoneSmear } from "../materials/surfaceSmear";
import { textureMeanColour } from "./roadPhotos";

/** Paving of streets, and the edges beside them. */
export interface CityRoadMaterials {
  cobble: MeshStandardMaterial;
  gutter: MeshStandardMaterial;
  curb: MeshStandardMaterial;
  walk: MeshStandardMaterial;
}

/** Metres of road in one unit of a material's texture coordinates. */
const pavingUnitM: Readonly<Record<keyof CityRoadMaterials, number>> = { cobble: 2.4, gutter: 2.4, curb: 1, walk: 1.2 };

/** Lets a material show its textures as its kind of paving does. Call it again after these were replaced. */
export function layPaving(
  kind: keyof CityRoadMaterials,
  material: MeshStandardMaterial,
  smear: IUniform<number>,
): MeshStandardMaterial {
  const unitM = pavingUnitM[kind];
  // Gutters and pavements have their rows of stones along the road.
  if (kind !== "cobble") return addStoneSmear(material, smear, unitM, kind !== "curb");
  return addSetts(material, smear, unitM, Math.max(0.01, luminance(textureMeanColour(material.map))));
}

/**
 * How often drawn stones repeat, compared with those in villages. Plain machines keep drawn stones; in a city these are
 * as large as those of its photos.
 */
export interface StoneRepeats {
  cobble: number;
  slab: number;
}
export const villageStones: StoneRepeats = { cobble: 1, slab: 1 };
export const cityStones = ({ cobble, walk }: Readonly<Record<"cobble" | "walk", number>>): StoneRepeats => ({
  cobble: 1 / cobble,
  slab: 1.8 / walk,
});

/** Creates the materials of paved streets. Run the steps of `pavingStones` before, or this takes a while. */
export function cityPaving(
  smear: IUniform<number>,
  own: <T extends { dispose(): void }>(thing: T) => T,
  repeats = villageStones,
): CityRoadMaterials {
  const { picture } = pavingStones;
  const maps = (stones: StonePicture, repeat = 1) =>
    stoneTextures(stones).map((texture) => {
      texture.repeat.setScalar(repeat);
      return own(texture);
    });
  const [cobble, slab, granite] = [
    maps(picture.cobble, repeats.cobble),
    maps(picture.slab, repeats.slab),
    maps(picture.granite),
  ];
  const paving = (
    kind: keyof CityRoadMaterials,
    [map, normalMap]: readonly Texture[],
    color: number,
    roughness: number,
    offset = 0,
  ) => {
    const material = own(shadeFromFoot(sinkWithLand(new MeshStandardMaterial({ map, normalMap, color, roughness }))));
    if (offset !== 0)
      Object.assign(material, { polygonOffset: true, polygonOffsetFactor: offset, polygonOffsetUnits: offset });
    return layPaving(kind, material, smear);
  };
  return {
    cobble: paving("cobble", cobble, 0xffffff, 0.78, -2),
    gutter: paving("gutter", cobble, 0xd9d6cf, 0.82, -1),
    curb: paving("curb", granite, 0xffffff, 0.7),
    walk: paving("walk", slab, 0xffffff, 0.9),
  };
}
