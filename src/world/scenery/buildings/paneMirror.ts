import { type IUniform, MeshStandardMaterial } from "three";
import { materialPatch } from "../../shaders/shaderPatch";

/** The roofs and trees across the street, and above them a sky that is palest where it is lowest. `to` points to what is seen. */
const acrossTheStreet = /* glsl */`
uniform float uLampGlow;
vec3 acrossTheStreet( vec3 to ) {
  float around = atan( to.z, to.x );
  float roofs = 0.08 + 0.07 * sin( 7.0 * around ) + 0.035 * sin( 19.0 * around + 1.0 ) + 0.02 * sin( 43.0 * around );
  float clouds = smoothstep( 0.1, 0.9, sin( 5.0 * around + 9.0 * to.y ) * sin( 11.0 * to.y + 2.0 * around + 0.7 ) );
  vec3 sky = mix( mix( vec3( 0.62, 0.7, 0.76 ), vec3( 0.2, 0.34, 0.52 ), smoothstep( 0.05, 0.7, to.y ) ), vec3( 0.74 ), 0.7 * clouds );
  vec3 land = mix( vec3( 0.1, 0.1, 0.085 ), vec3( 0.045, 0.055, 0.04 ), smoothstep( -0.12, 0.02, to.y ) );
  // At night, the sky is darker than any wall.
  return mix( land, sky * ( 1.0 - 0.85 * uLampGlow ), smoothstep( roofs - 0.015, roofs + 0.015, to.y ) );
}`;

/** Lets panes mirror what lies before them, more so the more aslant one looks: it moves as riders pass. Without a real mirror, which would flash in a low sun. */
export const mirrorStreet = materialPatch<{ lampGlow: IUniform<number> }>("pane mirror", {
  key: "-mirror",
  edit({ fragment, uniforms }, { lampGlow }) {
    uniforms.uLampGlow = lampGlow;
    fragment.declare(acrossTheStreet);
    fragment.after("#include <color_fragment>", /* glsl */`
  vec3 toEye = normalize( vViewPosition );
  vec3 pane = normalize( cross( dFdx( vViewPosition ), dFdy( vViewPosition ) ) );
  float aslant = 1.0 - abs( dot( pane, toEye ) );
  diffuseColor.rgb = mix( 0.5 * diffuseColor.rgb, acrossTheStreet( inverseTransformDirection( reflect( - toEye, pane ), viewMatrix ) ), 0.4 + 0.5 * aslant * aslant );`);
  },
  samples: (apply) => [apply(new MeshStandardMaterial({ vertexColors: true }), { lampGlow: { value: 1 } })],
});
