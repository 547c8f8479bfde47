import { type IUniform, MeshStandardMaterial } from "three";
import { materialPatch } from "../../shaders/shaderPatch";

/**
 * Shader function for what a pane shows: crowns and roofs on the other side of the street, and above them a sky that is
 * palest where it is lowest. `at` lies on a pane that looks to `ahead`, and `to` is the direction of what it mirrors
 * there.
 */
const acrossTheStreet = /* glsl */ `
uniform float uLampGlow;
vec3 acrossTheStreet( vec3 at, vec3 to, vec3 ahead ) {
  vec3 seen = at + to * 17.0 / max( dot( to, ahead ), 0.12 );
  // Place along the street, taken along an axis of the map. The pane's own direction comes from screen-space
  // derivatives: kilometres from the map's origin, its errors would show as grain.
  float along = abs( ahead.x ) > abs( ahead.z ) ? seen.z : seen.x;
  float highM = seen.y - cameraPosition.y;
  float crownsM = 4.6 + 2.2 * sin( 0.31 * along ) + 1.2 * sin( 0.83 * along + 1.3 ) + 0.5 * sin( 2.9 * along + 0.7 ) + 0.25 * sin( 7.1 * along );
  float clouds = smoothstep( 0.1, 0.9, sin( 0.16 * along + 9.0 * to.y ) * sin( 11.0 * to.y + 0.07 * along + 0.7 ) );
  vec3 sky = mix( mix( vec3( 0.42, 0.56, 0.72 ), vec3( 0.15, 0.28, 0.48 ), smoothstep( 0.02, 0.5, to.y ) ), vec3( 0.62 ), 0.5 * clouds );
  // Lawns in the sun, and the shade below the crowns.
  vec3 land = mix( vec3( 0.1, 0.108, 0.085 ), vec3( 0.055, 0.075, 0.045 ) * ( 1.3 + sin( 5.3 * along ) * sin( 4.1 * highM + along ) ), smoothstep( -3.0, 0.0, highM ) );
  float softM = 0.9 + fwidth( highM );
  // At night, the sky is darker than any wall.
  return mix( land, 0.8 * sky * ( 1.0 - 0.85 * uLampGlow ), smoothstep( crownsM - softM, crownsM + softM, highM ) );
}`;

/**
 * Lets panes mirror what lies before them, more so the more aslant one looks: the image moves as riders pass. It isn't
 * a real mirror, which would flash in a low sun.
 */
export const mirrorStreet = materialPatch<{ lampGlow: IUniform<number> }>("pane mirror", {
  key: "-mirror",
  edit({ fragment, uniforms }, { lampGlow }) {
    uniforms.uLampGlow = lampGlow;
    fragment.declare(acrossTheStreet);
    fragment.after(
      "#include <color_fragment>",
      /* glsl */ `
  vec3 toEye = normalize( vViewPosition );
  vec3 pane = normalize( cross( dFdx( vViewPosition ), dFdy( vViewPosition ) ) );
  if ( dot( pane, toEye ) < 0.0 ) pane = - pane;
  float aslant = 1.0 - dot( pane, toEye );
  aslant *= aslant;
  vec3 mirrored = acrossTheStreet(
    cameraPosition - inverseTransformDirection( toEye, viewMatrix ) * length( vViewPosition ), inverseTransformDirection( reflect( - toEye, pane ), viewMatrix ), inverseTransformDirection( pane, viewMatrix ) );
  diffuseColor.rgb = mix( diffuseColor.rgb, mirrored, 0.32 + 0.55 * aslant * aslant );`,
    );
    // Panes have no highlights: their normals look up, and against the sun, all of them would be white.
    fragment.after(
      "#include <lights_physical_fragment>",
      "material.specularColor = material.specularColorBlended = vec3( 0.0 );\nmaterial.specularF90 = 0.0;",
    );
  },
  samples: (apply) => [apply(new MeshStandardMaterial({ vertexColors: true }), { lampGlow: { value: 1 } })],
});
