import type { Vector3Like } from "three";
import { smoothStep } from "../../../core/easing";
import { clamp } from "../../../core/numbers";
import { chunkPatch } from "../../shaders/chunkPatch";
import { type AtmosphereSettings, currentAtmosphere, resetAtmosphere } from "./atmosphere";
import { fadeColour, hazeDepthChunk } from "./hazeDepth";
import { hazeTintChunk, vec3Text } from "./hazeTint";

export interface FogChunkOptions {
  /** Altitude up to which height fog is full, and metres over which it thins out above. */
  baseY: number;
  falloff: number;
  /** The built world fades between these distances. */
  edgeStart: number;
  edgeEnd: number;
  sunDir?: Vector3Like;
  /** Strength of the haze's tint, 0 to 1. */
  sunGlow?: number;
}

/**
 * Distance in foggy weather over which things in the valley fade to 1/e of their colour: riders 70 m ahead lose a
 * third.
 */
export const evenHazeM = 173;

/** How much of the air's warmth shows with the sun at this height. */
export const lowSunHaze = (sunHaze: number, sunY: number): number => sunHaze * (1 - smoothStep(0.08, 0.5, sunY));

const varyings = /* glsl */ `
#ifdef USE_FOG
  varying float vFogDepth;
  varying vec3 vFogView;
#endif`;

const patchFog = chunkPatch<FogChunkOptions & { air: Readonly<AtmosphereSettings> }>("fog", {
  edit(chunk, { air, ...options }) {
    chunk("fog_pars_vertex").text = varyings;
    chunk("fog_vertex").text = /* glsl */ `
#ifdef USE_FOG
  vFogDepth = - mvPosition.z;
  vFogView = mvPosition.xyz * mat3( viewMatrix );
#endif`;
    const { sunDir, sunGlow = 1 } = options;
    chunk("fog_pars_fragment").text = /* glsl */ `${varyings}
#ifdef USE_FOG
  uniform vec3 fogColor;
  #ifdef FOG_EXP2
    uniform float fogDensity;
  #else
    uniform float fogNear;
    uniform float fogFar;
  #endif
  ${hazeTintChunk(sunDir && vec3Text(sunDir), sunGlow, sunDir ? lowSunHaze(air.sunHaze, sunDir.y) : 0, air.shadowTint)}
  ${hazeDepthChunk(air.depth, air.curtainM)}
#endif`;
    const step = fogStep(options, air);
    chunk("fog_fragment").text = `#if defined( USE_FOG ) && ! defined( TONE_MAPPING )\n${step("fogColor")}\n#endif`;
    // Drawn straight to the screen, colours are graded in the material: fog comes before that, or it would not match
    // the sky.
    chunk("tonemapping_fragment").before(
      "#if defined( TONE_MAPPING )",
      /* glsl */ `
#if defined( USE_FOG ) && defined( TONE_MAPPING )
${step("sRGBTransferEOTF( vec4( fogColor, 1.0 ) ).rgb")}
#endif`,
    );
  },
  samples: () => {
    const options = { baseY: 10, falloff: 110, edgeStart: 665, edgeEnd: 910 };
    const air = currentAtmosphere();
    return [
      { ...options, air },
      {
        ...options,
        air: {
          ...air,
          rich: true,
          valleyMist: 0.4,
          aerial: 0.9,
          isEven: true,
          curtainM: 900,
          depth: { land: [0.5, 0.6, 0.5], sky: [0.5, 0.7, 0.9] },
        },
      },
    ];
  },
});

function fogStep(
  { baseY, falloff, edgeStart, edgeEnd }: FogChunkOptions,
  { rich, valleyMist, aerial, isEven, curtainM }: Readonly<AtmosphereSettings>,
): (colour: string) => string {
  const mist = clamp(valleyMist, 0, 1);
  const perspective = rich ? clamp(aerial, 0, 1) : 0;
  const isRich = rich && (perspective > 0 || mist > 0);
  const text = (value: number) => value.toFixed(3);
  const falloffM = falloff * (1 - 0.5 * mist);
  const everywhere = 0.45 - 0.1 * mist + (isRich ? 0 : 0.12 * mist);
  const low = 0.55 + 0.5 * mist + (isRich ? 0 : 0.5 * mist);
  // The shader's inputs are clamped first, as broken vertices must not spread their values over the picture.
  return (colour) => /* glsl */ `
{
  float depth = clamp( vFogDepth, 0.0, 1000000.0 );
  float above = max( clamp( cameraPosition.y + vFogView.y, -100000.0, 100000.0 ) - ( ${text(baseY)} ), 0.0 );
  vec3 view = normalize( clamp( vFogView, -1000000.0, 1000000.0 ) + vec3( 0.0, 0.0001, 0.0 ) );
  float lowAir = exp( - above / ${text(falloffM)} );
  ${
    isEven
      ? `float fogAmount = 1.0 - exp( - depth * mix( 0.6, 1.0, lowAir ) / ${text(evenHazeM)} );`
      : `#ifdef FOG_EXP2
    float fogAmount = 1.0 - exp( - fogDensity * fogDensity * depth * depth );
  #else
    float fogAmount = smoothstep( fogNear, fogFar, depth );
  #endif
  fogAmount *= ${text(everywhere)} + ${text(low)} * lowAir;`
  }
  ${mist > 0 ? "fogAmount = min( fogAmount, 1.0 );" : ""}
  ${curtainM ? `fogAmount = max( fogAmount, 1.0 - exp( - max( depth - 25.0, 0.0 ) / ${text(curtainM)} ) );` : ""}
  float edge = smoothstep( ${text(edgeStart)}, ${text(edgeEnd)}, depth );
  // Hides the end of the built world. In thin air, fog gets no thicker than before the mountains behind, or a pale rim
  // would end each high valley.
  fogAmount = max( fogAmount, edge * edge * mix( 1.0, 0.3, smoothstep( 0.09 * lowAir - 0.1, 0.03, view.y ) ) * mix( 0.2, 1.0, lowAir ) );
  vec3 fogMix = vec3( fogAmount );
  ${isRich ? richSteps(mist, perspective, falloffM) : ""}
  gl_FragColor.rgb = mix( gl_FragColor.rgb, ${colour} * hazeTint( view ) * hazeDepth( view ), fogMix );
}`;
}

/**
 * Shader lines with which far surfaces lose their colour, mist fills the valleys, and blue light fogs first, red last.
 */
function richSteps(mist: number, aerial: number, falloffM: number): string {
  const veil =
    mist > 0
      ? `fogAmount = max( fogAmount, ${(0.55 * mist).toFixed(3)} * exp( - above / ${Math.max(6, 0.3 * falloffM).toFixed(3)} ) * ( 1.0 - exp( - depth / 320.0 ) ) );`
      : "";
  return /* glsl */ `
  ${fadeColour(`( 1.0 - exp2( - depth / 1400.0 ) ) * ${(0.6 * aerial).toFixed(3)}`)}
  ${veil}
  fogMix = 1.0 - pow( vec3( max( 1.0 - fogAmount, 0.0 ) ), mix( vec3( 1.0 ), vec3( 0.93, 1.0, 1.12 ), ${aerial.toFixed(3)} ) );`;
}

let undo = () => {};

/** Gives this fog to all materials compiled from now on, with the atmosphere of this moment. */
export function installFogChunks(options: FogChunkOptions): void {
  const undoLast = undo;
  undo = patchFog({ ...options, air: currentAtmosphere() });
  undoLast();
}

/** Returns to the renderer's own fog, and to clear air. */
export function restoreFogChunks(): void {
  undo();
  undo = () => {};
  resetAtmosphere();
}
