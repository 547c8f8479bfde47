import { MeshStandardMaterial } from "three";
import { rockReliefChunk } from "../../../shaders/rockRelief";
import { materialPatch } from "../../../shaders/shaderPatch";
import { declareWorldPlace } from "../../../shaders/worldPlace";

/** Rock like that of the cliffs behind it: split from top to bottom, and broken across. Its own mesh only has the outline. Waves wet it above the sea, which lies at `seaY`. */
export const addCliffRock = materialPatch<{ seaY: number }>("cliff rock", {
  key: "-cliff-rock",
  edit(shader, { seaY }) {
    const { fragment, uniforms } = shader;
    declareWorldPlace(shader);
    uniforms.uSeaY = { value: seaY };
    fragment.declare("uniform float uSeaY;");
    fragment.declare(rockReliefChunk);
    fragment.after("#include <color_fragment>", /* glsl */`
vec3 cliffRise = vec3( 0.0 );
float cliffWet = 0.0;
{
  vec3 at = vPlace + placeOrigin;
  float pixelM = 0.5 * ( length( dFdx( vPlace ) ) + length( dFdy( vPlace ) ) );
  vec4 faces = rockFacets( at, pixelM, 9.0 );
  float light = mix( 1.0, faces.x, 0.55 );
  cliffRise = 0.6 * faces.yzw;
  float strength = 1.0;
  // Splits lean a little, and none runs through.
  for ( float wideM = 3.2; wideM > 0.5; wideM *= 0.42 ) {
    vec3 perM = vec3( 1.0, 0.14, 1.0 ) / wideM;
    float seen = strength * ( 1.0 - smoothstep( 0.12, 0.5, pixelM / wideM ) );
    vec4 split = rockRib( rockNoise( ( at + vec3( 0.3, 0.0, -0.2 ) * at.y + 1.4 * faces.yzw ) * perM ), perM, -1.0 );
    light *= 1.0 + 0.9 * seen * ( split.x - 0.31 );
    cliffRise -= 0.45 * wideM * seen * split.yzw;
    strength *= 0.75;
  }
  float steep = 1.0 - smoothstep( 0.55, 0.85, normalize( vPlaceNormal ).y );
  diffuseColor.rgb *= mix( 1.0, light, 0.4 + 0.6 * steep );
  cliffRise *= steep;
  // Spray reaches higher in some places than in others.
  cliffWet = 1.0 - smoothstep( 1.6, 3.4, at.y - uSeaY - 3.0 * rockNoise( at * vec3( 0.3, 0.1, 0.3 ) ).x );
  diffuseColor.rgb *= mix( vec3( 1.0 ), vec3( 0.36, 0.38, 0.4 ), cliffWet );
}`);
    fragment.after("#include <roughnessmap_fragment>", "roughnessFactor = mix( roughnessFactor, 0.5, cliffWet );");
    fragment.after("#include <normal_fragment_maps>", "normal = rockNormal( normal, cliffRise );");
  },
  samples: (apply) => [apply(new MeshStandardMaterial({ vertexColors: true }), { seaY: 0 })],
});
