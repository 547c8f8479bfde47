import { balconyRows, FacadeCell } from "../atlas/facadeCells";
import { windows, type WindowSpec } from "../atlas/facadeWindows";

type Opening = Pick<WindowSpec, "u0" | "u1" | "v0" | "v1">;
interface Front {
  /** The tile's window, or two from left to right. */
  openings: readonly Opening[];
  /** The window's sill: half its width, and the height of its lower edge, as shares of the tile. */
  sill?: readonly [half: number, low: number];
}

const { sash, narrowSash, keystone, tall, tallLowBar, wide, balconyDoor, besideBalcony, leftOfDoor, rightOfDoor } =
  windows;
const fronts: readonly (readonly [FacadeCell, Front])[] = [
  [FacadeCell.ALT_WIN, { openings: [sash], sill: [0.25, 0.21] }],
  [FacadeCell.ALT_WIN2, { openings: [narrowSash], sill: [0.22, 0.21] }],
  [FacadeCell.ALT_WIN3, { openings: [keystone], sill: [0.26, 0.17] }],
  [FacadeCell.GZ_WIN, { openings: [tall], sill: [0.24, 0.15] }],
  [FacadeCell.GZ_WIN2, { openings: [tallLowBar], sill: [0.23, 0.15] }],
  [FacadeCell.GZ_WIN3, { openings: [tall], sill: [0.24, 0.17] }],
  [FacadeCell.NK_WIN, { openings: [wide], sill: [0.32, 0.27] }],
  [FacadeCell.NK_WIN2, { openings: [balconyDoor, besideBalcony] }],
  [FacadeCell.DOOR, { openings: [leftOfDoor, rightOfDoor] }],
];

const vec4 = ({ u0, v0, u1, v1 }: Opening) => `vec4( ${[u0, v0, u1, v1].map((place) => place.toFixed(3)).join(", ")} )`;

const openingLines = fronts
  .map(
    ([
      cell,
      {
        openings: [left, right],
      },
    ]) => `  if ( cell == ${cell} ) return ${right ? `u < 0.5 ? ${vec4(left)} : ` : ""}${vec4(right ?? left)};`,
  )
  .join("\n");
const sillLines = fronts
  .flatMap(([cell, { sill }]) =>
    sill ? [`  if ( cell == ${cell} ) return vec2( ${sill[0].toFixed(3)}, ${sill[1].toFixed(3)} );`] : [],
  )
  .join("\n");

export const deepWindowChunk = /* glsl */ `
// Window in a wall's tile: its lower left corner in xy, its upper right one in zw. Far outside of the tile if there is
// none.
vec4 openingAt( int cell, float u ) {
${openingLines}
  return vec4( 9.0 );
}
// Sill below a window: half its width, and the height of its lower edge. 0 if there is none.
vec2 sillAt( int cell ) {
${sillLines}
  return vec2( 0.0 );
}
// Share of a pixel that lies within a window. 'soft' is the size of the pixel, or the width of a soft edge.
float shareWithin( vec2 at, vec4 opening, vec2 soft ) {
  vec2 share = clamp( ( at - opening.xy ) / soft + 0.5, 0.0, 1.0 ) * clamp( ( opening.zw - at ) / soft + 0.5, 0.0, 1.0 );
  return share.x * share.y;
}
// Tiles that a ray along 'way' moves across and up a wall for each metre that it goes in behind the wall.
vec2 tilesBehind( vec3 way, vec3 normal, vec2 tileDx, vec2 tileDy ) {
  vec3 placeDx = dFdx( - vViewPosition );
  vec3 placeDy = dFdy( - vViewPosition );
  vec3 right = cross( placeDy, normal );
  vec3 up = cross( normal, placeDx );
  vec2 along = vec2( dot( right * tileDx.x + up * tileDy.x, way ), dot( right * tileDx.y + up * tileDy.y, way ) );
  return along / ( dot( placeDx, right ) * max( - dot( normal, way ), 0.001 ) );
}`;

/** Metres from the wall to the frame of a window. */
const revealM = 0.2;

/**
 * GLSL around the lines that read a tile. It moves panes and frames behind the wall's surface, so that one sees how
 * thick the wall is.
 */
export const readDeep = (usual: string) => /* glsl */ `
vec3 wallNormal = normalize( vNormal );
vec2 behindM = tilesBehind( - vViewPosition, wallNormal, tileDx, tileDy );
if ( isMirrored ) behindM.x = - behindM.x;
vec2 onWall = tileAt.xy;
vec4 opening = openingAt( cell, onWall.x );
// Shift of the pane, which lies behind the wall. It is limited, or a view along the wall would only show reveals: a row
// of blind windows.
vec2 intoWall = clamp( ${revealM} * behindM, -0.3 * ( opening.zw - opening.xy ), 0.3 * ( opening.zw - opening.xy ) );
// Windows are flat where a reveal is narrower than a pixel.
float tileWide = max( length( tileDx ), length( tileDy ) );
float isDeep = opening.x > 1.0 ? 0.0 : 1.0 - smoothstep( 0.06, 0.14, tileWide );
float isNear = 1.0 - smoothstep( 0.12, 0.28, tileWide );
float isRoom = opening.x > 1.0 ? 0.0 : isNear;
// Share of the sun's light that reveals, sills and balconies keep off.
float sunLost = 0.0;
vec2 sunM = vec2( 0.0 );
#if NUM_DIR_LIGHTS > 0
sunM = tilesBehind( - directionalLights[ 0 ].direction, wallNormal, tileDx, tileDy );
if ( isMirrored ) sunM.x = - sunM.x;
#endif
float opened = isRoom > 0.0 ? shareWithin( onWall, opening, tilesPerPixel ) : 0.0;
float reveal = 0.0;
float paneShade = 1.0;
if ( opened > 0.0 ) {
  vec2 pane = onWall + isDeep * intoWall;
  reveal = isDeep * ( 1.0 - shareWithin( pane, opening, tilesPerPixel ) );
  tileAt.xy = clamp( pane, opening.xy + 0.006, opening.zw - 0.006 );
  // Light comes in from outside: least of it below the lintel and beside the walls.
  vec2 toEdge = min( tileAt.xy - opening.xy, opening.zw - tileAt.xy );
  paneShade = mix( 0.5, 1.0, smoothstep( 0.0, 0.07, opening.w - tileAt.y ) ) * mix( 0.8, 1.0, smoothstep( 0.0, 0.04, toEdge.x ) );
  paneShade = mix( 1.0, paneShade, isDeep );
  sunLost = 1.0 - shareWithin( tileAt.xy - ${revealM} * sunM, opening, tilesPerPixel + 0.01 );
}
${usual}
if ( opened > 0.0 ) {
  // The lintel's underside is the darkest.
  float soffit = smoothstep( -0.005, 0.005, onWall.y + isDeep * intoWall.y - opening.w );
  tile.rgb *= paneShade;
  tile = mix( tile, vec4( vec3( mix( 0.66, 0.4, soffit ) ), 1.0 ), reveal );
  tileMask = mix( tileMask, vec4( 0.5, 0.5, tileMask.z, 0.0 ), reveal );
  // Of a reveal's two sides, the sun lights only the one that faces it.
  sunLost = isDeep * opened * mix( sunLost, max( soffit, step( behindM.x * sunM.x, 0.0 ) ), reveal );
  if ( opened < 1.0 ) {
    tile = mix( textureGrad( tAtlas, vec3( onWall, tileAt.z ), readDx, readDy ), tile, opened );
    tileMask.a *= opened;
  }
}
float storeys = floor( tileWithin.y / ${balconyRows}.0 );
float storeyAt = floor( tileWithin.y ) - ${balconyRows}.0 * storeys;
// Doors without a balcony have a railing.
if ( cell == ${FacadeCell.NK_WIN2} && ( storeyAt == 0.0 || storeys == 0.0 ) && isNear > 0.0 && onWall.x > ${balconyDoor.u0} && onWall.x < ${balconyDoor.u1} && onWall.y < 0.36 ) {
  float bars = shareBetween( 0.4, 0.6, fract( 24.0 * onWall.x ), clamp( 24.0 * tilesPerPixel.x, 0.02, 1.0 ) );
  float rail = max( 0.7 * bars, shareBetween( 0.335, 0.355, onWall.y, clamp( tilesPerPixel.y, 0.01, 0.2 ) ) ) * ( 1.0 - smoothstep( 0.04, 0.12, tileWide ) );
  tile = mix( tile, vec4( 0.03, 0.033, 0.036, 0.0 ), rail );
  tileMask.a *= 1.0 - rail;
}`;

/**
 * Rooms by day, behind their panes: curtains in folds, blinds at different heights, or the dark.
 */
export const roomsByDay = /* glsl */ `
if ( opened > 0.0 && tileMask.a > 0.0 ) {
  float habit = tileChance( bay + 1.7 );
  vec2 size = opening.zw - opening.xy;
  vec2 inRoom = clamp( ( onWall + 1.5 * intoWall - opening.xy ) / size, 0.0, 1.0 );
  float fine = 1.0 - smoothstep( 0.02, 0.05, tilesPerPixel.x / size.x );
  float own = fract( 37.0 * habit );
  float folds = 0.5 + 0.5 * sin( 70.0 * inRoom.x + 5.0 * sin( 9.0 * inRoom.x + 40.0 * own ) );
  float cloth = 0.0;
  vec3 tone = own < 0.75 ? vec3( 0.36, 0.345, 0.315 ) : own < 0.88 ? vec3( 0.28, 0.21, 0.14 ) : vec3( 0.16, 0.21, 0.23 );
  if ( habit < 0.3 ) {
    // A blind, let down to a random height.
    float low = 0.25 + 2.2 * habit;
    cloth = smoothstep( 0.0, 0.012 + tilesPerPixel.y / size.y, inRoom.y - low );
    folds = 0.35 + 0.65 * step( 0.28, fract( 22.0 * inRoom.y ) );
    fine *= 1.0 - smoothstep( 0.012, 0.03, tilesPerPixel.y / size.y );
  } else if ( habit < 0.72 ) {
    // One curtain on each side, caught up towards its foot.
    float open = 0.14 + 0.2 * own + 0.05 * smoothstep( 0.2, 0.6, inRoom.y );
    cloth = 1.0 - smoothstep( 0.0, 0.02 + tilesPerPixel.x / size.x, min( inRoom.x, 1.0 - inRoom.x ) - open );
  } else if ( habit < 0.86 ) {
    // Thin cloth in front of all of the room.
    cloth = 0.45;
  }
  vec3 room = vec3( 0.028, 0.03, 0.034 ) * ( 0.6 + 0.9 * inRoom.y );
  // From afar, all that is behind panes is dark.
  cloth *= 1.0 - 0.65 * smoothstep( 0.05, 0.15, tileWide );
  room = mix( room, tone * mix( 0.72, 0.5 + 0.45 * folds, fine ), cloth );
  diffuseColor.rgb = mix( diffuseColor.rgb, paneShade * room, tileMask.a * isRoom );
} else if ( cell != ${FacadeCell.GLASS} ) {
  // Through the glass above doors and goods, one sees a dark ceiling.
  diffuseColor.rgb *= 1.0 - 0.7 * isNear * smoothstep( 0.8, 1.0, tileMask.a );
}
lean *= 1.0 - isNear * smoothstep( 0.2, 0.8, tileMask.a );`;

/** GLSL: lets panes mirror what stands across the street, houses up to their roofs with the sky above. */
export const mirrorFacades = /* glsl */ `
{
  vec3 facing = normalize( vPlaceNormal );
  vec3 way = inverseTransformDirection( reflect( - normalize( vViewPosition ), normal ), viewMatrix );
  vec3 seen = vPlace + way * ( 27.0 / max( dot( way, facing ), 0.05 ) );
  float highM = seen.y + placeOrigin.y - cameraPosition.y + 2.5;
  float alongM = dot( seen.xz, vec2( - facing.z, facing.x ) );
  float blurM = clamp( fwidth( highM ), 0.3, 6.0 );
  float house = floor( alongM / 9.0 );
  float roofM = 16.0 + 6.0 * tileChance( vec2( house, 3.1 ) );
  float isHouse = 1.0 - smoothstep( roofM - blurM, roofM + blurM, highM );
  vec2 window = abs( fract( vec2( alongM / 2.4, highM / 3.3 ) ) - 0.5 );
  float panes = ( 1.0 - smoothstep( 0.16, 0.24, window.x ) ) * ( 1.0 - smoothstep( 0.24, 0.32, window.y ) ) * ( 1.0 - smoothstep( 0.4, 1.5, blurM ) );
  vec3 stone = mix( vec3( 0.6, 0.52, 0.42 ), vec3( 0.26, 0.28, 0.3 ), tileChance( vec2( house, 5.7 ) ) ) * ( 1.0 - 0.6 * panes );
  stone = mix( vec3( 0.16 ), stone, smoothstep( - blurM, blurM, highM ) );
  #if NUM_DIR_LIGHTS > 0
  // Where the sun doesn't reach this side of the street, it lights the other one.
  stone *= mix( 0.7, 1.6, smoothstep( 0.0, 0.3, - dot( directionalLights[ 0 ].direction, wallNormal ) ) );
  #endif
  radiance = mix( radiance, dot( radiance, vec3( 0.2126, 0.7152, 0.0722 ) ) * stone, isHouse * tileMask.a * isNear );
  // Seen from the front, double glazing mirrors more than a single pane.
  float ahead = smoothstep( 0.15, 0.5, dot( wallNormal, normalize( vViewPosition ) ) );
  radiance *= mix( 1.0, mix( 1.0, 5.0, isHouse ) * paneShade, tileMask.a * isRoom * ahead );
}`;

/**
 * GLSL: keeps the sun's direct light off what lies in the shade of sills and reveals. It runs after the shadows of
 * other things, so that nothing is darkened twice. At night it changes nothing, as direct light then comes from lamps
 * below.
 */
export const shadeOfReliefs = /* glsl */ `
#if NUM_DIR_LIGHTS > 0
reflectedLight.directDiffuse *= 1.0 - 0.92 * sunLost * smoothstep( 0.7, 1.2, directionalLights[ 0 ].color.r );
#endif`;
