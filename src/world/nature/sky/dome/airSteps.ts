import { shadowShare } from "../../air/earthShadow";
import { hazeTintChunk, levelCosineChunk } from "../../air/hazeTint";

export const airFunctions = /* glsl */ `
const vec3 LW = vec3( 0.2126, 0.7152, 0.0722 );
${levelCosineChunk}
${hazeTintChunk("uLightDir", "uDay")}
/** How much light haze throws forward, towards the eye. */
float forwardGlow( float c, float g ) {
  float k = 1.0 + g * g - 2.0 * g * c;
  return ( 1.0 - g * g ) / ( k * sqrt( k ) );
}`;

/** Paints the air, from the horizon's haze up to the zenith, with the colours of a low sun. */
export const airSteps = /* glsl */ `
float h = d.y;
float hp = max( h, 0.0 );
float az = levelCosine( d, uSunDir );
float cosT = dot( d, uSunDir );
float sd = max( cosT, 0.0 );

vec3 hz = uHorizon * hazeTint( d );
float lz = max( dot( uZenith, LW ), 0.0001 );
// Tone mapping makes deep blue glow after sunset, when real skies are nearly slate grey.
vec3 zenith = mix( uZenith, vec3( 0.8, 1.0, 1.3 ) * lz, 0.8 * uTwilight );
vec3 pale = mix( vec3( lz ), zenith, 0.6 ) * ( mix( 0.6, 0.42, uTwilight ) * dot( hz, LW ) / lz );
// A lean towards green, without which gold and blue would meet in purple.
pale *= mix( vec3( 0.82, 1.06, 1.0 ), vec3( 1.0 ), uTwilight );
float lowK = max( uLow, uTwilight );
vec3 col = mix( hz, pale, smoothstep( 0.0, mix( 0.32, 0.2, lowK ), hp ) );
col = mix( col, zenith, pow( hp, mix( 0.6, 0.42, lowK ) ) );
col = mix( col, 1.05 * hz, 0.35 * exp( -20.0 * hp ) );
col *= 1.0 + ( 0.12 * az - 0.04 ) * smoothstep( 0.0, 0.25, hp ) * ( 1.0 - 0.6 * uTwilight ) * uDay;

float sunUp = smoothstep( -0.45, 0.05, uSunDir.y );
float arch = max( az, 0.0 ) * max( az, 0.0 ) * exp( -hp * mix( 5.0, 8.0, uTwilight ) ) * sunUp;
col += uGlow * mix( vec3( 1.15, 0.72, 0.55 ), vec3( 0.95, 1.08, 1.0 ), smoothstep( 0.0, 0.16, hp ) ) * arch * mix( 0.22, 0.75, uLow );
// Where the sun has gone, a bright band lies on the horizon.
col += uGlow * vec3( 1.0, 1.25, 0.95 ) * 0.9 * uTwilight * smoothstep( -0.3, 1.0, az ) * exp( -16.0 * hp ) * sunUp;
float sunVis = smoothstep( -0.12, 0.02, uSunDir.y );
float aureole = 0.0008 * forwardGlow( cosT, 0.96 );
float mie = ( 0.012 * forwardGlow( cosT, 0.76 ) + aureole ) * ( 0.6 + 0.8 * exp( -3.0 * hp ) ) * sunVis;

// Opposite a low sun, the sky above the haze is rosy.
col += 0.45 * uBelt * uLow * ( 1.0 - uTwilight ) * ( 1.0 - smoothstep( -0.8, 0.3, az ) ) * smoothstep( 0.02, 0.1, hp ) * ( 1.0 - smoothstep( 0.12, 0.36, hp ) );
if ( uTwilight > 0.001 ) {
  // Away from the sun the earth's own shadow rises, with a rosy belt above it.
  float anti = ( 1.0 - smoothstep( -0.75, 0.15, az ) ) * uTwilight;
  float shadowBand = 1.0 - smoothstep( 0.025, 0.06, hp );
  float beltBand = smoothstep( 0.03, 0.07, hp ) * ( 1.0 - smoothstep( 0.08, 0.19, hp ) );
  col = mix( col, uEarthShadow, ${shadowShare.toFixed(1)} * shadowBand * anti );
  col += uBelt * beltBand * anti;
  hz = mix( hz, uEarthShadow, ${shadowShare.toFixed(1)} * anti );
}
col += uLightDome * exp( -7.0 * hp );`;
