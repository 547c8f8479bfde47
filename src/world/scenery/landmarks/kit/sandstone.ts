import { rockNoiseChunk, rockReliefChunk } from "../../../shaders/rockRelief";
import { materialPatch } from "../../../shaders/shaderPatch";
import { declareWorldPlace } from "../../../shaders/worldPlace";

/** Grown sandstone breaks along its beds and carries dark streaks, like the cliffs around it. Its own mesh only has their outline. */
export const addSandstone = materialPatch("sandstone", {
  key: "wahrzeichen-sandstein-2",
  edit(shader) {
    const { fragment } = shader;
    declareWorldPlace(shader);
    // Stone may have brought the noise already.
    fragment.declare(rockNoiseChunk);
    fragment.declare(rockReliefChunk.replace(rockNoiseChunk, ""));
    fragment.after("#include <color_fragment>", /* glsl */`
vec3 bedPlace = vPlace + placeOrigin;
vec3 bedDx = dFdx( vPlace );
vec3 bedDy = dFdy( vPlace );
vec4 bedBreaks = rockBlocks( bedPlace, bedDx, bedDy );
float bedSteep = 1.0 - smoothstep( 0.4, 0.8, normalize( vPlaceNormal ).y );
// Level rock is worn smooth.
bedBreaks = mix( vec4( 1.0, 0.0, 0.0, 0.0 ), bedBreaks, 0.25 + 0.75 * bedSteep );
// As pale as the cliffs: strong colours would glow in front of them.
diffuseColor.rgb = mix( diffuseColor.rgb, vec3( luminance( diffuseColor.rgb ) ), 0.3 );
diffuseColor.rgb *= bedBreaks.x * ( 1.0 - 0.45 * bedSteep * rockStreaks( bedPlace, 0.5 * ( length( bedDx ) + length( bedDy ) ) ) );`);
    fragment.after("#include <normal_fragment_maps>", "normal = rockNormal( normal, bedBreaks.yzw );");
  },
});
