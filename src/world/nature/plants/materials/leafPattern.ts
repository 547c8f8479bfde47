import { DoubleSide, type Material, MeshDepthMaterial, Texture } from "three";
import { materialPatch } from "../../../shaders/shaderPatch";
import { sunspots } from "../../../shaders/sunShadowChunk";
import { rowEndMark } from "../shapes/vines";
import { cutSoftly, declareSoftCut, softenEdges } from "./softEdges";
import { dullChunk, windSwayMaterial } from "./windSway";

interface LeafPattern {
  /** How deep gaps reach into the outline of closed crowns, up to 1; 0 is for rows, which stay closed. */
  edge: number;
  /** Picture of the leaves on a spray, for crowns of loose sprays: see `markSprays`. */
  sprays: Texture;
}

const sprayPlaceStep = /* glsl */ `
vSpray = vec3( 0.0 );
if ( aLeaf > 1.5 ) {
  float corner = mod( aLeaf - 1.5, 4.0 );
  vSpray = vec3( corner < 1.0 ? vec2( 0.5, 1.0 ) : corner < 3.0 ? vec2( corner < 2.0 ? 0.0 : 1.0, 0.0 ) : vec2( 0.5 ), aLeaf > 9.5 ? 4.0 : aLeaf > 5.5 ? 2.0 : aLeaf > 4.5 ? 3.0 : 1.0 );
}`;

/**
 * Finds the place of a vertex in the pattern of leaves. No two trees are alike, but all pieces of a hedge or a row of
 * vines share one pattern.
 */
const vertexStep = (isRow: boolean) => /* glsl */ `
vLeafAt = position;
#ifdef USE_INSTANCING
  ${
    isRow
      ? "vLeafAt = ( instanceMatrix * vec4( position, 1.0 ) ).xyz;"
      : `vLeafAt += 7.0 * sin( instanceMatrix[ 3 ].xzx * vec3( 0.71, 0.83, 0.37 ) );
  // Thickens distant trunks: thinner than a pixel, they would be gone, and their crowns would hover.
  if ( aLeaf < 0.1 ) transformed.xz += clamp( - 0.0008 * ( modelViewMatrix * instanceMatrix[ 3 ] ).z - 0.13, 0.0, 0.6 ) * normal.xz;`
  }
#endif`;

/**
 * `leafPatch` returns one random value for each patch, about as large as a leaf and with bent edges. `leafClumps`
 * returns round masses of leaves: 0 in the hollows between them and 1 on a crest.
 */
const patterns = /* glsl */ `
varying vec3 vLeafAt;
float leafPatch( vec3 at ) {
  vec3 cell = floor( at + 0.6 * sin( at.yzx * 2.3 ) );
  cell = fract( cell * 0.1031 );
  cell += dot( cell, cell.zyx + 31.32 );
  return fract( ( cell.x + cell.y ) * cell.z );
}
float leafClumps( vec3 at ) {
  // Turns the pattern, or its hollows would be upright and level lines.
  at = mat3( 0.36, 0.48, - 0.8, - 0.8, 0.6, 0.0, 0.48, 0.64, 0.6 ) * at;
  vec3 dome = abs( sin( at + 0.9 * sin( at.yzx * 1.37 ) ) );
  return ( dome.x + dome.y + dome.z ) / 3.0;
}`;

/**
 * Condition for light on single leaves: leaf trees where the sun has two shadow maps. Other machines are too slow for
 * it.
 */
const hasSoftShade = "defined( SOFT_SHADE ) && defined( HAS_SUN_MAPS ) && NUM_DIR_LIGHT_SHADOWS == 2";

/**
 * Draws sprays of leaves with the sky between them. The fewer pixels a spray has, the more of it the leaves fill, or
 * crowns would be sieves.
 */
const sprayStep = (isRow: boolean) => /* glsl */ `
// Reads a sharper mipmap than the size on the screen asks for: otherwise, leaves would flow together already beside the
// road.
vec4 spray = texture2D( uSprays, vSpray.xy, - 0.5 - 0.5 * uOneSample );
float sprayStep = max( length( dFdx( vSpray.xy ) ), length( dFdy( vSpray.xy ) ) ) + 0.0001;
bool isSpray = vSpray.z > 0.5 && vSpray.z < 2.5;
vec2 leaf = vSpray.z > 1.5 ? spray.ba : spray.rg;
float leafChange = fwidth( leaf.x );${
  isRow
    ? ""
    : /* glsl */ `
vec3 sprayFace = cross( dFdx( vViewPosition ), dFdy( vViewPosition ) );`
}
if ( isSpray ) {
  float blur = log2( sprayStep * 256.0 );
  float least = clamp( 0.55 - 0.075 * ( blur - 2.6 ), 0.2, 0.55 );${
    isRow
      ? ""
      : /* glsl */ `
  // Seen nearly from its edge, a spray would be a long streak in the sky: its leaves become thinner until they are
  // gone. Rows do without this, as there are other leaves behind.
  least = mix( 1.01, least, smoothstep( 0.2, 0.5, abs( dot( normalize( sprayFace ), normalize( vViewPosition ) ) ) ) );`
  }
  ${cutSoftly("leaf.x - least", "max( leafChange, 0.35 )")}
  // Where several leaves share a pixel, they would blend into one smooth colour, and the spray would be a flake of paper.
  float leafLight = clamp( 0.46 + ( 1.0 + 0.4 * clamp( blur - 1.0, 0.0, 3.0 ) ) * ( leaf.y - 0.46 ), -0.1, 1.2 );
  // Light comes yellow through thin, young leaves.
  diffuseColor.rgb *= mix( vec3( 0.47, 0.52, 0.58 ), vec3( 1.77, 1.67, 1.45 ), leafLight );
  // Both sides of a leaf are lit as the crown is.
  normal = normalize( vNormal );
  #if ${hasSoftShade}
    // Leaves of one twig face many ways: some catch the sun behind a clump, and some stay dark on its sunny side. Lit alike, each twig would be a light or a dark patch.
    normal = normalize( normal + ( 0.4 + 1.5 * ( leafLight - 0.46 ) ) * directionalLights[ 0 ].direction );
  #endif
}
if ( ! isSpray )`;

/** Height of a cushion of snow: 1 in the middle of a triangle, 0 along its edges. */
const snowDome = "27.0 * vSpray.y * ( vSpray.x - 0.5 * vSpray.y ) * ( 1.0 - vSpray.x - 0.5 * vSpray.y )";

/** Snow on a bough: a round, lumpy cushion in each triangle. */
const snowStep = /* glsl */ `
if ( vSpray.z > 3.5 ) {
  float dome = ${snowDome} + 0.9 * ( leafClumps( vLeafAt * 6.0 ) - 0.64 );
  ${cutSoftly("dome - 0.3", "fwidth( dome )")}
  diffuseColor.rgb *= mix( vec3( 0.66, 0.74, 0.86 ), vec3( 1.0 ), smoothstep( 0.3, 0.75, dome ) ) * ( gl_FrontFacing ? 1.0 : 0.6 );
  normal = normalize( vNormal );
}`;

/**
 * Lets the sun shine through green leaves, but hardly through rime. Against the sun, the rim of a crown glows. A little
 * light also reaches the leaves behind, or trees before a low sun would be black. Far crowns glow as near ones do, but
 * bare twigs don't. The lower the sun, the more of a crown lies before it: then only edges and single leaves are
 * bright, in the sun's warm colour. A high sun shines in from above.
 */
const throughStep = /* glsl */ `
#if NUM_DIR_LIGHTS > 0
if ( isSpray || vLeaf > 0.7 ) {
  vec3 sunwards = directionalLights[ 0 ].direction;
  float lowSun = saturate( 2.2 - 3.5 * dot( sunwards, viewMatrix[ 1 ].xyz ) );
  #if ${hasSoftShade}
    float caught = dot( isSpray ? normal : normalize( normal + 0.4 * sunwards ), sunwards );
    float lit = mix( 0.12 + 0.45 * saturate( 0.5 + caught ), 0.75 * pow2( saturate( 0.08 + caught ) ), lowSun );
  #else
    float lit = saturate( 0.5 + dot( normal, sunwards ) );
  #endif
  float against = 0.07 + saturate( 0.2 - 0.8 * dot( geometryViewDir, sunwards ) ) * lit;
  float rimed = smoothstep( 0.5, 0.75, diffuseColor.b / max( diffuseColor.g, 0.001 ) );
  vec3 through = mix( vec3( 0.6, 0.55, 0.16 ), vec3( 0.66, 0.43, 0.6 ), lowSun );
  totalEmissiveRadiance += diffuseColor.rgb * mix( through, vec3( 0.2, 0.21, 0.23 ), rimed ) * directionalLights[ 0 ].color * against;
}
#endif`;

/**
 * Dims the sun's light on leaves where no shadows fall, to the mean of a crown whose leaves shade each other. With
 * shadow maps, only sprays beyond them are dimmed: far crowns have that shade in their colours.
 */
const meanShadeStep = /* glsl */ `
#ifndef USE_SHADOWMAP
  reflectedLight.directDiffuse *= mix( 1.0, 0.78, vLeaf );
#elif defined( HAS_SUN_MAPS ) && NUM_DIR_LIGHT_SHADOWS == 2
  #ifdef SOFT_SHADE
    // Dims sprays: more of their leaves face the sun than those of a far crown.
    if ( isSpray ) reflectedLight.directDiffuse *= 0.72;
  #endif
  if ( isSpray ) reflectedLight.directDiffuse *= mix( 0.78, 1.0, sunMapWeight( vDirectionalShadowCoord[ 1 ], 0.07 ) );
#endif`;

/**
 * Draws clumps and leaves on closed crowns. They are never smaller than about three pixels, or far woods would flicker:
 * what is too small gives way to its mean.
 */
const crownStep = (edge: number) => /* glsl */ `
if ( vLeaf > 0.3 ) {
  float pixelM = max( vViewPosition.z * fwidth( vViewPosition.x / vViewPosition.z ), 0.0001 );
  // Bare and rimed twigs have a finer pattern than leaves, drawn out upwards.
  bool isHaze = vLeaf < 0.8;
  float octave = max( log2( pixelM * ( isHaze ? 2.0 : 3.0 ) ), -2.6 );
  float size = exp2( - floor( octave ) );
  if ( isHaze ) normal = normalize( vNormal );
  vec3 leafAt = vLeafAt * vec3( size, isHaze ? 0.4 * size : size, size );
  float leafGrain = mix( leafPatch( leafAt ), leafPatch( leafAt * 0.5 ), fract( octave ) );
  float large = mix( leafClumps( vLeafAt * 1.1 ), 0.64, smoothstep( 0.6, 1.4, pixelM ) );
  float small = mix( leafClumps( vLeafAt * 3.7 + 2.0 ), 0.64, smoothstep( 0.12, 0.35, pixelM ) );
  // Clumps are fainter near the rider, where full models have clumps of their own. Rows are smooth walls, and keep
  // theirs at any distance.
  float away = ${edge > 0 ? "smoothstep( 10.0, 45.0, vViewPosition.z )" : "1.0"};
  float crest = mix( 0.64, 0.62 * large + 0.38 * small, 0.35 + 0.65 * away );
  ${
    edge > 0
      ? /* glsl */ `
  // Where a crown turns away from the rider, one sees the sky between clumps and leaves.
  float far = smoothstep( 30.0, 90.0, vViewPosition.z );
  float gap = 2.6 * clamp( 0.78 - crest, 0.0, mix( 0.25, 0.36, far ) ) * smoothstep( 20.0, 45.0, vViewPosition.z ) + 0.55 * leafGrain;
  // Takes the upward lean out of normals: they look up more than the crown's outline does, most of all on slender
  // trees, and whole pieces of the top would be missing.
  vec3 outwards = normalize( normal - ( vLeaf < 0.95 ? 0.2 : 0.9 * dot( normal, viewMatrix[ 1 ].xyz ) ) * viewMatrix[ 1 ].xyz );
  float thick = dot( outwards, normalize( vViewPosition ) );
  float inside = thick - ${edge.toFixed(3)} * gap;
  // Between the largest clumps of an open crown, one sees the sky.
  if ( vLeaf < 0.95 ) inside = gl_FrontFacing ? min( inside, mix( 1.0, 1.6 * ( crest - 0.465 ) + 0.12 * leafGrain, far ) ) : - 1.0;
  float insideChange = fwidth( inside );
  // In winter there are fewer and fewer twigs towards the outline, and the sky is seen between them.
  if ( isHaze ) {
    float twigs = 2.5 * ( vLeaf - 0.4 ) * smoothstep( 0.0, 0.9, thick ) * mix( 4.2 * crest - 1.6, 0.3 + 0.75 * crest, uOneSample );
    inside = twigs - 0.5 + mix( 0.5, 1.0, uOneSample ) * ( leafGrain - 0.5 );
    insideChange = 1.0;
  }
  if ( vSpray.z < 0.5 ) ${cutSoftly("inside", "insideChange")}`
      : /* glsl */ `
  // Rows end in single leaves.
  float inside = ( vLeaf - ${rowEndMark} ) / ${(1 - rowEndMark).toFixed(3)} - 0.18 * leafGrain - 0.7 * max( 0.7 - crest, 0.0 );
  ${cutSoftly("inside", "fwidth( inside )")}`
  }
  // Each clump has a sunny and a shady side.
  vec3 across = dFdx( - vViewPosition );
  vec3 up = dFdy( - vViewPosition );
  vec3 alongX = cross( up, normal );
  float facing = dot( across, alongX );
  // Triangles that are seen from their edge stay smooth: clumps on them would flicker from pixel to pixel.
  normal = normalize( max( abs( facing ), 0.25 * length( across ) * length( up ) ) * normal - sign( facing ) * 1.2 * ( dFdx( crest ) * alongX + dFdy( crest ) * cross( normal, across ) ) );
  diffuseColor.rgb *= ( 0.3 + 1.08 * crest ) * ( 0.58 + 0.84 * leafGrain );
}`;

const addPattern = materialPatch<LeafPattern>("leaves on crowns", {
  key: ({ edge }) => `-crown${edge}`,
  edit(shader, { edge, sprays }) {
    const { vertex, fragment, uniforms } = shader;
    vertex.declare("varying vec3 vLeafAt;");
    vertex.after("#include <begin_vertex>", vertexStep(edge === 0));
    fragment.declare(patterns);
    declareSoftCut(shader);
    uniforms.uSprays = { value: sprays };
    vertex.declare("varying vec3 vSpray;");
    vertex.after("#include <begin_vertex>", sprayPlaceStep);
    fragment.declare("varying vec3 vSpray;\nuniform sampler2D uSprays;");
    fragment.after("#include <normal_fragment_maps>", snowStep + sprayStep(edge === 0));
    vertex.after("#include <begin_vertex>", "if ( aLeaf > 9.5 ) vLeaf = 0.0;");
    // Vines (`edge` 0) are dull already, by their own material.
    if (edge > 0) {
      fragment.after("#include <lights_physical_fragment>", `if ( vLeaf > 0.3 ) {\n${dullChunk}\n}`);
      fragment.after("#include <lights_fragment_end>", meanShadeStep);
    }
    // Only for leaf trees: vines have a glow of their own, and needles have none.
    if (edge > 0.5) {
      fragment.declare("#define SOFT_SHADE");
      fragment.after("#include <lights_fragment_end>", throughStep);
    }
    fragment.after("#include <normal_fragment_maps>", crownStep(edge));
  },
  // The first sample is also tried together with all other patches: leaf trees depend on those of the sun's shadows.
  samples: () =>
    [0.8, 0.5, 0].map((edge) =>
      leafPatterned(windSwayMaterial({ uTime: { value: 0 } }, 0.012, 1.3), { edge, sprays: new Texture() }),
    ),
});

/**
 * Where a point of the tree lies as the sun sees it, in metres. It stays on the tree, however the map follows the
 * rider.
 */
const dappleStep = /* glsl */ `
vDapple = vec2( 0.0 );
#ifdef USE_INSTANCING
  vDapple = ( mat3( modelViewMatrix ) * mat3( instanceMatrix ) * transformed ).xy;
#endif`;

/** Some sun finds a way through all layers of a crown: without these spots, its shadow would be one dark blot. */
const dappleHoles = /* glsl */ `
if ( uSunspots > 0.5 && vSpray.z > 0.5 && vSpray.z < 2.5 ) {
  vec2 spot = sin( vDapple * 5.7 + 1.4 * sin( vDapple.yx * 3.7 ) );
  vec2 rim = sin( vDapple * 15.0 + 2.0 * spot.yx );
  if ( spot.x * spot.y + 0.3 * rim.x * rim.y > 0.52 + 0.3 * sin( vDapple.x * 1.3 ) * sin( vDapple.y * 1.7 ) ) discard;
}`;

const addSprayShadow = materialPatch<Texture>("shadows of leaves", {
  key: "-spray-shadow",
  edit({ vertex, fragment, uniforms }, sprays) {
    uniforms.uSprays = { value: sprays };
    uniforms.uSunspots = sunspots;
    vertex.declare("attribute float aLeaf;\nvarying vec3 vSpray;\nvarying vec2 vDapple;");
    vertex.after("#include <begin_vertex>", sprayPlaceStep + dappleStep);
    fragment.declare(
      "varying vec3 vSpray;\nvarying vec2 vDapple;\nuniform sampler2D uSprays;\nuniform float uSunspots;",
    );
    fragment.after(
      "#include <clipping_planes_fragment>",
      /* glsl */ `
vec4 spray = texture2D( uSprays, vSpray.xy );
if ( vSpray.z > 0.5 && vSpray.z < 2.5 && ( vSpray.z > 1.5 ? spray.b : spray.r ) < 0.5 || vSpray.z > 3.5 && ${snowDome} < 0.3 ) discard;${dappleHoles}`,
    );
  },
  samples: (apply) => [apply(new MeshDepthMaterial(), new Texture())],
});

/** Material for shadow maps that lets light fall through crowns, onto the road and onto their own lower leaves. */
export const sprayShadowMaterial = (sprays: Texture): MeshDepthMaterial =>
  addSprayShadow(new MeshDepthMaterial({ side: DoubleSide, alphaTest: 0.5 }), sprays);

/** Draws clumps and leaves on the large triangles of crowns. Needs what `windSwayMaterial` declares. */
export function leafPatterned<M extends Material>(material: M, pattern: LeafPattern): M {
  softenEdges(material);
  return addPattern(material, pattern);
}
