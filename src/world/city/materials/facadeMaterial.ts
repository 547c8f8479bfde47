import { MeshStandardMaterial } from "three";
import { currentQuality } from "../../quality/preset";
import { materialPatch, type PatchedShader } from "../../shaders/shaderPatch";
import { reliefNormalChunk } from "../../shaders/reliefNormal";
import { mirrorLamps, mirrorSky } from "../../shaders/skyMirror";
import { declarePhotoReads } from "../../terrain/surface/photoShader";
import type { FacadeAtlas } from "../atlas/facadeAtlasTexture";
import { FacadeCell, facadeCellsAcross } from "../atlas/facadeCells";
import { facadeDetailUniforms } from "../atlas/facadeDetail";
import { goodsFrom, goodsKinds } from "../atlas/shopGoods";
import { bitsOf, isOneOf } from "./cellBits";
import { deepWindowChunk, mirrorFacades, readDeep, roomsByDay, shadeOfReliefs } from "./deepWindows";
import { slabJointChunk } from "./slabJoints";
import { layTiles, sampleLayer } from "./tileShader";
import { wallWeather } from "./wallWeather";

export interface FacadeOptions {
  name: string;
  /** Roughness of all but glass. */
  roughness: number;
  metalness: number;
  envMapIntensity?: number;
  /** Roughness and metalness of glass. All materials of one name must have the same ones. */
  glassRough: number;
  glassMetal: number;
  /** Whether photos of plaster, brick and slate lie over what is close. */
  detail?: boolean;
  /** Whether windows and shops are lit at night. */
  licht?: boolean;
}

/** Material of houses, roofs and streets. Low graphics do without photos. */
export function facadeMaterial(
  atlas: FacadeAtlas,
  { name, detail = name === "fassade", licht = true, ...look }: FacadeOptions,
): MeshStandardMaterial {
  const { roughness, metalness, envMapIntensity = 1, glassRough, glassMetal } = look;
  const material = new MeshStandardMaterial({ name, vertexColors: true, roughness, metalness, envMapIntensity });
  return addFacades(material, {
    ...atlas,
    name,
    glassRough,
    glassMetal,
    licht,
    detail: detail && currentQuality().tier !== "low",
  });
}

type Facades = FacadeAtlas & Required<Pick<FacadeOptions, "name" | "glassRough" | "glassMetal" | "detail" | "licht">>;

const addFacades = materialPatch<Facades>("facades", {
  key: ({ name, detail, licht }) => `city-atlas-${name}-${Number(detail)}-${Number(licht)}`,
  edit(shader, { atlas, mask, lit, glassRough, glassMetal, detail, licht }) {
    const isDeep = detail && licht;
    const mirrored = bitsOf(FacadeCell.SHOP2, FacadeCell.NK_WIN2);
    layTiles(shader, {
      attribute: "aCell",
      across: facadeCellsAcross,
      atlas,
      mask,
      lit,
      smearMax: 0.15,
      mirrored,
      ...(isDeep && { read: readDeep }),
    });
    if (isDeep) shader.fragment.declare(deepWindowChunk);
    if (detail) layPhotos(shader);
    const { fragment } = shader;
    fragment.declare(reliefNormalChunk);
    fragment.declare(licht ? shopChunk : slabJointChunk);
    fragment.after(
      "#include <color_fragment>",
      licht
        ? `${isDeep ? goodsBehindGlass : "vec2 goodsPlace = tileAt.xy;\nfloat goodsX = tileAt.x;"}${windowsByDay(isDeep)}`
        : pavingTones,
    );
    // Drawn lighter than slate itself: real slates shine at all their edges, and without that light, roofs would look
    // black.
    fragment.after("#include <color_fragment>", `if ( cell == ${FacadeCell.SLATE} ) diffuseColor.rgb *= 2.6;`);
    fragment.after(
      "#include <normal_fragment_maps>",
      "normal = reliefNormal( normal, vec3( lean, 1.0 ), tileDx, tileDy );",
    );
    fragment.after(
      "#include <roughnessmap_fragment>",
      `roughnessFactor = mix( roughnessFactor, ${glassRough.toFixed(3)}, tileMask.a );`,
    );
    fragment.after(
      "#include <metalnessmap_fragment>",
      `metalnessFactor = mix( metalnessFactor, ${glassMetal.toFixed(3)}, tileMask.a );`,
    );
    fragment.after(
      "#include <lights_fragment_maps>",
      (isDeep ? mirrorFacades : "") + (licht ? mirrorHouses : "") + mirrorSky("tileMask.a") + mirrorLamps("tileMask.a"),
    );
    if (isDeep) fragment.after("#include <lights_fragment_end>", shadeOfReliefs);
    if (licht) fragment.after("#include <emissivemap_fragment>", nightLight);
  },
  samples: (apply) =>
    [true, false].map((isOn) =>
      apply(new MeshStandardMaterial({ vertexColors: true }), {
        atlas: sampleLayer(),
        mask: sampleLayer(),
        lit: { value: 1 },
        name: "sample",
        glassRough: 0.1,
        glassMetal: 0.3,
        detail: isOn,
        licht: isOn,
      }),
    ),
});

const photoChunk = /* glsl */ `
uniform sampler2D tKoDetail;
uniform vec3 uKoMean;
uniform float uKoDetail;
// Metres along a wall and up it, or x and z on level ground.
vec2 facadePlace( vec3 place, vec3 normal ) {
  return abs( normal.y ) > 0.6 ? place.xz : vec2( dot( place.xz, normalize( vec2( - normal.z, normal.x ) + 0.0001 ) ), place.y );
}`;

function layPhotos(shader: PatchedShader): void {
  const { tex, mean, on } = facadeDetailUniforms;
  declarePhotoReads(shader);
  Object.assign(shader.uniforms, { tKoDetail: tex, uKoMean: mean, uKoDetail: on });
  shader.fragment.declare(photoChunk);
  shader.fragment.after(
    "#include <color_fragment>",
    /* glsl */ `
startPhotos();
vec3 facingOut = normalize( vPlaceNormal );
float photoShare = tile.a * uKoDetail * ( 1.0 - smoothstep( 30.0, 90.0, length( vViewPosition ) ) );
if ( photoShare > 0.0 ) {
  // Channel of the photo: 0 is plaster, 1 brick, 2 slate. Each has its own size in metres and its own strength.
  int photo = cell == ${FacadeCell.SLATE} ? 2 : cell == ${FacadeCell.TILE} || cell == ${FacadeCell.BRICK} ? 1 : 0;
  float perM = 1.0 / vec3( 2.2, 1.5, 1.3 )[ photo ];
  vec2 at = placeUv( facadePlace( vPlace, facingOut ), facadePlace( placeOrigin, facingOut ), perM );
  vec4 read = readPlane( tKoDetail, at, facadePlace( photoDx, facingOut ), facadePlace( photoDy, facingOut ), facadePlace( photoMove, facingOut ), perM );
  diffuseColor.rgb *= mix( 1.0, clamp( read[ photo ] / uKoMean[ photo ], 0.55, 1.5 ), photoShare * vec3( 0.5, 0.45, 0.6 )[ photo ] );
}
// Rain has washed some parts of a wall and left its dirt on others. The photo of slates, laid far too large, has such
// patches.
float worn = textureLod( tKoDetail, facadePlace( vPlace, vPlaceNormal ) * vec2( 0.05, 0.018 ), 4.0 ).b / uKoMean.b;
diffuseColor.rgb *= mix( 1.0, worn, 0.75 * tile.a * uKoDetail );`,
  );
}

/** Windows of homes and offices, which have blinds and curtains. */
const homeCells = bitsOf(
  FacadeCell.ALT_WIN,
  FacadeCell.GZ_WIN,
  FacadeCell.GZ_WIN2,
  FacadeCell.NK_WIN,
  FacadeCell.OFFICE,
  FacadeCell.NK_WIN2,
  FacadeCell.ALT_WIN3,
  FacadeCell.GZ_WIN3,
);
const shopCells = bitsOf(FacadeCell.SHOP, FacadeCell.SHOP2, FacadeCell.GASTRO);

const shopChunk = /* glsl */ `
bool isShopCell( int cell ) { return ${isOneOf(shopCells)}; }`;

/** GLSL: moves what a shop sells behind its pane, so that whoever rides past looks around the frames. */
const goodsBehindGlass = /* glsl */ `
vec2 goodsPlace = tileAt.xy;
float goodsX = tileAt.x;
float goodsTop = cell == ${FacadeCell.SHOP2} ? 0.65 : 0.605;
if ( isShopCell( cell ) && tileWithin.y >= 0.0 && tileAt.y < goodsTop && tileFar < 1.0 ) {
  goodsPlace += 0.8 * behindM;
  goodsX = goodsPlace.x;
  // A view along the street goes past the side of the painted goods. They are repeated there as in a mirror, or their
  // last column of texels would smear over the whole window.
  goodsPlace.x = 0.9 - 0.8 * abs( 1.0 - mod( ( goodsPlace.x - 0.1 ) / 0.8, 2.0 ) );
  goodsPlace.y = clamp( goodsPlace.y, 0.07, goodsTop - 0.015 );
  // Leaves out the bar between two panes: it is painted among the goods, but stands in front of them.
  float toBar = goodsPlace.x - ( cell == ${FacadeCell.SHOP2} ? 0.66 : 0.5 );
  if ( abs( toBar ) < 0.025 ) goodsPlace.x += toBar < 0.0 ? -0.025 : 0.025;
}
`;

/**
 * GLSL: makes sure that no two windows look alike. Blinds hang at different heights, there are curtains behind some,
 * each pane mirrors another piece of the sky, and each shop sells something else.
 */
const windowsByDay = (isDeep: boolean) => /* glsl */ `
vec2 lean = tileMask.xy * 2.0 - 1.0;
if ( isMirrored ) lean.x = - lean.x;
diffuseColor.rgb = clearGlass( diffuseColor.rgb, tileMask.a );
${isDeep ? roomsByDay : ""}
// Seen along a street, windows are narrower than a pixel long before they are lower than one. 'aslant' then darkens
// them, or dark panes and pale frames would blend into the colour of the wall.
float storeyFar = smoothstep( 0.25, 0.75, min( length( tileDx ), length( tileDy ) ) );
${isDeep ? "" : "float tileWide = max( length( tileDx ), length( tileDy ) );"}
float aslant = smoothstep( 0.1, 0.4, tileWide ) * ( 1.0 - storeyFar );
float cellGlass = textureLod( tMask, vec3( 0.5, 0.5, tileAt.z ), 7.0 ).a;
if ${isOneOf(homeCells)} {
  // Seen at such a flat angle, textures are blurred upwards as well, and storeys would run into each other: panes
  // become a band in each storey.
  float storey = shareBetween( 0.24, 0.82, tileAt.y, clamp( tilesPerPixel.y, 0.02, 1.0 ) ) / 0.58;
  tileMask.a = mix( tileMask.a, min( 1.0, cellGlass * storey ), smoothstep( 0.2, 0.5, tileWide ) * ( 1.0 - storeyFar ) );
  diffuseColor.rgb *= 1.0 - 0.7 * aslant * min( 1.0, 2.0 * tileMask.a );
  float habit = tileChance( bay + 1.7 );
  float glass = tileMask.a * ( 1.0 - tileFar )${isDeep ? " * ( 1.0 - isRoom )" : ""};
  float blind = glass * step( habit, 0.3 ) * smoothstep( 0.0, 0.03, tileMask.z - 0.3 - 2.2 * habit );
  // One curtain on each side of the window.
  float curtain = glass * step( 0.72, habit ) * step( 0.08, abs( tileAt.x - 0.5 ) ) * ( 0.15 + 0.35 * fract( 9.0 * habit ) );
  diffuseColor.rgb = mix( diffuseColor.rgb, vec3( 0.34, 0.325, 0.295 ), max( blind, curtain ) );
  tileMask.a *= 1.0 - 0.9 * blind;
}
${isDeep ? wallWeather : ""}
lean += tileMask.a * 0.05 * ( vec2( tileChance( bay + 5.9 ), tileChance( bay + 8.3 ) ) - 0.5 );
float litGlass = tileMask.a;
bool isShop = isShopCell( cell );
vec3 shopLight = vec3( 1.0, 0.54, 0.17 );
if ( isShop ) {
  // All windows of a shop lie in one row of tiles, whose number says what is for sale.
  float row = floor( tileWithin.y );
  float kind = mod( row, 8.0 ) - 1.0;
  float behind = ( 1.0 - tile.a ) * smoothstep( 0.06, 0.13, tileMask.a ) * ( 1.0 - smoothstep( 0.4, 0.6, tileMask.a ) );
  vec3 inside = textureGrad( tAtlas, vec3( goodsPlace, tileAt.z ), readDx, readDy ).rgb;
  if ( kind >= 0.0 && ( cell != ${FacadeCell.SHOP2} || tileAt.x < 0.66 ) ) {
    // A window shows four stands of goods, or two tables with guests, which have to fit between its frames. All guests
    // in a window face the same way: back to back, two would merge into one.
    bool hasGuests = kind > 3.5;
    float stands = hasGuests ? 2.38 : 4.0;
    float along = stands * ( goodsX - ( hasGuests ? 0.08 : 0.0 ) );
    float stand = floor( along );
    float across = fract( along );
    if ( tileChance( bay + ( hasGuests ? 0.0 : stand ) + 3.7 ) < 0.5 ) across = 1.0 - across;
    vec2 at = vec2( ( kind + mix( 0.02, 0.98, across ) ) / ${goodsKinds}.0, mix( ${(goodsFrom + 0.006).toFixed(3)}, 0.994, clamp( ( goodsPlace.y - 0.07 ) / 0.56, 0.0, 1.0 ) ) );
    vec2 perGoods = vec2( stands / ${goodsKinds}.0, 0.8 );
    inside = textureGrad( tAtlas, vec3( at, ${FacadeCell.PLAIN}.0 ), perGoods * readDx, perGoods * readDy ).rgb * ( 0.85 + 0.3 * tileChance( bay + stand + 9.2 ) );
    // Whatever is that blue in the picture is a guest's shirt, and gets a random colour.
    vec2 guest = bay + 7.0 * stand;
    if ( hasGuests && inside.b > 2.0 * inside.r ) inside = 0.03 + 0.25 * vec3( tileChance( guest + 1.3 ), tileChance( guest + 2.6 ), tileChance( guest + 4.9 ) );
  }
  vec3 tone = mix( vec3( 1.08, 0.96, 0.82 ), vec3( 0.9, 0.98, 1.04 ), tileChance( vec2( row, 1.1 ) ) ) * ( 0.8 + 0.3 * tileChance( vec2( row, 2.2 ) ) );
  // Bakers' light is golden, chemists' cold; bars like it coloured.
  float taste = tileChance( vec2( row, 3.3 ) );
  if ( kind == 1.0 ) shopLight = vec3( 0.9, 0.66, 0.4 );
  else if ( kind == 2.0 ) shopLight = vec3( 0.62, 0.74, 0.36 );
  else if ( kind == 3.0 && cell != ${FacadeCell.GASTRO} ) shopLight = taste < 0.6 ? vec3( 0.55, 0.72, 0.78 ) : vec3( 0.9, 0.62, 0.34 );
  else if ( kind == 4.0 ) shopLight = taste < 0.25 ? vec3( 0.95, 0.36, 0.16 ) : taste < 0.45 ? vec3( 0.5, 0.7, 0.24 ) : vec3( 1.0, 0.48, 0.13 );
  // Pubs are panelled and dim; others have painted their walls.
  if ( cell == ${FacadeCell.GASTRO} && kind >= 0.0 ) tone *= taste < 0.4 || kind < 4.0 ? vec3( 0.82, 0.66, 0.5 ) : taste < 0.7 ? vec3( 0.66, 0.82, 0.72 ) : vec3( 1.0, 0.94, 0.96 );
  tile.rgb = mix( tile.rgb, inside * tone, behind );
  // By day, rooms are darker than the street, and their panes mirror it.
  diffuseColor.rgb = mix( diffuseColor.rgb, tile.rgb * 0.7, behind );
  tileMask.a = mix( tileMask.a, 0.8, behind );
}`;

/**
 * GLSL: slabs and whole patches differ in tone, so that the paving looks laid. Seen along the ground, a slab is soon
 * only a few pixels high. Its tone fades out there, as it would look like a brush stroke, and only those joints are
 * left that lead away from the rider.
 */
const pavingTones = /* glsl */ `
vec2 lean = tileMask.xy * 2.0 - 1.0;
if ( cell == ${FacadeCell.SLABS} || cell == ${FacadeCell.COBBLE} ) {
  float tilesHigh = max( length( tileDx ), length( tileDy ) );
  float patchTone = 0.1 * ( tileChance( bay + 5.1 ) - 0.5 ) * ( 1.0 - smoothstep( 0.08, 0.25, tilesHigh ) );
  if ( cell == ${FacadeCell.SLABS} ) {
    patchTone += 0.14 * ( tileChance( floor( 4.0 * tileWithin ) + 13.7 ) - 0.5 ) * ( 1.0 - smoothstep( 0.025, 0.08, tilesHigh ) );
    patchTone -= slabJoint( 4.0 * tileWithin, 4.0 * tilesPerPixel );
  }
  diffuseColor.rgb *= 1.0 + patchTone;
}`;

/**
 * GLSL: darkens panes that are seen from the side. They mirror the street's other houses and their own deep frames, no
 * sky: as bright as the sky, windows would be lost in their walls.
 */
const mirrorHouses = /* glsl */ `
if ${isOneOf(homeCells)}
  radiance *= mix( 1.0, 0.12, tileMask.a * ( 1.0 - smoothstep( 0.1, 0.5, dot( normalize( vNormal ), normalize( vViewPosition ) ) ) ) );
`;

/** GLSL: light of windows, signs and shops at night. Each tile is a window bay, lit or dark. */
const nightLight = /* glsl */ `
float lampGlass = mix( litGlass * ( 1.0 + aslant ), cellGlass, storeyFar );
// Far walls with small windows glow evenly.
float isLit = mix( windowLit( bay, 0.3 ), 0.3, storeyFar * ( 1.0 - smoothstep( 0.3, 0.6, lampGlass ) ) );
isLit *= mix( 1.0, distantPane( tileAt.xy ), smoothstep( 0.3, 0.6, cellGlass ) );
totalEmissiveRadiance += townHaze() + windowLight( bay, vec2( tileAt.x, tileMask.z ) ) * ( lampGlass * isLit * 0.62 * uLit );
// Lamps and lit signs: the number of their tile holds their brightness, as 'shining' has set it.
if ( cell == ${FacadeCell.PLAIN} ) totalEmissiveRadiance += diffuseColor.rgb * ( 0.125 * max( floor( tileWithin.x ) - 1.0, 0.0 ) * uLit );
if ( isShop )
  totalEmissiveRadiance += tile.rgb * shopLight * ( ( 1.0 - tile.a ) * smoothstep( 0.02, 0.15, lampGlass ) * 0.9 * uLit );`;
