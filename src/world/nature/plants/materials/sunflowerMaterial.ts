import { type BufferGeometry, DoubleSide, type MeshStandardMaterial } from "three";
import type { ModelPart } from "../../../files/models/worldModel";
import { materialPatch } from "../../../shaders/shaderPatch";
import { cutSoftly, declareSoftCut, softenEdges } from "./softEdges";
import { lightAsField, type PlantUniforms, windSwayMaterial } from "./windSway";

/**
 * `aLeaf` at the first corner of a triangle that shows one head, three leaves or three heads. The two other corners
 * have the next two numbers.
 */
const [headMark, leafMark, headsMark] = [2, 5, 8];
const marks: Readonly<Record<string, number>> = {
  leaves_korb: headMark,
  leaves_blatt: leafMark,
  leaves_koerbe: headsMark,
};

export const hasDiscs = (parts: readonly ModelPart[]): boolean => parts.some(({ name }) => name in marks);

/** Marks the heads and leaves in a geometry that was made of all these parts, in their order. */
export function markDiscs(geometry: BufferGeometry, parts: readonly ModelPart[]): BufferGeometry {
  const { aLeaf } = geometry.attributes;
  let first = 0;
  for (const {
    name,
    geometry: {
      attributes: {
        position: { count },
      },
    },
  } of parts) {
    if (name in marks) for (let i = 0; i < count; i++) aLeaf.setX(first + i, marks[name] + (i % 3));
    first += count;
  }
  return geometry;
}

/**
 * `vDisc.xy` is the place in a head or among leaves, in radii of a head from its middle. `vDisc.z` is 1 for a head, 2
 * for leaves and 3 for heads.
 */
const vertexStep = /* glsl */ `
vDisc = vec3( 0.0 );
vMass = position;
#ifdef USE_INSTANCING
  vMass += 7.0 * sin( instanceMatrix[ 3 ].xzx * vec3( 0.71, 0.83, 0.37 ) );
#endif
if ( aLeaf > 1.5 ) {
  float corner = mod( aLeaf - ${headMark}.0, 3.0 );
  vDisc = vec3( corner < 0.5 ? vec2( 0.0, 2.0 ) : vec2( corner < 1.5 ? - 1.732 : 1.732, - 1.0 ), floor( ( aLeaf + 1.5 ) / 3.0 ) );
}`;

const fragmentStep = /* glsl */ `
float rimward = length( vDisc.xy );
float discPixel = length( vec2( length( dFdx( vDisc.xy ) ), length( dFdy( vDisc.xy ) ) ) );
float massPixel = length( fwidth( vMass ) );
if ( vDisc.z > 0.5 ) {
  float turn = atan( vDisc.x, vDisc.y );
  // Where a triangle holds three leaves or heads, each has a corner.
  float which = floor( ( turn + 1.0472 ) / 2.0944 );
  float aside = turn - 2.0944 * which;
  vec2 place = rimward * vec2( sin( aside ), cos( aside ) );
  if ( vDisc.z > 2.5 ) {
    place = ( place - vec2( 0.0, 0.9 ) ) / 0.52;
    discPixel /= 0.52;
    rimward = length( place );
    turn = atan( place.x, place.y );
  }
  float fine = 1.0 - smoothstep( 0.15, 0.5, discPixel );
  if ( abs( vDisc.z - 2.0 ) > 0.5 ) {
    float petal = sqrt( abs( cos( 8.5 * turn ) ) );
    ${cutSoftly("mix( 0.9, 0.72 + 0.3 * petal, fine ) - rimward", "discPixel")}
    // From behind one sees the green cup that holds the petals.
    vec3 heart = gl_FrontFacing ? mix( vec3( 0.075, 0.04, 0.012 ), vec3( 0.16, 0.075, 0.015 ), smoothstep( 0.1, 0.45, rimward ) ) : vec3( 0.11, 0.19, 0.035 );
    float edge = max( 0.06, 0.5 * discPixel );
    diffuseColor.rgb *= mix( 1.0, mix( 0.72, 1.08, smoothstep( 0.4, 0.9, rimward ) ) * mix( 0.75, 1.0, petal ), fine );
    diffuseColor.rgb = mix( diffuseColor.rgb, heart, 1.0 - smoothstep( 0.47 - edge, 0.47 + edge, rimward ) );
  } else {
    place.x = abs( place.x );
    float along = saturate( ( place.y - 0.05 ) / 1.75 );
    ${cutSoftly("1.5 * sqrt( along ) * ( 1.0 - along ) - place.x", "discPixel")}
    float rib = 1.0 - smoothstep( 0.02, 0.02 + max( 0.05, discPixel ), place.x );
    diffuseColor.rgb *= ( 1.0 + 0.22 * which ) * mix( 1.0, mix( 0.6, 1.15, along ) * ( 1.0 + 0.3 * rib ) * ( 1.0 + 0.08 * sin( 14.0 * ( place.y - place.x ) ) ), fine );
  }
} else {
  // All other faces show leaves in the shade of those above.
  vec3 at = 5.2 * vMass + 1.3 * sin( 3.1 * vMass.yzx );
  float leaves = sin( at.x + 0.7 * at.y ) * sin( at.z - 0.6 * at.y ) + 0.6 * sin( 1.7 * at.y + 2.1 * at.x ) * sin( 2.3 * at.z );
  diffuseColor.rgb *= 1.0 + 0.6 * smoothstep( - 0.1, 0.5, leaves ) * ( 1.0 - smoothstep( 0.1, 0.5, massPixel ) );
}`;

const addDiscs = materialPatch("fields of sunflowers", {
  key: "-sunflower",
  edit(shader) {
    const { vertex, fragment } = shader;
    vertex.declare("varying vec3 vDisc;\nvarying vec3 vMass;");
    vertex.after("#include <begin_vertex>", vertexStep);
    fragment.declare("varying vec3 vDisc;\nvarying vec3 vMass;");
    declareSoftCut(shader);
    fragment.after("#include <color_fragment>", fragmentStep);
    lightAsField(shader);
  },
  samples: () => [sunflowerMaterial({ uTime: { value: 0 } })],
});

/**
 * Material for models whose parts `markDiscs` knows: round heads with petals, and broad leaves in threes, out of one
 * triangle each.
 */
export function sunflowerMaterial(uniforms: PlantUniforms): MeshStandardMaterial {
  const material = windSwayMaterial(uniforms, 0.006, 0.9, { roughness: 0.9, side: DoubleSide });
  softenEdges(material);
  return addDiscs(material);
}
