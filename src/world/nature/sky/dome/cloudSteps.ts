/** Thin ice clouds high up. */
export const cirrusSteps = /* glsl */`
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

/** One layer of heaped clouds, which closes to a deck with dark banks as the weather turns. */
export const heapSteps = /* glsl */`
float dens = 0.0;
float shaft = 1.0;
if ( uCover > 0.001 ) {
  vec2 drift = uWind * uTime + uCamL;
  vec2 uv = d.xz / ( hp + 0.07 ) * uCloudScale * ( uDrama > 0.5 ? 0.5 : 1.0 ) + drift;
  float big = 0.5;
  if ( uCirrus < 0.001 && uDrama > 0.001 ) big = texture2D( uNoise, 0.2 * uv + vec2( 0.53, 0.29 ) ).r;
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

  // Thinner towards the light means lit from there.
  vec2 uvL = uv + 0.045 * normalize( uLightDir.xz + 0.0001 );
  float b0L = texture2D( uNoise, uvL + 0.6 * warp ).r;
  #if DETAIL > 0
    float diff = nBase - ( 0.62 * b0L + 0.3 * texture2D( uNoise, 2.7 * uvL + vec2( 0.31, 0.17 ) + warp1 ).g );
  #else
    float diff = 0.62 * ( b0 - b0L );
  #endif
  float lit = clamp( 0.55 + diff * mix( 4.0, 1.6, uDrama ), 0.0, 1.0 );
  float thick = mix( smoothstep( thr, thr + 0.45, n ), smoothstep( 0.25, 0.8, n ), uDrama );
  vec3 cc = mix( uCloudLit, uCloudShade, thick * mix( 0.8, 1.0, uDrama ) );
  cc = mix( cc * mix( 0.72, 0.55, uDrama ), cc, lit );
  cc *= mix( 1.0, 0.6 + 0.75 * smoothstep( 0.25, 0.75, big ), uDrama );
  cc = mix( cc, cc * vec3( 0.42, 0.45, 0.55 ) * ( 0.7 + 0.3 * lit ), uStorm * smoothstep( 0.02, 0.35, h ) );

  float edge = 1.0 - thick;
  cc += uGlow * ( 1.4 * pow( sd, 6.0 ) + 1.5 * aureole + 0.4 * arch ) * edge * sunVis;
  float under = uLow * ( 0.35 + 0.65 * max( az, 0.0 ) ) * ( 1.0 - 0.5 * smoothstep( 0.1, 0.6, h ) );
  cc += uGlow * mix( vec3( 1.0 ), vec3( 1.1, 0.75, 0.6 ), uTwilight ) * under * ( 0.22 + 0.4 * edge );
  cc += 2.5 * uLightDome * ( 1.0 - smoothstep( 0.0, 0.5, h ) );
  cc += vec3( 0.8, 0.86, 1.0 ) * uFlash * ( 0.4 + 1.1 * thick ) * ( 0.5 + b0 ) / max( uGain, 0.05 ) * 0.45;
  cc = mix( cc, hz, exp( -7.0 * hp ) * mix( 0.55, 0.8, uStorm ) );
  dens *= smoothstep( -0.03, 0.2, h );

  #if DETAIL > 1
    // Shafts of light: how open the way to the sun is across the layer.
    if ( uSunDir.y > 0.02 && sd > 0.6 ) {
      vec2 stride = 0.11 * ( uSunDir.xz / ( uSunDir.y + 0.07 ) * uCloudScale + drift - uv );
      float blocked = 0.0;
      for ( int i = 0; i < 6; i ++ ) {
        blocked += smoothstep( thr - 0.1, thr + 0.2, 0.62 * textureLod( uNoise, uv + float( i ) * stride, 2.0 ).r + 0.16 );
      }
      float w = smoothstep( 0.6, 1.0, sd );
      shaft = mix( 1.0, 1.0 - blocked / 6.0, w * w );
    }
  #endif
  col = mix( col, cc, dens );
}`;
