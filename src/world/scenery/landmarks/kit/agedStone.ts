import { materialPatch } from "../../../shaders/shaderPatch";
import { sampleStone } from "../../stone/stoneShaders";

/** Shader code for what centuries have done to the colour of walls and roofs. Glass stays as it is. */
const agedChunk = /* glsl */ `
// The lowest graphics tier has no photos, and no time for ageing.
if ( uHasStonePhotos ) {
  vec3 at = vPlace + placeOrigin;
  vec3 face = normalize( vPlaceNormal );
  float roof = smoothstep( 0.12, 0.3, face.y );
  float pixelM = 0.5 * ( length( dFdx( vPlace ) ) + length( dFdy( vPlace ) ) );
  // Each stone comes from another bed of the quarry, each tile from another kiln.
  vec2 stones = alongWall( at, face ) / mix( vec2( 1.05, 0.52 ), vec2( 0.7, 0.45 ), roof );
  stones.x += masonryChance( vec2( floor( stones.y ), 3.0 ) );
  float own = ( masonryChance( floor( stones ) ) - 0.5 ) * ( 1.0 - smoothstep( 0.4, 0.9, pixelM ) );
  // Walls were mended piece by piece. Rain has washed soot down them, and their feet are damp.
  float mended = smoothstep( 0.35, 0.65, rockNoise( at * vec3( 0.21, 0.3, 0.21 ) ).x );
  float washed = smoothstep( 0.45, 0.85, 0.6 * rockNoise( at * vec3( 0.42, 0.07, 0.42 ) + 17.0 ).x + 0.4 * rockNoise( at * vec3( 1.3, 0.16, 1.3 ) ).x );
  float damp = 1.0 - smoothstep( -1.0, 5.0, vStoneY + 5.0 * ( mended - 0.5 ) );
  vec3 aged = mix( vec3( 0.74, 0.75, 0.67 ), vec3( 0.98, 0.93, 0.84 ), mended ) * ( 1.0 + 0.5 * own );
  aged *= mix( vec3( 1.0 ), vec3( 0.62, 0.65, 0.62 ), washed ) * mix( vec3( 1.0 ), vec3( 0.6, 0.63, 0.56 ), damp );
  vec3 tiles = mix( vec3( 0.56, 0.6, 0.6 ), vec3( 0.82, 0.78, 0.74 ), mended ) * ( 1.0 + 0.7 * own ) * mix( 1.0, 0.75, washed );
  // Lichen takes the red from old roofs.
  diffuseColor.rgb = mix( diffuseColor.rgb, vec3( dot( diffuseColor.rgb, vec3( 0.36, 0.5, 0.14 ) ) ), 0.42 * roof * stoneTexel.a );
  diffuseColor.rgb *= mix( vec3( 1.0 ), mix( aged, tiles, roof ), stoneTexel.a );
}`;

/**
 * Ages stone that has stood for centuries and is seen from afar, where the joints of its masonry are finer than a
 * pixel.
 */
export const addAge = materialPatch("aged stone", {
  key: "wahrzeichen-alt-1",
  edit({ fragment }) {
    fragment.after("#include <color_fragment>", agedChunk);
  },
  samples: (apply) => [apply(sampleStone())],
});
