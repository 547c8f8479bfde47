import { DataArrayTexture, type IUniform } from "three";
import { declareSurfaceSmear } from "../../shaders/motionSmear";
import type { PatchedShader } from "../../shaders/shaderPatch";

export interface TileSource {
  /** Vertex attribute that says where a face's cell begins on its sheet, and number of cells in a row of that sheet. */
  attribute: "aCell" | "aTile";
  across: number;
  atlas: DataArrayTexture;
  mask: DataArrayTexture;
  /** How bright windows shine. */
  lit: IUniform<number>;
  /** Most tiles over which movement may blur a surface. */
  smearMax: number;
  /** Which cells may be mirrored, one bit each, so that a row of them looks less alike. */
  mirrored?: number;
  /** Returns GLSL around the lines `usual`, which read `tile` and `tileMask` at `tileAt`. */
  read?: (usual: string) => string;
}

const readTile = /* glsl */ `
vec4 tile = textureGrad( tAtlas, tileAt, readDx, readDy );
vec4 tileMask = textureGrad( tMask, tileAt, readDx, readDy );`;

const tileChunk = /* glsl */ `
varying vec2 vTile;
centroid varying vec2 vTileWithin;
flat varying vec2 vCell;
float tileFar;
// 0 up to 100 m from the camera, 1 from 450 m on, far beyond the houses that stand along the road.
float inDistance;
vec2 tilesPerPixel;
uniform sampler2DArray tAtlas;
uniform sampler2DArray tMask;
uniform float uLit;
// Random number from 0 to 1 for each window bay of each building.
float tileChance( vec2 tile ) {
  vec3 q = fract( tile.xyx * 0.1031 );
  q += dot( q, q.yzx + 33.33 );
  return fract( ( q.x + q.y ) * q.z );
}
// Takes most of the colour out of glass. Panes mirror the sky in its own colours: tinted as well, a glass front would
// be as blue as ink.
vec3 clearGlass( vec3 colour, float glass ) {
  return mix( colour, vec3( dot( colour, vec3( 0.2126, 0.7152, 0.0722 ) ) ), 0.8 * glass );
}
// Whether a window is lit, as the given share of them is. Where windows are as small as pixels, several are lit
// together: one by one they would flicker, and their mean would make a tower of glass a brown block.
float windowLit( vec2 bay, float share ) {
  vec2 level = log2( max( 1.8 * tilesPerPixel, 1.0 ) );
  vec2 near = exp2( floor( level ) );
  vec2 next = smoothstep( 0.6, 1.0, fract( level ) );
  vec4 chance = vec4( tileChance( floor( bay / near ) ), tileChance( floor( bay / ( near * vec2( 2.0, 1.0 ) ) ) ), tileChance( floor( bay / ( near * vec2( 1.0, 2.0 ) ) ) ), tileChance( floor( bay / ( 2.0 * near ) ) ) );
  vec4 lit = step( chance, vec4( share ) );
  return mix( mix( lit.x, lit.y, next.x ), mix( lit.z, lit.w, next.x ), next.y );
}
// Share of a pixel that lies between two places of its tile. Where tiles are as small as pixels, it is the mean over a
// tile.
float shareBetween( float from, float to, float at, float width ) {
  float share = clamp( ( min( to, at + 0.5 * width ) - max( from, at - 0.5 * width ) ) / width, 0.0, 1.0 );
  return mix( share, to - from, smoothstep( 0.4, 1.0, width ) );
}
// Makes each lit window of a distant tower a small, dim pane. Otherwise a tower whose glass fills whole bays would look
// like a heap of confetti.
float distantPane( vec2 at ) {
  vec2 width = clamp( tilesPerPixel, 0.02, 1.0 );
  return mix( 1.0, 0.85 * shareBetween( 0.2, 0.8, at.x, width.x ) * shareBetween( 0.3, 0.9, at.y, width.y ), inDistance );
}
// Light of the town in the air before distant walls: if these were as dark as the sky, their windows would seem to
// hover.
vec3 townHaze() {
  return vec3( 0.015, 0.015, 0.019 ) * ( inDistance * uLit );
}
// Light of a room through its window, 'at' a place from 0 to 1 across and up. A desk and shelves stand before the
// walls, a lamp hangs from the ceiling, and some rooms have a blind. Colours are stronger than they should look: our
// tone mapping takes colour from warm light.
vec3 windowLight( vec2 bay, vec2 at ) {
  float bulb = tileChance( bay + 3.3 );
  vec3 tone = bulb < 0.65 ? vec3( 1.0, 0.46, 0.07 ) : bulb < 0.88 ? vec3( 0.95, 0.58, 0.2 ) : vec3( 0.8, 0.6, 0.32 );
  // All windows are equally bright where they are as small as pixels: random brightness would speckle the wall.
  float strength = mix( 0.4 + 0.6 * tileChance( bay + 7.1 ), 0.7, tileFar );
  float habit = tileChance( bay + 2.9 );
  float room = 0.65 + 0.4 * at.y;
  room = mix( room, 1.9, step( abs( at.y - 0.88 ), 0.02 ) * step( abs( at.x - 0.5 ), 0.22 ) );
  float shelf = 0.48 + 0.3 * step( 0.25, fract( 9.0 * at.y ) ) * tileChance( bay + floor( vec2( 24.0 * at.x, 9.0 * at.y ) ) );
  room = mix( room, shelf, step( abs( at.x - 0.25 - 0.5 * habit ), 0.17 ) * step( at.y, 0.667 ) );
  room = mix( room, 0.34, step( at.y, 0.22 ) );
  float blind = 1.0 - 1.4 * max( 0.0, fract( 13.0 * habit ) - 0.5 );
  room = mix( room, 0.6 + 0.12 * step( 0.5, fract( 18.0 * at.y ) ), step( blind, at.y ) );
  return tone * ( strength * mix( room, 0.9, tileFar ) );
}`;

/**
 * Lays the surface of its cell over each face, in the building's colour where that is meant to show. Later shader code
 * may read `tile`, whose alpha is the share of that colour, `tileMask`, the numbers of the `cell` and of the window's
 * `bay`, and the place `tileAt` within the tile. `tileDx` and `tileDy` are how tiles grow from one pixel to the next;
 * `tileFar` comes to 1 where they are as small as pixels, and a wall has to glow as bright as its windows do together.
 */
export function layTiles(
  shader: PatchedShader,
  { attribute, across, atlas, mask, lit, smearMax, mirrored = 0, read = (usual) => usual }: TileSource,
): void {
  const { vertex, fragment, uniforms } = shader;
  declareSurfaceSmear(shader);
  Object.assign(uniforms, { tAtlas: { value: atlas }, tMask: { value: mask }, uLit: lit });
  // `centroid` keeps places within their face: beyond its edge there are the windows of another storey.
  vertex.declare(
    `attribute vec2 ${attribute};\nvarying vec2 vTile;\ncentroid varying vec2 vTileWithin;\nflat varying vec2 vCell;`,
  );
  vertex.after("#include <begin_vertex>", `vTile = vTileWithin = uv;\nvCell = ${attribute};`);
  fragment.declare(tileChunk);
  fragment.replace(
    "#include <color_fragment>",
    /* glsl */ `
vec2 tileDx = dFdx( vTile );
vec2 tileDy = dFdy( vTile );
vec2 readDx = tileDx;
vec2 readDy = tileDy;
vec2 tileSmear = smearUv( tileDx, tileDy );
smearGrads( tileSmear * min( 1.0, ${smearMax.toFixed(2)} / max( length( tileSmear ), 1e-6 ) ), readDx, readDy );
int cell = int( ${across}.0 * vCell.x + 0.5 ) + ${across} * int( ${across}.0 * vCell.y + 0.5 );
// Keeps the centroid varying within its pixel. Some drivers put it far outside where two triangles of a wall meet, and
// specks of other windows lay along the seam.
vec2 tilePixel = 0.5 * ( abs( tileDx ) + abs( tileDy ) );
vec2 tileWithin = clamp( vTileWithin, vTile - tilePixel, vTile + tilePixel );
vec3 tileAt = vec3( fract( tileWithin ), float( cell ) );
vec2 bay = floor( tileWithin ) + vCell * 97.0;
bool isMirrored = ( ${mirrored} >> cell & 1 ) == 1 && tileChance( bay + 4.4 ) < 0.5;
if ( isMirrored ) tileAt.x = 1.0 - tileAt.x;
tilesPerPixel = abs( tileDx ) + abs( tileDy );
${read(readTile)}
inDistance = smoothstep( 100.0, 450.0, length( vViewPosition ) );
tileFar = smoothstep( 0.25, 0.75, max( length( tileDx ), length( tileDy ) ) );
diffuseColor.rgb *= tile.rgb * mix( vec3( 1.0 ), vColor.rgb, tile.a );`,
  );
}

/** A texture for the sample of a material, which only has to compile. */
export const sampleLayer = (): DataArrayTexture =>
  Object.assign(new DataArrayTexture(new Uint8Array(4), 1, 1, 1), { needsUpdate: true });
