/**
 * Red sandstone as one sees it in deserts. `rockLedges(at, wall, pixelM)` gives the light of its walls, 1 in the mean,
 * and how each face leans; `wall` is where the wall faces. `rockBeds(at, rib, pixelM)` and `thinBeds(at, pixelM)` give
 * its colours, `rockDebris(at, fall, pixelM)` and `rockRills(at)` what has fallen from it. Needs `rockReliefChunk`.
 */
export const sandstoneReliefChunk = /* glsl */ `
// Colour of beds of stone, from 0 to 1 between two colours. Beds are of every thickness, and fade along a wall.
float rockBeds( vec3 at, float rib, float pixelM ) {
  float level = ( at.y + 0.05 * at.x - 0.04 * at.z + 6.0 * rib ) / 11.0;
  level += 0.8 * sin( 0.53 * level );
  level += 0.25 * sin( 1.7 * level );
  float bed = floor( level );
  float soft = max( 0.6, pixelM );
  return rockNoise( vec3( at.x / 260.0, bed + smoothstep( - soft, soft, 9.0 * ( level - bed - 0.5 ) ), at.z / 260.0 ) ).x;
}
// Blocks that lie on a slope below a wall: where they are, and their light. Each has a bright top, a dark side and shade downhill, where 'fall' leads.
vec2 rockDebris( vec2 at, vec2 fall, float pixelM ) {
  vec2 debris = vec2( 0.0, 1.0 );
  for ( float squareM = 11.0; squareM > 3.5; squareM *= 0.6 ) {
    vec2 square = floor( at / squareM );
    vec3 chance = vec3( rockHash( vec3( square, 1.0 ) ), rockHash( vec3( square, 2.0 ) ), rockHash( vec3( square, 3.0 ) ) );
    float share = 0.07 + 0.15 * chance.z * chance.z;
    float radiusM = squareM * share;
    // What is hardly wider than a pixel would sparkle.
    float seen = smoothstep( 0.5, 1.5, radiusM / pixelM );
    // The shade of a block has to end within its square of the grid, whose border would cut it off along a line.
    vec2 from = ( at / squareM - square - mix( vec2( 2.2 * share ), vec2( 1.0 - 2.2 * share ), chance.xy ) ) / share;
    vec2 turned = abs( vec2( from.x + ( chance.x - 0.5 ) * from.y, from.y - ( chance.y - 0.2 ) * from.x ) );
    float edge = 0.15 + 0.5 * pixelM / radiusM;
    float block = seen * ( 1.0 - smoothstep( 1.0 - edge, 1.0 + edge, max( max( turned.x, turned.y ), 0.75 * ( turned.x + turned.y ) ) ) );
    float shade = seen * ( 1.0 - smoothstep( 0.5, 1.3, length( from - 0.9 * fall ) ) );
    debris = mix( vec2( debris.x, debris.y * ( 1.0 - 0.4 * shade ) ), vec2( 1.0, mix( 1.25, 0.65, smoothstep( -0.1, 0.4, dot( from, fall ) ) ) ), block );
  }
  return debris;
}
// Rain washes loose stones down in stripes.
float rockRills( vec3 at ) {
  return rockNoise( at / vec3( 4.5, 40.0, 4.5 ) ).x;
}
float thinBeds( vec3 at, float pixelM ) {
  return pixelM < 0.8 ? 0.35 * ( 1.0 - smoothstep( 0.25, 0.8, pixelM ) ) * ( rockNoise( at / vec3( 160.0, 1.7, 160.0 ) ).x - 0.5 ) : 0.0;
}
// Upright joints of two directions split a wall into columns of every width, which stand out differently: their light, and how they lean.
vec4 rockColumns( vec2 plan, vec3 wall, float band, float pixelM, float sizeM, float open, out float jut ) {
  const mat2 turn = mat2( 0.83, -0.56, 0.56, 0.83 );
  vec2 at = turn * plan / sizeM + 19.0 * fract( band * vec2( 0.7549, 0.5698 ) );
  vec2 joints = at + 0.32 * sin( 2.3 * at ) + 0.1 * sin( 3.1 * at.yx );
  vec2 column = floor( joints );
  jut = rockHash( vec3( column, band ) );
  vec2 across = turn * wall.xz;
  across = sqrt( max( 1.0 - across * across, 0.0 ) );
  vec2 within = joints - column - 0.5;
  vec2 fromM = ( 0.5 - abs( within ) ) * sizeM / max( across, 0.2 );
  vec2 chance = vec2( rockHash( vec3( floor( joints.x + 0.5 ), band, 3.0 ) ), rockHash( vec3( floor( joints.y + 0.5 ), band, 4.0 ) ) );
  // Joints that run along the wall are not seen, and on slopes they would be arches.
  vec2 wideM = 0.07 * sizeM * open * ( 1.0 - smoothstep( 0.35, 0.55, wall.y ) ) * chance * chance * smoothstep( 0.35, 0.7, across );
  vec2 cracks = min( wideM / pixelM, 1.0 ) * ( 1.0 - smoothstep( 0.4, 1.0, fromM / max( wideM, pixelM ) ) );
  vec2 worn = sign( within ) * smoothstep( 0.3, 0.8, across ) * ( 1.0 - smoothstep( 0.0, 0.2 * sizeM, fromM ) );
  vec2 lean = vec2( fract( 7.13 * jut ), fract( 13.7 * jut ) ) - 0.5;
  // Where two columns meet within a pixel, neither's slope counts.
  float whole = clamp( min( fromM.x, fromM.y ) / pixelM, 0.0, 1.0 );
  vec2 slope = whole * ( 1.1 * lean + 0.5 * worn ) * turn;
  return vec4( 0.3 * whole * ( jut - 0.5 ) - 0.75 * max( cracks.x, cracks.y ), slope.x, 0.0, slope.y );
}
// Thin beds, some harder than others: light on their edges and shade below, for as far as each stands out here.
vec4 rockShelves( float heightM, float ragged, float pixelM, float thickM ) {
  float level = heightM / thickM;
  float bed = floor( level );
  if ( level < bedFrom( bed ) ) bed -= 1.0;
  float aboveM = ( bedFrom( bed + 1.0 ) - level ) * thickM;
  float own = rockHash( vec3( bed, 1.0, 7.0 ) );
  float over = rockHash( vec3( bed + 1.0, 1.0, 7.0 ) ) - own + ragged;
  float shadeM = 0.9 * thickM * max( over, 0.0 );
  float shade = min( shadeM / pixelM, 1.0 ) * ( 1.0 - smoothstep( 0.5 * shadeM - 0.5 * pixelM, shadeM + pixelM, aboveM ) );
  float edgeM = 0.2 * thickM + pixelM;
  float edge = smoothstep( 0.0, 0.3, - over ) * ( 1.0 - smoothstep( 0.3 * edgeM, edgeM, aboveM ) );
  return vec4( 0.5 * ( own - 0.5 ) + 0.4 * edge - 0.65 * shade, 0.0, 0.3 * shade - 0.9 * edge, 0.0 );
}
// Walls of sandstone: cliffs stand on thin, softer beds, which have fallen back.
vec4 rockLedges( vec3 at, vec3 wall, float pixelM ) {
  // Softens edges over the diagonal of a pixel.
  pixelM *= 1.4;
  vec4 wide = rockNoise( at / vec3( 75.0, 160.0, 75.0 ) );
  vec4 near = rockNoise( at / vec3( 11.0, 17.0, 11.0 ) );
  const float thickM = 31.0;
  float heightM = at.y + 0.04 * at.x - 0.03 * at.z + 14.0 * wide.x + 2.0 * near.x;
  float level = heightM / thickM;
  float band = floor( level );
  if ( level < bedFrom( band ) ) band -= 1.0;
  float upM = ( level - bedFrom( band ) ) * thickM;
  vec2 plan = at.xz + 16.0 * wide.yw + 2.6 * near.yw;
  float open = smoothstep( 0.3, 0.65, near.x + 0.3 * ( wide.x - 0.5 ) );
  float jut;
  vec4 columns = rockColumns( plan, wall, floor( 0.5 * band ), pixelM, 19.0, open, jut );
  // Each column has broken off at a height of its own.
  float softM = max( 0.0, 25.0 * rockHash( vec3( band, 2.0, 5.0 ) ) - 9.0 + 14.0 * ( wide.x - 0.5 ) + 7.0 * ( jut - 0.5 ) );
  float cliff = smoothstep( -0.5 * pixelM, 0.5 * pixelM, upM - softM );
  vec4 ledges = vec4( 0.0 );
  if ( cliff > 0.0 ) {
    // Faces as wide as these would be dark windows, if they leaned as much as the smaller ones.
    ledges = cliff * ( 1.0 - smoothstep( 2.0, 6.0, pixelM ) ) * columns * vec4( 1.0, vec3( 0.7 ) );
    float strength = 0.7 * cliff;
    #ifdef WORLD_PHOTO
      const float smallestM = 1.0;
    #else
      const float smallestM = 5.0;
    #endif
    for ( float sizeM = 6.5; sizeM > smallestM; sizeM *= 0.36 ) {
      float seen = strength * ( 1.0 - smoothstep( 0.08, 0.3, pixelM / sizeM ) );
      if ( seen <= 0.0 ) break;
      float ignored;
      ledges += seen * rockColumns( plan, wall, band + jut, pixelM, sizeM, open, ignored );
      strength *= 0.6;
    }
  }
  const float shelfM = 3.4;
  float seen = ( 1.0 - smoothstep( 0.12, 0.4, pixelM / shelfM ) ) * mix( 1.0, 0.5 * smoothstep( 0.45, 0.7, near.x ), cliff );
  if ( seen > 0.0 ) ledges += seen * rockShelves( heightM, 1.4 * ( near.x - 0.5 ), pixelM, shelfM );
  // A cliff throws its shade on the softer beds below, which have fallen back.
  ledges.x -= ( 1.0 - cliff ) * 0.6 * ( 1.0 - smoothstep( 0.3, 0.6 + 6.0 * jut * near.x, softM - upM ) );
  return vec4( clamp( 1.0 + ledges.x, 0.2, 1.7 ), ledges.yzw );
}`;
