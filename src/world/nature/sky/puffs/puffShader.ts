import { rampChunk } from "../../../shaders/rampChunk";

export const puffVertexShader = /* glsl */ `
uniform float uTime;
uniform vec3 uCam;
uniform vec2 uWind;
uniform float uWrap;
uniform float uBaseY;
uniform float uFogDensity;
attribute vec4 aLand;
attribute vec3 aPos;
attribute vec3 aSize;
varying vec2 vPuffUv;
varying float vSeed;
varying float vFade;
varying float vFar;
varying float vAbove;
varying float vFootM;
${rampChunk}

void main() {
  vPuffUv = position.xy + 0.5;
  vSeed = aSize.z;
  vec3 centre;
  float lean = 0.0;
  #if STYLE == 0
    // Hardly any sway, so that clouds stay on their peaks for a whole ride.
    float angle = aPos.x + 0.012 * sin( 0.01 * uTime + 6.28318531 * aSize.z );
    centre = vec3( uCam.x + cos( angle ) * aPos.z, aPos.y, uCam.z + sin( angle ) * aPos.z );
    vFar = smoothstep( 2500.0, 4400.0, aPos.z );
    vFade = 1.0;
  #else
    vec2 away = mod( aPos.xz + uWind * uTime - uCam.xz + uWrap, 2.0 * uWrap ) - uWrap;
    // Banks lie on the land and lean with it.
    centre = vec3( uCam.x + away.x, aLand.x + aPos.y - uBaseY, uCam.z + away.y );
    lean = dot( aLand.yz, vec2( viewMatrix[ 0 ][ 0 ], viewMatrix[ 2 ][ 0 ] ) ) * position.x * aSize.x;
    vFar = 0.0;
    // The tall banks over the sea stay far out: near a cliff, one looks down on them, and they would be smears across water and rocks.
    #if STYLE == 1
      float clear = smoothstep( 350.0, 650.0, length( away ) );
    #else
      float clear = smoothstep( 50.0, 160.0, length( away ) );
    #endif
    vFade = ramp( uWrap, 0.75 * uWrap, max( abs( away.x ), abs( away.y ) ) ) * clear * aLand.w;
    // Haze hides banks as it hides the land around them.
    #ifdef EVEN_HAZE_M
      vFade *= exp( - length( away ) / EVEN_HAZE_M );
    #else
      float fogged = uFogDensity * length( away );
      vFade *= exp( - fogged * fogged );
    #endif
  #endif
  vAbove = aPos.y + position.y * aSize.y - uBaseY;
  vFootM = 1.0;
  #if STYLE == 2
    // Factor on the height over which mist fades towards the ground: small when seen from the meadow, where mist lies
    // right on the grass.
    vFootM = mix( 0.35, 1.0, smoothstep( 0.02, 0.08, ( uCam.y - centre.y ) / length( away ) ) );
  #endif
  vec4 mvPosition = viewMatrix * vec4( centre.x, centre.y + lean, centre.z, 1.0 );
  mvPosition.xy += position.xy * aSize.xy;
  #if STYLE == 0
    // Moves clouds behind the crests without changing their place and size in the picture: in front, white on white,
    // they would hide the summits.
    mvPosition.xyz *= 1.3;
  #endif
  gl_Position = projectionMatrix * mvPosition;
}`;

export const puffFragmentShader = /* glsl */ `
uniform float uTime;
uniform sampler2D uNoise;
uniform vec3 uLit;
uniform vec3 uShade;
uniform vec3 uHaze;
uniform float uHazeK;
uniform vec3 uLightView;
uniform float uOpacity;
varying vec2 vPuffUv;
varying float vSeed;
varying float vFade;
varying float vFar;
varying float vAbove;
varying float vFootM;

void main() {
  vec2 q = 2.0 * ( vPuffUv - 0.5 );
  vec2 at = vPuffUv * vec2( 0.55, 0.4 ) + vec2( 7.3, 3.1 ) * vSeed + 0.002 * uTime;
  float n = 0.65 * texture2D( uNoise, at ).r + 0.35 * texture2D( uNoise, 2.3 * at ).g;
  float haze = uHazeK;
  #if STYLE == 0
    // A flat, frayed base under a dome.
    float shape = 1.0 - length( vec2( q.x, q.y * ( q.y < 0.0 ? 2.2 : 1.05 ) ) ) + 0.9 * ( n - 0.5 );
    float a = smoothstep( -0.04, 0.45, shape ) * smoothstep( -0.5, 0.1, q.y + 0.4 * ( n - 0.5 ) );
    haze *= 0.75 + 0.6 * vFar;
    vec3 normal = normalize( vec3( q.x, max( q.y, -0.2 ) + 0.25, sqrt( max( 0.0, 1.0 - dot( q, q ) ) ) + 0.2 ) );
    float lit = clamp( 0.6 * dot( normal, uLightView ) + 0.45 + 0.5 * ( n - 0.5 ), 0.0, 1.0 );
    vec3 col = mix( uShade, uLit, lit );
    col = mix( col, uShade, 0.4 * ( 1.0 - smoothstep( -0.6, 0.1, q.y ) ) );
    col += 0.8 * uLit * ( 1.0 - smoothstep( 0.0, 0.35, shape ) ) * smoothstep( 0.0, 0.8, - uLightView.z );
  #else
    // The top of a bank billows, or it would stand in the sky like a ruled line. Over fields it has long, low waves:
    // short ones would look like the smoke of fires among the trees.
    const bool isOverSea = STYLE == 1;
    float billow = texture2D( uNoise, vPuffUv * vec2( isOverSea ? 1.7 : 0.35, 0.2 ) + 3.7 * vSeed + 0.002 * uTime ).g;
    float shape = 1.0 - length( vec2( q.x, 1.3 * q.y ) ) + 0.8 * ( n - 0.5 ) + ( isOverSea ? 1.2 : 0.7 ) * ( billow - 0.5 ) * smoothstep( -0.2, 0.6, q.y );
    float a = 0.9 * smoothstep( -0.05, 0.8, shape ) * smoothstep( 0.05, 0.4, vPuffUv.y );
    // A bank is frayed and soft where it meets the ground, or its foot would be a ruled line from above.
    a *= smoothstep( 0.0, vFootM * ( 18.0 * n * n + 5.0 ), vAbove );
    float through = max( - uLightView.z, 0.0 );
    vec3 col = mix( uShade, uLit, 0.55 + 0.45 * vPuffUv.y ) + 0.45 * uLit * through * through;
  #endif
  // Thick noise reaches the border of the square, which must not show as a straight edge.
  a *= uOpacity * vFade * ( 1.0 - smoothstep( 0.75, 1.0, max( abs( q.x ), abs( q.y ) ) ) );
  if ( a < 0.004 ) discard;
  gl_FragColor = vec4( mix( col, uHaze, min( haze, 0.9 ) ), a );
  #include <tonemapping_fragment>
  #include <colorspace_fragment>
}`;
