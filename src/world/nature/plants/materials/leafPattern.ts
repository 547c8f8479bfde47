import type { Material } from "three";
import { materialPatch } from "../../../shaders/shaderPatch";
import { windSwayMaterial } from "./windSway";

/** Patches about as large as leaves, with bent edges, one value in each. */
const patches = /* glsl */`
varying vec3 vLeafAt;
float leafPatch( vec3 at ) {
  vec3 cell = floor( at + 0.6 * sin( at.yzx * 2.3 ) );
  cell = fract( cell * 0.1031 );
  cell += dot( cell, cell.zyx + 31.32 );
  return fract( ( cell.x + cell.y ) * cell.z );
}`;

/** Never smaller than three pixels, or far woods would flicker. */
const patternStep = /* glsl */`
float leafGrain = 0.5;
{
  float pixelM = max( length( fwidth( vLeafAt ) ), 0.0001 );
  float octave = max( log2( pixelM * 3.0 ), -2.6 );
  float size = exp2( - floor( octave ) );
  leafGrain = mix( leafPatch( vLeafAt * size ), leafPatch( vLeafAt * size * 0.5 ), fract( octave ) );
  diffuseColor.rgb *= 1.0 + vLeaf * 0.7 * ( leafGrain - 0.5 );
}`;

/** Where a crown turns away from the rider, gaps between its leaves fray the outline. */
const outlineStep = (edge: number) => /* glsl */`
if ( vLeaf > 0.5 && dot( normal, normalize( vViewPosition ) ) < ${edge.toFixed(3)} * leafGrain ) discard;`;

const addPattern = materialPatch<number>("leaves on crowns", {
  key: (edge) => `-leaves${edge}`,
  edit({ vertex, fragment }, edge) {
    vertex.declare("varying vec3 vLeafAt;");
    vertex.after("#include <begin_vertex>", "vLeafAt = position;");
    fragment.declare(patches);
    fragment.after("#include <color_fragment>", patternStep);
    if (edge > 0) fragment.after("#include <normal_fragment_maps>", outlineStep(edge));
  },
  samples: () => [leafPatterned(windSwayMaterial({ uTime: { value: 0 } }, 0.012, 1.3), 0.5)],
});

/** Draws leaves on the large triangles of crowns. `edge`: how far in their outline frays, 0 (not at all) to 1. Needs what `windSwayMaterial` declares. */
export function leafPatterned<M extends Material>(material: M, edge: number): M {
  return addPattern(material, edge);
}
