export const birdVertexShader = /* glsl */ `
attribute vec4 aSeed;
uniform float uTime;
uniform vec3 uCenter;
#include <fog_pars_vertex>

/** From the flock's middle: a way that all share, and a place in the flock that slowly breathes. */
vec3 flown( float at ) {
  return vec3( 120.0 * sin( 0.05 * at ), 12.0 * sin( 0.11 * at ), 120.0 * cos( 0.04 * at ) )
    + ( aSeed.xyz - 0.5 ) * vec3( 70.0, 18.0, 70.0 ) * ( 0.6 + 0.4 * sin( 0.23 * at + 6.0 * aSeed.w ) )
    + 6.0 * vec3( sin( 0.7 * at + 30.0 * aSeed.x ), 0.5 * sin( 0.9 * at + 20.0 * aSeed.y ), cos( 0.6 * at + 25.0 * aSeed.z ) );
}

void main() {
  float at = uTime + 0.4 * aSeed.w;
  vec3 place = flown( at );
  vec3 forward = normalize( flown( at + 0.25 ) - place + 0.0001 );
  vec3 side = normalize( cross( vec3( 0.0, 1.0, 0.0 ), forward ) );
  vec3 up = cross( forward, side );
  // Beat of the wings: 0 now and then, while a bird glides.
  float beat = sin( 0.8 * uTime + 9.0 * aSeed.x ) + 0.3 < 0.0 ? 0.0 : sin( 13.0 * uTime + 40.0 * aSeed.w );
  // Wings bend: the tips follow a little later, and hang when the arms are up.
  float arm = min( abs( position.x ), 0.2 );
  float lift = 0.9 * arm * ( beat + 0.25 ) + 0.7 * ( abs( position.x ) - arm ) * ( beat == 0.0 ? 0.1 : sin( 13.0 * uTime + 40.0 * aSeed.w - 0.9 ) );
  // Draws only three birds in ten, and those large: a swarm of small ones would look like dirt on the lens.
  vec3 shape = ( side * position.x + up * lift + forward * position.z ) * ( 1.5 + 0.6 * aSeed.y ) * step( aSeed.w, 0.3 );
  vec4 mvPosition = vec4( mat3( viewMatrix ) * ( uCenter - cameraPosition + place + shape ), 1.0 );
  gl_Position = projectionMatrix * mvPosition;
  #include <fog_vertex>
}`;

export const birdFragmentShader = /* glsl */ `
uniform vec3 uColor;
#include <fog_pars_fragment>

void main() {
  gl_FragColor = vec4( mix( uColor, fogColor, 0.25 ), 1.0 );
  #include <tonemapping_fragment>
  #include <colorspace_fragment>
  #include <fog_fragment>
}`;
