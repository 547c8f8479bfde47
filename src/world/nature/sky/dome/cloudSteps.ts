/** Thin ice clouds high up. */
export const cirrusSteps = /* glsl */ `
if ( uCirrus > 0.001 ) {
  vec2 uvH = d.xz / ( hp + 0.03 ) * uCloudScale * 0.3 + 0.4 * uWind * uTime + uCamH;
  float f = texture2D( uNoise, uvH * vec2( 1.0, 2.0 ) ).g;
  #if DETAIL > 1
    f = 0.65 * f + 0.35 * texture2D( uNoise, uvH * vec2( 4.0, 9.0 ) + 0.41 ).b;
  #endif
  float ci = smoothstep( 0.56, 0.98, f ) * uCirrus * smoothstep( 0.05, 0.35, h );
  vec3 veil = 1.05 * uCloudLit + uGlow * ( 0.9 * pow( sd, 5.0 ) + 0.25 * uLow + 0.45 * uTwilight );
  col = mix( col, mix( veil, hz, 0.6 * exp( -6.0 * hp ) ), 0.3 * ci );
}`;

const singleClouds = /* glsl */ `
// Each cloud is three slices of noise, from its flat base up: whoever looks at it from the side sees it rise. Far away
// the slices would part, so they stay close there.
vec2 rise = 0.1 * reach / max( 1.0, length( reach ) );
vec2 place = reach + rise + drift;
// The noise repeats after 1: waves that repeat after 20 bend it and gather clouds in groups, or rows of equal ones would lead to the horizon.
vec2 wave = place * ${((2 * Math.PI) / 20).toFixed(6)};
place += vec2( 0.16 * sin( 5.0 * wave.y + wave.x ), 0.16 * sin( 4.0 * wave.x - wave.y ) );
from += 0.09 * sin( 6.0 * wave.x + 2.0 * sin( 4.0 * wave.y ) ) * sin( 7.0 * wave.y + 2.0 * sin( 5.0 * wave.x + 1.0 ) );
vec3 slices = vec3( textureLod( uNoise, place - rise, blur ).r, 0.0, textureLod( uNoise, place + rise, blur ).r );
#if DETAIL > 0
  slices.y = textureLod( uNoise, place, blur ).r;
  // A cloud is lit where it gets thinner towards the light.
  lit = 3.0 * ( slices.y - textureLod( uNoise, place + 0.05 * sunwards, blur ).r );
#else
  slices.y = 0.5 * ( slices.x + slices.z );
  lit = 0.0;
#endif
slices -= from + vec3( 0.0, 0.07, 0.16 );
vec3 share = max( slices + 0.2, 0.0001 );
share *= share;
float high = ( 0.5 * share.y + share.z ) / ( share.x + share.y + share.z );
// Finer noise only frays the edges of the large forms.
float fray = dot( texture2D( uNoise, 2.7 * place + vec2( 0.31, 0.17 ) ).gb - 0.5, vec2( 0.18, 0.14 ) );
mass = max( slices.x, max( slices.y, slices.z ) );
// At dusk clouds glow before a dark sky, where sharp edges would look like blotches of paint.
dens = smoothstep( -0.06 - 0.06 * uTwilight, 0.13 + 0.3 * uTwilight, mass + fray * ( 1.0 - 0.35 * uTwilight ) );
thick = smoothstep( -0.02, 0.24, mass + 0.6 * fray ) * ( 1.0 - 0.75 * high );
thick = mix( thick, 0.4, smoothstep( 1.0, 4.0, length( reach ) ) );
lit = clamp( 0.45 + lit + 1.4 * fray + 0.3 * high, 0.0, 1.0 );
cc = mix( uCloudLit, uCloudShade, thick );
cc = mix( 0.66 * cc, cc, lit );`;

const closedDeck = /* glsl */ `
vec2 uv = reach + drift;
float big = uCirrus < 0.001 ? texture2D( uNoise, 0.2 * uv + vec2( 0.53, 0.29 ) ).r : 0.5;
vec2 warp = ( big - 0.5 ) * uDrama * vec2( 0.6, -0.45 );
float b0 = texture2D( uNoise, uv + 0.6 * warp ).r;
vec2 warp1 = warp + ( b0 - 0.5 ) * uDrama * vec2( -0.35, 0.45 );
float b1 = texture2D( uNoise, 2.7 * uv + vec2( 0.31, 0.17 ) + warp1 ).g;
float nBase = 0.62 * b0 + 0.3 * b1;
float n = nBase;
#if DETAIL > 0
  n += 0.16 * texture2D( uNoise, 7.3 * uv + vec2( 0.71, 0.23 ) - 1.7 * warp1 ).b - 0.06;
#endif
float thr = 1.0 - uCover;
n = mix( n, 0.5 * b0 + 0.12 * b1 + 0.42 * big - 0.04, uDrama );
dens = smoothstep( thr - 0.06, thr + 0.26, n );
vec2 uvL = uv + 0.045 * sunwards;
float b0L = texture2D( uNoise, uvL + 0.6 * warp ).r;
#if DETAIL > 0
  float diff = nBase - ( 0.62 * b0L + 0.3 * texture2D( uNoise, 2.7 * uvL + vec2( 0.31, 0.17 ) + warp1 ).g );
#else
  float diff = 0.62 * ( b0 - b0L );
#endif
mass = b0 - 0.5;
lit = clamp( 0.55 + diff * mix( 4.0, 1.6, uDrama ), 0.0, 1.0 );
thick = mix( smoothstep( thr, thr + 0.45, n ), smoothstep( 0.25, 0.8, n ), uDrama );
cc = mix( uCloudLit, uCloudShade, thick * mix( 0.8, 1.0, uDrama ) );
cc = mix( cc * mix( 0.72, 0.55, uDrama ), cc, lit );
cc *= mix( 1.0, 0.6 + 0.75 * smoothstep( 0.25, 0.75, big ), uDrama );`;

/** Single clouds with flat bases, or a closed deck with dark banks when the weather turns. */
export const heapSteps = /* glsl */ `
float dens = 0.0;
float shaft = 1.0;
if ( uCover > 0.001 ) {
  vec2 drift = uWind * uTime + uCamL;
  vec2 reach = d.xz / ( hp + 0.07 ) * uCloudScale * ( uDrama > 0.5 ? 0.5 : 1.0 );
  vec2 sunwards = normalize( uLightDir.xz + 0.0001 );
  // Mipmap level of the noise: blurred, so that smooth forms lead, and more so towards the horizon, where fine ones
  // would be smaller than a pixel.
  float blur = 2.0 + 3.0 * exp( -6.0 * hp );
  float from = 0.8 - 0.56 * uCover;
  float mass;
  float thick;
  float lit;
  vec3 cc;
  if ( uDrama < 0.001 ) {
    ${singleClouds}
  } else {
    ${closedDeck}
  }
  cc = mix( cc, cc * vec3( 0.42, 0.45, 0.55 ) * ( 0.7 + 0.3 * lit ), uStorm * smoothstep( 0.02, 0.35, h ) );

  float edge = 1.0 - thick;
  cc += uGlow * ( 1.4 * pow( sd, 6.0 ) + 1.5 * aureole + 0.4 * arch ) * edge * sunVis;
  float under = uLow * ( 0.35 + 0.65 * max( az, 0.0 ) ) * ( 1.0 - 0.5 * smoothstep( 0.1, 0.6, h ) ) * ( 1.0 - 0.7 * uDrama );
  cc += uGlow * mix( vec3( 1.0 ), vec3( 1.1, 0.75, 0.6 ), uTwilight ) * under * ( 0.22 + 0.4 * edge );
  // After sunset the blue sky lights clouds, too, or they would be brown. Only towards the west they still glow, from
  // below.
  float west = smoothstep( -0.3, 0.95, az );
  cc *= mix( vec3( 1.0 ), mix( vec3( 0.36, 0.44, 0.6 ), vec3( 1.1, 0.82, 0.72 ), west ), uTwilight * ( 1.0 - uDrama ) );
  cc += uGlow * vec3( 1.3, 0.62, 0.42 ) * ( 0.25 + 0.6 * edge ) * west * west * exp( -2.2 * hp ) * uTwilight * ( 1.0 - uDrama );
  cc += 0.9 * uZenith * uLow * ( 1.0 - sunVis );
  cc += 2.5 * uLightDome * ( 1.0 - smoothstep( 0.0, 0.5, h ) );
  cc += vec3( 0.8, 0.86, 1.0 ) * uFlash * ( 0.4 + 1.1 * thick ) * ( 1.0 + mass ) / max( uGain, 0.05 ) * 0.45;
  cc = mix( cc, hz, exp( -7.0 * hp ) * mix( 0.55, 0.8, uStorm ) );
  dens *= smoothstep( -0.03, 0.2, h ) * ( 1.0 - 1.2 * uVeil );

  #if DETAIL > 1
    // Shafts of light: how much of the way to the sun is free of clouds, read at six places across the layer.
    if ( uSunDir.y > 0.02 && sd > 0.6 ) {
      vec2 stride = 0.11 * ( uSunDir.xz / ( uSunDir.y + 0.07 ) * uCloudScale - reach );
      float blocked = 0.0;
      for ( int i = 0; i < 6; i ++ ) {
        blocked += smoothstep( -0.05, 0.15, textureLod( uNoise, reach + drift + float( i ) * stride, 2.0 ).r - from );
      }
      float w = smoothstep( 0.6, 1.0, sd );
      shaft = mix( 1.0, 1.0 - blocked / 6.0, w * w );
    }
  #endif
  col = mix( col, cc, dens );
}`;
