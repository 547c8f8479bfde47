import { DataArrayTexture, DataTexture, DoubleSide, MeshStandardMaterial } from "three";
import { declareSurfaceSmear } from "../../shaders/motionSmear";
import { reliefNormalChunk } from "../../shaders/reliefNormal";
import { materialPatch } from "../../shaders/shaderPatch";
import { addFloodlight, greatChurchShare } from "./floodlight";
import { cellPx } from "./painting/paintCells";
import { pictureCells, type StoneCell, stoneCells } from "./stoneCells";
import { declareStonePhotos } from "./stonePhotos";

export interface StoneLook {
  /** Factor on the floodlight that falls on it at night: 0 for none, 2 for a town's great churches. */
  floodlight: number;
  /** How high the building is: floodlight fades towards its top. */
  floodlitM: number;
  /** How deep its joints look. */
  relief: number;
  /** How bright lamps behind its windows are at night, 0 to 1: beside floodlit walls they look faint. */
  lamps: number;
}

export interface StoneTextures {
  colours: DataArrayTexture;
  normals: DataArrayTexture;
}

const bitsOf = (cells: readonly StoneCell[]): number =>
  cells.reduce((bits, cell) => bits | (1 << (stoneCells[cell][0] + 4 * stoneCells[cell][1])), 0);
const isOneOf = (cells: readonly StoneCell[]): string => `( ( ${bitsOf(cells)} >> int( vStoneCell + 0.5 ) & 1 ) == 1 )`;
/** Pictures of many metres, whose own stones would be as large as cars. */
const greatCells: readonly StoneCell[] = ["LANCET2", "LANCET4", "BLIND", "PORTAL", "BELFRY"];
/** Mean tone of plain walls. */
const wallTone = 0.555;

const stoneChunk = /* glsl */ `
varying vec2 vStoneUv;
flat varying float vStoneCell;
uniform sampler2DArray uStoneColours;
uniform sampler2DArray uStoneNormals;
uniform float uStoneRelief;
uniform float uStoneLamps;
// Metres along a wall and up it, for courses of hewn stone in their true size.
vec2 alongWall( vec3 place, vec3 normal ) {
  return vec2( abs( normal.x ) > abs( normal.z ) ? place.z : place.x, place.y );
}`;

/**
 * Draws stone from its cells. Each cell is a layer of its own, so that it repeats by itself and no neighbour shows at
 * its edges, however far away.
 */
export const addStoneCells = materialPatch<StoneLook & StoneTextures>("stone cells", {
  key: "city-kirche-atlas-3",
  edit(shader, { colours, normals, floodlight, floodlitM, relief, lamps }) {
    const { vertex, fragment, uniforms } = shader;
    addFloodlight(shader, floodlight, floodlitM);
    declareSurfaceSmear(shader);
    Object.assign(uniforms, {
      uStoneColours: { value: colours },
      uStoneNormals: { value: normals },
      uStoneRelief: { value: relief },
      uStoneLamps: { value: lamps },
    });
    vertex.declare("attribute vec2 aTile;\nvarying vec2 vStoneUv;\nflat varying float vStoneCell;");
    vertex.after("#include <begin_vertex>", "vStoneUv = uv;\nvStoneCell = 4.0 * aTile.x + 16.0 * aTile.y;");
    fragment.declare(stoneChunk);
    fragment.declare(reliefNormalChunk);
    declareStonePhotos(shader);
    fragment.replace(
      "#include <color_fragment>",
      /* glsl */ `
vec2 stoneDx = dFdx( vStoneUv );
vec2 stoneDy = dFdy( vStoneUv );
vec2 readDx = stoneDx;
vec2 readDy = stoneDy;
smearGrads( smearUv( stoneDx, stoneDy ), readDx, readDy );
vec3 stoneAt = vec3( vStoneUv, vStoneCell );
if ( ${isOneOf(pictureCells)} ) {
  float halfTexel = clamp( 0.5 * max( abs( readDx.y ), abs( readDy.y ) ), ${(0.5 / cellPx).toFixed(6)}, 0.5 );
  stoneAt.y = floor( vStoneUv.y ) + clamp( fract( vStoneUv.y ), halfTexel, 1.0 - halfTexel );
}
vec4 stoneTexel = textureGrad( uStoneColours, stoneAt, readDx, readDy );
bool isRubble = uHasStonePhotos && vStoneCell > 16.5;
bool isRock = uHasStonePhotos && vStoneCell > 15.5 && ! isRubble;
startPhotos();
vec3 rockWeights = triWeights( normalize( vPlaceNormal ) );
vec3 photo = isRock ? vec3( rockPhoto( rockWeights ), 0.0, 0.0 ) : isRubble ? rubblePhoto( vStoneUv, readDx, readDy ) : vec3( 0.0 );
if ( isRock || isRubble ) stoneTexel.rgb = vec3( 0.68 * clamp( photo.x, 0.3, 1.8 ) );
vec2 courseUv = alongWall( vPlace, vPlaceNormal ) / 3.2;
vec2 courseDx = dFdx( courseUv );
vec2 courseDy = dFdy( courseUv );
smearGrads( smearUv( courseDx, courseDy ), courseDx, courseDy );
if ( ${isOneOf(greatCells)} ) {
  float hewn = textureGrad( uStoneColours, vec3( courseUv, 0.0 ), courseDx, courseDy ).r / ${wallTone};
  stoneTexel.rgb *= mix( 1.0, hewn, 0.6 * stoneTexel.a );
}
diffuseColor.rgb *= stoneTexel.rgb * mix( vec3( 1.0 ), vColor.rgb * patina(), stoneTexel.a );`,
    );
    fragment.after(
      "#include <normal_fragment_maps>",
      /* glsl */ `
vec4 stoneRelief = textureGrad( uStoneNormals, stoneAt, readDx, readDy );
normal = isRock ? rockPhotoNormal( normal, rockWeights )
  : reliefNormal( normal, vec3( uStoneRelief, uStoneRelief, 1.0 ) * ( isRubble ? vec3( - 2.2 * photo.yz, 1.0 ) : stoneRelief.xyz * 2.0 - 1.0 ), stoneDx, stoneDy );`,
    );
    fragment.after(
      "#include <emissivemap_fragment>",
      /* glsl */ `
float glass = 1.0 - stoneTexel.a;
// Panes mirror the sky, louvres and doors don't.
roughnessFactor = mix( roughnessFactor, 0.2, glass * stoneRelief.a * smoothstep( 0.9, 1.0, 2.0 * stoneRelief.z - 1.0 ) );
totalEmissiveRadiance += flood( diffuseColor.rgb, inverseTransformDirection( normal, viewMatrix ) ) * ( 1.0 - 0.75 * glass ) + lampsBehind( diffuseColor.rgb, stoneRelief.a ) * ( uStoneLamps * glass * glass );`,
    );
  },
  samples: () => [sampleStone()],
});

/** Returns stone with one texel for each picture, to try patches on that change stone further. */
export function sampleStone(): MeshStandardMaterial {
  const texel = () => Object.assign(new DataArrayTexture(new Uint8Array(4), 1, 1, 1), { needsUpdate: true });
  return addStoneCells(new MeshStandardMaterial({ vertexColors: true }), {
    colours: texel(),
    normals: texel(),
    floodlight: 1,
    floodlitM: 20,
    relief: 1,
    lamps: 1,
  });
}

export const addOpenwork = materialPatch("openwork", {
  key: "city-kirche-masswerk-3",
  edit(shader) {
    addFloodlight(shader, greatChurchShare);
    shader.fragment.after("#include <color_fragment>", "diffuseColor.rgb *= patina();");
    shader.fragment.after(
      "#include <emissivemap_fragment>",
      "totalEmissiveRadiance += flood( diffuseColor.rgb, inverseTransformDirection( normal, viewMatrix ) );",
    );
  },
  samples: (apply) => [
    apply(
      new MeshStandardMaterial({
        map: new DataTexture(new Uint8Array(4)),
        vertexColors: true,
        alphaTest: 0.5,
        side: DoubleSide,
      }),
    ),
  ],
});
