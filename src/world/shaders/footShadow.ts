import { materialPatch } from "./shaderPatch";

/**
 * For what wheels roll on. Shadow maps are read a little above each surface, so that none shades itself: whatever is lower casts no shadow, and below
 * a low sun the shadow of a tyre began five times as far away. Roads can do without, since maps only hold the sides that face away from the sun.
 */
export const shadeFromFoot = materialPatch("foot shadow", {
  key: "tw-foot-shadow",
  edit({ vertex }) {
    vertex.replace("worldPosition + vec4( shadowWorldNormal * directionalLightShadows[ i ].shadowNormalBias, 0 )", "worldPosition");
  },
});
