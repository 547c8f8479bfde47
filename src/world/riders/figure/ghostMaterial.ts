import { AdditiveBlending, Color, ShaderMaterial } from "three";

/** A rider one can see through: the edges glow and pulse with `uTime`, in seconds. */
export function ghostMaterial(colour = 0x9fe8ff): ShaderMaterial {
  return new ShaderMaterial({
    uniforms: { uColor: { value: new Color(colour) }, uTime: { value: 0 } },
    transparent: true,
    depthWrite: false,
    blending: AdditiveBlending,
    vertexShader: /* glsl */ `
#include <skinning_pars_vertex>
varying vec3 vNormal;
varying vec3 vToCamera;
void main() {
  #include <skinbase_vertex>
  #include <beginnormal_vertex>
  #include <skinnormal_vertex>
  #include <begin_vertex>
  #include <skinning_vertex>
  vec4 seen = modelViewMatrix * vec4( transformed, 1.0 );
  vNormal = normalMatrix * objectNormal;
  vToCamera = -seen.xyz;
  gl_Position = projectionMatrix * seen;
}`,
    fragmentShader: /* glsl */ `
uniform vec3 uColor;
uniform float uTime;
varying vec3 vNormal;
varying vec3 vToCamera;
void main() {
  float edge = pow( 1.0 - min( abs( dot( normalize( vNormal ), normalize( vToCamera ) ) ), 1.0 ), 2.2 );
  float pulse = 0.85 + 0.15 * sin( 3.0 * uTime );
  gl_FragColor = vec4( uColor * ( 0.18 + 1.6 * edge ) * pulse, 0.16 + 0.6 * edge );
  #include <tonemapping_fragment>
  #include <colorspace_fragment>
}`,
  });
}
