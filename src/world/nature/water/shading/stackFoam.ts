import { type IUniform, MeshStandardMaterial } from "three";
import { materialPatch } from "../../../shaders/shaderPatch";
import { declareWorldPlace } from "../../../shaders/worldPlace";
import { waterNoise } from "./waveShader";

/** Each wave runs up around the rock and draws back, and leaves torn foam behind. */
const breakWaves = materialPatch<IUniform<number>>("foam around rocks", {
  key: "-stack-foam",
  edit(shader, time) {
    const { fragment, uniforms } = shader;
    declareWorldPlace(shader);
    uniforms.uWTime = time;
    fragment.declare("uniform float uWTime;");
    fragment.declare(waterNoise);
    fragment.after(
      "#include <color_fragment>",
      /* glsl */ `
{
  vec2 place = vPlace.xz + placeOrigin.xz;
  float near = diffuseColor.a;
  float a = waterNoise( 0.11 * place + vec2( 0.05 * uWTime, 0.0 ) );
  float wave = 0.5 + 0.5 * sin( 1.1 * uWTime + 7.0 * a );
  float rim = smoothstep( 0.72 - 0.35 * wave, 0.95 - 0.25 * wave, near );
  float left = 0.65 * smoothstep( 0.0, 0.6, near ) * smoothstep( 0.3, 0.7, waterNoise( 0.23 * place - vec2( 0.0, 0.09 * uWTime ) ) );
  float foam = max( 0.8 * rim, left );
  vec2 torn = place + 1.5 * vec2( a, wave );
  float threads = 0.45 * waterNoise( 0.8 * torn ) + 0.35 * waterNoise( 2.3 * torn + 7.0 ) + 0.2 * waterNoise( 6.1 * torn );
  float pixelM = sqrt( length( dFdx( place ) ) * length( dFdy( place ) ) );
  diffuseColor.a = 0.85 * mix( smoothstep( 1.05 - 0.75 * foam, 1.25 - 0.75 * foam, threads + 0.22 ) * smoothstep( 0.0, 0.15, foam ), 0.8 * foam, smoothstep( 0.15, 0.8, pixelM ) );
}`,
    );
  },
  samples: () => [stackFoamMaterial({ value: 0 })],
});

/** Foam on a mesh whose vertex colours say how near the rock is. `time` is that of the water, in seconds. */
export function stackFoamMaterial(time: IUniform<number>): MeshStandardMaterial {
  return breakWaves(
    new MeshStandardMaterial({
      color: 0xeef3f5,
      roughness: 1,
      vertexColors: true,
      transparent: true,
      depthWrite: false,
      polygonOffset: true,
      polygonOffsetFactor: -2,
      polygonOffsetUnits: -8,
    }),
    time,
  );
}
