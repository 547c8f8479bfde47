export const nightFunctions = /* glsl */ `
float cellHash( vec3 v ) {
  vec3 q = fract( 0.1031 * v );
  q += dot( q, q.zyx + 31.32 );
  return fract( ( q.x + q.y ) * q.z );
}`;

/** Stars that twinkle, the Milky Way and the moon with its seas. */
export const nightSteps = /* glsl */ `
vec3 starlight = vec3( 0.0 );
if ( uStars > 0.001 ) {
  float mx = dot( d, uMilky );
  float band = exp( -26.0 * mx * mx );
  float above = smoothstep( 0.04, 0.45, h );
  // In twilight, only a few stars show, high up.
  float early = mix( 1.0, 0.2 * smoothstep( 0.35, 0.8, h ), uTwilight );
  vec3 p = 120.0 * d;
  float pixel = 0.75 * length( fwidth( p ) );
  vec3 cell = floor( p );
  float r = cellHash( cell );
  if ( r > 0.87 - 0.1 * band ) {
    vec3 jitter = vec3( cellHash( cell + 1.3 ), cellHash( cell + 2.7 ), cellHash( cell + 5.1 ) ) - 0.5;
    vec3 centre = 120.0 * normalize( cell + 0.5 + 0.7 * jitter );
    float m = cellHash( cell + 7.7 );
    float m2 = m * m;
    // A star is never smaller than a pixel, or it would be a square. Its cell has to hold all of it, or it would be cut
    // off.
    float size = 0.14 + 0.11 * m2;
    float seen = max( size, min( 1.25 * pixel, 0.32 ) );
    vec3 off = abs( centre - cell - 0.5 );
    float room = 0.5 - max( off.x, max( off.y, off.z ) );
    float shine = max( 1.0 - distance( p, centre ) / min( seen, max( room, 0.01 ) ), 0.0 );
    shine *= shine * smoothstep( 0.7 * seen, seen, room );
    // Few stars are bright: most can hardly be seen.
    shine *= ( 0.1 + 1.5 * m2 * m2 * m2 ) * ( 0.8 + 0.2 * sin( uTime * ( 1.5 + 4.0 * r ) + 60.0 * r ) );
    starlight = mix( vec3( 1.0, 0.8, 0.62 ), vec3( 0.74, 0.85, 1.0 ), cellHash( cell + 3.3 ) ) * shine * 2.2 * uStars * above * early;
  }
  vec3 t1 = normalize( cross( uMilky, vec3( 0.0, 1.0, 0.0 ) ) );
  vec2 w = vec2( dot( d, t1 ), dot( d, cross( uMilky, t1 ) ) );
  float clump = 0.5 + 0.25 * sin( 9.0 * w.x + 4.0 * w.y ) * sin( 7.0 * w.y - 3.0 * w.x );
  #if DETAIL > 0
    if ( uMilkyK > 0.001 ) {
      // Along the Milky Way, 'w' runs on a circle. It has to widen across the band, or the clumps would be stripes.
      vec2 wide = ( 1.0 + mx ) * w;
      clump = 0.55 * texture2D( uNoise, 1.7 * wide + 0.13 ).r + 0.45 * texture2D( uNoise, 2.3 * wide + 0.57 ).g;
    }
  #endif
  float rx = 22.0 * ( mx - 0.03 * sin( 5.0 * w.x ) );
  float glow = band * smoothstep( 0.25, 0.85, 0.8 * clump + 0.35 * band ) * ( 1.0 - 0.55 * exp( -rx * rx ) );
  col += mix( vec3( 0.62, 0.68, 0.9 ), vec3( 0.95, 0.88, 0.78 ), smoothstep( 0.0, 0.8, w.x ) ) * glow * 0.05 * uMilkyK * above;
}

float moonDisc = 0.0;
vec2 moonHalo = vec2( 0.0 );
if ( uMoon > 0.001 ) {
  float md = dot( d, uMoonDir );
  moonDisc = smoothstep( uMoonCos.x, uMoonCos.y, md );
  float mare = smoothstep( 0.3, 0.75, texture2D( uNoise, 18.0 * ( d - uMoonDir * md ).xz + 0.37 ).g );
  col = mix( col, vec3( 1.0, 0.97, 0.9 ) * ( 1.0 - 0.33 * mare ) * uMoonLum / max( uGain, 0.05 ), moonDisc * uMoon );
  starlight *= 1.0 - moonDisc * uMoon;
  float a2 = max( 0.0, 2.0 * ( 1.0 - md ) );
  moonHalo = vec2( 0.26 * exp( -a2 / 0.0022 ), 0.045 * exp( -a2 / 0.02 ) ) * uMoonHalo * uMoon;
}`;
