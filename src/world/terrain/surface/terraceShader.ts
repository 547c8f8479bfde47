import { terraceBendEachM, terraceBendM, terracePlotM, terraceSeed } from "../cropLattice";

/** Functions that draw distant vines. Places across their rows are counted in rows. */
export const terraceDeclarations = /* glsl */ `
// How much of a pixel lies on a strip between two places.
float onStrip( float at, float from, float to, float pixelM ) {
  return max( min( at + 0.5 * pixelM, to ) - max( at - 0.5 * pixelM, from ), 0.0 ) / pixelM;
}
// Line of sight on the plots' axes: metres for each metre that it sinks towards the ground, and metres that a pixel
// covers, away from the eye and across. Then the way to the sun on these axes, and how much of its light the slope
// gets.
struct Sight {
  vec2 perM;
  vec2 longM;
  vec2 wideM;
  vec2 sunwards;
  float sunHigh;
  // How much of the sun's light level things get, whatever the slope.
  float sunUp;
};
Sight sightOf( vec3 normal, float pixelRad ) {
  vec3 view = vPlace + ( placeOrigin - cameraPosition );
  float away = length( view );
  float sinks = max( - dot( normal, view ), 0.06 * away );
  vec2 along = toPlots( view.xz, uField );
  vec2 ahead = along / max( length( along ), 0.001 );
  float pixelM = 1.2 * pixelRad * away;
  vec3 sun = vec3( 0.0, 1.0, 0.0 );
  #if NUM_DIR_LIGHTS > 0
    sun = ( vec4( directionalLights[ 0 ].direction, 0.0 ) * viewMatrix ).xyz;
  #endif
  return Sight( along * normal.y / sinks, ahead * pixelM * away / sinks, vec2( - ahead.y, ahead.x ) * pixelM, toPlots( sun.xz, uField ), max( dot( sun, normal ), 0.1 ), max( sun.y, 0.0 ) );
}
// Random light of a patch of leaves in a row, from -1 in the shade to 1 in the sun. Patches are one or two pixels long.
// As one comes nearer, smaller ones take over little by little.
float leafPatch( float row, float alongM, float sizeM ) {
  return fract( sin( floor( alongM / sizeM + fract( 0.618 * row ) ) * 12.9898 + mod( row, 289.0 ) * 78.233 ) * 43758.5453 ) * 2.0 - 1.0;
}
struct Vines {
  vec3 colour;
  // How much of the sun reaches what one sees, against bare ground.
  float sunny;
};
// A place between rows, and how a line of sight comes down to it.
struct Descent {
  float row;
  float alongM;
  // Rows that the line of sight crosses, and metres that it goes along them, for each metre that it sinks.
  float perRow;
  float perAlong;
  float apartM;
};
// What a line of sight meets between rows of leaves: how light it is there, how much sun it gets, how much of it is a post, and how much ground.
vec4 throughRows( Descent down, float pixel, float pixelM, vec2 patchM, vec3 lit ) {
  const float tallM = 1.3;
  const float raggedM = 0.35;
  const float postsM = 3.6;
  const float postM = 1.85;
  vec4 seen = vec4( 0.0, 0.0, 0.0, 1.0 );
  float wide = 0.62 / down.apartM;
  float ragged = 0.2 / down.apartM;
  // Place where the line of sight is as high as the posts that stand out of the leaves.
  vec2 high = vec2( down.row - 1.65 * down.perRow, down.alongM - 1.65 * down.perAlong );
  float toPostM = ( floor( high.y / postsM ) + 0.5 ) * postsM - high.y;
  vec2 sinks = vec2( down.perRow * down.apartM, down.perAlong );
  float sinksM = max( length( sinks ), 0.001 );
  float next = ceil( down.row - wide - ragged - ( tallM + raggedM ) * down.perRow - 0.5 * pixel );
  for ( int i = 0; i < 5; i++ ) {
    float behind = down.row - next;
    if ( behind < - wide - ragged - 0.5 * pixel ) break;
    vec2 post = vec2( ( next - high.x ) * down.apartM, toPostM );
    float postHighM = 1.65 - dot( post, sinks ) / ( sinksM * sinksM );
    float besideM = abs( post.x * sinks.y - post.y * sinks.x ) / sinksM;
    float posts = min( 0.09 / pixelM, 1.0 ) * clamp( 1.0 - besideM / pixelM, 0.0, 1.0 ) * step( 1.2, postHighM ) * step( postHighM, postM );
    seen += seen.w * posts * vec4( 0.0, 0.0, 1.0, -1.0 );

    float highM = min( max( behind + wide, 0.0 ) / max( down.perRow, 0.001 ), tallM );
    float at = down.alongM - down.perAlong * highM;
    float leaf = mix( leafPatch( next, at, patchM.x ), leafPatch( next, at, 2.0 * patchM.x ), patchM.y ) / length( vec2( patchM.y, 1.0 - patchM.y ) );
    float topM = tallM + raggedM * leaf;
    float own = wide + ragged * leaf;
    float covers = clamp( 0.5 + ( own + topM * down.perRow - behind ) / pixel, 0.0, 1.0 ) * clamp( 0.5 + ( behind + own ) / pixel, 0.0, 1.0 );
    float up = clamp( highM / topM, 0.0, 1.0 );
    float light = mix( 0.3, 0.88, up * up ) * ( 1.0 + 0.55 * leaf );
    float sun = mix( mix( lit.x, lit.y, up ), lit.z, smoothstep( 0.8, 1.0, up ) );
    seen += seen.w * covers * vec4( light, light * sun, 0.0, -1.0 );
    next += 1.0;
  }
  return seen;
}
// 'row' counts rows, whole numbers lie in their middle. 'alongM' tells the place in one, 'aside' leads from row to row.
Vines vineRows( float row, float alongM, vec2 aside, Sight sight, float apartM, vec3 leaves, vec3 alley ) {
  vec2 ahead = vec2( - aside.y, aside.x );
  float perRow = dot( sight.perM, aside ) / apartM;
  float way = perRow < 0.0 ? -1.0 : 1.0;
  float pixel = ( abs( dot( sight.longM, aside ) ) + abs( dot( sight.wideM, aside ) ) ) / apartM;
  // Leaves stand upright: along a row that one looks across, a pixel is as wide as it is high.
  float pixelM = length( sight.wideM );
  float leafM = min( abs( dot( sight.longM, ahead ) ) + abs( dot( sight.wideM, ahead ) ), pixelM / max( abs( dot( normalize( sight.longM ), aside ) ), 0.001 ) );
  float octave = max( log2( 1.2 * leafM ), -2.0 );
  vec2 patchM = vec2( exp2( floor( octave ) ), fract( octave ) );

  // How far the side of the row that one sees faces the sun.
  float facing = - way * dot( sight.sunwards, aside );
  // Leaves face many ways, most of them upwards on any slope, and let some light through.
  float onSide = max( 0.35 * facing + 0.85 * sight.sunUp + 0.12, 0.08 );
  // How far the shadow of a row reaches across the ground between the rows, and on to the next one.
  float shadeM = 1.4 * abs( facing ) / sight.sunHigh;
  vec3 lit = vec3( onSide * ( 1.0 - 0.7 * smoothstep( 0.6, 1.6, shadeM / apartM ) ), onSide, 0.95 * sight.sunUp + 0.14 ) / sight.sunHigh;
  float groundSun = 1.0 - 0.85 * min( shadeM / ( 0.7 * apartM ), 1.0 );

  // Further away, every other row stands for two.
  float far = smoothstep( 0.45, 0.7, pixel );
  Descent down = Descent( way * row, alongM, abs( perRow ), dot( sight.perM, ahead ), apartM );
  vec4 seen = far < 1.0 ? throughRows( down, max( pixel, 0.08 ), pixelM, patchM, lit ) : vec4( 0.0 );
  down.row *= 0.5;
  if ( far > 0.0 ) seen = mix( seen, throughRows( down, 0.5 * pixel, pixelM, patchM, lit ), far );
  const vec3 wood = vec3( 0.52, 0.4, 0.27 );
  vec3 colour = leaves * seen.x + wood * seen.z + alley * seen.w;
  vec3 sunlit = leaves * seen.y + wood * seen.z + alley * seen.w * groundSun;
  return Vines( colour, clamp( ( sunlit.r + sunlit.g ) / max( colour.r + colour.g, 0.0001 ), 0.0, 2.2 ) );
}`;

/**
 * Covers slopes too steep for a plough with vines: plots of many owners, each with rows and a green of its own, and
 * between them paths and dry stone walls. Changes `sward`, and sets `terraceRise`, by which the walls lean.
 */
export const terraceColour = /* glsl */ `
vec3 terraceRise = vec3( 0.0 );
float terraced = ( 1.0 - smoothstep( 0.985, 0.996, placeNormal.y + 0.008 * ( d4.b - 0.5 ) ) ) * smoothstep( 72.0, 78.0, vRoad ) * smoothstep( 1.5, 4.0, vWl );
if ( max( terraced, vineW ) > 0.0 ) {
  Plot field = plotAt( vPlace.xz, placeOrigin.xz, uField, uFieldSeed );
  int slot = cropOf( field );
  // Nearer to a road, vines are planted one by one, wherever the slope isn't too steep for it.
  if ( uCropSpace[ slot ] >= 2.0 ) terraced *= max( smoothstep( 95.0, 128.0, vRoad ), 1.0 - smoothstep( 0.85, 0.87, placeNormal.y ) );
  // Vines also cover the last flat corners of other crops: a bit of wheat between them would look like a fault.
  else if ( uCropSpace[ slot ] > 0.0 ) terraced = smoothstep( 0.0, 0.15, terraced );
  Sight sight = sightOf( placeNormal, pixelRad );
  // Where the soil is thin, leaves turn early.
  float dry = stretch( 0.5 * big + 0.5 * d2.a, 3.0 );
  vec3 ripe = mix( vec3( 0.82, 0.9, 0.86 ), vec3( 1.22, 1.06, 0.8 ), dry );
  vec3 grass = mix( uGrassC, uGrassA, smoothstep( 0.3, 0.8, 0.6 * big + 0.4 * d4.a ) ) * vec3( 0.7, 0.8, 0.62 ) * ( 0.85 + 0.3 * d1.r );
  // Where plots hold vines, rows go on as they are near by, where each vine is a model.
  bool isPlanted = uCropSpace[ slot ] >= 2.0;
  float apartM = isPlanted ? uCropSpace[ slot ] : 2.6;
  vec2 planted = field.alongV ? vec2( 1.0, 0.0 ) : vec2( 0.0, 1.0 );
  float plantedRow = dot( 2.0 * placeUv( toPlots( vPlace.xz, uField ), toPlots( placeOrigin.xz, uField ), 0.5 / apartM ), planted );
  float plantedM = dot( field.at, vec2( - planted.y, planted.x ) );
  if ( vineW > 0.0 ) {
    Vines vines = vineRows( plantedRow, plantedM, planted, sight, apartM, vineLeaves( slot ) * ripe, 0.5 * grass );
    diffuseColor.rgb = mix( diffuseColor.rgb, vines.colour, vineW * ( 1.0 - rockW ) );
    rowShade = mix( rowShade, 1.0 - vines.sunny, vineW * ( 1.0 - rockW ) );
  }
  if ( terraced > 0.0 ) {
    const vec2 plotM = vec2( ${terracePlotM.join(", ")} );
    // Borders go around what was in the way.
    vec3 at = vPlace + placeOrigin;
    vec2 bend = ${terraceBendM.toFixed(1)} * sin( at.zx / ${terraceBendEachM.toFixed(1)} );
    Plot own = plotAt( vPlace.xz + bend, placeOrigin.xz, vec4( plotM, uField.zw ), uFieldSeed + ${terraceSeed.toFixed(1)} );
    float tone = fract( 17.0 * own.pick );
    // Rows of planted vines go on up the slope. Others run where their owner found it easiest.
    float turn = 0.7 * ( fract( 7.0 * own.pick ) - 0.5 ) + ( own.alongV ? 0.0 : 1.5708 );
    vec2 aside = isPlanted ? planted : vec2( cos( turn ), sin( turn ) );
    vec3 leaves = vineLeaves( 0 ) * ripe * mix( vec3( 1.0 ), mix( vec3( 0.84, 0.92, 0.9 ), vec3( 1.16, 1.08, 0.88 ), tone ), isPlanted ? 0.4 : 1.0 );
    vec2 straight = own.at - toPlots( bend, uField );
    // Some owners keep grass between their rows, others hoe it away.
    vec3 alley = mix( 0.5 * grass, vec3( 0.3, 0.33, 0.36 ) * uCropSoil[ 0 ], 0.5 * smoothstep( 0.3, 0.8, fract( 31.0 * own.pick ) ) );
    float row = isPlanted ? plantedRow : dot( straight, aside ) / apartM;
    float alongM = isPlanted ? plantedM : dot( straight, vec2( - aside.y, aside.x ) ) + 289.0 * own.pick;
    Vines rows = vineRows( row, alongM, aside, sight, apartM, leaves, alley );
    vec3 tread = rows.colour;

    // Paths lie between plots. Where one runs along the slope, a wall holds the upper plot and shades it.
    vec2 texel = abs( sight.longM ) + abs( sight.wideM );
    vec2 border = mix( own.at, own.at - plotM, step( 0.5 * plotM, own.at ) );
    float trodden = smoothstep( 0.42, 0.62, d2.b );
    float halfM = mix( 0.7, 1.1, trodden );
    float path = max( onStrip( border.x, - halfM, halfM, texel.x ), onStrip( border.y, - halfM, halfM, texel.y ) );
    // Some paths are trodden, most are grass.
    tread = mix( tread, mix( 0.8 * grass, 0.5 * uRock, 0.75 * trodden ), path );
    vec2 fall = toPlots( placeNormal.xz, uField ) / max( length( placeNormal.xz ), 0.001 );
    // 1 where a wall holds a plot. Others end in a bank of grass.
    vec2 held = smoothstep( 0.84, 0.93, abs( fall ) ) * smoothstep( 0.44, 0.54, 0.6 * d2.a + 0.4 * d4.a );
    vec2 upM = - border * sign( fall );
    // How much of a wall one sees: its face only shows from below.
    vec2 wallM = 0.4 + clamp( - 1.2 * sight.perM * sign( fall ), 0.0, 1.6 );
    float foot = max( held.x * onStrip( upM.x, -1.3, 0.0, texel.x ), held.y * onStrip( upM.y, -1.3, 0.0, texel.y ) );
    float wall = max( held.x * onStrip( upM.x, 0.0, wallM.x, texel.x ), held.y * onStrip( upM.y, 0.0, wallM.y, texel.y ) );
    tread = mix( tread * ( 1.0 - 0.6 * foot ), uRock * ( 0.35 + 0.6 * d4.r ), wall );

    sward = mix( sward, tread, terraced );
    diffuseColor.rgb = mix( diffuseColor.rgb, tread, terraced * ( 1.0 - rockW ) );
    rowShade = mix( rowShade, ( 1.0 - rows.sunny ) * ( 1.0 - max( path, wall ) ), terraced * ( 1.0 - rockW ) );
    terraceRise.y = 0.7 * terraced * wall;
  }
}`;
