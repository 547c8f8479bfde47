/**
 * The plots of `CropLattice`, for shaders: the same numbers, so that the ground shows rows where plants stand in rows.
 * `field` is the plots' width, length, and the cosine and sine of their angle. `place` counts from `origin`, as in
 * `declareWorldPlace`.
 */
export const cropShader = /* glsl */ `
// Remainder of a division by 289, for whole numbers only. 0.5 is added since graphics cards divide a little less
// exactly than processors.
float within289( float n ) {
  return n - floor( ( n + 0.5 ) / 289.0 ) * 289.0;
}
float scramble( float n ) {
  return within289( within289( 34.0 * n + 1.0 ) * n );
}
float plotHash( float i, float j ) {
  return scramble( within289( scramble( within289( i ) ) + within289( j ) ) ) / 289.0;
}

struct Plot {
  // Metres from the plot's low corner.
  vec2 at;
  // Chooses the crop, 0 to 1.
  float pick;
  bool alongV;
};

vec2 toPlots( vec2 place, vec4 field ) {
  return vec2( place.x * field.z + place.y * field.w, -place.x * field.w + place.y * field.z );
}

Plot plotAt( vec2 place, vec2 origin, vec4 field, float seed ) {
  vec2 here = toPlots( place, field );
  vec2 start = toPlots( origin, field );
  float i = floor( ( here.x + start.x ) / field.x );
  float u = here.x + ( start.x - i * field.x );
  start.y += plotHash( i, seed + 7.0 ) * field.y;
  float j = floor( ( here.y + start.y ) / field.y );
  float v = here.y + ( start.y - j * field.y );
  return Plot( vec2( u, v ), plotHash( i + seed, j ), plotHash( j + 3.0, i ) >= 0.5 );
}`;
