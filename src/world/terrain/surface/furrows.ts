/** Slope of the ridges between furrows, in metres per metre. Loose earth holds no steeper one. */
const steep = 0.55;

/**
 * Ploughed earth as a row of ridges. A view across them only shows their near flanks and pale crests, a view along them
 * also the dark furrows between. A low sun leaves the far flanks in the shade.
 */
export const furrowDeclarations = /* glsl */ `
struct Furrow {
  // 0 in a furrow, 1 on the crest of a ridge.
  float high;
  // Slope across the ridges, in metres per metre.
  float rise;
  // How much of the sun other ridges take away.
  float shaded;
};
// 'toEye' and 'toSun' are the metres across the ridges for each metre that the line to the eye, or to the sun, rises.
// 'at' counts ridges, 'pixel' is the share of a ridge that a pixel covers.
Furrow furrowAt( float at, float pixel, float toEye, float toSun ) {
  float eyeLow = ${steep} * abs( toEye );
  float away = toEye > 0.0 ? -1.0 : 1.0;
  // The line of sight comes in over the crests and meets the near flank of the next ridge. From above, it also reaches the far flank of the last one.
  float ahead = 1.0 - fract( away * at - 0.5 * eyeLow );
  float near = ahead / ( 1.0 + eyeLow );
  float past = near <= 0.5 ? - near : ( 1.0 - ahead ) / max( 1.0 - eyeLow, 0.001 );
  past *= 1.0 - smoothstep( 1.0 - clamp( pixel, 0.04, 0.5 ), 1.0, ahead );
  float clear = 1.0 - smoothstep( 0.22, 0.5, pixel );
  // Place behind the crest as seen from the sun: above 0 on the flank that faces away from it.
  float behind = toEye * toSun > 0.0 ? past : - past;
  float sunLow = ${steep} * abs( toSun );
  float lit = 1.0 / ( 1.0 + sunLow );
  float shaded = smoothstep( 0.8, 1.4, sunLow ) * ( behind > 0.0 ? smoothstep( 0.0, 0.12, behind ) : smoothstep( lit - 0.06, lit + 0.06, - behind ) );
  // Where ridges are too fine to be seen, the look of the flank that faces the eye remains.
  float facing = min( eyeLow, 1.0 );
  return Furrow(
    mix( 0.5 + 0.2 * facing, 0.5 + 0.5 * cos( 6.2831853 * past ), clear ),
    away * ${steep} * mix( 0.45 * facing, - sin( 6.2831853 * past ), clear ),
    shaded * clear
  );
}`;

/**
 * Belongs to `fieldColour`: sets `row`, which is 1 down in a furrow, and `earth`, the factor on its light. Also sets
 * `rowShade` and `ridgeRise`, which `groundShade` and `groundNormal` use.
 */
export const ploughedEarth = /* glsl */ `
vec2 place = plot.alongV ? plot.at : plot.at.yx;
vec2 toEye = plot.alongV ? sight : sight.yx;
vec2 toSun = vec2( 0.0 );
#if NUM_DIR_LIGHTS > 0
  vec3 sun = ( vec4( directionalLights[ 0 ].direction, 0.0 ) * viewMatrix ).xyz;
  toSun = toPlots( sun.xz, uField ) / max( sun.y, 0.05 );
  toSun = plot.alongV ? toSun : toSun.yx;
#endif
// Clods have rolled down here and there.
float crumbled = 0.3 * ( d1.r - 0.5 ) + 0.08 * ( d4.g - 0.45 );
Furrow furrow = furrowAt( ( place.x + bendM ) / spacing + crumbled, ( plot.alongV ? texel.x : texel.y ) / spacing, toEye.x, toSun.x );
row = 1.0 - furrow.high;
// A plough turns several furrows at once, none quite like the others, and the earth dries in long stripes.
vec2 stripesM = vec2( 1.0 / 21.0, 1.0 / 170.0 );
vec2 stripesX = toPlots( photoDx.xz, uField );
vec2 stripesY = toPlots( photoDy.xz, uField );
float dry = textureGrad( tDetail, place * stripesM + plot.pick, ( plot.alongV ? stripesX : stripesX.yx ) * stripesM, ( plot.alongV ? stripesY : stripesY.yx ) * stripesM ).b;
earth = mix( 0.62, 1.25, furrow.high ) * mix( 0.7, 1.3, stretch( dry, 2.8 ) );
rowShade = 0.85 * furrow.shaded * fieldW;
ridgeRise = toPlots( plot.alongV ? vec2( furrow.rise, 0.0 ) : vec2( 0.0, furrow.rise ), uField * vec4( 1.0, 1.0, 1.0, -1.0 ) ) * fieldW;`;
