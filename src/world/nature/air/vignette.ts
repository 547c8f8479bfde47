import { OutputPass } from "three/addons/postprocessing/OutputPass.js";
import { materialPatch } from "../../shaders/shaderPatch";

const patchVignette = materialPatch<{ value: number }>("vignette", {
  key: "-vignette",
  edit({ fragment, uniforms }, strength) {
    uniforms.uVignette = strength;
    fragment.declare("uniform float uVignette;");
    fragment.before(
      "#ifdef SRGB_TRANSFER",
      /* glsl */ `
gl_FragColor.rgb *= 1.0 - uVignette * smoothstep( 0.18, 0.62, 1.6 * dot( vUv - 0.5, vUv - 0.5 ) );`,
    );
  },
  samples: (apply) => [apply(new OutputPass().material, { value: 0.3 })],
});

/** Darkens the picture towards its corners. */
export function addVignette({ material }: OutputPass, strength: number): void {
  patchVignette(material, { value: strength });
}
