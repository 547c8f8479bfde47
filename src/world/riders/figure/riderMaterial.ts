import { MeshStandardMaterial } from "three";
import { materialPatch } from "../../shaders/shaderPatch";
import { applyRiderFill } from "./riderFill";

/**
 * Cloth and lacquer in one material, so that a whole figure is one draw call: the colour's fourth value tells them
 * apart.
 */
const patchGloss = materialPatch("rider gloss", {
  key: "-rider-gloss",
  edit({ fragment }) {
    fragment.after("#include <roughnessmap_fragment>", "roughnessFactor = mix( 0.78, 0.3, vColor.a );");
    fragment.after("#include <metalnessmap_fragment>", "metalnessFactor = 0.35 * vColor.a;");
  },
  samples: (apply) => [apply(new MeshStandardMaterial({ vertexColors: true }))],
});

export function riderMaterial(): MeshStandardMaterial {
  const material = patchGloss(new MeshStandardMaterial({ vertexColors: true }));
  applyRiderFill(material);
  return material;
}
