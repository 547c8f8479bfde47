import { Color } from "three";
import { themePresets } from "../../../routes/themes";
import { rockNoiseChunk, rockReliefChunk } from "../../../shaders/rockRelief";
import { sandstoneReliefChunk } from "../../../shaders/sandstoneRelief";
import { materialPatch } from "../../../shaders/shaderPatch";
import { declareWorldPlace } from "../../../shaders/worldPlace";

const { rock, rock2, sand } = themePresets.canyon.ground;

/**
 * Gives sandstone that stands alone the beds, joints and colours of the cliffs around it, as the ground draws them. Its
 * own mesh only has the outline.
 */
export const addSandstone = materialPatch("sandstone", {
  key: "wahrzeichen-sandstein-3",
  edit(shader) {
    const { fragment, uniforms } = shader;
    uniforms.uRock = { value: new Color(rock) };
    uniforms.uRock2 = { value: new Color(rock2) };
    uniforms.uSand = { value: new Color(sand) };
    declareWorldPlace(shader);
    // Declared apart from the rest, so that it isn't repeated if the stone's shader has declared it already.
    fragment.declare(rockNoiseChunk);
    fragment.declare(
      `#define WORLD_PHOTO\n${rockReliefChunk.replace(rockNoiseChunk, "")}${sandstoneReliefChunk}\nuniform vec3 uRock;\nuniform vec3 uRock2;\nuniform vec3 uSand;`,
    );
    fragment.after(
      "#include <color_fragment>",
      /* glsl */ `
vec4 bedBreaks;
{
  vec3 at = vPlace + placeOrigin;
  vec3 face = normalize( vPlaceNormal );
  float pixelM = 0.5 * ( length( dFdx( vPlace ) ) + length( dFdy( vPlace ) ) );
  float rib = rockForms( at ).x;
  float wall = 1.0 - smoothstep( 0.45, 0.65, face.y );
  vec4 grain = rockFacets( at, pixelM, 2.6 );
  bedBreaks = mix( vec4( 1.0, 0.0, 0.0, 0.0 ), rockLedges( at, face, pixelM ), 0.25 + 0.75 * wall ) * vec4( grain.x, vec3( 1.0 ) ) + vec4( 0.0, 0.5 * grain.yzw );
  float share = 0.45 + 0.65 * ( rockBeds( at, rib, pixelM ) + thinBeds( at, pixelM ) - 0.5 );
  vec3 beds = mix( uRock2, 0.5 * ( uRock + uSand ), clamp( share, 0.0, 1.0 ) );
  beds *= mix( vec3( 1.0 ), vec3( 0.72, 0.58, 0.54 ), rockStreaks( at, pixelM ) * wall );
  // Rubble and sand lie where it isn't steep.
  beds = mix( 0.85 * mix( uRock2, 0.7 * uSand, 0.2 + 0.4 * rockRills( at ) ), beds, wall );
  // Dimmed by 30 %: the cliffs behind lose some of the sky's light, this rock doesn't, and it would glow before them.
  diffuseColor.rgb = 0.7 * mix( beds, vec3( luminance( beds ) ), 0.2 ) * bedBreaks.x * ( 1.0 + 0.9 * ( rib - 0.52 ) );
}`,
    );
    fragment.after("#include <normal_fragment_maps>", "normal = rockNormal( normal, bedBreaks.yzw );");
  },
});
