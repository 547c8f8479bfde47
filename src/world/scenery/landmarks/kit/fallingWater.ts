import { type IUniform, MeshStandardMaterial } from "three";
import { waterNoise } from "../../../nature/water/shading/waveShader";
import { materialPatch } from "../../../shaders/shaderPatch";

const time: IUniform<number> = { value: 0 };

/** Sets the time for all falling water, so that it runs on. */
export function runWater(timeS: number): void {
  time.value = timeS;
}

/** Metres that water runs on its way over a sill until it meets the river again. */
const waterFootM = 5.2;

/**
 * Draws falling water. Texture coordinates count metres across the stream and down it. In the first metre, water is a
 * sheet of glass in its own colour. Then it breaks into white threads, boils where it meets the river, and leaves foam
 * that tears and dissolves. Water without a stream, as in a fountain, stays in that first metre.
 */
export const addFallingWater = materialPatch("falling water", {
  key: "wahrzeichen-gischt-1",
  edit({ vertex, fragment, uniforms }) {
    uniforms.uFallTime = time;
    vertex.declare("varying vec2 vStream;");
    vertex.after("#include <begin_vertex>", "vStream = uv;");
    fragment.declare(/* glsl */ `
varying vec2 vStream;
uniform float uFallTime;`);
    fragment.declare(waterNoise);
    fragment.after(
      "#include <color_fragment>",
      /* glsl */ `
float fallWhite;
{
  float down = vStream.y;
  float t = uFallTime;
  float wander = waterNoise( vec2( 0.4 * vStream.x, 0.12 * down - 0.2 * t ) );
  float foot = ${waterFootM.toFixed(1)} + 1.6 * ( wander - 0.5 );
  // From afar, threads and holes are one even tone.
  float lost = smoothstep( 0.12, 0.7, length( fwidth( vStream ) ) );
  float threads = 0.6 * waterNoise( vec2( 1.7 * vStream.x + wander, 0.45 * down - 1.5 * t ) ) + 0.4 * waterNoise( vec2( 5.3 * vStream.x, 0.9 * down - 2.9 * t ) );
  vec2 drifting = vStream - vec2( 0.0, 0.8 * t );
  float torn = 0.5 * waterNoise( 0.8 * drifting + 2.0 * wander ) + 0.32 * waterNoise( 2.1 * drifting ) + 0.18 * waterNoise( 5.7 * drifting );
  float broken = smoothstep( 1.5, foot, down );
  float sheet = mix( smoothstep( 0.95 - 0.85 * broken, 1.35 - 0.85 * broken, threads + 0.15 ), 0.85 * broken, lost );
  float left = 1.0 - smoothstep( foot - 0.5, foot + 8.0 + 3.0 * wander, down );
  float foam = mix( smoothstep( 1.0 - 0.95 * left, 1.35 - 0.95 * left, torn + 0.2 ), left * left, lost );
  float river = smoothstep( foot - 0.8, foot + 0.5, down );
  fallWhite = mix( sheet, foam, river );
  diffuseColor.rgb = mix( diffuseColor.rgb, vec3( 0.8, 0.85, 0.86 ) * ( 0.78 + 0.4 * mix( threads, torn, river ) ), fallWhite );
  diffuseColor.a = mix( mix( diffuseColor.a, 0.97, sheet ), 0.94 * foam, river );
}`,
    );
    fragment.after("#include <roughnessmap_fragment>", "roughnessFactor = mix( roughnessFactor, 0.8, fallWhite );");
  },
  samples: (apply) => [apply(new MeshStandardMaterial({ vertexColors: true, transparent: true }))],
});
