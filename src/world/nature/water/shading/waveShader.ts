export const waterNoise = /* glsl */ `
float waterHash( vec2 p ) {
  return fract( sin( dot( mod( p, 289.0 ), vec2( 127.1, 311.7 ) ) ) * 43758.5453 );
}
float waterNoise( vec2 p ) {
  vec2 cell = floor( p );
  vec2 f = p - cell;
  f *= f * ( 3.0 - 2.0 * f );
  return mix(
    mix( waterHash( cell ), waterHash( cell + vec2( 1.0, 0.0 ) ), f.x ),
    mix( waterHash( cell + vec2( 0.0, 1.0 ) ), waterHash( cell + 1.0 ), f.x ), f.y );
}`;

/**
 * Lets the surf run up the beach and draw back, in step with the foam: on flat sand, a few centimetres of height are
 * metres.
 */
export const runUpStep = /* glsl */ `
#ifdef W_SEA
{
  vec2 place = ( modelMatrix * vec4( transformed, 1.0 ) ).xz;
  float a = waterNoise( 0.09 * place + vec2( 0.05 * uWTime, 0.0 ) );
  transformed.y += 0.12 * sin( 5.0 * a + 1.6 * uWTime ) * ( 1.0 - smoothstep( 20.0, 60.0, aShore ) );
}
#endif`;

/**
 * Functions and values of waves. `waterSlope` and `waterLost` are found before roughness and normals, which both need
 * them.
 */
export const waveDeclarations = /* glsl */ `
/** What the surface rises by in a metre, in x and z. */
vec2 waterSlope = vec2( 0.0 );
/** Detail that is too far away to be seen as waves. */
float waterLost = 0.0;
float waterPixelM = 0.0;
/** 0 where the water lies smooth, 1 where the wind or the current ruffles it. */
float waterRuffle = 1.0;
/** What smooth water keeps of its waves, and of those too small to be seen: currents and swell never rest, and lakes mirror their shores. */
#ifdef W_STILL
  const vec2 restless = vec2( 0.25, 0.1 );
#else
  const vec2 restless = vec2( 0.6, 0.35 );
#endif

float waterRoughness( float calm, float lost ) {
  return clamp( calm + lost * ( 0.05 + 0.08 * uWind ) + 0.2 * uWet, 0.02, 0.6 );
}

/**
 * Metres of water in a pixel. Seen at a flat angle, it is long and narrow: its mean counts, and the texture's own filter does the rest.
 * Only the direction to the eye is compared with the next pixels': how far places lie apart is rounded column by column, and drew stripes on the sea.
 */
float waterFootprint( vec3 away, float eyeM ) {
  vec2 ray = away.xy / away.z;
  return sqrt( length( dFdx( ray ) ) * length( dFdy( ray ) ) * away.z / max( abs( eyeM ), 0.3 ) ) * away.z;
}

/** The origin is taken apart, or far from the world's middle small waves would tremble. */
vec2 waveLayer( vec2 place, vec2 origin, float sizeM, float turn, vec2 drift, float weight, float pixelM ) {
  float seen = 1.0 - smoothstep( 0.025, 0.11, pixelM / sizeM );
  waterLost += weight * ( 1.0 - seen );
  mat2 rotation = mat2( cos( turn ), sin( turn ), - sin( turn ), cos( turn ) );
  vec2 at = rotation * place / sizeM + fract( rotation * origin / sizeM ) - fract( drift * uWTime / sizeM );
  vec2 gradX = rotation * dFdx( place ) / sizeM;
  vec2 gradY = rotation * dFdy( place ) / sizeM;
  return seen > 0.0 ? ( textureGrad( tWN, at, gradX, gradY ).rg * 2.0 - 1.0 ) * weight * seen : vec2( 0.0 );
}

#ifdef W_SEA
  vec2 swellWave( vec2 place, vec2 towards, float amplitude, float number, float speed, float phase ) {
    return towards * amplitude * cos( dot( towards, place ) * number - uWTime * speed + phase );
  }
  /**
   * 70, 43 and 27 m from crest to crest. Each comes in sets with bent crests: seen from a cliff, long even ones would be stripes up to the horizon.
   * There one also sees only the near sides of waves, which hardly differ.
   */
  vec2 swell( vec2 place, float pixelM ) {
    vec2 across = vec2( - uWindDir.y, uWindDir.x );
    float sets = waterNoise( 0.011 * place );
    float others = waterNoise( 0.017 * place + 5.0 );
    float steep = smoothstep( 0.02, 0.3, abs( cameraPosition.y - placeOrigin.y - vPlace.y ) / length( vViewPosition ) );
    vec2 waves = swellWave( place, normalize( uWindDir - 0.2 * across ), 0.11 * sets, 0.0898, 0.94, 5.0 * others )
      + swellWave( place, normalize( uWindDir + 0.7 * across ), 0.11 * others, 0.146, 1.2, 5.0 * sets )
      + swellWave( place, normalize( uWindDir - 0.9 * across ), 0.09 * ( 1.0 - sets ), 0.233, 1.51, 4.0 * others );
    return waves * ( 0.6 + 0.8 * uWind ) * ( 1.0 - smoothstep( 0.6, 3.0, pixelM ) ) * mix( 0.25, 1.0, steep );
  }
#endif

/** Metres with the wind, and across it. */
vec2 windward( vec2 open ) {
  return vec2( dot( open, uWindDir ), dot( open, vec2( - uWindDir.y, uWindDir.x ) ) );
}

/** Wind runs over lakes in long paws, and currents draw lanes into a river. */
float ruffleAt( vec2 open ) {
  #ifdef W_RIVER
    float wideM = clamp( 0.16 * vShore, 0.9, 8.0 );
    vec2 lane = vec2( vCourse.x, ( vCourse.y - 1.5 * uWTime ) / 9.0 ) / wideM;
    lane.x += 1.2 * waterNoise( 0.45 * lane + 3.0 );
    float ruffle = smoothstep( 0.3, 0.7, 0.65 * waterNoise( lane ) + 0.35 * waterNoise( 2.7 * lane ) );
  #else
    vec2 blown = windward( open );
    // The gust that also bends the grass ashore, with a ragged front.
    float front = ( blown.x - uWindGust.y ) / max( uWindGust.z, 1.0 ) + 0.5 * waterNoise( 0.02 * open );
    float gust = uWindGust.x * smoothstep( 0.55, 1.0, 0.5 + 0.5 * sin( 6.2831853 * front ) );
    blown.x -= 3.0 * uWTime;
    float paws = 0.72 * waterNoise( blown * vec2( 0.006, 0.014 ) ) + 0.28 * waterNoise( blown * vec2( 0.021, 0.05 ) + 5.0 );
    #ifdef W_STILL
      // A light wind leaves most of a lake smooth.
      float ruffle = smoothstep( 0.45, 0.95, paws + 0.2 * gust + 0.6 * ( uWind - 0.3 ) );
    #else
      float ruffle = smoothstep( 0.3, 0.66, paws + 0.2 * gust );
    #endif
  #endif
  return mix( ruffle, 1.0, uWet );
}

void makeWaves( float pixelM ) {
  #ifdef W_RIVER
    vec2 place = vec2( 2.4 * vCourse.x, vCourse.y );
    vec2 origin = vec2( 0.0 );
    vec2 drift = vec2( 0.0, 1.1 + 0.4 * uWind );
    vec2 drift2 = vec2( 0.15, 1.5 );
    pixelM *= 1.55;
  #else
    vec2 place = vPlace.xz;
    vec2 origin = placeOrigin.xz;
    vec2 drift = uWindDir * ( 0.25 + 0.5 * uWind );
    vec2 drift2 = 0.3 * vec2( - uWindDir.y, uWindDir.x ) + 0.2 * uWindDir;
  #endif
  waterPixelM = pixelM;
  #if W_LAYERS == 1
    vec2 slope = waveLayer( place, origin, 24.0, 0.0, drift, 0.75, pixelM );
  #else
    vec2 slope = waveLayer( place, origin, 24.0, 0.0, drift, 0.55, pixelM ) + waveLayer( place, origin, 9.5, 2.1, drift2, 0.4, pixelM );
  #endif
  #if W_LAYERS == 3
    slope += waveLayer( place, origin, 3.3, 4.0, 1.8 * drift + vec2( 0.1, -0.2 ), 0.28, pixelM );
  #endif
  #if defined( W_SEA ) && W_LAYERS > 1
    slope += swell( place + origin, pixelM );
  #endif
  slope *= ( 0.55 + 1.1 * uWind ) * ( 1.0 + 0.35 * uWet );
  waterRuffle = ruffleAt( place + origin );
  slope *= mix( restless.x, 1.2, waterRuffle );
  #if W_LAYERS == 1
    // Without smaller ones between them, long waves stand out as hard stripes.
    slope *= 0.5;
  #endif
  #ifndef W_SEA
    waterLost *= mix( restless.y, 1.0, waterRuffle );
  #endif
  #ifdef W_RIVER
    slope *= 0.55;
    slope = slope.x * vec2( vFlow.y, - vFlow.x ) + slope.y * vFlow;
  #endif
  waterSlope = slope;
}`;

/** Finds the waves. Those that are too far away to be seen make the surface dull instead. */
export const roughnessStep = /* glsl */ `
makeWaves( waterFootprint( vViewPosition, cameraPosition.y - placeOrigin.y - vPlace.y ) );
roughnessFactor = waterRoughness( roughnessFactor, waterLost );`;

/**
 * Far away, one sees the sides of waves that face the viewer, not those behind: they show the sky higher up, and more
 * of the water's own colour.
 */
export const normalStep = /* glsl */ `
vec2 waterTilt = waterSlope - normalize( cameraPosition.xz - placeOrigin.xz - vPlace.xz ) * waterLost * ( 0.03 + 0.2 * uWind );
#ifdef W_SEA
  // Turns normals of back faces up again. Bends of the coast fold the sea's mesh into slivers that lie on their backs,
  // and would shine as dotted lines.
  normal *= faceDirection;
#endif
normal = normalize( normal - ( viewMatrix * vec4( waterTilt.x, 0.0, waterTilt.y, 0.0 ) ).xyz );`;
