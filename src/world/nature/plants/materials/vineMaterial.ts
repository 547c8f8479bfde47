import type { MeshStandardMaterial } from "three";
import { materialPatch } from "../../../shaders/shaderPatch";
import { dullChunk, type PlantUniforms, windSwayMaterial } from "./windSway";

/** Against the sun, leaves glow yellow-green. */
const backLightChunk = /* glsl */ `
#if NUM_DIR_LIGHTS > 0
{
  vec3 sun = directionalLights[ 0 ].direction;
  float towards = saturate( dot( -geometryViewDir, sun ) );
  float behind = saturate( dot( -normal, sun ) );
  float through = ( 0.75 * towards * towards + 0.35 * behind ) * vLeaf;
  totalEmissiveRadiance += diffuseColor.rgb * vec3( 1.0, 1.12, 0.62 ) * directionalLights[ 0 ].color * through * 0.4;
}
#endif`;

const addBackLight = materialPatch("light through vines", {
  key: "-vine",
  edit({ fragment }) {
    fragment.after("#include <lights_physical_fragment>", dullChunk);
    fragment.after("#include <lights_fragment_end>", backLightChunk);
  },
  samples: () => [vineMaterial({ uTime: { value: 0 } })],
});

export function vineMaterial(uniforms: PlantUniforms): MeshStandardMaterial {
  return addBackLight(windSwayMaterial(uniforms, 0.012, 1.3, { roughness: 0.8 }));
}
