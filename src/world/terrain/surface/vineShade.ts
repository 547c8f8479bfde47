/**
 * Works out `rowShade`, the share of the sun that rows of vines take from the ground between them. Only the nearest
 * vines stand in the sun's shadow maps. Belongs to `fieldColour`, where `rows` counts a place's rows and `blur` is the
 * share of their distance that a pixel covers.
 */
export const vineShade = /* glsl */ `
#if defined( USE_SHADOWMAP ) && NUM_DIR_LIGHT_SHADOWS > 0
if ( isVine * standing > 0.0 ) {
  // 1 where vines stand in the shadow maps: the near ones, which end as 'vineRadii' says.
  float mapped = 1.0 - smoothstep( 0.1, 0.14, away / max( uVinesTo, 1.0 ) );
  vec3 sun = ( vec4( directionalLights[ 0 ].direction, 0.0 ) * viewMatrix ).xyz;
  vec2 sunwards = toPlots( sun.xz, uField );
  float aside = plot.alongV ? sunwards.x : sunwards.y;
  // Metres that a ray towards the sun rises above the ground from one row to the next.
  float riseM = max( spacing * dot( sun, placeNormal ) / ( placeNormal.y * max( abs( aside ), 0.001 ) ), 0.001 );
  float toRow = fract( ( plot.alongV ? rows.x : rows.y ) * ( aside > 0.0 ? -1.0 : 1.0 ) );
  // Leaves hang from 0.6 to 1.45 m.
  float leavesShare = min( 0.85 / riseM, 1.0 );
  float soft = max( blur, 0.12 );
  vec2 ends = toRow - 0.6 / riseM + 0.12 * ( d1.r - 0.5 ) + vec2( -0.5, 0.5 ) * soft;
  vec2 shaded = floor( ends ) * leavesShare + min( fract( ends ), leavesShare );
  rowShade = 0.85 * ( shaded.y - shaded.x ) / soft * isVine * standing * fieldW * ( 1.0 - mapped ) * directionalLightShadows[ 0 ].shadowIntensity;
}
#endif`;
