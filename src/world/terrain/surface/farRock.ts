import { rockNoiseChunk, rockReliefChunk } from "../../shaders/rockRelief";
import type { PatchedShader } from "../../shaders/shaderPatch";

/** Nearer than this, land looks as it is built, since people ride, trees stand and cameras move there. */
const builtM = 330;

/**
 * Rock walls far away. The ground's mesh is smooth there, and its photos are finer than a pixel: walls looked like wax. Here they get ribs,
 * gullies and layers, with snow or grass on the ledges, and an outline that is no ruled curve.
 */
export function addFarRock({ vertex, fragment }: PatchedShader): void {
  vertex.declare(rockNoiseChunk);
  vertex.after("#include <begin_vertex>", /* glsl */`
{
  vec3 from = ( modelMatrix * vec4( position, 1.0 ) ).xyz;
  float wall = ( 1.0 - smoothstep( 0.35, 0.62, normal.y ) ) * smoothstep( ${builtM.toFixed(1)}, ${(1.8 * builtM).toFixed(1)}, distance( from.xz, cameraPosition.xz ) ) * smoothstep( 0.2, 0.6, aMix.x + aMix.w );
  if ( wall > 0.0 ) transformed.xz += normalize( normal.xz + 0.0001 ) * wall * ( 46.0 * rockNoise( from / vec3( 95.0, 120.0, 95.0 ) ).x - 4.0 );
}`);
  fragment.declare(rockReliefChunk);
}

/** Behind the ground's colours, which leave the share of rock and snow. */
export const farRockColour = /* glsl */`
vec3 farRise = vec3( 0.0 );
{
  float crag = max( rockW, snowW * steep ) * smoothstep( 0.1, 0.5, rockTexel );
  if ( crag > 0.0 ) {
    vec3 at = vPlace + placeOrigin;
    vec4 forms = rockForms( at );
    // Snow fills the edges of layers, and softens what lies below it.
    vec2 layers = rockLayers( at, forms.x ) * ( 1.0 - 0.8 * snowW );
    float held = smoothstep( 0.25, 0.75, layers.x + 0.8 * ( 0.5 - forms.x ) + 0.5 * placeNormal.y - 0.1 ) * rockW * ( 1.0 - snowW );
    vec3 cover = mix( 0.55 * uGrassC, 0.8 * uSnow, smoothstep( 0.0, 0.12, vMix.w ) );
    diffuseColor.rgb = mix( diffuseColor.rgb, cover, 0.35 * held * crag );
    diffuseColor.rgb *= mix( 1.0, ( 1.0 + 1.2 * ( forms.x - 0.52 ) ) * ( 1.0 + 0.2 * layers.x - 0.4 * layers.y ), crag );
    farRise = forms.yzw * crag * mix( 105.0, 65.0, snowW );
  }
}`;

export const farRockNormal = /* glsl */`
{
  vec3 rise = ( viewMatrix * vec4( farRise, 0.0 ) ).xyz;
  normal = normalize( normal - rise + normal * dot( rise, normal ) );
}`;
