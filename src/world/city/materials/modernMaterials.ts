import { type IUniform, MeshStandardMaterial } from "three";
import { Disposer } from "../../../core/disposer";
import { makeLayerTexture } from "../../files/bakes/bakedTextures";
import { materialPatch } from "../../shaders/shaderPatch";
import { mirrorLamps, mirrorSky } from "../../shaders/skyMirror";
import { cellPx } from "../atlas/bakeCells";
import { atlasAnisotropy } from "../atlas/facadeAtlasTexture";
import { modernPictures } from "../atlas/modernAtlas";
import { ModernCell, modernCellsAcross } from "../atlas/modernCells";
import { slabJointChunk } from "./slabJoints";
import { layTiles, sampleLayer, type TileSource } from "./tileShader";

/** What modern and large buildings are drawn with. */
export interface ModernMaterials {
  /** Material of walls, roofs and all else: the cell of each face says what it shows. */
  haut: MeshStandardMaterial;
  /** Material of ropes. */
  seil: MeshStandardMaterial;
}

let made: { materials: ModernMaterials; owned: Disposer } | undefined;
let glow: IUniform<number> = { value: 0.05 };
const lit: IUniform<number> = {
  get value() {
    return glow.value;
  },
};

/** Lets windows follow this uniform from now on: it says how brightly they shine. */
export function setMembraneGlow(level: IUniform<number>): void {
  glow = level;
}

/**
 * Returns the materials, which everybody shares until they are disposed of. Run the steps of `modernPictures` before,
 * or the first call takes a while.
 */
export function modernMaterials(): ModernMaterials {
  made ??= make();
  return made.materials;
}

/** Frees the materials at the end of a world. The next use makes new ones. */
export function disposeModernMaterials(): void {
  made?.owned.dispose();
  made = undefined;
}

function make(): NonNullable<typeof made> {
  const owned = new Disposer();
  const { colours, masks } = modernPictures.picture;
  const atlas = owned.own(makeLayerTexture(colours, cellPx, true, atlasAnisotropy()));
  const mask = owned.own(makeLayerTexture(masks, cellPx / 2, false, 1));
  const haut = owned.own(
    new MeshStandardMaterial({
      name: "city-wahrzeichen",
      vertexColors: true,
      roughness: 0.78,
      metalness: 0.02,
      envMapIntensity: 1.15,
    }),
  );
  const seil = owned.own(
    new MeshStandardMaterial({ name: "city-wahrzeichen-seil", vertexColors: true, roughness: 0.45, metalness: 0.6 }),
  );
  return { materials: { haut: addSkin(haut, { atlas, mask }), seil }, owned };
}

const addSkin = materialPatch<Pick<TileSource, "atlas" | "mask">>("skin of modern buildings", {
  key: "city-wahrzeichen-3",
  edit(shader, textures) {
    layTiles(shader, { attribute: "aTile", across: modernCellsAcross, ...textures, lit, smearMax: 1 });
    const { fragment } = shader;
    fragment.declare(slabJointChunk);
    fragment.after(
      "#include <color_fragment>",
      /* glsl */ `
diffuseColor.rgb = clearGlass( diffuseColor.rgb, tileMask.r );
if ( cell == ${ModernCell.PFLASTER} ) {
  // Every other row is moved by half a slab.
  vec2 slabAt = 4.0 * tileWithin;
  diffuseColor.rgb *= 1.0 - slabJoint( vec2( slabAt.x + 0.5 * mod( floor( slabAt.y ), 2.0 ), slabAt.y ), 4.0 * tilesPerPixel );
}`,
    );
    fragment.after("#include <roughnessmap_fragment>", "roughnessFactor = mix( roughnessFactor, 0.07, tileMask.r );");
    fragment.after("#include <metalnessmap_fragment>", "metalnessFactor = mix( metalnessFactor, 0.82, tileMask.r );");
    fragment.after("#include <lights_fragment_maps>", mirrorSky("tileMask.r") + mirrorLamps("tileMask.r"));
    fragment.after(
      "#include <emissivemap_fragment>",
      /* glsl */ `
float isLit = windowLit( bay, 0.24 ) * distantPane( tileAt.xy );
totalEmissiveRadiance += townHaze() + windowLight( bay, tileAt.xy ) * ( tileMask.g * isLit * 0.6 * uLit )
  + vec3( 1.0, 0.5, 0.12 ) * ( tileMask.b * 0.6 * uLit )
  + vec3( 1.0, 0.06, 0.03 ) * ( tileMask.a * ( 0.2 + 0.5 * uLit ) );
// Lamps within a tent shine through its cloth.
if ( cell == ${ModernCell.MEMBRAN} ) totalEmissiveRadiance += 0.18 * uLit * diffuseColor.rgb;`,
    );
  },
  samples: (apply) => [
    apply(new MeshStandardMaterial({ vertexColors: true }), { atlas: sampleLayer(), mask: sampleLayer() }),
  ],
});
