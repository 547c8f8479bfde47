import { materialPatch } from "./shaderPatch";

/** What hides the sun also hides the bright sky around it: `behindSun` tells where it does, from 0 to 1. Works on materials with sun shadows, once their light is known. */
export const behindSunChunk = /* glsl */`
  float facing = saturate( dot( normal, directionalLights[ 0 ].direction ) );
  float inSun = reflectedLight.directDiffuse.g / max( facing * directionalLights[ 0 ].color.g * BRDF_Lambert( diffuseColor.rgb ).g, 0.0001 );
  float behindSun = smoothstep( 0.0, 0.2, facing ) * saturate( 1.0 - 1.1 * inSun );`;

/** Takes a share of the sky's light from what lies in a shadow. */
export const hideSky = (share: string): string => /* glsl */`{${behindSunChunk}
  reflectedLight.indirectDiffuse *= 1.0 - ${share} * behindSun;
  reflectedLight.indirectSpecular *= 1.0 - ${share} * behindSun;
}`;

/** How much of it the ground loses: else a shadow on grass or sand would be as good as none. */
export const groundHidden = "0.45";

/** For what lies flat on the ground: shadows are as dark there as beside it. People walk on footpaths, where only the upper half of theirs was seen, beyond the edge. */
export const shadeAsGround = materialPatch("shadows as on the ground", {
  key: "-ground-shade",
  edit({ fragment }) {
    fragment.after("#include <aomap_fragment>", `#if NUM_DIR_LIGHT_SHADOWS > 0\n${hideSky(groundHidden)}\n#endif`);
  },
});
