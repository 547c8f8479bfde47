import { FXAAPass } from "three/addons/postprocessing/FXAAPass.js";
import { materialPatch } from "../../shaders/shaderPatch";

/**
 * Reads the picture at its base mip level: the search of FXAA runs in branches, where the graphics card can't choose a
 * level itself.
 */
const readBaseLevel = materialPatch("sharp fxaa", {
  key: "-base-level",
  edit: ({ fragment }) => fragment.replace("return texture( tex2D, uv );", "return textureLod( tex2D, uv, 0.0 );"),
  samples: (apply) => [apply(new FXAAPass().material)],
});

export function sharpFxaaPass(): FXAAPass {
  const pass = new FXAAPass();
  readBaseLevel(pass.material);
  return pass;
}
