/** What hides the sun also hides the bright sky around it: `behindSun` tells where it does, from 0 to 1. Works on materials with sun shadows, once their light is known. */
export const behindSunChunk = /* glsl */`
  float facing = saturate( dot( normal, directionalLights[ 0 ].direction ) );
  float inSun = reflectedLight.directDiffuse.g / max( facing * directionalLights[ 0 ].color.g * BRDF_Lambert( diffuseColor.rgb ).g, 0.0001 );
  float behindSun = smoothstep( 0.0, 0.2, facing ) * saturate( 1.0 - 1.1 * inSun );`;
