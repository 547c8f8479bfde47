import { FacadeCell, groundRow } from "../atlas/facadeCells";
import { bitsOf, isOneOf } from "./cellBits";

const groundCells = bitsOf(
  FacadeCell.ALT_GROUND,
  FacadeCell.GZ_GROUND,
  FacadeCell.DOOR,
  FacadeCell.SHOP,
  FacadeCell.SHOP2,
  FacadeCell.GASTRO,
);
/** Upper floors below a cornice or a balcony. */
const coveredCells = bitsOf(
  FacadeCell.ALT_WIN,
  FacadeCell.ALT_WIN2,
  FacadeCell.ALT_WIN3,
  FacadeCell.GZ_WIN,
  FacadeCell.GZ_WIN2,
  FacadeCell.GZ_WIN3,
  FacadeCell.NK_WIN2,
);

/**
 * GLSL: what years and the sky do to plaster. The foot of a street gets less light than its roofs. Cornices and sills
 * shade what is below them. Rain runs down from them in streaks, and splashes from the pavement onto walls. Storeys are
 * all nearly equally high, so metres are worked out from tiles.
 */
export const wallWeather = /* glsl */ `
bool isCovered = ${isOneOf(coveredCells)};
bool isUpper = isCovered || cell == ${FacadeCell.NK_WIN};
// Only walls tell their storey by the row of their tiles: roofs count tiles from the world's origin.
bool isStreetLevel = ${isOneOf(groundCells)} || isUpper && tileWithin.y > ${groundRow}.0 - 1.0;
isCovered = isCovered || isStreetLevel;
if ( tileMask.a < 1.0 && ( isUpper || isStreetLevel ) ) {
  float seenUp = 1.0 - smoothstep( 0.08, 0.25, tilesPerPixel.y );
  // Height above the pavement: a strip of 0.3 m of wall shows below the first tile.
  float footM = 0.3 + 3.7 * ( tileWithin.y > ${groundRow}.0 - 1.0 ? tileWithin.y - ${groundRow}.0 : onWall.y );
  bool isBelowBalcony = cell == ${FacadeCell.NK_WIN2} && storeyAt < storeys - 1.0;
  float highM = isStreetLevel ? footM : 4.0 + 3.2 * ( cell == ${FacadeCell.NK_WIN2} ? storeyAt : tileWithin.y );
  float belowM = isCovered && footM > 0.3 ? 3.2 * ( 1.0 - onWall.y ) : 9.0;
  vec2 sill = sillAt( cell );
  float belowSillM = 3.2 * ( sill.y - onWall.y );
  float besideSill = abs( onWall.x - 0.5 ) - sill.x;
  float isBelow = belowSillM > 0.0 ? 1.0 - smoothstep( -0.01, 0.02, besideSill ) : 0.0;

  const vec2 run = vec2( 0.45, 0.016 );
  float streak = textureLod( tKoDetail, facadePlace( vPlace, facingOut ) * run, 3.0 + log2( 1.0 + 4.0 * length( photoDx ) ) ).r / uKoMean.r;
  streak = mix( 0.4, 1.0 - smoothstep( 0.9, 1.08, streak ), uKoDetail );
  float dirt = 0.6 * streak * ( exp( -1.1 * belowM ) + isBelow * exp( -1.6 * belowSillM ) * ( 0.5 + 0.8 * smoothstep( -0.06, -0.01, besideSill ) ) );
  float shade = 0.45 * exp( ( isBelowBalcony ? -1.0 : -2.0 ) * belowM ) + 0.4 * isBelow * exp( -9.0 * belowSillM );
  // Tiles that the shadow of a sill, cornice or balcony reaches down the wall, for each metre that it stands out.
  float dropM = max( - sunM.y, 0.001 );
  float soft = tilesPerPixel.y + 0.004;
  float aside = abs( onWall.x - sunM.x * ( sill.y - onWall.y ) / dropM - 0.5 ) - sill.x;
  float outM = isBelowBalcony ? 1.15 : isStreetLevel ? 0.3 : cell == ${FacadeCell.NK_WIN2} ? 0.0 : 0.13;
  float inShade = isCovered ? smoothstep( - soft, soft, outM * dropM - ( 1.0 - onWall.y ) ) : 0.0;
  if ( belowSillM > 0.0 ) inShade = max( inShade, smoothstep( - soft, soft, 0.1 * dropM - ( sill.y - onWall.y ) ) * ( 1.0 - smoothstep( -0.5, 0.5, aside / ( tilesPerPixel.x + 0.004 ) ) ) );
  sunLost = max( sunLost, inShade * tile.a * seenUp );
  shade *= tile.a;
  dirt *= tile.a;
  if ( isStreetLevel ) {
    shade = mix( shade, 1.0, 0.55 * exp( -1.8 * max( footM, 0.0 ) ) );
    dirt += ( 0.2 + 0.6 * streak ) * exp( -1.3 * max( footM, 0.0 ) );
  }
  vec3 worn = ( 1.0 - shade ) * mix( vec3( 1.0 ), vec3( 0.52, 0.49, 0.45 ), min( dirt, 0.8 ) );
  diffuseColor.rgb *= mix( 0.8, 1.0, smoothstep( 0.0, 13.0, highM ) ) * mix( vec3( 1.0 ), worn, seenUp );
}`;
