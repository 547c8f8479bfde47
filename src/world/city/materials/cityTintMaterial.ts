import { MeshStandardMaterial } from "three";
import { bodyLight, clothFolds } from "../../riders/crowd/clothFolds";
import { materialPatch } from "../../shaders/shaderPatch";

/**
 * Material for people of one shape, each in clothes, skin and hair of their own: pure colours in the shape mark what
 * changes.
 */
export const cityTintMaterial = (): MeshStandardMaterial =>
  addTint(
    new MeshStandardMaterial({ name: "city-tint", vertexColors: true, roughness: 0.85, metalness: 0 }),
    undefined,
  );

/** GLSL: replaces the marking colours. Magenta is the top, cyan the legs, yellow skin and blue hair. */
const tintStep = /* glsl */ `
vColor = vec4( 1.0 );
vFold = vec4( position, 0.0 );
#ifdef USE_COLOR
  vColor.rgb = color;
#endif
#ifdef USE_INSTANCING_COLOR
  vec3 mark = step( 0.99, color ) - step( color, vec3( 0.01 ) );
  // Random seed of a person, from their height and shirt: both stay the same when another mesh draws them.
  float person = floor( 1000.0 * length( instanceMatrix[ 1 ].xyz ) + 0.5 ) + floor( dot( instanceColor.rgb, vec3( 310.0, 570.0, 930.0 ) ) + 0.5 );
  float chance = fract( sin( 12.9898 * person ) * 43758.5453 );
  float other = fract( 7.31 * chance + 0.17 );
  if ( mark == vec3( 1.0, -1.0, 1.0 ) ) vColor.rgb = instanceColor.rgb;
  // Skin below 0.61 m is drawn as trousers: from afar, bare legs below a coat look like a gown.
  if ( mark == vec3( 1.0, 1.0, -1.0 ) && position.y < 0.61 ) mark = vec3( -1.0, 1.0, 1.0 );
  if ( mark == vec3( -1.0, 1.0, 1.0 ) ) vColor.rgb = other < 0.55 ? vec3( 0.05, 0.08, 0.16 ) : other < 0.85 ? vec3( 0.03, 0.03, 0.035 ) : vec3( 0.32, 0.27, 0.2 );
  if ( mark == vec3( 1.0, 1.0, -1.0 ) ) vColor.rgb = chance < 0.55 ? vec3( 0.62, 0.4, 0.29 ) : chance <= 0.78 ? vec3( 0.45, 0.28, 0.18 ) : vec3( 0.2, 0.11, 0.07 );
  if ( mark == vec3( -1.0, -1.0, 1.0 ) ) vColor.rgb = other < 0.62 ? vec3( 0.05, 0.035, 0.025 ) : other < 0.9 ? vec3( 0.42, 0.3, 0.16 ) : vec3( 0.55 );
  if ( mark.x * mark.y * mark.z != 0.0 ) {
    vColor.rgb *= bodyLight( position, normal );
    // Folds are for cloth, not for skin or hair.
    vFold.w = mark.z > 0.0 && mark.x + mark.y == 0.0 ? 1.0 : 0.0;
  }
#endif`;

const addTint = materialPatch("city tint", {
  key: "city-tint",
  edit({ vertex, fragment }) {
    vertex.declare(bodyLight);
    vertex.replace("#include <color_vertex>", tintStep);
    fragment.declare(clothFolds);
    fragment.after("#include <color_fragment>", "diffuseColor.rgb = folded( diffuseColor.rgb );");
  },
  samples: (apply) => [apply(new MeshStandardMaterial({ vertexColors: true }), undefined)],
});
