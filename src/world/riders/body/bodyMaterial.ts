import { MeshStandardMaterial, type SkinnedMesh } from "three";
import { materialPatch } from "../../shaders/shaderPatch";
import { applyRiderFill } from "../figure/riderFill";
import type { KitColors } from "../kitColors";
import type { RiderLook } from "../looks";
import { setMorphs } from "./bodyMesh";
import { clothRelief } from "./clothRelief";
import {
  colourSteps,
  fragmentDeclarations,
  skinGlow,
  vertexDeclarations,
  vertexFunctions,
  vertexSteps,
} from "./kitShader";
import { type KitUniforms, kitUniforms, skinTint } from "./kitUniforms";
import type { RiderBodyModel } from "./riderBodyModel";
import { chooseSkin } from "./skinChoice";
import { loadSkinTexture, modelSkin, skinPx } from "./skinTextures";

const wearKit = materialPatch<{ model: RiderBodyModel; kit: KitUniforms }>("rider kit", {
  key: ({ model: { frame, face } }) => `rider-mh-${frame.female ? "w" : "m"}${face ? "" : "-plain"}`,
  edit({ vertex, fragment, uniforms }, { model, kit }) {
    Object.assign(uniforms, kit);
    vertex.declare(vertexDeclarations + vertexFunctions);
    vertex.after("#include <skinning_vertex>", vertexSteps(model.edges));
    fragment.declare(fragmentDeclarations(model));
    fragment.replace("#include <map_fragment>", colourSteps(model));
    fragment.after("#include <normal_fragment_maps>", clothRelief);
    fragment.after("#include <lights_fragment_end>", skinGlow);
  },
  samples: () => [],
});

export interface BodyMaterialOptions {
  /** Chooses skin, face and build. */
  name: string;
  isOwn?: boolean;
  isFemale?: boolean;
  /** How dark the stubble is, 0 to 1. */
  stubble?: number;
}

/** Creates the material of one rider: skin with the kit on it. A skin from a file comes a little later. */
export function bodyMaterial(
  model: RiderBodyModel,
  look: RiderLook,
  kit: KitColors,
  { name, isOwn = false, isFemale = model.frame.female, stubble = 0 }: BodyMaterialOptions,
): MeshStandardMaterial {
  const { frame, face } = model;
  const uniforms = kitUniforms(look, kit, isFemale, frame, stubble);
  const px = skinPx(isOwn);
  const map = modelSkin(model, px);
  const material = wearKit(new MeshStandardMaterial({ map, roughness: 0.72 }), { model, kit: uniforms });
  applyRiderFill(material);

  const skin = face?.skins.get(chooseSkin(name, look.skin, isOwn).skin);
  if (!skin || !map) return material;
  const tint = () => {
    uniforms.uSkin.value = skinTint(look.skin, skin.mean, 0.55);
  };
  if (!skin.file) {
    tint();
    return material;
  }
  let isGone = false;
  material.addEventListener("dispose", () => {
    isGone = true;
  });
  void loadSkinTexture(skin.file, map, px).then((texture) => {
    if (!texture || isGone) return;
    material.map = texture;
    tint();
  });
  return material;
}

/** Gives a rider's mesh the face and build that go with their name. */
export function shapeBody(
  mesh: SkinnedMesh,
  { face }: RiderBodyModel,
  { skin }: RiderLook,
  { name, isOwn = false }: BodyMaterialOptions,
): void {
  setMorphs(mesh, face ? chooseSkin(name, skin, isOwn).morph : {});
}
