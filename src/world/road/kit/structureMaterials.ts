import { Color, DoubleSide, MeshStandardMaterial } from "three";
import type { WorldTextureSet } from "../../terrain/surface/worldTextures";
import { applyTunnelLight } from "../../shaders/tunnelLight";
import { sinkWithLand } from "../../terrain/tiles/landEnd";
import { addSurfaceSmear } from "../materials/surfaceSmear";

/**
 * Materials of everything on a road but its surface. What stands in many copies has materials of its own: one that
 * single meshes share with instanced ones makes three.js look for its shader at each change between them.
 */
export interface StructureMaterials {
  metal: MeshStandardMaterial;
  postMetal: MeshStandardMaterial;
  /** Takes its colours from the vertices. */
  vcol: MeshStandardMaterial;
  reflect: MeshStandardMaterial;
  archMat: MeshStandardMaterial;
  darkMat: MeshStandardMaterial;
  bannerMat: MeshStandardMaterial;
  concrete: MeshStandardMaterial;
  stoneMat: MeshStandardMaterial;
  tunnelInner: MeshStandardMaterial;
  lampMat: MeshStandardMaterial;
  woodMat: MeshStandardMaterial;
  postWood: MeshStandardMaterial;
}

export const stoneColour = 0xd8d2c6;

export function structureMaterials(
  set: WorldTextureSet,
  own: <T extends MeshStandardMaterial>(material: T) => T,
): StructureMaterials {
  const plain = (options: ConstructorParameters<typeof MeshStandardMaterial>[0]) =>
    own(new MeshStandardMaterial(options));
  const metal = plain({ color: 0xc8ccd0, metalness: 0.85, roughness: 0.32 });
  // Brighter than white, since the planks of the map are dark.
  const woodMat = plain({ map: set.wood, color: new Color(1.55, 1.5, 1.42), roughness: 0.9 });
  return {
    metal,
    woodMat,
    postMetal: own(metal.clone()),
    postWood: own(woodMat.clone()),
    vcol: plain({ vertexColors: true, roughness: 0.6 }),
    reflect: plain({ color: 0xff8a1e, emissive: 0xff6a00, emissiveIntensity: 0.6, roughness: 0.3 }),
    archMat: plain({ color: 0xff5a2e, roughness: 0.45, metalness: 0.2 }),
    darkMat: plain({ color: 0x24272d, roughness: 0.6, metalness: 0.3 }),
    bannerMat: plain({
      map: set.banner,
      emissiveMap: set.banner,
      emissive: 0xffffff,
      emissiveIntensity: 0.15,
      roughness: 0.7,
    }),
    concrete: plain({ map: set.plaster, color: 0xb9b6ae, roughness: 0.92 }),
    // Both sides cast shadows: with the side in the shade alone, the sun would shine through at a wall's foot.
    stoneMat: sinkWithLand(
      addSurfaceSmear(
        plain({
          map: set.stone,
          normalMap: set.stoneNormal,
          color: stoneColour,
          roughness: 0.95,
          shadowSide: DoubleSide,
        }),
        "stone",
      ),
    ),
    tunnelInner: applyTunnelLight(plain({ map: set.plaster, color: 0x8f8e8a, roughness: 0.95 })),
    lampMat: plain({ color: 0xfff1c8, emissive: 0xffe3a0, emissiveIntensity: 3.2 }),
  };
}
