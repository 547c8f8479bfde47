import type { Material } from "three";
import { materialPatch } from "../../../shaders/shaderPatch";
import { windSwayMaterial } from "./windSway";

/** No two trees are alike. A hedge or a row of vines is one, though many pieces stand in it. */
const vertexStep = (isRow: boolean) => /* glsl */`
vSpray = vec3( 0.0 );
if ( aLeaf > 1.5 ) {
  float corner = mod( aLeaf - 1.5, 4.0 );
  vSpray = vec3( corner < 1.0 ? vec2( 0.0, 2.0 ) : corner < 3.0 ? vec2( corner < 2.0 ? - 1.732 : 1.732, - 1.0 ) : vec2( 0.0 ), aLeaf < 5.5 ? 1.0 : - 1.0 );
}
vLeafAt = position;
#ifdef USE_INSTANCING
  ${isRow ? "vLeafAt = ( instanceMatrix * vec4( position, 1.0 ) ).xyz;" : "vLeafAt += 7.0 * sin( instanceMatrix[ 3 ].xzx * vec3( 0.71, 0.83, 0.37 ) );"}
#endif`;

/** `leafPatch`: about as large as leaves, with bent edges, one value in each. `leafClumps`: round masses of them, 0 in the hollows between and 1 on a crest. */
const patterns = /* glsl */`
varying vec3 vLeafAt;
varying vec3 vSpray;
float leafPatch( vec3 at ) {
  vec3 cell = floor( at + 0.6 * sin( at.yzx * 2.3 ) );
  cell = fract( cell * 0.1031 );
  cell += dot( cell, cell.zyx + 31.32 );
  return fract( ( cell.x + cell.y ) * cell.z );
}
float leafClumps( vec3 at ) {
  // Turned, or hollows would be upright and level lines.
  at = mat3( 0.36, 0.48, - 0.8, - 0.8, 0.6, 0.0, 0.48, 0.64, 0.6 ) * at;
  vec3 dome = abs( sin( at + 0.9 * sin( at.yzx * 1.37 ) ) );
  return ( dome.x + dome.y + dome.z ) / 3.0;
}`;

/** Never smaller than three pixels, or far woods would flicker: what is too small gives way to its mean. */
const crownStep = (edge: number) => /* glsl */`
if ( vLeaf > 0.3 ) {
  float pixelM = max( vViewPosition.z * fwidth( vViewPosition.x / vViewPosition.z ), 0.0001 );
  float octave = max( log2( pixelM * 3.0 ), -2.6 );
  float size = exp2( - floor( octave ) );
  float leafGrain = mix( leafPatch( vLeafAt * size ), leafPatch( vLeafAt * size * 0.5 ), fract( octave ) );
  float large = mix( leafClumps( vLeafAt * 1.1 ), 0.64, smoothstep( 0.6, 1.4, pixelM ) );
  float small = mix( leafClumps( vLeafAt * 3.7 + 2.0 ), 0.64, smoothstep( 0.12, 0.35, pixelM ) );
  // Full forms near the rider have clumps of their own.
  float away = smoothstep( 10.0, 45.0, vViewPosition.z );
  float crest = mix( 0.64, 0.62 * large + 0.38 * small, 0.35 + 0.65 * away );
  ${edge > 0 ? /* glsl */`
  // Where a crown turns away from the rider, one sees the sky between clumps and leaves.
  float isNear = 1.0 - smoothstep( 0.07, 0.18, pixelM );
  // Loose triangles are round sprays of leaves, as long as one can tell.
  if ( dot( vSpray.xy, vSpray.xy ) * isNear > 0.45 + 0.6 * leafGrain ) discard;
  float far = smoothstep( 30.0, 90.0, vViewPosition.z );
  float gap = 2.6 * clamp( 0.78 - crest, 0.0, mix( 0.25, 0.36, far ) ) * smoothstep( 20.0, 45.0, vViewPosition.z ) + 0.55 * leafGrain;
  // Dense sprays are the outline themselves: below them only single leaves are missing. Few sprays would hover beside it.
  gap = vSpray.z > 0.5 ? gap * ( 1.0 - isNear ) + isNear * ( 0.9 * leafGrain - 0.15 ) : vSpray.z < - 0.5 ? gap + 0.4 * isNear : gap;
  // Crowns look up more than their outline does: whole pieces of their top would be missing.
  vec3 outwards = normalize( normal - 0.2 * viewMatrix[ 1 ].xyz );
  if ( dot( outwards, normalize( vViewPosition ) ) < ${edge.toFixed(3)} * gap ) discard;` : ""}
  // Each clump has a sunny and a shady side.
  vec3 across = dFdx( - vViewPosition );
  vec3 up = dFdy( - vViewPosition );
  vec3 alongX = cross( up, normal );
  float facing = dot( across, alongX );
  // Seen from their edge, triangles have no forms on them: they would flicker from pixel to pixel.
  normal = normalize( max( abs( facing ), 0.25 * length( across ) * length( up ) ) * normal - sign( facing ) * 1.2 * ( dFdx( crest ) * alongX + dFdy( crest ) * cross( normal, across ) ) );
  diffuseColor.rgb *= ( 0.3 + 1.08 * crest ) * ( 0.58 + 0.84 * leafGrain );
}`;

const addPattern = materialPatch<number>("leaves on crowns", {
  key: (edge) => `-crown${edge}`,
  edit({ vertex, fragment }, edge) {
    vertex.declare("varying vec3 vLeafAt;\nvarying vec3 vSpray;");
    vertex.after("#include <begin_vertex>", vertexStep(edge === 0));
    fragment.declare(patterns);
    fragment.after("#include <normal_fragment_maps>", crownStep(edge));
  },
  samples: () => [0, 0.5].map((edge) => leafPatterned(windSwayMaterial({ uTime: { value: 0 } }, 0.012, 1.3), edge)),
});

/**
 * Draws clumps and leaves on the large triangles of crowns. `edge`: how far in their outline is broken, up to 1; 0 is for rows, which stay closed. Needs what
 * `windSwayMaterial` declares.
 */
export function leafPatterned<M extends Material>(material: M, edge: number): M {
  return addPattern(material, edge);
}
