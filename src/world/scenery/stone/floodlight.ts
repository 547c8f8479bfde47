import type { IUniform } from "three";
import { clamp } from "../../../core/numbers";
import { rockNoiseChunk } from "../../shaders/rockRelief";
import type { PatchedShader } from "../../shaders/shaderPatch";
import { declareWorldPlace } from "../../shaders/worldPlace";

/** How dark it is, 0 to 1, for all stone, whatever world it stands in. */
const nightLevel: IUniform<number> = { value: 0 };

/** Sets how dark it is, 0 to 1. That is also how strongly floodlights shine, and lamps behind church windows. */
export function setNightLevel(level: number): void {
  nightLevel.value = clamp(level, 0, 1);
}

const floodlightChunk = /* glsl */ `
varying float vStoneY;
uniform float uNacht;
uniform float uFloodShare;
uniform float uFloodStretch;
// Faint stains, as wide as several bays: narrower ones would run across piers and ledges as a pattern does on cloth.
float patina() {
  vec3 place = vPlace + placeOrigin;
  return mix( 0.84, 1.04, rockNoise( place * vec3( 0.05, 0.025, 0.05 ) ).x );
}
// Light from lamps at a building's foot: bright enough to stand out, and still darker than by day. Its colour is
// stronger than it should look, since our tone mapping takes colour from warm light.
vec3 flood( vec3 albedo, vec3 lean ) {
  float y = vStoneY * uFloodStretch;
  float up = smoothstep( -2.0, 150.0, y );
  float foot = 1.0 - smoothstep( 0.0, 28.0, y );
  vec3 tint = mix( vec3( 1.0, 0.43, 0.02 ), vec3( 1.0, 0.51, 0.05 ), up );
  float strength = ( mix( 1.25, 0.62, up ) + 0.9 * foot ) * mix( 1.25, 0.42, up );
  // Roofs turn away from the lamps: on snow, even a little light is too much.
  float facing = pow2( 1.0 - 0.78 * max( 0.0, vPlaceNormal.y ) );
  // Light comes from below and a little from one side, so that ledges, tracery and piers stand out.
  float relief = clamp( 1.0 - 1.1 * ( lean.y - max( 0.0, vPlaceNormal.y ) ) + 0.3 * dot( lean.xz, vec2( 0.8, 0.6 ) ), 0.2, 2.0 );
  return ( 1.9 * albedo + 0.03 ) * tint * ( 0.19 * strength * relief * facing * uFloodShare * uNacht );
}
// Light of lamps inside, through the panes of a window, each in its own colour.
vec3 lampsBehind( vec3 albedo, float isLit ) {
  return vec3( 1.0, 0.5, 0.06 ) * ( 0.3 + min( 8.0 * albedo, 0.7 ) ) * ( mix( 0.03, 0.7, isLit ) * uNacht );
}`;

/** Height in metres towards which floodlight fades on a town's great churches. */
export const greatChurchM = 150;
/** Factor on the floodlight of great churches. They stand among street lamps, and outshine them. */
export const greatChurchShare = 2;

/**
 * Adds the shader functions `patina()`, `flood(albedo, lean)` and `lampsBehind(albedo, isLit)`; `lean` is the normal of
 * the stone's relief in the world. `share` is how much of the floodlight falls on this stone, and `heightM` how high
 * its building is.
 */
export function addFloodlight(shader: PatchedShader, share: number, heightM = greatChurchM): void {
  const { vertex, fragment, uniforms } = shader;
  uniforms.uNacht = nightLevel;
  uniforms.uFloodShare = { value: share };
  uniforms.uFloodStretch = { value: greatChurchM / heightM };
  declareWorldPlace(shader);
  vertex.declare("varying float vStoneY;");
  vertex.after("#include <begin_vertex>", "vStoneY = position.y;");
  fragment.declare(rockNoiseChunk);
  fragment.declare(floodlightChunk);
}
