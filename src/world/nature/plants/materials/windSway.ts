import { type IUniform, MeshStandardMaterial, type MeshStandardMaterialParameters } from "three";
import { materialPatch, type PatchedShader } from "../../../shaders/shaderPatch";
import { windUniforms } from "../../weather/windUniforms";

/** What all plants of a world share: its clock, in seconds. */
export interface PlantUniforms {
  uTime: IUniform<number>;
}

interface Sway {
  uniforms: PlantUniforms;
  /** Metres that a vertex sways aside for each metre of `aWind`. */
  amplitude: number;
  /** Radians per second. */
  frequency: number;
  side: number;
}

const declarations = /* glsl */ `
attribute float aWind;
attribute float aLeaf;
varying float vLeaf;
uniform float uTime;
uniform float uWindStrength;
uniform vec2 uWindDir;
uniform vec3 uWindGust;`;

/** Wood keeps its colour, whatever the tint of its instance. */
const tintStep = /* glsl */ `
#if defined( USE_COLOR ) || defined( USE_INSTANCING_COLOR )
  vColor = vec4( 1.0 );
#endif
#ifdef USE_COLOR
  vColor.rgb *= color;
#endif
#if defined( USE_INSTANCING_COLOR ) && ! defined( GRASS_FIELD )
  vColor.rgb *= mix( vec3( 1.0 ), instanceColor.rgb, min( aLeaf, 1.0 ) );
#endif
vLeaf = min( aLeaf, 1.0 );`;

const swayStep = ({ amplitude, frequency }: Sway) => /* glsl */ `
{
  #ifdef USE_INSTANCING
    vec2 foot = instanceMatrix[ 3 ].xz;
  #else
    vec2 foot = vec2( 0.0 );
  #endif
  float phase = uTime * ${frequency.toFixed(4)} + 0.11 * foot.x + 0.07 * foot.y;
  float gust = ( 0.6 + 0.4 * sin( 0.37 * uTime + 0.013 * foot.x ) ) * ( 0.4 + 2.0 * uWindStrength );
  float front = dot( foot, uWindDir ) - uWindGust.y;
  gust *= 1.0 + 1.5 * uWindGust.x * smoothstep( 0.55, 1.0, 0.5 + 0.5 * sin( 6.2831853 * front / max( uWindGust.z, 1.0 ) ) );
  float sway = ( 0.7 * sin( phase ) + 0.3 * sin( 2.7 * phase + 1.3 ) ) * aWind * ${amplitude.toFixed(4)} * gust;
  transformed.x += sway;
  transformed.z += 0.6 * sway * cos( 0.7 * phase );
}`;

/** Leaves let some of the sky's light through, most of all those below a crown. At night there is none. */
export const leafSkyLightChunk = /* glsl */ `
{
  const vec3 bright = vec3( 0.2126, 0.7152, 0.0722 );
  float sky = dot( reflectedLight.indirectDiffuse, bright ) / max( dot( diffuseColor.rgb, bright ), 0.001 );
  float upwards = smoothstep( -0.8, 0.3, dot( normal, viewMatrix[ 1 ].xyz ) );
  totalEmissiveRadiance += diffuseColor.rgb * mix( 0.32, 0.16, upwards ) * vLeaf * smoothstep( 0.04, mix( 0.22, 0.45, upwards ), sky );
}`;

/** Leaves and blades hardly shine: seen against a low sun, their level tops would be white. */
export const dullChunk = "material.specularColorBlended *= 0.3;\nmaterial.specularF90 *= 0.3;";

/** Crops are dull, and both sides of them are lit as their field is. */
export function lightAsField({ fragment }: PatchedShader): void {
  fragment.after("#include <normal_fragment_begin>", "normal *= faceDirection;\nnonPerturbedNormal = normal;");
  fragment.after("#include <lights_physical_fragment>", dullChunk);
}

const addSway = materialPatch<Sway>("wind in plants", {
  key: ({ amplitude, frequency, side }) => `wind-${amplitude}-${frequency}-${side}`,
  edit({ vertex, fragment, uniforms }, sway) {
    const { uWindStrength, uWindDir, uWindGust } = windUniforms;
    Object.assign(uniforms, { uTime: sway.uniforms.uTime, uWindStrength, uWindDir, uWindGust });
    vertex.declare(declarations);
    vertex.replace("#include <color_vertex>", tintStep);
    vertex.after("#include <begin_vertex>", swayStep(sway));
    fragment.declare("#define HAS_LEAVES\nvarying float vLeaf;");
    fragment.after("#include <lights_fragment_end>", leafSkyLightChunk);
  },
  samples: () => [windSwayMaterial({ uTime: { value: 0 } }, 0.012, 1.3)],
});

/** Material for all that grows. Its geometry says how far each vertex sways (`aWind`) and what is a leaf (`aLeaf`). */
export function windSwayMaterial(
  uniforms: PlantUniforms,
  amplitude: number,
  frequency: number,
  options?: MeshStandardMaterialParameters,
): MeshStandardMaterial {
  const material = new MeshStandardMaterial({ vertexColors: true, roughness: 0.85, metalness: 0, ...options });
  return addSway(material, { uniforms, amplitude, frequency, side: material.side });
}
