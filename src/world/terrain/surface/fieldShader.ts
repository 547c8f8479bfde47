import { vinesToM } from "../cropLattice";
import { fieldsFromM, grassyMargin, plotTint } from "../standingCrops";
import { cropShader } from "./cropShader";
import { villageSlots } from "./cropUniforms";
import { furrowDeclarations, ploughedEarth } from "./furrows";
import { vineShade } from "./vineShade";

export const fieldVertexDeclarations = /* glsl */ `
uniform vec3 uVillages[ ${villageSlots} ];
centroid varying float vVillage;`;

/** Marks the streets of villages: gardens and greens lie between their houses, no fields. */
export const fieldVertex = /* glsl */ `
vVillage = 0.0;
if ( aRoad < 46.0 ) {
  vec2 onMap = ( modelMatrix * vec4( position, 1.0 ) ).xz;
  for ( int i = 0; i < ${villageSlots}; i++ ) vVillage = max( vVillage, 1.0 - smoothstep( -8.0, 8.0, distance( onMap, uVillages[ i ].xy ) - uVillages[ i ].z ) );
  vVillage *= 1.0 - smoothstep( 34.0, 46.0, aRoad );
}`;

/** Declarations for themes with fields. They need `stretch` and the functions of `declarePhotoReads`. */
export const fieldDeclarations = /* glsl */ `
centroid varying float vVillage;
uniform vec4 uField;
uniform float uFieldMargin;
uniform float uFieldSeed;
uniform float uVinesTo;
uniform vec3 uCropSoil[ 6 ];
uniform vec3 uCropRow[ 6 ];
uniform float uCropCum[ 6 ];
uniform float uCropSpace[ 6 ];
uniform float uCropAmt[ 6 ];
// Colour of each crop's stalks, and its height in metres: 0 for crops that are only painted on the ground.
uniform vec4 uCropStand[ 6 ];
// Mean colour over all plots, weighted by how much grows there, and the share of them that is sown.
uniform vec4 uCropMean;
${cropShader}
#ifdef WORLD_PHOTO
  ${furrowDeclarations}
#endif
// Metres that a pixel covers along a plot's two sides. Derivatives don't tell: a distant triangle that is seen from its
// edge would stand out as a speck.
vec2 fieldTexel( float pixelRad, vec3 normal ) {
  vec3 view = vPlace + ( placeOrigin - cameraPosition );
  float away = length( view );
  vec2 ahead = view.xz / max( length( view.xz ), 0.001 );
  float widthM = pixelRad * away;
  float lengthM = widthM / max( abs( dot( normal, view ) ) / away, 0.01 );
  return abs( toPlots( ahead * lengthM, uField ) ) + abs( toPlots( vec2( -ahead.y, ahead.x ) * widthM, uField ) );
}
// Share of a pixel that lies behind a line. 'byM' is how far behind it the pixel's middle lies, 'softM' half the
// pixel's size.
float behindLine( float byM, float softM ) {
  return clamp( 0.5 + 0.5 * byM / softM, 0.0, 1.0 );
}
// Distance from the middle of the road at which fields begin.
const float fieldsFromM = ${fieldsFromM};
// Colour of open earth: damp, and in the shade of the plants beside it.
const vec3 openEarth = vec3( 0.085, 0.07, 0.035 );
int cropOf( Plot plot ) {
  int slot = 0;
  while ( slot < 5 && plot.pick >= uCropCum[ slot ] ) slot++;
  return slot;
}
vec3 cropColour( int slot, float row ) {
  return mix( uCropSoil[ slot ], uCropRow[ slot ], uCropSpace[ slot ] < 0.01 ? 0.0 : row );
}
// Colour of vine leaves in the sun, as models of vines have it.
vec3 vineLeaves( int slot ) {
  return uCropRow[ slot ] * vec3( 1.13, 1.22, 0.92 );
}
// Random light of a patch of leaves, -0.5 to 0.5. No patch ends where the one beside it does, or slopes would look
// paved.
float vinePatch( vec2 at, vec2 sizeM ) {
  float strip = floor( at.x / sizeM.x );
  return fract( sin( floor( at.y / sizeM.y + fract( 0.618 * strip ) ) * 12.9898 + strip * 78.233 ) * 43758.5453 ) - 0.5;
}
// Light on distant rows of vines, which hide the ground between them. One sees the side of the row that hides a place,
// light at its crest and dark at its foot. 'at' is the place in metres across the rows and along them, 'texel' what a
// pixel covers of both.
float vineLight( float row, vec2 at, bool alongV, float spacing, float blur, vec2 texel ) {
  vec3 view = vPlace + ( placeOrigin - cameraPosition );
  vec3 up = normalize( vPlaceNormal );
  vec2 perM = toPlots( view.xz, uField ) * up.y / max( - dot( up, view ), 0.12 * length( view ) );
  float across = alongV ? perM.x : perM.y;
  // Number of rows hidden behind each one. It doesn't fall below 0.42, so that crests stay beside their row: the
  // ground's own bends would draw them out to a net.
  float hidden = max( 1.5 * abs( across ) / spacing, 0.42 );
  float side = min( hidden, 1.0 );
  float behind = fract( across > 0.0 ? row : - row );
  float high = behind < side ? ( hidden - side + behind ) / hidden : 0.0;
  float mean = side - 0.5 * side * side / hidden;
  // Patches are about three pixels wide. As one comes nearer, smaller ones take over little by little: all at once, slopes would flicker.
  vec2 octave = max( log2( 3.0 * texel ), -1.0 );
  vec2 sizeM = exp2( floor( octave ) );
  vec2 wide = fract( octave );
  float leaves = mix(
    mix( vinePatch( at, sizeM ), vinePatch( at, sizeM * vec2( 2.0, 1.0 ) ), wide.x ),
    mix( vinePatch( at, sizeM * vec2( 1.0, 2.0 ) ), vinePatch( at, 2.0 * sizeM ), wide.x ), wide.y
  ) / ( length( vec2( wide.x, 1.0 - wide.x ) ) * length( vec2( wide.y, 1.0 - wide.y ) ) );
  return ( 0.72 + 0.8 * ( high - mean ) * ( 1.0 - blur ) ) * ( 1.0 + 0.8 * leaves );
}`;

/**
 * Makes crops stand up. Where a line of sight enters a field, it meets the crop's top, which hides what lies behind, or
 * its side: a dark foot, stalks and a ragged edge. Changes `plot` and `slot` to those that are seen.
 */
const standingCrops = /* glsl */ `
vec3 view = vPlace + ( placeOrigin - cameraPosition );
float groundM = length( view.xz );
back = - view.xz / max( groundM, 0.001 );
// Metres back towards the camera for each metre that the line of sight rises above the ground.
float perM = min( groundM * placeNormal.y / max( - dot( placeNormal, view ), 0.001 ), 34.0 ) * ( 1.0 - smoothstep( 140.0, 420.0, groundM ) );
// Metres that one comes nearer to the road for each metre back towards the camera, which is on it.
float nearing = clamp( - dot( roadSlope, back ), clamp( 0.7 * ( vRoad - 3.0 ) / max( groundM, 1.0 ), 0.0, 1.0 ), 1.5 );
vec2 plotBack = toPlots( back, uField );
sight = perM * plotBack;
Plot above = Plot( plot.at + sight, plot.pick, plot.alongV );
int aboveSlot = slot;
if ( any( lessThan( min( above.at, uField.xy - above.at ), vec2( 0.0 ) ) ) ) {
  above = plotAt( vPlace.xz + perM * back, placeOrigin.xz, uField, uFieldSeed );
  aboveSlot = cropOf( above );
}
vec4 aboveStand = uCropStand[ aboveSlot ];
if ( aboveStand.a > 0.0 ) {
  above.at += ( aboveStand.a - 1.0 ) * sight;
  vec2 inM = min( above.at, uField.xy - above.at ) + toEdge - toBorder - strip;
  hidden = behindLine( min( inM.x, inM.y ), 0.5 * max( 0.3, 0.1 * perM ) ) * behindLine( vRoad - nearing * perM * aboveStand.a - fieldsFromM, 0.5 * max( 0.3, 0.1 * perM * nearing ) );
}
if ( stand.a > 0.0 && hidden < 1.0 ) {
  vec2 sides = ( mix( plot.at, uField.xy - plot.at, step( 0.0, plotBack ) ) + toEdge - toBorder - strip ) / max( abs( plotBack ), 0.001 );
  enteredM = max( min( min( sides.x, sides.y ), ( vRoad - fieldsFromM ) / max( nearing, 0.001 ) ), 0.0 );
  high = clamp( enteredM / max( stand.a * perM, 0.001 ), 0.0, 1.0 );
}
if ( hidden > 0.0 ) {
  plot = above;
  slot = aboveSlot;
} else {
  plot.at += enteredM * plotBack;
}`;

/**
 * Lays crops over `ground`. A pixel, `pixelRad` wide, shows what it covers of its plot, of the grass along the border
 * and of the plot beyond: comparing only its middle would give stairs, dashes, and fields that jump as one rides.
 */
export const fieldColour = /* glsl */ `
{
  vec2 texel = fieldTexel( pixelRad, placeNormal );
  Plot plot = plotAt( vPlace.xz, placeOrigin.xz, uField, uFieldSeed );
  vec2 toBorder = min( plot.at, uField.xy - plot.at );
  float strip = ${grassyMargin} * uFieldMargin;
  vec2 reach = 0.5 * max( texel, 0.45 * uFieldMargin );
  int slot = cropOf( plot );
  // Distance to the edge of the crop, which is ragged: no drill ends where the one beside it does. Standing crops keep
  // closer to the line, which the models of stalks follow.
  vec2 toEdge = toBorder + ( uCropStand[ slot ].a > 0.0 ? 0.25 : 1.0 ) * ( 2.2 * ( d4.b - 0.5 ) + 1.6 * ( d1.b - 0.5 ) );
  vec2 sown = 1.0 - max( min( toEdge + reach, strip ) + min( reach - toEdge, strip ), 0.0 ) / ( 2.0 * reach );
  vec2 beyond = clamp( ( reach - toBorder - strip ) / ( 2.0 * reach ), 0.0, 0.5 );
  vec2 inside = sown - beyond;
  // 1 where a pixel holds several plots.
  float merged = smoothstep( 0.5, 1.5, max( texel.x / uField.x, texel.y / uField.y ) );
  // Fields end at the walls and fences along the road.
  float ramp = clamp( 0.5 * max( texel.x, texel.y ), 1.35, 20.0 );
  float open = smoothstep( 0.3, 0.6, smoothstep( fieldsFromM - ramp, fieldsFromM + ramp, vRoad ) + 0.4 * ( d1.b - 0.5 ) );
  float sowable = 1.0 - smoothstep( 0.4, 0.6, vVillage + 0.4 * ( d1.b - 0.5 ) );
  // Woods have grown over some fields.
  sowable *= 1.0 - smoothstep( 0.1, 0.4, vMix.z + 0.4 * ( d1.b - 0.5 ) + 0.4 * ( d4.b - 0.5 ) );
  // Nobody sows below a tree.
  sowable *= uCropSpace[ slot ] < 2.0 ? 1.0 - smoothstep( 0.12, 0.3, vWood + 0.16 * ( d1.b - 0.5 ) ) : 1.0;
  open *= sowable;
  float shade = ( 0.8 + 0.4 * d1.r ) * ( 0.9 + 0.2 * big );

  // How far the top of a standing crop hides this place, 0 to 1, and how high up the side of a crop one sees, from 0 at
  // its foot to 1 at its top.
  float hidden = 0.0;
  float high = 1.0;
  float enteredM = 0.0;
  vec2 back = vec2( 0.0 );
  // Metres along the plot's two sides for each metre that the line of sight rises. Where crops are only painted on the
  // ground, this fixed value stands for the view from a saddle.
  vec2 sight = vec2( 3.0 );
  vec4 stand = uCropStand[ slot ];
  #ifdef WORLD_PHOTO
  {
    ${standingCrops}
  }
  #endif
  float top = max( hidden, smoothstep( 0.9, 1.0, high ) );
  // No tractor climbs steep slopes: they are left to grass. Vines are worked by hand.
  float driven = smoothstep( 0.965, 0.98, placeNormal.y + 0.02 * ( d4.b - 0.5 ) );
  // Where real vines stand, one sees the ground between them: soil with thin grass on it, which also covers the ways around their plots.
  float away = length( vViewPosition );
  float standing = ( 1.0 - smoothstep( ${(vinesToM - 24).toFixed(1)}, ${vinesToM.toFixed(1)}, vRoad ) ) * ( 1.0 - smoothstep( 0.7, 1.0, away / max( uVinesTo, 1.0 ) ) );
  float isVine = step( 2.0, uCropSpace[ slot ] );
  float vines = isVine * smoothstep( 40.0, 110.0, away ) * ( 1.0 - standing );
  float sod = smoothstep( 0.25, 0.75, stretch( 0.4 * d1.r + 0.35 * d4.a + 0.25 * d2.b, 2.6 ) );
  vec3 alley = mix( uCropSoil[ slot ] * ( 0.7 + 0.3 * d1.b ), ground, 0.3 + 0.6 * sod );
  fieldW = uCropAmt[ slot ] * mix( driven, 1.0, isVine ) * max( inside.x * inside.y * open, hidden * sowable ) * ( 1.0 - merged );
  vec4 crops = merged * open * uCropMean;
  if ( fieldW > 0.0 ) {
    float spacing = max( uCropSpace[ slot ], 0.05 );
    vec2 rows = placeUv( toPlots( vPlace.xz, uField ), toPlots( placeOrigin.xz, uField ), 1.0 / spacing );
    // Vines stand in straight rows, which are the widest. Others bend as somebody drove, and their plants close the gaps here and there.
    float drilled = 1.0 - isVine;
    bool isPloughed = drilled > 0.5 && uCropStand[ slot ].a == 0.0;
    float along = plot.alongV ? plot.at.y : plot.at.x;
    float bendM = drilled * ( 2.4 * sin( 0.033 * along + 40.0 * plot.pick ) + ( isPloughed ? 0.0 : 0.5 ) * sin( 0.11 * along ) );
    float wave = 0.5 + 0.5 * cos( 6.2831853 * ( ( plot.alongV ? rows.x : rows.y ) + bendM / spacing ) );
    float blur = clamp( 1.2 * ( plot.alongV ? texel.x : texel.y ) / spacing, 0.0, 1.0 );
    ${vineShade}
    // Weeds below vines spread even less evenly.
    float leaves = wave + ( 1.3 - 0.2 * drilled ) * ( d1.r - 0.5 ) + ( 1.1 - 0.3 * drilled ) * ( d4.g - 0.45 );
    float row = mix( smoothstep( 0.15, 1.05, leaves ), 0.45, max( blur, drilled * ( 0.25 + 0.75 * smoothstep( 6.0, 55.0, away ) ) ) );
    #ifdef WORLD_PHOTO
      float earth = 1.0;
      if ( isPloughed ) {
        ${ploughedEarth}
      }
    #endif
    vec3 crop = cropColour( slot, row );
    #ifdef WORLD_PHOTO
      // Dry clods are pale, and hardly red in any light.
      if ( isPloughed ) crop = earth * mix( crop, dot( crop, vec3( 0.3333 ) ) * vec3( 1.12, 1.0, 0.86 ), 0.35 + 0.3 * ( 1.0 - row ) );
    #endif
    if ( vines > 0.0 ) {
      crop = mix( crop, vineLeaves( slot ) * vineLight( plot.alongV ? rows.x : rows.y, ( plot.alongV ? plot.at : plot.at.yx ) + 289.0 * plot.pick, plot.alongV, spacing, blur, plot.alongV ? texel : texel.yx ), vines );
      vineW = vines * fieldW;
    }
    #ifdef WORLD_PHOTO
      if ( far < 1.0 ) {
        float soil = photoDetail( readGround( tPhT, 2.5 * uPhS1.z, 0.0 ).b / uPhT.b, 0.85 );
        float stubble = photoDetail( readGround( tPhT, 1.8 * uPhS1.w, 0.43 ).a / uPhT.a, 0.7 );
        crop *= mix( 1.0, isPloughed ? soil * soil : mix( soil, stubble, row ), ( 1.0 - far ) * ( 1.0 - vines ) );
      }
    #endif
    crop = mix( crop, mix( alley, 0.75 * crop, row ), 0.8 * ( isVine - vines ) );
    // Where tractors drive, nothing grows. Seen from the road, their tracks tell how wide a field is, and patches how well it stands.
    float track = 0.0;
    if ( drilled > 0.5 ) {
      float pixelM = max( plot.alongV ? texel.x : texel.y, 0.15 );
      float toTrack = abs( abs( fract( ( ( plot.alongV ? plot.at.x : plot.at.y ) + bendM ) / 18.0 ) - 0.5 ) * 18.0 - 0.9 );
      track = clamp( ( 0.2 + 0.5 * pixelM - toTrack ) / pixelM, 0.0, 1.0 ) * min( 1.0, 0.4 / pixelM ) * ( 1.0 - smoothstep( 1.5, 5.0, pixelM ) );
      // No tracks down the side of a standing crop, where they would look like paint.
      track *= isPloughed ? 0.0 : top;
      crop *= mix( 0.8, 1.12, stretch( 0.5 * d2.b + 0.5 * d4.a, 2.4 ) );
      // No two fields are equally ripe.
      if ( uCropStand[ slot ].a > 0.0 ) crop *= mix( vec3( ${plotTint[0].join(", ")} ), vec3( ${plotTint[1].join(", ")} ), fract( 7.0 * plot.pick ) );
      #ifdef WORLD_PHOTO
        if ( uCropStand[ slot ].a > 0.0 ) {
          // Wind runs over a standing crop in waves, and a storm has pressed some of it down.
          float breeze = sin( 0.21 * ( vPlace.x + placeOrigin.x ) + 0.13 * ( vPlace.z + placeOrigin.z ) - 1.1 * uTime + 7.0 * d2.a + 3.0 * d4.b );
          crop *= 1.0 + 0.09 * breeze * ( 1.0 - smoothstep( 90.0, 260.0, away ) );
          float lodged = stretch( 0.55 * d2.a + 0.45 * d4.a, 3.4 );
          crop *= mix( vec3( 1.0 ), vec3( 0.74, 0.75, 0.7 ), smoothstep( 0.55, 0.95, lodged ) );
          // Close by, ears and leaves have the sun on them, with gaps between them and between wide rows.
          float close = 1.0 - smoothstep( 25.0, 90.0, away );
          if ( close > 0.0 ) crop *= 1.0 + close * ( 0.9 * ( readGround( tDetail, 2.3, 0.19 ).r - 0.5 ) + min( 0.3, 0.2 * uCropSpace[ slot ] ) * ( wave - 0.5 ) * ( 1.0 - blur ) );
        }
      #endif
      // From the side, one doesn't see down to the earth between high stalks: a track is a narrow gap with shaded ears behind it.
      float deepM = uCropStand[ slot ].a * abs( dot( sight, plot.alongV ? vec2( 1.0, 0.0 ) : vec2( 0.0, 1.0 ) ) );
      crop = mix( crop, mix( openEarth, 0.45 * uCropStand[ slot ].rgb, smoothstep( 0.2, 1.2, deepM ) ), track * mix( 0.8, 0.4, smoothstep( 0.4, 2.5, deepM ) ) );
    }
    #ifdef WORLD_PHOTO
      if ( stand.a > 0.0 && hidden < 1.0 ) {
        // A whole upright line of the crop's side belongs to one place on its border: the texture that is read there is
        // drawn out into stalks.
        vec2 pixelM = vec2( pixelRad * away, 0.0 );
        float stalk = textureGrad( tDetail, placeUv( vPlace.xz + enteredM * back, placeOrigin.xz, 0.4 ), 0.4 * pixelM, 0.4 * pixelM.yx ).r;
        float ears = smoothstep( 0.5, 0.95, high + 0.9 * ( stalk - 0.5 ) );
        vec3 side = mix( stand.rgb * mix( 0.32, 1.0, high ) * ( 0.4 + 1.2 * stalk ), crop * ( 0.65 + 0.35 * high ), ears );
        crop = mix( side, crop, top );
      }
    #endif
    crops += vec4( crop, 1.0 ) * fieldW;
  }
  float otherW = ( sown.x * sown.y - inside.x * inside.y ) * ( 1.0 - merged ) * open * ( 1.0 - hidden );
  if ( otherW > 0.0 ) {
    vec2 across = 2.0 * toBorder + 0.1;
    across *= mix( vec2( 1.0 ), vec2( -1.0 ), lessThan( plot.at, 0.5 * uField.xy ) ) * ( beyond.x > beyond.y ? vec2( 1.0, 0.0 ) : vec2( 0.0, 1.0 ) );
    int other = cropOf( plotAt( vPlace.xz + toPlots( across, uField * vec4( 1.0, 1.0, 1.0, -1.0 ) ), placeOrigin.xz, uField, uFieldSeed ) );
    crops += vec4( uCropSpace[ other ] < 2.0 ? cropColour( other, 0.45 ) : 0.8 * vineLeaves( other ), 1.0 ) * uCropAmt[ other ] * ( uCropSpace[ other ] < 2.0 ? driven : 1.0 ) * otherW;
  }
  // Vines have no last furrow: weeds run out from between the rows on to the way around them.
  float weeds = 0.6 + 0.4 * smoothstep( 0.0, strip, min( toBorder.x, toBorder.y ) );
  ground = mix( ground, mix( alley, cropColour( slot, 0.8 ), 1.0 - standing ), isVine * mix( 0.75 * weeds, 1.0, standing ) * open * ( 1.0 - merged ) );
  ground = ground * ( 1.0 - crops.a ) + crops.rgb * shade;
  // The last furrow lies open between the grass and the crop, in the shade of what stands beside it.
  float edge = inside.x * inside.y * open;
  float furrow = smoothstep( 0.04, 0.3, edge ) * ( 1.0 - smoothstep( 0.6, 0.98, edge ) ) * min( 1.0, 1.2 / max( texel.x, texel.y ) ) * ( 1.0 - merged ) * ( 1.0 - hidden );
  ground = mix( ground, openEarth, ( 0.8 * driven * ( 1.0 - isVine ) + 0.2 * isVine ) * furrow * uCropAmt[ slot ] );
}`;
