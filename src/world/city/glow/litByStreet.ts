import { DataTexture, MeshStandardMaterial, Vector4 } from "three";
import { materialPatch } from "../../shaders/shaderPatch";
import { declareWorldPlace } from "../../shaders/worldPlace";
import { glowHeightsM, type StreetGlowUniforms } from "./streetGlow";

/**
 * GLSL: light of lamps and shop windows at a place. Our tone mapping takes colour from warm light, so it begins
 * stronger than it should look.
 */
const glowChunk = /* glsl */ `
uniform sampler2D tStreetGlow;
uniform vec4 uGlowFrame;
uniform float uGlowNight;
vec3 streetGlow( vec3 place, float up ) {
  vec2 at = ( place.xz - uGlowFrame.xy ) * uGlowFrame.z;
  vec2 edge = min( at, 1.0 - at );
  float shown = uGlowNight * smoothstep( 0.0, 0.1, min( edge.x, edge.y ) );
  vec3 glow = textureLod( tStreetGlow, at, 0.0 ).rgb;
  float highM = max( place.y - uGlowFrame.w - ${glowHeightsM.toFixed(1)} * ( glow.b - 0.5 ), 0.0 );
  // Lamps light walls. Level ground and the lowest 0.7 m get their light from pools that are drawn separately: with
  // both, kerbs would glow. Above 3.5 m, lamps light little more than a storey.
  float aboveM = max( highM - 3.5, 0.0 );
  float lamps = 0.55 * glow.r * exp( -0.09 * aboveM * aboveM ) * ( 1.0 - smoothstep( 0.6, 0.9, up ) ) * mix( 0.05, 1.0, smoothstep( 0.0, 0.7, highM ) );
  float shops = 0.9 * glow.g * exp( -0.3 * highM ) * ( 0.4 + 0.6 * max( up, 0.0 ) );
  // Less light of shops on the ground below lamps: the pools drawn there make it brighter as well.
  shops *= 1.0 - smoothstep( 0.6, 0.9, up ) * smoothstep( 0.45, 0.8, glow.r );
  return vec3( 1.24, 0.7, 0.2 ) * ( shown * ( lamps + shops ) );
}`;

/** Lets street lamps and shop windows shine on what wears this material. */
export const litByStreet = materialPatch<StreetGlowUniforms>("street glow", {
  key: "street-glow",
  edit(shader, uniforms) {
    Object.assign(shader.uniforms, uniforms);
    declareWorldPlace(shader);
    shader.fragment.declare(glowChunk);
    shader.fragment.after(
      "#include <emissivemap_fragment>",
      "// Panes mirror the night.\nif ( uGlowNight > 0.0 ) totalEmissiveRadiance += diffuseColor.rgb * smoothstep( 0.1, 0.6, roughnessFactor ) * streetGlow( vPlace + placeOrigin, normalize( vPlaceNormal ).y );",
    );
  },
  samples: (apply) => [
    apply(new MeshStandardMaterial(), {
      tStreetGlow: { value: new DataTexture(new Uint8Array(4)) },
      uGlowFrame: { value: new Vector4() },
      uGlowNight: { value: 1 },
    }),
  ],
});
