/**
 * Function for vertex shaders: how much of the sky's light reaches a place on somebody's body. Less reaches what looks
 * down, and the inner sides of limbs.
 */
export const bodyLight = /* glsl */ `
varying vec4 vFold;
float bodyLight( vec3 place, vec3 facing ) {
  return ( 0.94 + 0.22 * facing.y ) * ( 1.0 - 0.38 * max( 0.0, - sign( place.x ) * facing.x ) );
}`;

/**
 * Function for fragment shaders, which draws the folds of cloth. Their upper sides catch the light, and white shirts
 * are darkened, or they would look like paper in the sun. `vFold` holds a place on the body in metres, and in `w` 1 on
 * cloth and 0 elsewhere.
 */
export const clothFolds = /* glsl */ `
varying vec4 vFold;
vec3 folded( vec3 cloth ) {
  float seen = 1.0 - smoothstep( 0.02, 0.08, length( fwidth( vFold.xyz ) ) );
  if ( vFold.w < 0.5 ) return cloth;
  float at = 34.0 * vFold.y + 2.6 * sin( 15.0 * vFold.x + 9.0 * vFold.z ) + 1.6 * sin( 11.0 * vFold.y - 23.0 * vFold.x );
  float deep = 0.5 + 0.5 * sin( 9.0 * vFold.y + 14.0 * vFold.x + 5.0 * vFold.z );
  float pale = min( 1.0, dot( cloth, vec3( 0.21, 0.72, 0.07 ) ) );
  return cloth * ( 1.0 + 0.2 * seen * deep * sin( at ) ) / ( 1.0 + 0.45 * pale * pale );
}`;
