/** The ground's own colours have a value named `rockNoise`, which hides the function. */
export const terraceDeclarations = /* glsl */`
float slopeNoise( vec3 at ) {
  return rockNoise( at ).x;
}`;

/**
 * Slopes too steep for a plough are built into terraces where vines grow: dry stone walls run along them, with two rows of vines or grass on each step.
 * They also show how a hill is shaped, which bare grass hides. Changes `sward`, and leaves how the walls lean.
 */
export const terraceColour = /* glsl */`
vec3 terraceRise = vec3( 0.0 );
float terraced = ( 1.0 - smoothstep( 0.93, 0.965, placeNormal.y + 0.03 * ( d4.b - 0.5 ) ) ) * smoothstep( 95.0, 128.0, vRoad ) * smoothstep( 1.5, 4.0, vWl );
if ( terraced > 0.0 ) {
  const float stepM = 5.2;
  vec3 at = vPlace + placeOrigin;
  // How much of a slope's height a pixel covers.
  float pixelM = max( 0.6 * ( abs( photoDx.y ) + abs( photoDy.y ) ), 0.02 );
  float level = ( at.y + 0.9 * ( sin( at.x / 17.0 ) + sin( at.z / 13.0 + at.x / 31.0 ) ) ) / stepM;
  float terrace = floor( level );
  float high = stepM * ( level - terrace );
  float chance = rockHash( vec3( terrace, 3.0, 1.0 ) );
  // Plots belong to different people.
  float plot = slopeNoise( vec3( at.x / 55.0, 2.7 * floor( level / 4.0 ), at.z / 55.0 ) );
  float planted = smoothstep( 0.3, 0.34, plot );
  // Some walls have fallen, and grass has grown over them.
  float kept = smoothstep( 0.28, 0.4, abs( 2.0 * fract( 2.0 * plot + chance ) - 1.0 ) );
  float wallM = mix( 0.5, 1.1, chance );
  float wall = kept * clamp( 0.5 + ( wallM + 0.5 * ( d1.b - 0.5 ) - high ) / pixelM, 0.0, 1.0 ) * clamp( 0.5 + high / pixelM, 0.0, 1.0 );
  float foot = kept * ( 1.0 - smoothstep( 0.0, 0.9 + pixelM, stepM - high ) );
  float row = 0.0;
  float clump = stretch( d1.r, 1.8 );
  for ( float rowM = 1.7; rowM < 4.9; rowM += 1.45 ) row = max( row, clamp( 0.5 + ( 0.5 + 0.9 * ( clump - 0.4 ) - abs( high - rowM ) ) / pixelM, 0.0, 1.0 ) );
  vec3 tread = mix( uGrassC, uGrassA, smoothstep( 0.3, 0.8, 0.5 * big + 0.5 * chance + 0.5 * ( d4.a - 0.5 ) ) ) * vec3( 0.7, 0.8, 0.62 ) * ( 0.85 + 0.3 * d1.r );
  tread = mix( tread * mix( 0.85, 0.45, planted ), vineLeaves( 0 ) * ( 0.3 + 1.3 * clump ), planted * row );
  tread *= 1.0 - 0.5 * foot;
  tread = mix( tread, uRock * ( 0.75 + 0.25 * chance + 0.7 * ( rockHash( floor( at * vec3( 1.1, 2.4, 1.1 ) ) ) - 0.5 ) * ( 1.0 - smoothstep( 0.3, 1.2, rockTexel ) ) ), wall );
  sward = mix( sward, tread, terraced );
  diffuseColor.rgb = mix( diffuseColor.rgb, tread, terraced * ( 1.0 - rockW ) );
  terraceRise.y = 0.7 * terraced * wall;
}`;
