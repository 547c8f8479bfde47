import { mirrorSky } from "../../../shaders/skyMirror";
import { waterNoise, waveDeclarations } from "./waveShader";

/** What the vertex shader hands to the fragment shader. It depends on the defines of the variant, which come before. */
const varyings = /* glsl */ `
varying float vShore;
#ifdef W_SEA
  /** 0 off a beach, 1 below cliffs. */
  varying float vCliff;
#endif
#ifdef W_RIVER
  /** Metres from the middle line, and downstream. */
  varying vec2 vCourse;
  varying vec2 vFlow;
#endif
#ifdef W_MIRROR
  varying vec4 vMirror;
#endif`;

export const vertexDeclarations = /* glsl */ `${varyings}
attribute float aShore;
#ifdef W_RIVER
  attribute vec2 aFlow;
#endif
#ifdef W_MIRROR
  uniform mat4 uMirrorMat;
#endif
#ifdef W_SEA
  attribute float aCliff;
  uniform float uWTime;
  ${waterNoise}
#endif`;

export const vertexStep = /* glsl */ `
vShore = aShore;
#ifdef W_SEA
  vCliff = aCliff;
#endif
#ifdef W_RIVER
  vCourse = uv;
  vFlow = aFlow;
#endif
#ifdef W_MIRROR
  vMirror = uMirrorMat * modelMatrix * vec4( transformed, 1.0 );
#endif`;

const inputs = /* glsl */ `
uniform float uWTime;
uniform float uWind;
uniform vec2 uWindDir;
uniform vec3 uWindGust;
uniform float uWet;
uniform float uWLamp;
uniform vec3 uWSun;
uniform float uWSpec;
uniform vec3 uMoonCol;
uniform vec3 uMoonDir;
uniform sampler2D tWN;
uniform vec3 uWShallow;
uniform vec3 uWDeep;
uniform float uWClear;
uniform vec3 uWSky;
uniform float uWMirror;
uniform float uWSat;
#ifdef W_MIRROR
  uniform sampler2D tMirror;
  uniform mat4 uMirrorMat;
  uniform float uMirrorY;
  uniform float uMirrorOn;
#endif
const vec3 waterLuma = vec3( 0.2126, 0.7152, 0.0722 );`;

export const fragmentDeclarations = [varyings, inputs, waterNoise, waveDeclarations].join("\n");

/** Blends the colour of shallow water at the shore into that of deep water. */
export const shoreStep = /* glsl */ `
#ifdef W_RIVER
  float shoreM = vShore - abs( vCourse.x );
#else
  float shoreM = vShore;
#endif
{
  float shallow = 1.0 - smoothstep( 0.0, uWClear, shoreM );
  diffuseColor.rgb = mix( uWDeep, uWShallow, shallow * shallow * ( 3.0 - 2.0 * shallow ) );
  #ifdef W_SEA
    // The sea is opaque, so the sand below shallow water is painted on it.
    diffuseColor.rgb = mix( diffuseColor.rgb, vec3( 0.42, 0.34, 0.22 ), 0.85 * exp( - max( shoreM, 0.0 ) / 5.0 ) );
  #endif
  diffuseColor.a *= ( 1.0 - 0.18 * shallow ) * ( 1.0 - 0.9 * exp( - max( shoreM, 0.0 ) / ( 0.45 * uWClear ) ) );
}`;

/**
 * Finds what the surface reflects: the sky, or the mirror's picture where there is one. Both are equally bright, so
 * that water looks alike with and without a mirror.
 */
export const reflectionStep = /* glsl */ `
// Limits the sun's own reflection, which is thousands of times brighter than the rest: its glow would cover the waves.
reflectedLight.directSpecular = min( reflectedLight.directSpecular * uWSpec, vec3( 3.0 ) );
${mirrorSky("1.0")}
float columns = 0.0;
float mirrored = 0.0;
// How much of the reflection is something on the bank and not the sky, 0 to 1.
float beside = 0.0;
#ifdef W_MIRROR
{
  mirrored = uMirrorOn * ( 1.0 - smoothstep( 0.9, 2.2, abs( vPlace.y + placeOrigin.y - uMirrorY ) ) );
  // Where waves are too small to be told apart, they blur the mirror's picture, and less of it shows.
  #ifdef W_SEA
    mirrored *= 1.0 - 0.9 * smoothstep( 0.2, 0.9, waterLost );
  #else
    mirrored *= 1.0 - 0.7 * smoothstep( 0.12, 0.4, material.roughness );
  #endif
  if ( mirrored > 0.0 ) {
    #ifdef W_STILL
      // Each ripple mirrors what stands above or below its part of the picture: together, they draw all of it out into
      // upright streaks.
      vec3 ray = reflect( - inverseTransformDirection( geometryViewDir, viewMatrix ), normalize( vec3( - 0.18 * waterSlope.x, 1.0, - 0.18 * waterSlope.y ) ) );
      float blur = 0.0025 + 0.03 * waterLost + 0.06 * uWet;
      vec4 low = uMirrorMat * vec4( ray.x, max( ray.y - 0.7 * blur, 0.0 ), ray.z, 0.0 );
      vec4 high = uMirrorMat * vec4( ray.x, max( ray.y, 0.0 ) + blur, ray.z, 0.0 );
      vec2 at = low.xy / low.w;
      vec2 streak = high.xy / high.w - at;
      float size = max( log2( 0.16 * length( streak * vec2( textureSize( tMirror, 0 ) ) ) ), 0.0 );
      vec3 seen = vec3( 0.0 );
      for ( int i = 1; i <= 7; i ++ ) seen += textureLod( tMirror, clamp( at + streak * float( i ) / 8.0, 0.001, 0.999 ), size ).rgb * ( 4.0 - abs( float( i - 4 ) ) ) / 16.0;
      // Steeper sides of ripples, and water close by, show less of the pale sky and more of their own blue.
      seen *= mix( vec3( 1.0 ), vec3( 0.42, 0.57, 0.66 ), smoothstep( 0.02, 0.15, ray.y ) );
    #else
      vec2 at = vMirror.xy / vMirror.w + waterSlope * ( 0.012 + 0.02 * uWet + 1.2 / ( length( vViewPosition ) + 8.0 ) );
      // Waves draw the reflection out vertically: the far shore ends in soft streaks, never in the mirror's own pixels.
      float drawn = 0.003 + 0.02 * smoothstep( 0.05, 0.7, waterLost ) + 0.045 * waterRuffle * ( 1.0 - smoothstep( 0.1, 0.6, waterLost ) ) + 0.02 * uWet;
      vec3 seen = vec3( 0.0 );
      for ( int i = -3; i <= 3; i ++ ) {
        vec2 tap = at + vec2( 0.0006 * float( i * i ) - 0.002, float( i ) * drawn / 3.0 );
        seen += textureLod( tMirror, clamp( tap, 0.001, 0.999 ), 0.0 ).rgb * ( 4.0 - abs( float( i ) ) ) / 16.0;
      }
    #endif
    #ifdef W_SEA
      // Takes the sun's disc out of the sea's mirror: waves break it into sparks, which are drawn further on.
      if ( uWSun.g > 0.0 ) seen = min( seen, 1.3 * radiance + 0.1 );
    #endif
    beside = mirrored * ( 1.0 - smoothstep( 0.15, 0.45, dot( seen, waterLuma ) / max( dot( radiance, waterLuma ), 1e-4 ) ) );
    radiance = mix( radiance, seen, mirrored );
    #ifdef W_COLUMNS
      // Every wave on the way mirrors a lamp or a lit window once more: they stand in the water as long, trembling
      // columns. Warm light is taken for a lamp, which leaves out stars. At dusk the sky is warm as well, so columns
      // wait for the moon.
      if ( uWLamp > 0.0 && uMoonCol.g > 0.0 ) {
        float first = fract( 91.7 * waterSlope.x + 57.3 * waterSlope.y );
        for ( int i = 0; i < 12; i ++ ) {
          float away = ( float( i ) + first ) / 6.0 - 1.0;
          vec2 tap = at + vec2( 0.03 * waterSlope.x, 0.25 * away * abs( away ) );
          vec3 light = textureLod( tMirror, clamp( tap, 0.001, 0.999 ), 0.0 ).rgb;
          columns += max( light.r - 1.3 * light.b - 0.06, 0.0 ) * ( 1.0 - abs( away ) );
        }
        columns = uWLamp * uMirrorOn * min( 2.5 * columns, 5.0 );
      }
    #endif
  }
}
#endif
float shown = dot( radiance, waterLuma );
#ifdef W_SEA
{
  // Gusts and calm lie on open water as dark and bright fields.
  vec2 open = vPlace.xz + placeOrigin.xz;
  float gusts = 0.6 * waterNoise( 0.005 * open + 0.004 * uWTime ) + 0.4 * waterNoise( 0.019 * open );
  radiance *= mix( 1.0, 0.66 + 0.6 * gusts, smoothstep( 20.0, 120.0, shoreM ) );
  // Far out one sees the near sides of waves, which show the blue sky overhead and never the white one at the horizon.
  radiance *= mix( vec3( 1.0 ), vec3( 0.42, 0.56, 0.7 ), smoothstep( 0.15, 0.8, waterLost ) );
}
#else
if ( mirrored < 1.0 ) {
  // Without a mirror, the land around still hides the low sky: grass here, trees there.
  vec2 open = vPlace.xz + placeOrigin.xz;
  float landM = 1.0 + 7.0 * waterNoise( 0.045 * open ) + 2.0 * waterNoise( 0.21 * open );
  float sight = inverseTransformDirection( reflect( - geometryViewDir, normal ), viewMatrix ).y * ( max( shoreM, 0.0 ) + 7.0 ) / landM;
  radiance *= mix( vec3( 1.0 ), vec3( 0.2, 0.25, 0.14 ), ( 1.0 - mirrored ) * ( 1.0 - smoothstep( 0.4, 1.4, sight ) ) );
}
// The near sides of ripples show the water below them and not the bright horizon.
radiance *= mix( 1.08, 0.74, waterRuffle * smoothstep( 0.1, 0.6, waterLost ) );
// Along its shore, water shows the dark bank above it.
radiance *= mix( 0.3, 1.0, smoothstep( 0.2, 2.6, shoreM - 0.7 * waterNoise( 0.6 * ( vPlace.xz + placeOrigin.xz ) ) ) );
#endif
radiance *= uWMirror * mix( vec3( 1.0 ), uWSky / max( uWSky.g, 0.01 ), 0.15 );
// Murky water mirrors the sky in grey, but keeps the colours of what stands beside it, such as a blue tent.
float colourful = 0.62 * pow( uWSat, 0.3 ) + 0.8 * ( 1.0 - uWSat ) * beside;
#ifdef W_STILL
  // A smooth lake shows hills and trees in their own colours, and hardly darker than they are.
  colourful = mix( colourful, max( colourful, uWSat ), mirrored );
  radiance *= 1.0 + 0.22 * mirrored * ( 1.0 - waterRuffle );
#endif
float givenBack = dot( radiance, waterLuma ) / max( shown, 1e-4 );
radiance = mix( vec3( dot( radiance, waterLuma ) ), radiance, colourful ) + vec3( 1.0, 0.5, 0.14 ) * columns;`;

/** Applies opacity only to the water's own colour: reflections keep their full strength, also over clear water. */
export const outputStep = /* glsl */ `
#ifndef W_SEA
  float reflected = 0.02 + 0.98 * pow( 1.0 - saturate( dot( normal, geometryViewDir ) ), 5.0 );
  float opaque = 1.0 - ( 1.0 - diffuseColor.a ) * ( 1.0 - reflected );
  outgoingLight = ( totalDiffuse * diffuseColor.a + totalSpecular ) / max( opaque, 0.02 );
  diffuseColor.a = opaque;
#endif`;

/**
 * Replaces the usual fog. A mirror shows the far shore with all of the air before it: more fog on top of that would
 * hide the shore.
 */
export const airStep = /* glsl */ `
#if defined( W_STILL ) && defined( W_MIRROR )
{
  vec3 water = gl_FragColor.rgb;
  gl_FragColor.rgb = vec3( 0.0 );
  {
    #include <fog_fragment>
  }
  vec3 air = gl_FragColor.rgb;
  gl_FragColor.rgb = water;
  {
    #include <fog_fragment>
  }
  // The mirrored share gets no fog of its own, as its picture has all of the air in it. What the surface swallowed of
  // that air is added again.
  gl_FragColor.rgb += mirrored * reflected * ( water - gl_FragColor.rgb + ( 1.0 - givenBack ) * air );
}
#else
  #include <fog_fragment>
#endif`;

/** Adds foam, glints, the moon's path and lamps. */
export const finalStep = /* glsl */ `
{
  float lit = dot( totalDiffuse / max( diffuseColor.rgb, 0.02 ), waterLuma );
  vec2 place = vPlace.xz + placeOrigin.xz;
  #ifdef W_SEA
    float a = waterNoise( 0.09 * place + vec2( 0.05 * uWTime, 0.0 ) );
    float b = waterNoise( 0.31 * place - vec2( 0.0, 0.11 * uWTime ) );
    float band = 0.5 + 0.5 * sin( 0.42 * shoreM + 1.6 * uWTime + 5.0 * a );
    float broken = smoothstep( 0.28, 0.72, 0.7 * b + 0.3 * a + 0.25 * band );
    float surf = ( 1.0 - smoothstep( 0.0, 16.0 + 10.0 * a, shoreM ) ) * smoothstep( 0.35, 0.9, band ) * broken;
    float lace = ( 1.0 - smoothstep( -1.0, 3.0 + 2.5 * band, shoreM ) ) * ( 0.55 + 0.45 * b );
    // At the foot of cliffs, waves burst and fall back. White water drifts out from there, here more and there less.
    float dash = vCliff * ( 1.0 - smoothstep( 0.1, 1.0, shoreM / ( 6.0 + 34.0 * a * a ) ) ) * ( 0.45 + 0.25 * band + 0.3 * b );
    // Further out, breakers come in line after line: a dark face, a white crest that breaks here and there, and foam left behind it.
    float line = shoreM / 24.0 + uWTime / 6.5 + 1.4 * waterNoise( 0.013 * place ) + 0.55 * waterNoise( 0.05 * place ) + 0.1 * b;
    float behind = fract( line );
    float crest = smoothstep( 0.94, 1.0, behind );
    float breaks = smoothstep( 0.34, 0.56, waterNoise( 0.028 * place + 7.3 * floor( line ) ) ) * smoothstep( 3.0, 14.0, shoreM ) * ( 1.0 - smoothstep( 45.0, 85.0, shoreM ) );
    float face = smoothstep( 0.6, 0.94, behind ) * ( 1.0 - crest ) * smoothstep( 0.0, 12.0, shoreM ) * ( 1.0 - smoothstep( 60.0, 110.0, shoreM ) );
    gl_FragColor.rgb *= 1.0 - ( 0.1 + 0.25 * breaks ) * face;
    // On the open sea, gusts whip up white caps.
    vec2 blown = windward( place ) - vec2( 2.0 * uWTime, 0.0 );
    float caps = smoothstep( 0.9 - 0.1 * uWind, 1.0, waterNoise( blown * vec2( 0.34, 0.13 ) ) * ( 0.7 + 0.35 * waterRuffle ) )
      * smoothstep( 60.0, 140.0, shoreM ) * ( 1.0 - smoothstep( 0.6, 2.5, waterPixelM ) );
    float breaker = breaks * ( exp( - 4.5 * behind ) + 0.6 * crest );
    float foam = clamp( max( max( 0.9 * surf, lace ), max( max( breaker, dash ), 0.8 * caps ) ), 0.0, 1.0 );
    // Close by, foam is torn into threads and holes.
    vec2 torn = place - uWindDir * 0.4 * uWTime + 1.5 * vec2( a, b );
    float threads = 0.45 * waterNoise( 1.1 * torn ) + 0.35 * waterNoise( 2.9 * torn + 7.0 ) + 0.2 * waterNoise( 7.3 * torn );
    foam = mix( smoothstep( 1.05 - 0.75 * foam, 1.25 - 0.75 * foam, threads + 0.22 ) * smoothstep( 0.0, 0.15, foam ), 0.7 * foam, smoothstep( 0.15, 0.8, waterPixelM ) );
    gl_FragColor.rgb = mix( gl_FragColor.rgb, lit * vec3( 0.92, 0.95, 0.97 ), 0.85 * foam );
  #else
    float rim = ( 1.0 - smoothstep( 0.0, 1.8, shoreM ) ) * smoothstep( 0.35, 0.7, waterNoise( 0.35 * place + 0.08 * uWTime ) );
    gl_FragColor.rgb = mix( gl_FragColor.rgb, vec3( 0.75 * lit ), 0.12 * rim );
  #endif

  vec3 light = normalize( ( viewMatrix * vec4( uMoonDir, 0.0 ) ).xyz );
  // Ripples scatter the sun into sparks.
  vec2 ripple = vec2( 0.0 );
  #if W_LAYERS == 3
    ripple = ( texture2D( tWN, ( vPlace.xz + fract( placeOrigin.xz ) ) / 0.9 + 0.3 * uWTime * uWindDir ).rg * 2.0 - 1.0 ) * 0.25;
  #endif
  vec3 facet = normalize( normal - ( viewMatrix * vec4( ripple.x, 0.0, ripple.y, 0.0 ) ).xyz );
  float towards = max( dot( reflect( - geometryViewDir, facet ), light ), 0.0 );
  float near = 1.0 - smoothstep( 60.0, 420.0, length( vViewPosition ) );
  vec3 sun = uWSun * ( 1.0 - uWet );
  #if NUM_DIR_LIGHTS > 0
    // No sparks in the shadow of a bridge.
    sun *= saturate( dot( directLight.color, waterLuma ) / max( dot( directionalLights[ 0 ].color, waterLuma ), 1e-4 ) );
  #endif
  gl_FragColor.rgb += sun * pow( towards, 2400.0 ) * ( 0.4 + 0.6 * near ) * 4.0;
  // Further away, single waves flash up wherever one is just steep enough to show the sun: together they are its path.
  vec3 halfway = inverseTransformDirection( geometryViewDir, viewMatrix ) + uMoonDir;
  vec2 steeper = halfway.xz / max( halfway.y, 0.02 ) + waterSlope;
  float spread = ( 0.1 + 0.15 * uWind ) * mix( 0.6, 1.1, waterRuffle );
  float chance = exp( - 0.5 * dot( steeper, steeper ) / ( spread * spread ) );
  float widthM = min( length( dFdx( place ) ), length( dFdy( place ) ) );
  vec2 wavelet = floor( place / exp2( ceil( log2( max( 1.2 * widthM, 0.06 ) ) ) ) );
  float flash = smoothstep( 1.0 - 0.13 * chance, 1.0, waterHash( wavelet + 31.0 * floor( 3.0 * uWTime + 7.0 * waterHash( wavelet ) ) ) );
  gl_FragColor.rgb += ( sun + 0.4 * uMoonCol * ( 1.0 - uWet ) ) * chance * ( 3.0 * flash + 0.05 );
  gl_FragColor.rgb += uMoonCol * ( 0.24 * pow( towards, 40.0 ) + pow( towards, 900.0 ) * ( 0.5 + 0.7 * near ) );

  #ifdef W_LAMPS
    float tilt = dot( waterSlope, vec2( vFlow.y, - vFlow.x ) ) * sign( vCourse.x );
    float glow = exp( - max( shoreM, 0.0 ) / 22.0 ) * smoothstep( 0.0, 0.1, tilt );
    float flicker = 0.5 + 0.5 * sin( 0.2 * vCourse.y + 0.7 * uWTime + 6.0 * waterNoise( vCourse * vec2( 0.3, 0.05 ) ) );
    gl_FragColor.rgb += vec3( 1.0, 0.66, 0.32 ) * glow * ( 0.35 + 0.65 * flicker ) * uWLamp * 0.35;
  #endif
}`;
