/** `rockNoise(at)`, for shaders that need nothing else of the rock's relief. */
export const rockNoiseChunk = /* glsl */ `
float rockHash( vec3 corner ) {
  vec3 p = fract( corner * 0.1031 );
  p += dot( p, p.zyx + 31.32 );
  return fract( ( p.x + p.y ) * p.z );
}
// A smooth noise from 0 to 1, followed by how it rises along each axis.
vec4 rockNoise( vec3 at ) {
  vec3 corner = floor( at );
  vec3 f = fract( at );
  vec3 u = f * f * ( 3.0 - 2.0 * f );
  const vec2 e = vec2( 0.0, 1.0 );
  float a = rockHash( corner );
  float x = rockHash( corner + e.yxx ) - a;
  float y = rockHash( corner + e.xyx ) - a;
  float z = rockHash( corner + e.xxy ) - a;
  float xy = rockHash( corner + e.yyx ) - a - x - y;
  float yz = rockHash( corner + e.xyy ) - a - y - z;
  float zx = rockHash( corner + e.yxy ) - a - z - x;
  float xyz = rockHash( corner + e.yyy ) - a - x - y - z - xy - yz - zx;
  vec3 rise = vec3( x + xy * u.y + zx * u.z + xyz * u.y * u.z, y + yz * u.z + xy * u.x + xyz * u.z * u.x, z + zx * u.x + yz * u.y + xyz * u.x * u.y );
  return vec4( a + dot( vec3( x, y, z ), u ) + xy * u.x * u.y + yz * u.y * u.z + zx * u.z * u.x + xyz * u.x * u.y * u.z, 6.0 * f * ( 1.0 - f ) * rise );
}`;

/**
 * Rock forms that no mesh is fine enough for. `rockForms(at)` gives 0 in gullies to 1 on ribs, and how that rises along
 * each axis; `rockBlocks(at, dx, dy)` gives the light of broken faces, 1 in the mean, and how each leans; `dx` and `dy`
 * lead to the next pixels. `rockFacets(at, pixelM, sizeM)` gives the same for rock that frost has broken any way it
 * liked: faces of up to five sizes, from `sizeM` down, or only the two largest with `PLAIN_ROCK` defined.
 * `rockStrata(at, face, pixelM, thinnestM)` gives it for grey rock that lies in beds with ledges and cracks; `face` is
 * where the wall faces. `rockStreaks(at, pixelM)` gives where water has darkened walls. `rockLayers(at, rib, pixelM)`
 * gives ledges as x and the shade below them as y. All of it runs on for ever and costs no texture.
 */
export const rockReliefChunk = /* glsl */ `${rockNoiseChunk}
// Ridged noise and its gradient: crests are sharp where 'sharp' is 1, gullies where it is -1.
vec4 rockRib( vec4 noise, vec3 perM, float sharp ) {
  float side = 2.0 * noise.x - 1.0;
  // The edge is hardly rounded: a softer one would look like a fold in cloth.
  float edge = sqrt( side * side + 0.006 );
  return vec4( 0.5 + sharp * ( 0.5 - edge ), - 2.0 * sharp * side / edge * noise.yzw * perM );
}
// Frequency of the largest ribs, per metre. They are longer than wide, since water and ice run down.
const vec3 widestRibs = vec3( 1.0, 0.4, 1.0 ) / 380.0;
vec4 rockForms( vec3 at ) {
  const vec3 ribs = vec3( 1.0, 0.45, 1.0 ) / 140.0;
  const vec3 edges = vec3( 1.0, 0.7, 1.0 ) / 52.0;
  vec4 wide = rockNoise( at * widestRibs );
  vec3 bent = at + 55.0 * wide.yzw;
  vec4 forms = 0.37 * rockRib( wide, widestRibs, 1.0 ) + 0.28 * rockRib( rockNoise( bent * ribs ), ribs, -1.0 ) + 0.215 * rockRib( rockNoise( bent * edges ), edges, 1.0 );
  forms.x += 0.0675;
  return forms;
}
// Noise of flat faces that meet in sharp edges, and the gradient of each face. The faces lie between the corners of a
// lattice, which have random heights.
vec4 rockFacet( vec3 at ) {
  vec3 corner = floor( at );
  vec3 f = at - corner;
  vec3 over = step( f.yzx, f );
  vec3 under = 1.0 - over;
  vec3 second = min( over, under.zxy );
  vec3 third = max( over, under.zxy );
  float a = rockHash( corner );
  float b = rockHash( corner + second );
  float c = rockHash( corner + third );
  vec3 rise = second * ( b - a ) + ( third - second ) * ( c - b ) + ( 1.0 - third ) * ( rockHash( corner + 1.0 ) - c );
  return vec4( a - 0.5 + dot( rise, f ), rise );
}
// Sandstone breaks along its beds and down its walls. No break runs through: where they met, they would make bricks of
// the rock, and a toy of a tower.
vec4 rockBlock( vec3 at, vec3 dx, vec3 dy, float sizeM ) {
  const mat3 fall = mat3( 0.79, 0.06, -0.6, 0.05, 0.28, 0.04, 0.6, -0.09, 0.79 );
  vec3 place = fall * at / sizeM;
  // Beds are of every thickness. Each is broken in its own way: faces that ran through them would be splinters across the wall.
  float level = ( 1.5 * at.y + 0.12 * at.x - 0.09 * at.z ) / sizeM;
  level += 0.35 * sin( 2.0 * level );
  vec4 face = rockFacet( vec3( place.x, 1.618 * floor( level ), place.z ) + 0.15 * sin( 2.3 * place.yzx ) );
  face.z = 0.0;
  vec3 lean = face.yzw * fall;
  // Cracks follow a contour line of noise that is far longer than wide. They end where the line turns, and are deep
  // where faces stand out.
  vec4 wave = rockNoise( 0.9 * place + 3.7 );
  vec3 across = wave.yzw * fall;
  float steepness = length( across ) + 0.0001;
  vec2 perPixel = vec2( dot( across, dx ), dot( across, dy ) );
  float pixelM = 0.5 * ( length( dx ) + length( dy ) );
  float deep = smoothstep( -0.12, 0.3, face.x ) * smoothstep( 0.3, 0.9, length( wave.yw ) )
    // Leaves out cracks that run along the face of the wall: they would wander over it.
    * smoothstep( 0.25, 0.6, length( perPixel ) / ( steepness * pixelM ) );
  float fromM = ( wave.x - 0.5 ) * sizeM / ( 0.9 * steepness );
  float wideM = 0.045 * sizeM * deep;
  float crack = ( 1.0 - smoothstep( 0.3, 1.0, abs( fromM ) / max( wideM, pixelM ) ) ) * min( wideM / pixelM, 1.0 );
  lean += sign( fromM ) * across / steepness * 0.3 * deep * ( 1.0 - smoothstep( 0.0, 0.1 * sizeM, abs( fromM ) ) );
  // The upper edges of beds are worn. Below each there is shade, up to where the bed has broken off.
  float within = fract( level );
  float ledge = smoothstep( 0.35, 0.65, fract( 0.618034 * floor( level ) ) * 0.5 + 0.75 * wave.x );
  lean.y -= 0.5 * ledge * smoothstep( 0.75, 0.95, within );
  float shade = ledge * ( 1.0 - smoothstep( 0.0, 0.3, within ) ) * smoothstep( 0.0, 0.03, within );
  return vec4( 0.28 * face.x - 0.7 * crack - 0.6 * shade + 0.09, 0.45 * lean );
}
// Bends a normal by a slope along each axis of the world.
vec3 rockNormal( vec3 normal, vec3 slope ) {
  vec3 rise = ( viewMatrix * vec4( slope, 0.0 ) ).xyz;
  return normalize( normal - rise + normal * dot( rise, normal ) );
}
#ifdef PLAIN_ROCK
const int facetSizes = 2;
#else
const int facetSizes = 5;
#endif
vec4 rockFacets( vec3 at, float pixelM, float sizeM ) {
  const mat3 turn = mat3( 0.54, 0.62, -0.57, -0.77, 0.64, -0.03, 0.35, 0.46, 0.82 );
  // Faces are longer than wide, since water and frost follow the fall of the land.
  mat3 lie = turn * mat3( 1.0, 0.0, 0.0, 0.0, 0.6, 0.0, 0.0, 0.0, 1.0 );
  vec4 facets = vec4( 0.0 );
  float strength = 1.0;
  for ( int i = 0; i < facetSizes; i ++ ) {
    // What is hardly wider than a pixel would sparkle.
    float seen = strength * ( 1.0 - smoothstep( 0.06, 0.25, pixelM / sizeM ) );
    if ( seen <= 0.0 ) break;
    vec3 place = lie * at / sizeM;
    vec4 facet = rockFacet( place + 0.12 * sin( 2.3 * place.yzx ) );
    facets += seen * vec4( facet.x, facet.yzw * lie );
    lie = turn * lie;
    sizeM *= 0.37;
    strength *= 0.8;
  }
  // The sky isn't equally bright all around, so faces also differ in the shade.
  return vec4( clamp( 1.0 + 0.85 * facets.x - dot( facets.yzw, vec3( 0.3, 0.5, 0.2 ) ), 0.3, 1.7 ), 0.9 * facets.yzw );
}
vec4 rockBlocks( vec3 at, vec3 dx, vec3 dy ) {
  float pixelM = 0.5 * ( length( dx ) + length( dy ) );
  vec4 blocks = vec4( 1.0, 0.0, 0.0, 0.0 );
  // What is hardly wider than a pixel would sparkle.
  float strength = 1.0;
  for ( float sizeM = 44.0; sizeM > 1.0; sizeM *= 0.3 ) {
    float seen = strength * ( 1.0 - smoothstep( 0.05, 0.2, pixelM / sizeM ) );
    if ( seen > 0.0 ) blocks += seen * rockBlock( at, dx, dy, sizeM );
    strength *= 0.8;
  }
  return vec4( max( blocks.x, 0.25 ), blocks.yzw );
}
// Water that runs down walls leaves dark streaks, 1 in their midst.
float rockStreaks( vec3 at, float pixelM ) {
  return smoothstep( 0.5, 0.8, rockNoise( at / vec3( 8.0, 110.0, 8.0 ) ).x ) * smoothstep( 0.4, 0.6, rockNoise( at / vec3( 60.0, 45.0, 60.0 ) ).x ) * ( 1.0 - smoothstep( 1.0, 4.0, pixelM ) );
}
// Layers of rock, which lean a little, are of every thickness and break off along the ribs.
vec2 rockLayers( vec3 at, float rib, float pixelM ) {
  float level = ( at.y + 0.16 * at.x - 0.11 * at.z + 9.0 * rib ) / 34.0;
  level += 0.6 * sin( 0.7 * level ) + 0.3 * sin( 2.3 * level );
  float layer = fract( level );
  float seen = ( 1.0 - smoothstep( 3.0, 12.0, pixelM ) ) * smoothstep( 0.3, 0.55, rockNoise( at / vec3( 130.0, 60.0, 130.0 ) ).x );
  return seen * vec2( smoothstep( 0.6, 0.8, layer ) * ( 1.0 - smoothstep( 0.92, 1.0, layer ) ), 1.0 - smoothstep( 0.0, 0.22, layer ) );
}
// Height at which a bed of rock begins, counted in beds of mean thickness.
float bedFrom( float bed ) {
  return bed + 0.8 * rockHash( vec3( bed, 5.0, 2.0 ) );
}
// How dark a crack is, and how its sides lean. Cracks follow a contour line of noise that is far higher than wide, and
// end where the line turns.
vec4 rockCrack( vec3 at, vec3 wall, float pixelM, float apartM, float open ) {
  vec3 perM = vec3( 1.0, 0.2, 1.0 ) / apartM;
  vec4 wave = rockNoise( at * perM );
  vec3 across = wave.yzw * perM;
  across -= dot( across, wall ) * wall;
  float steepness = length( across ) + 0.0001;
  float fromM = ( wave.x - 0.5 ) / steepness;
  float wideM = min( 0.035 * apartM, 0.35 ) * open * smoothstep( 0.3, 0.9, steepness * apartM ) * smoothstep( 0.85, 0.96, length( across.xz ) / steepness );
  float seen = min( wideM / pixelM, 1.0 );
  float crack = seen * ( 1.0 - smoothstep( 0.5, 1.0, abs( fromM ) / max( wideM, pixelM ) ) );
  return vec4( crack, sign( fromM ) / steepness * seen * ( 1.0 - smoothstep( 0.0, 4.0 * wideM + pixelM, abs( fromM ) ) ) * across );
}
// Beds are of every thickness, and each has broken in its own way. Hard ones stand out with shade below them, but for where they have broken off.
vec4 rockBed( vec3 at, vec3 wall, float heightM, float pixelM, float sizeM, float juts ) {
  float thickM = 0.45 * sizeM;
  float level = heightM / thickM;
  float bed = floor( level );
  if ( level < bedFrom( bed ) ) bed -= 1.0;
  float aboveM = ( bedFrom( bed + 1.0 ) - level ) * thickM;
  float own = rockHash( vec3( bed, 1.0, 7.0 ) );
  float harder = rockHash( vec3( bed + 1.0, 1.0, 7.0 ) ) - own;
  vec3 place = at / sizeM;
  vec4 face = rockFacet( place + 0.2 * sin( 2.3 * place.yzx ) + vec3( 0.3, 0.5, 0.2 ) * own );
  juts += 1.9 * face.x;
  float softM = 0.5 * pixelM;
  float shade = smoothstep( 0.05, 0.5, harder + juts ) * smoothstep( 0.0, softM, aboveM ) * exp( - aboveM / ( 0.1 * thickM + 0.1 + softM ) );
  float edge = smoothstep( 0.05, 0.5, juts - harder ) * ( 1.0 - smoothstep( 0.0, 0.14 * thickM + softM, aboveM ) );
  vec4 crack = rockCrack( at, wall, pixelM, 1.1 * sizeM, smoothstep( -0.25, 0.3, face.x ) );
  return vec4( 0.25 * face.x - dot( face.yzw, vec3( 0.24, 0.34, 0.16 ) ) + 0.26 * ( own - 0.5 ) - 0.8 * shade + 0.2 * edge - 0.65 * crack.x, 0.9 * face.yzw + 0.3 * crack.yzw + vec3( 0.0, 0.45 * shade - 0.6 * edge, 0.0 ) );
}
vec4 rockStrata( vec3 at, vec3 face, float pixelM, float thinnestM ) {
  const mat3 turn = mat3( 0.8, 0.1, -0.6, 0.08, 0.75, 0.06, 0.6, -0.12, 0.8 );
  const vec3 buttresses = vec3( 1.0, 0.3, 1.0 ) / 38.0;
  // Where the wall stands out and where it has fallen back.
  vec4 wide = rockNoise( at * buttresses );
  vec4 strata = vec4( 1.0 + 0.5 * ( wide.x - 0.5 ), - 7.0 * wide.yzw * buttresses );
  // Beds dip, and are bent.
  float heightM = at.y + 0.09 * at.x - 0.06 * at.z + 5.0 * wide.x;
  float wall = 1.0 - smoothstep( 0.5, 0.68, face.y );
  if ( thinnestM < 1.0 && wall > 0.0 ) {
    // Joints part walls into pillars. Beds have slipped along them: else they would run through like stripes.
    const vec3 pillars = vec3( 1.0, 0.0, 1.0 ) / 42.0;
    vec4 pillar = 5.0 * rockNoise( ( at + 2.0 * wide.yzw ) * pillars + 5.0 );
    float own = fract( 0.618034 * floor( pillar.x ) );
    vec3 across = pillar.yzw * pillars;
    across -= dot( across, face ) * face;
    float steepness = length( across ) + 0.0001;
    // Joints close where the wall leans back: some would turn into arches there.
    float open = smoothstep( 0.82, 0.94, length( across.xz ) / steepness ) * ( 0.35 + 0.65 * fract( 0.754878 * floor( pillar.x + 0.5 ) ) );
    float wideM = max( 0.7, pixelM );
    float joint = open * 0.7 / wideM * ( 1.0 - smoothstep( 0.3, 1.0, abs( fract( pillar.x + 0.5 ) - 0.5 ) / steepness / wideM ) );
    strata.x += wall * ( 0.3 * ( own - 0.4 ) - 0.8 * joint );
    heightM += 4.0 * wall * own;
  }
  float strength = 1.0;
  for ( float sizeM = 12.0; sizeM > thinnestM; sizeM *= 0.3 ) {
    // What is hardly wider than a pixel would sparkle.
    float seen = strength * ( 1.0 - smoothstep( 0.08, 0.3, pixelM / sizeM ) );
    if ( seen <= 0.0 ) break;
    vec4 bed = rockBed( turn * at, turn * face, heightM, pixelM, sizeM, 0.8 * ( wide.x - 0.5 ) );
    strata += seen * vec4( bed.x, bed.yzw * turn );
    strength *= 0.8;
  }
  return vec4( clamp( strata.x, 0.25, 1.7 ), strata.yzw );
}`;
