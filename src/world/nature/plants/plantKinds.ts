import { type BufferGeometry, Color, DoubleSide, type Material, MeshStandardMaterial } from "three";
import type { ThemePreset } from "../../records";
import { applyPhotoTextures } from "../../terrain/surface/photoSurface";
import type { PhotoTexturePacks } from "../../terrain/surface/photoTexturePacks";
import { surfaceKinds } from "../../files/models/surfaceKinds";
import { grassMaterial } from "./materials/grassMaterial";
import { leafPatterned, sprayShadowMaterial } from "./materials/leafPattern";
import { leafSprayTexture } from "./materials/leafSprays";
import { needleSprays } from "./materials/needleSprays";
import { stoneSurfaced } from "./materials/stoneSurface";
import { sunflowerMaterial } from "./materials/sunflowerMaterial";
import { vineMaterial } from "./materials/vineMaterial";
import { type PlantUniforms, windSwayMaterial } from "./materials/windSway";
import type { PlantKind } from "../plantCatalog";
import { rockGeometry } from "./shapes/rocks";
import { broadleafGeometry, bushGeometry, farBushGeometry, pineGeometry, poplarGeometry } from "./shapes/trees";
import { farReedGeometry, reedTuftGeometry } from "./shapes/tufts";

/** How one kind looks without a model. */
export interface PlantForm {
  kind: PlantKind;
  near: () => BufferGeometry;
  /** Form for the distance. Without one, the near form shrinks away. */
  far?: () => BufferGeometry;
  material: Material;
  /** Material for shadow maps; by default three's own. */
  shadow?: Material;
  palette: readonly Color[];
  /** Factors on the usual near and far radius, and on the usual number of plants. */
  nearF: number;
  farF: number;
  budget: number;
}

export type PlantMaterials = ReturnType<typeof plantMaterials>;

/** Snow line of a world without snow: no stone lies as high. */
const noSnowY = 1e5;

export function plantMaterials(uniforms: PlantUniforms, photos?: PhotoTexturePacks, snowY = noSnowY) {
  const sprays = leafSprayTexture();
  const needles = leafSprayTexture(needleSprays);
  const materials = {
    leafy: leafPatterned(windSwayMaterial(uniforms, 0.012, 1.3, { roughness: 0.82, side: DoubleSide }), {
      edge: 0.8,
      sprays,
    }),
    leafShadow: sprayShadowMaterial(sprays),
    needle: leafPatterned(windSwayMaterial(uniforms, 0.006, 0.9, { side: DoubleSide }), { edge: 0.5, sprays: needles }),
    vine: leafPatterned(vineMaterial(uniforms), { edge: 0, sprays }),
    /** Straw is a bright whole: clumps and gaps as in crowns would turn it brown. */
    crop: windSwayMaterial(uniforms, 0.006, 0.9, { roughness: 0.9 }),
    sunflower: sunflowerMaterial(uniforms),
    rock: stoneSurfaced(new MeshStandardMaterial({ vertexColors: true, roughness: 0.9 }), snowY),
    dune: grassMaterial(uniforms, 0.11, 2.1),
    reed: windSwayMaterial(uniforms, 0.06, 1.7, { roughness: 0.9, side: DoubleSide }),
  };
  materials.leafy.addEventListener("dispose", () => sprays.dispose());
  materials.needle.addEventListener("dispose", () => needles.dispose());
  applyPhotoTextures(materials.leafy, photos);
  applyPhotoTextures(materials.needle, photos);
  applyPhotoTextures(materials.rock, photos, surfaceKinds.fels);
  return materials;
}

export const colours = (values: readonly number[]): Color[] => values.map((value) => new Color(value));

/** Forms of all kinds of plants in a theme, in the order in which their layers are refreshed. */
export function plantForms(
  { leaves, pine, ground, scatter }: ThemePreset,
  { leafy, leafShadow, needle, rock, dune, reed }: PlantMaterials,
): PlantForm[] {
  const rocks = [ground.rock, ground.rock2, 0x9a958c, 0x86827b];
  return [
    {
      kind: "broadleaf",
      near: () => broadleafGeometry(true, 11),
      far: () => broadleafGeometry(false, 12),
      material: leafy,
      shadow: leafShadow,
      palette: colours(leaves),
      nearF: 1,
      farF: 1,
      budget: 1,
    },
    {
      kind: "pine",
      near: () => pineGeometry(true, 21),
      far: () => pineGeometry(false, 22),
      material: needle,
      shadow: leafShadow,
      palette: colours(pine),
      nearF: 1,
      farF: 1,
      budget: 1,
    },
    {
      kind: "poplar",
      near: () => poplarGeometry(true, 31),
      far: () => poplarGeometry(false, 32),
      material: leafy,
      shadow: leafShadow,
      palette: colours(leaves.slice(0, 3)),
      nearF: 1,
      farF: 1,
      budget: 1,
    },
    {
      kind: "bush",
      near: () => bushGeometry(41),
      far: () => farBushGeometry(42),
      material: leafy,
      shadow: leafShadow,
      palette: colours(leaves),
      nearF: 0.5,
      farF: 0.5,
      budget: 0.5,
    },
    {
      kind: "rock",
      near: () => rockGeometry(true, 51),
      far: () => rockGeometry(false, 52),
      material: rock,
      palette: colours(rocks),
      nearF: 0.7,
      farF: 0.8,
      budget: 0.7,
    },
    {
      kind: "reed",
      near: () => reedTuftGeometry(16, 1.6, 61, 0x5d6b38, 0xc8b878),
      far: () => farReedGeometry(18, 1.6, 62, 0x4a5a2e, 0xa8a868),
      material: reed,
      palette: colours([0xffffff, 0xf0f0e0]),
      nearF: 0.4,
      farF: 0,
      budget: 0.6,
    },
    ...(scatter.dunes > 0
      ? [
          {
            kind: "dune",
            near: () => reedTuftGeometry(20, 0.85, 81, 0x8a8c55, 0xd8d49a, 0, 1.2),
            material: dune,
            palette: colours([0xffffff]),
            nearF: 0.5,
            farF: 0,
            budget: 0.5,
          } satisfies PlantForm,
        ]
      : []),
  ];
}
