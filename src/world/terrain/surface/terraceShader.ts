/** How far away vines look. Rows are counted from one to the next: a leafy wall begins at each whole number. */
export const terraceDeclarations = /* glsl */`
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
struct Sight {
  vec2 perM;
  vec2 longM;
  vec2 wideM;
};
Sight sightOf( vec3 normal, float pixelRad ) {
  vec3 view = vPlace + ( placeOrigin - cameraPosition );
  float away = length( view );
  float sinks = max( - dot( normal, view ), 0.06 * away );
  vec2 along = toPlots( view.xz, uField );
  vec2 ahead = along / max( length( along ), 0.001 );
  float pixelM = 1.2 * pixelRad * away;
  return Sight( along * normal.y / sinks, ahead * pixelM * away / sinks, vec2( - ahead.y, ahead.x ) * pixelM );
}
// How much one sees of the tops of rows, and of the upper and lower half of their sides.
vec3 rowShares( float row, float top, float side, float pixel ) {
  // Rows that are hardly wider than a pixel would flicker: as wide as the way between two of them, it shows their mean.
  pixel = mix( pixel, 1.0, smoothstep( 0.25, 0.45, pixel ) );
  float onUpper = onWalls( row + 0.5 * side, 0.5 * side, pixel );
  return vec3( onWalls( row, top, pixel ), onUpper, onWalls( row + side, side, pixel ) - onUpper );
}
// One sees the top of a row, the ground behind it if there is room, and the side of the next, dark at its foot. 'aside' leads from row to row.
vec3 vineRows( float row, vec2 aside, Sight sight, float apartM, float crown, vec3 leaves, vec3 alley ) {
  float hidden = dot( sight.perM, aside ) / apartM;
  float pixel = max( ( abs( dot( sight.longM, aside ) ) + abs( dot( sight.wideM, aside ) ) ) / apartM, 0.02 );
  row *= hidden < 0.0 ? -1.0 : 1.0;
  // Crests stay beside their row, or the ground's own bends would draw them out to a net.
  float risen = min( 1.5 * abs( hidden ), 0.7 );
  float top = 0.26 + 0.2 * crown;
  float side = min( risen, 1.0 - top );
  // Further away, every other row stands for two.
  float far = smoothstep( 0.2, 0.4, pixel );
  vec3 shares = far < 1.0 ? rowShares( row - risen, top, side, pixel ) : vec3( 0.0 );
  if ( far > 0.0 ) shares = mix( shares, rowShares( 0.5 * row - risen, top, side, 0.5 * pixel ), far );
  return leaves * ( 0.6 + 0.8 * crown ) * dot( shares, vec3( 1.55, 0.7, 0.2 ) ) + alley * ( 1.0 - shares.x - shares.y - shares.z );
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
  float crown = stretch( 0.65 * d4.r + 0.35 * d2.r, 3.2 );
  vec3 grass = mix( uGrassC, uGrassA, smoothstep( 0.3, 0.8, 0.6 * big + 0.4 * d4.a ) ) * vec3( 0.7, 0.8, 0.62 ) * ( 0.85 + 0.3 * d1.r );
  if ( vineW > 0.0 ) {
    // The same rows as near by, where each vine is drawn.
    float apartM = max( uCropSpace[ slot ], 0.5 );
    vec2 rows = 2.0 * placeUv( toPlots( vPlace.xz, uField ), toPlots( placeOrigin.xz, uField ), 0.5 / apartM ) + 0.15;
    vec3 vines = vineRows( field.alongV ? rows.x : rows.y, field.alongV ? vec2( 1.0, 0.0 ) : vec2( 0.0, 1.0 ), sight, apartM, crown, vineLeaves( slot ), 0.45 * grass );
    diffuseColor.rgb = mix( diffuseColor.rgb, vines, vineW * ( 1.0 - rockW ) );
  }
  if ( terraced > 0.0 ) {
    const vec2 plotM = vec2( 41.0, 58.0 );
    // Borders go around what was in the way.
    vec3 at = vPlace + placeOrigin;
    vec2 bend = 2.6 * sin( at.zx / 27.0 );
    Plot own = plotAt( vPlace.xz + bend, placeOrigin.xz, vec4( plotM, uField.zw ), uFieldSeed + 5.0 );
    float tone = fract( 17.0 * own.pick );
    // Rows run where their owner found it easiest.
    float turn = 0.7 * ( fract( 7.0 * own.pick ) - 0.5 ) + ( own.alongV ? 0.0 : 1.5708 );
    vec2 aside = vec2( cos( turn ), sin( turn ) );
    vec3 leaves = vineLeaves( 0 ) * mix( vec3( 0.7, 0.88, 0.8 ), vec3( 1.5, 1.25, 0.72 ), tone );
    vec3 tread = vineRows( dot( own.at - toPlots( bend, uField ), aside ) / 2.6, aside, sight, 2.6, crown, leaves, mix( 0.4 * grass, 0.45 * uCropSoil[ 0 ], 0.5 * tone ) );

    // Paths lie between them. Where one runs along the slope, a wall holds the upper plot and shades it.
    vec2 texel = abs( sight.longM ) + abs( sight.wideM );
    vec2 border = mix( own.at, own.at - plotM, step( 0.5 * plotM, own.at ) );
    float path = max( onStrip( border.x, -1.1, 1.1, texel.x ), onStrip( border.y, -1.1, 1.1, texel.y ) );
    tread = mix( tread, mix( 0.8 * grass, 0.6 * uRock, 0.5 ), path );
    vec2 fall = toPlots( placeNormal.xz, uField ) / max( length( placeNormal.xz ), 0.001 );
    vec2 held = smoothstep( 0.84, 0.93, abs( fall ) );
    vec2 upM = - border * sign( fall );
    // Its face is only seen from below.
    vec2 wallM = 0.4 + clamp( - 1.2 * sight.perM * sign( fall ), 0.0, 1.6 );
    float foot = max( held.x * onStrip( upM.x, -1.3, 0.0, texel.x ), held.y * onStrip( upM.y, -1.3, 0.0, texel.y ) );
    float wall = max( held.x * onStrip( upM.x, 0.0, wallM.x, texel.x ), held.y * onStrip( upM.y, 0.0, wallM.y, texel.y ) );
    tread = mix( tread * ( 1.0 - 0.6 * foot ), uRock * ( 0.5 + 0.5 * crown ), wall );

    sward = mix( sward, tread, terraced );
    diffuseColor.rgb = mix( diffuseColor.rgb, tread, terraced * ( 1.0 - rockW ) );
    terraceRise.y = 0.7 * terraced * wall;
  }
}`;
