import type { MeshStandardMaterial } from "three";
import { DoubleSide } from "three";
import { materialPatch } from "../../../shaders/shaderPatch";
import { type PlantUniforms, windSwayMaterial } from "./windSway";

/** Neighbours differ a little, and whole stretches are yellower. */
const hueStep = /* glsl */`
#ifdef USE_INSTANCING
{
  vec2 foot = instanceMatrix[ 3 ].xz;
  float own = fract( dot( foot, vec2( 0.7548777, 0.5698403 ) ) );
  float patches = 0.5 + 0.5 * sin( 0.043 * foot.x + 1.7 ) * sin( 0.051 * foot.y );
  vColor.rgb *= mix( vec3( 0.86, 0.93, 0.88 ), vec3( 1.08, 1.05, 0.92 ), own ) * mix( vec3( 1.0 ), vec3( 1.06, 1.03, 0.86 ), 0.35 * patches );
}
#endif`;

const addHues = materialPatch("hues of grass", {
  key: "-grass",
  edit({ vertex }) { vertex.after("#include <fog_vertex>", hueStep); },
  samples: () => [grassMaterial({ uTime: { value: 0 } }, 0.11, 2.1)],
});

export function grassMaterial(uniforms: PlantUniforms, amplitude: number, frequency: number): MeshStandardMaterial {
  return addHues(windSwayMaterial(uniforms, amplitude, frequency, { roughness: 0.9, side: DoubleSide }));
}
