// Relief that tells cloth from skin: edges that stand off, seams, pockets and folds. None of it is in the mesh: shaders
// only bend the normals that light goes by.

/**
 * Metres that the jersey or the shorts stand off the skin at a place of the fixed figure: hem, three pockets, seams and
 * a fold.
 */
export const reliefFunctions = /* glsl */ `
float rbGroove( float v, float wide ) { return 1.0 - smoothstep( 0.0, wide + fwidth( v ), abs( v ) ); }
// Fold below a buttock. It only shows while that leg is down.
float rbFold( vec3 c, float ax ) { return rbGroove( c.y - 0.872 - 2.5 * ( ax - 0.075 ) * ( ax - 0.075 ), 0.024 ) * smoothstep( 0.02, 0.05, ax ) * ( 1.0 - smoothstep( 0.12, 0.16, ax ) ); }
// Shade in the hollows at the back of the shorts: the cleft, and the fold below each buttock.
float rbHollow( vec3 c, float legDown ) {
  float ax = abs( c.x );
  float cleft = exp( -ax * ax / 0.0005 ) * ( 1.0 - smoothstep( 0.935, 0.985, c.y ) );
  return ( 1.0 - smoothstep( -0.07, -0.03, c.z ) ) * max( 0.75 * cleft, 0.5 * rbFold( c, ax ) * legDown );
}
// Shade behind the knee and below it: the hollow of a stretched leg, the furrow between the two muscles of the calf,
// and the shadow of a raised thigh.
float rbCalf( float beside, float z, float down, float legDown ) {
  float hollow = exp( -beside * beside / 0.0003 - ( down + 0.01 ) * ( down + 0.01 ) / 0.0012 ) * legDown;
  float furrow = exp( -beside * beside / 0.00006 ) * smoothstep( 0.05, 0.1, down ) * ( 1.0 - smoothstep( 0.18, 0.24, down ) );
  float below = ( 1.0 - legDown ) * ( 1.0 - smoothstep( 0.08, 0.27, down ) );
  return ( 1.0 - smoothstep( -0.03, 0.01, z ) ) * max( max( 0.3 * hollow, 0.16 * furrow ), 0.6 * below );
}
// A few creases of the jersey, as on a bent back: from the armpits and the sides of the waist towards the spine, other
// ones left than right.
float rbCreases( vec3 c, float ax ) {
  float along = c.y - 0.75 * ax + 0.021 * sign( c.x );
  float wave = 0.5 + 0.5 * sin( 78.0 * along + 2.4 * sin( 27.0 * along + 15.0 * ax ) );
  float some = smoothstep( -0.8, 0.5, sin( 33.0 * along - 21.0 * ax + 1.3 * sign( c.x ) ) );
  float place = smoothstep( 0.06, 0.13, ax ) * smoothstep( 0.99, 1.06, c.y ) * ( 1.0 - smoothstep( 1.2, 1.34, c.y ) );
  return wave * wave * wave * some * place * ( 1.0 - smoothstep( 0.08, 0.25, fwidth( along ) * 13.0 ) );
}
float rbRelief( vec3 c, float hem, float legDown ) {
  float ax = abs( c.x );
  float behind = 1.0 - smoothstep( -0.05, -0.02, c.z );
  float jersey = rbEdge( hem, 0.0, 0.001 );
  float band = 1.0 - rbEdge( hem, 0.017, 0.001 );
  float pocket = behind * ( 1.0 - rbEdge( ax, 0.122, 0.002 ) ) * ( 1.0 - rbEdge( c.y, RB_POCKET, 0.001 ) ) * ( 1.0 - band );
  float seams = max( rbGroove( ax, 0.004 ), rbGroove( ax - 0.05 - 0.5 * ( 0.98 - c.y ), 0.003 ) );
  return mix( behind * ( -0.0015 * seams - 0.009 * rbFold( c, ax ) * legDown ), 0.002 + 0.001 * band + 0.0034 * rbCreases( c, ax ) * ( 1.0 - band ) + pocket * ( 0.004 - 0.003 * rbGroove( ax - 0.048, 0.003 ) ), jersey );
}`;

/** Bends the normals, so that hems, seams and pockets seem to stand off the cloth below them. */
export const clothRelief = /* glsl */ `
{
  vec3 across = dFdx( vViewPosition ), up = dFdy( vViewPosition );
  vec3 a = cross( up, normal ), b = cross( normal, across );
  float size = dot( across, a );
  normal = normalize( abs( size ) * normal + sign( size ) * ( rbSlope.x * a + rbSlope.y * b ) );
}`;
