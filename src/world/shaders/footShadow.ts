import type { IUniform } from "three";
import { hideSky } from "./hiddenSky";
import { materialPatch } from "./shaderPatch";

/** How much of the sky's light a shadow takes from roads, 0 to 1. They need it where dark tones are lightened: a rider's shadow ended at the edge of the snow, as if it were cut off. */
export const roadShade: IUniform<number> = { value: 0 };

/**
 * For what wheels roll on. Shadow maps are read a little above each surface, so that none shades itself: whatever is lower casts no shadow, and below
 * a low sun the shadow of a tyre began five times as far away. Roads can do without, since maps only hold the sides that face away from the sun.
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
