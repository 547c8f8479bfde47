import { terraceBendEachM, terraceBendM, terracePlotM, terraceSeed } from "../cropLattice";

/** How far away vines look. Rows are counted from one to the next. */
export const terraceDeclarations = /* glsl */`
// Leafy walls begin at each whole number.
float wallsTo( float row, float share ) {
  return floor( row ) * share + min( fract( row ), share );
}
// How much of a pixel lies on walls that cover so much of the way from row to row. Exact however wide it is, so that far rows neither flicker nor weave.
float onWalls( float row, float share, float pixel ) {
  return ( wallsTo( row + 0.5 * pixel, share ) - wallsTo( row - 0.5 * pixel, share ) ) / pixel;
}
// The same for one strip between two places.
float onStrip( float at, float from, float to, float pixelM ) {
  return max( min( at + 0.5 * pixelM, to ) - max( at - 0.5 * pixelM, from ), 0.0 ) / pixelM;
}
// Metres on the plots' axes: for each that the line of sight comes nearer to the ground, and what a pixel covers, away from the eye and across.
// Then the way to the sun on these axes, and how much of its light level ground gets there.
struct Sight {
  vec2 perM;
  vec2 longM;
  vec2 wideM;
  vec2 sunwards;
  float sunHigh;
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
  return Sight( along * normal.y / sinks, ahead * pixelM * away / sinks, vec2( - ahead.y, ahead.x ) * pixelM, toPlots( sun.xz, uField ), max( dot( sun, normal ), 0.1 ) );
}
// How much one sees of the side of rows, of its upper half alone, and of their tops.
vec3 rowShares( float row, float side, float top, float pixel ) {
  // Rows that are hardly wider than a pixel would flicker: as wide as the way between two of them, it shows their mean.
  pixel = mix( pixel, 1.0, smoothstep( 0.25, 0.45, pixel ) );
  float sides = onWalls( row, side, pixel );
  return vec3( sides, onWalls( row - 0.5 * side, 0.5 * side, pixel ), onWalls( row - side, top, pixel ) );
}
struct Vines {
  vec3 colour;
  // How much of the sun reaches what one sees, against bare ground.
  float sunny;
};
// Rows of leaves, with a side towards the eye, a top, and the ground behind them. 'row' counts them, whole numbers lie in their middle.
// 'alongM' tells the place in one, 'aside' leads from row to row.
Vines vineRows( float row, float alongM, vec2 aside, Sight sight, float apartM, vec3 leaves, vec3 alley ) {
  float hidden = dot( sight.perM, aside );
  float away = hidden < 0.0 ? -1.0 : 1.0;
  float pixel = ( abs( dot( sight.longM, aside ) ) + abs( dot( sight.wideM, aside ) ) ) / apartM;
  float pixelM = abs( dot( sight.longM, vec2( - aside.y, aside.x ) ) ) + abs( dot( sight.wideM, vec2( - aside.y, aside.x ) ) );
  // Further away, every other row stands for two.
  float far = smoothstep( 0.2, 0.4, pixel );

  // Each vine is as high and as wide as it grew, and some are missing.
  float own = floor( away * row + min( 1.3 * abs( hidden ) / apartM, 0.7 ) + 0.13 );
  vec4 bushes = textureGrad( tDetail, vec2( alongM / 74.0 + 0.618 * own, 0.137 * own ), vec2( pixelM / 74.0, 0.0 ), vec2( 0.0, pixelM / 74.0 ) );
  // Close by, one sees their leaves.
  vec2 leafM = vec2( alongM, row * apartM );
  vec4 sprays = pixelM < 0.6 ? textureGrad( tDetail, leafM / 19.0, vec2( pixelM / 19.0, 0.0 ), vec2( 0.0, pixelM / 19.0 ) ) : detailMean;
  float leafy = 2.4 * ( sprays.r - detailMean.r ) + 1.6 * ( sprays.b - detailMean.b );
  // Vines stand at equal distances in their row.
  const float vineM = 2.2;
  float crown = cos( 6.2831853 * ( alongM / vineM + 0.618 * own + 0.8 * bushes.a ) ) * ( 1.0 - smoothstep( 0.3, 0.65, pixelM / vineM ) );
  float full = clamp( 0.5 + 2.6 * ( bushes.r - 0.5 ) + 2.4 * ( bushes.b - 0.5 ) + 0.3 * crown + 0.9 * leafy, 0.0, 1.0 );
  float there = 1.0 - 0.75 * smoothstep( 0.2, 0.05, full );
  float top = mix( 0.2, 0.34, full );
  float side = min( mix( 0.9, 1.7, full ) * abs( hidden ) / apartM, 0.96 - top );
  // Their leaves hang into the way between two rows, here more and there less.
  float at = away * row + side + 0.5 * top + 0.3 * ( bushes.b - 0.5 ) + 0.05 * crown + 0.16 * leafy;
  vec3 shares = far < 1.0 ? rowShares( at, side, top, max( pixel, 0.12 ) ) : vec3( 0.0 );
  if ( far > 0.0 ) shares = mix( shares, rowShares( 0.5 * at, side, top, max( 0.5 * pixel, 0.12 ) ), far );
  shares *= there;
  float ground = 1.0 - shares.x - shares.z;

  // Towards the eye, as the side does that one sees.
  float facing = - away * dot( sight.sunwards, aside );
  // Leaves face many ways, and let some light through.
  float onSide = max( 0.75 * facing + 0.45 * sight.sunHigh + 0.12, 0.1 );
  // How much of the next row and of the ground between them a row shades.
  float shadeM = 1.4 * abs( facing ) / sight.sunHigh;
  vec3 lit = vec3( onSide * ( 1.0 - 0.7 * smoothstep( 0.6, 1.6, shadeM / apartM ) ), onSide, 0.8 * sight.sunHigh + 0.2 ) / sight.sunHigh;
  float groundSun = 1.0 - 0.85 * min( shadeM / ( 0.7 * apartM ), 1.0 );
  // Little of the sky is seen from the foot of a row.
  vec3 open = vec3( 0.36, 0.66, 0.92 ) * ( 0.5 + full );
  vec3 seen = vec3( shares.x - shares.y, shares.y, shares.z ) * open;
  vec3 colour = leaves * ( seen.x + seen.y + seen.z ) + alley * ground;
  vec3 sunlit = leaves * dot( seen, lit ) + alley * ground * groundSun;
  return Vines( colour, clamp( ( sunlit.r + sunlit.g ) / max( colour.r + colour.g, 0.0001 ), 0.0, 2.2 ) );
}`;

/**
 * Slopes too steep for a plough carry vines: plots of many owners, each with rows and a green of its own, and between them paths and dry stone walls.
 * Changes `sward`, and leaves how the walls lean.
 */
export const terraceColour = /* glsl */`
vec3 terraceRise = vec3( 0.0 );
float terraced = ( 1.0 - smoothstep( 0.985, 0.996, placeNormal.y + 0.008 * ( d4.b - 0.5 ) ) ) * smoothstep( 72.0, 78.0, vRoad ) * smoothstep( 1.5, 4.0, vWl );
if ( max( terraced, vineW ) > 0.0 ) {
  Plot field = plotAt( vPlace.xz, placeOrigin.xz, uField, uFieldSeed );
  int slot = cropOf( field );
  // Nearer to a road, vines are planted one by one, wherever the slope isn't too steep for it.
  if ( uCropSpace[ slot ] >= 2.0 ) terraced *= max( smoothstep( 95.0, 128.0, vRoad ), 1.0 - smoothstep( 0.85, 0.87, placeNormal.y ) );
  // A last flat corner of wheat between them would look like a fault.
  else if ( uCropSpace[ slot ] > 0.0 ) terraced = smoothstep( 0.0, 0.15, terraced );
  Sight sight = sightOf( placeNormal, pixelRad );
  // Where the soil is thin, leaves turn early.
  float dry = stretch( 0.5 * big + 0.5 * d2.a, 3.0 );
  vec3 ripe = mix( vec3( 0.82, 0.9, 0.86 ), vec3( 1.22, 1.06, 0.8 ), dry );
  vec3 grass = mix( uGrassC, uGrassA, smoothstep( 0.3, 0.8, 0.6 * big + 0.4 * d4.a ) ) * vec3( 0.7, 0.8, 0.62 ) * ( 0.85 + 0.3 * d1.r );
  if ( vineW > 0.0 ) {
    // The same rows as near by, where each vine is drawn.
    float apartM = max( uCropSpace[ slot ], 0.5 );
    vec2 rows = 2.0 * placeUv( toPlots( vPlace.xz, uField ), toPlots( placeOrigin.xz, uField ), 0.5 / apartM );
    vec2 aside = field.alongV ? vec2( 1.0, 0.0 ) : vec2( 0.0, 1.0 );
    Vines vines = vineRows( dot( rows, aside ), dot( field.at, aside.yx ), aside, sight, apartM, vineLeaves( slot ) * ripe, 0.5 * grass );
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
    // Rows run where their owner found it easiest.
    float turn = 0.7 * ( fract( 7.0 * own.pick ) - 0.5 ) + ( own.alongV ? 0.0 : 1.5708 );
    vec2 aside = vec2( cos( turn ), sin( turn ) );
    vec3 leaves = vineLeaves( 0 ) * ripe * mix( vec3( 0.72, 0.86, 0.82 ), vec3( 1.35, 1.16, 0.76 ), tone );
    vec2 straight = own.at - toPlots( bend, uField );
    // Some owners keep grass between their rows, others hoe it away.
    vec3 alley = mix( 0.6 * grass, vec3( 0.36, 0.4, 0.46 ) * uCropSoil[ 0 ], 0.7 * smoothstep( 0.3, 0.8, fract( 31.0 * own.pick ) ) );
    Vines rows = vineRows( dot( straight, aside ) / 2.6, dot( straight, vec2( - aside.y, aside.x ) ) + 289.0 * own.pick, aside, sight, 2.6, leaves, alley );
    vec3 tread = rows.colour;

    // Paths lie between them. Where one runs along the slope, a wall holds the upper plot and shades it.
    vec2 texel = abs( sight.longM ) + abs( sight.wideM );
    vec2 border = mix( own.at, own.at - plotM, step( 0.5 * plotM, own.at ) );
    float trodden = smoothstep( 0.42, 0.62, d2.b );
    float halfM = mix( 0.7, 1.1, trodden );
    float path = max( onStrip( border.x, - halfM, halfM, texel.x ), onStrip( border.y, - halfM, halfM, texel.y ) );
    // Some are trodden, most are grass.
    tread = mix( tread, mix( 0.8 * grass, 0.5 * uRock, 0.75 * trodden ), path );
    vec2 fall = toPlots( placeNormal.xz, uField ) / max( length( placeNormal.xz ), 0.001 );
    // Others end in a bank of grass.
    vec2 held = smoothstep( 0.84, 0.93, abs( fall ) ) * smoothstep( 0.44, 0.54, 0.6 * d2.a + 0.4 * d4.a );
    vec2 upM = - border * sign( fall );
    // Its face is only seen from below.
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
