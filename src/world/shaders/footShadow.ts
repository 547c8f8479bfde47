import type { IUniform } from "three";
import { hideSky } from "./hiddenSky";
import { materialPatch } from "./shaderPatch";

/**
 * How much of the sky's light a shadow takes from roads, 0 to 1. They need it where dark tones are lightened:
 * otherwise, a rider's shadow would end at the edge of the snow, as if it were cut off.
 */
export const roadShade: IUniform<number> = { value: 0 };

/**
 * Lets shadows begin right at the foot of things, on whatever wheels roll on. Usually, shadow maps are read a little
 * above each surface, so that none shades itself. But whatever is lower than that casts no shadow, and below a low sun,
 * a tyre's shadow begins far away from the tyre. Roads can do without, since maps only hold the sides that face away
 * from the sun.
 */
export const shadeFromFoot = materialPatch("foot shadow", {
  key: "tw-foot-shadow",
  edit({ vertex, fragment, uniforms }) {
    vertex.replace(
      "worldPosition + vec4( shadowWorldNormal * directionalLightShadows[ i ].shadowNormalBias, 0 )",
      "worldPosition",
    );
    uniforms.uRoadShade = roadShade;
    fragment.declare("uniform float uRoadShade;");
    fragment.after(
      "#include <aomap_fragment>",
      /* glsl */ `
#if NUM_DIR_LIGHT_SHADOWS > 0
if ( uRoadShade > 0.0 ) ${hideSky("uRoadShade")}
#endif`,
    );
  },
});
