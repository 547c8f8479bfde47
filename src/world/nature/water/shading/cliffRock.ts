import { MeshStandardMaterial } from "three";
import { rockReliefChunk } from "../../../shaders/rockRelief";
import { materialPatch } from "../../../shaders/shaderPatch";
import { declareWorldPlace } from "../../../shaders/worldPlace";

/**
 * Paints a rock in the sea like the cliffs behind it: with beds, ledges, cracks and grass. Its own mesh only has the
 * outline. Waves wet it above the sea, which lies at `seaY`.
 */
export const addCliffRock = materialPatch<{ seaY: number }>("cliff rock", {
  key: "-cliff-rock",
  edit(shader, { seaY }) {
    const { fragment, uniforms } = shader;
    declareWorldPlace(shader);
    uniforms.uSeaY = { value: seaY };
    fragment.declare("uniform float uSeaY;");
    fragment.declare(rockReliefChunk);
    fragment.after(
      "#include <color_fragment>",
      /* glsl */ `
vec3 cliffRise = vec3( 0.0 );
float cliffWet = 0.0;
{
  vec3 at = vPlace + placeOrigin;
  vec4 beds = rockStrata( at, normalize( vPlaceNormal ), 0.5 * ( length( dFdx( vPlace ) ) + length( dFdy( vPlace ) ) ), 0.5 );
  float steep = 1.0 - smoothstep( 0.55, 0.85, normalize( vPlaceNormal ).y );
  diffuseColor.rgb *= mix( 1.0, beds.x, 0.4 + 0.6 * steep );
  // Grass finds a hold where a face is level enough and above the spray.
  float level = abs( normalize( cross( dFdx( vPlace ), dFdy( vPlace ) ) ).y );
  float grass = smoothstep( 0.62, 0.8, level + 0.3 * rockNoise( 0.6 * at ).x - 0.15 ) * smoothstep( 8.0, 12.0, at.y - uSeaY );
  diffuseColor.rgb *= mix( vec3( 1.0 ), vec3( 0.5, 0.72, 0.22 ), grass );
  cliffRise = 0.85 * steep * beds.yzw;
  // Spray reaches higher in some places than in others.
  cliffWet = 1.0 - smoothstep( 1.6, 3.4, at.y - uSeaY - 3.0 * rockNoise( at * vec3( 0.3, 0.1, 0.3 ) ).x );
  diffuseColor.rgb *= mix( vec3( 1.0 ), vec3( 0.36, 0.38, 0.4 ), cliffWet );
}`,
    );
    fragment.after("#include <roughnessmap_fragment>", "roughnessFactor = mix( roughnessFactor, 0.5, cliffWet );");
    fragment.after("#include <normal_fragment_maps>", "normal = rockNormal( normal, cliffRise );");
  },
  samples: (apply) => [apply(new MeshStandardMaterial({ vertexColors: true }), { seaY: 0 })],
});
