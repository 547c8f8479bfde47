import type { IUniform } from "three";
import { materialPatch, type PatchedShader } from "./shaderPatch";

/**
 * What hides the sun also hides the bright sky around it: `behindSun` tells where it does, from 0 to 1. Works on
 * materials with sun shadows, once their light is known.
 */
export const behindSunChunk = /* glsl */ `
  float facing = saturate( dot( normal, directionalLights[ 0 ].direction ) );
  float inSun = reflectedLight.directDiffuse.g / max( facing * directionalLights[ 0 ].color.g * BRDF_Lambert( diffuseColor.rgb ).g, 0.0001 );
  float behindSun = smoothstep( 0.0, 0.2, facing ) * saturate( 1.0 - 1.1 * inSun );`;

/** Returns GLSL that takes a share of the sky's light from what lies in a shadow. */
export const hideSky = (share: string): string => /* glsl */ `{${behindSunChunk}
  reflectedLight.indirectDiffuse *= 1.0 - ${share} * behindSun;
  reflectedLight.indirectSpecular *= 1.0 - ${share} * behindSun;
}`;

/**
 * Share of the sky's light that the ground loses in a shadow. Without it, a shadow on grass or sand would hardly be
 * seen.
 */
export const groundHidden = "0.45";

/**
 * How much light the shade of grass and earth has at least, as a share of what the sun gives them. 0 where no bright
 * sun shines, and in snowy worlds, whose shade is lightened already.
 */
export const leastShade: IUniform<number> = { value: 0 };

/**
 * Lightens dark ground in the shade beside bright sun. Eyes get used to such shade and film doesn't: it would show the
 * ground black. Pale ground is seen anyway.
 */
export function lightenShade({ fragment, uniforms }: PatchedShader): void {
  uniforms.uLeastShade = leastShade;
  fragment.declare("uniform float uLeastShade;");
  fragment.before(
    "vec3 totalDiffuse =",
    /* glsl */ `
#if NUM_DIR_LIGHT_SHADOWS > 0
if ( uLeastShade > 0.0 ) {
  vec3 albedo = BRDF_Lambert( diffuseColor.rgb );
  vec3 sunlit = luminance( directionalLights[ 0 ].color ) * saturate( dot( directionalLights[ 0 ].direction, viewMatrix[ 1 ].xyz ) ) * albedo;
  float inShade = 1.0 - smoothstep( 0.0, 0.25, reflectedLight.directDiffuse.g / max( directionalLights[ 0 ].color.g * albedo.g, 0.0001 ) );
  reflectedLight.indirectDiffuse = max( reflectedLight.indirectDiffuse, uLeastShade * inShade * exp( -4.0 * luminance( sunlit ) ) * vec3( 0.82, 1.0, 1.05 ) * sunlit );
}
#endif`,
  );
}

/**
 * Makes shadows on what lies flat on the ground as dark as those beside it. Otherwise, people on a footpath would only
 * show the upper half of their shadow, beyond the path's edge.
 */
export const shadeAsGround = materialPatch("shadows as on the ground", {
  key: "-ground-shade",
  edit(shader) {
    shader.fragment.after(
      "#include <aomap_fragment>",
      `#if NUM_DIR_LIGHT_SHADOWS > 0\n${hideSky(groundHidden)}\n#endif`,
    );
    lightenShade(shader);
  },
});
