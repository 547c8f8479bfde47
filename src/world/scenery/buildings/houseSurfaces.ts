import { MeshStandardMaterial, Texture } from "three";
import { materialPatch } from "../../shaders/shaderPatch";

/** What walls and roofs are made of, with the number that stands for it in the vertex attribute `aSurface`. */
export const houseSurfaces = {
  plaster: 0,
  boards: 1,
  weatherboards: 2,
  stones: 3,
  bricks: 4,
  tiles: 5,
  slates: 6,
  iron: 7,
  ridge: 8,
} as const;
export type HouseSurface = keyof typeof houseSurfaces;

/** Dust takes the glow from red clay. */
const dusty = "mix( colour, vec3( 0.16, 0.13, 0.105 ), 0.42 )";

const declarations = /* glsl */ `
varying vec2 vSpot;
varying float vSurface;
uniform sampler2D uGrain;
vec2 surfaceTilt = vec2( 0.0 );

// The share of a pixel that lies in joints: far away it is the same everywhere, so that nothing flickers.
float joints( float at, float everyM, float wideM, float pixelM ) {
  vec2 ends = at + pixelM * vec2( -0.5, 0.5 );
  vec2 sums = floor( ends / everyM ) * wideM + min( mod( ends, everyM ), wideM );
  return ( sums.y - sums.x ) / pixelM;
}
float ownTone( vec2 piece ) {
  vec3 p = fract( piece.xyx * vec3( 0.1031, 0.103, 0.0973 ) );
  p += dot( p, p.yzx + 33.33 );
  return fract( ( p.x + p.y ) * p.z ) - 0.5;
}
// 1 where pieces of this size are seen one by one.
float seen( vec2 pixelM, vec2 sizeM ) {
  vec2 share = pixelM / sizeM;
  return 1.0 - smoothstep( 0.2, 0.7, max( share.x, share.y ) );
}
// Noise from -0.5 to 0.5, drawn out along boards, or down a wall as rain runs.
float drawnOut( vec2 perM, vec2 shift, vec2 dx, vec2 dy ) {
  return textureGrad( uGrain, vSpot * perM + shift, dx * perM, dy * perM ).r - 0.5;
}
vec3 masonry( vec3 colour, vec2 sizeM, float jointM, float mortar, float spread, vec4 fine, vec2 pixelM ) {
  float course = floor( vSpot.y / sizeM.y );
  float along = vSpot.x + sizeM.x * ( 0.5 * mod( course, 2.0 ) + 0.3 * ownTone( vec2( course, 7.0 ) ) );
  vec2 stone = vec2( along, vSpot.y ) / sizeM;
  float near = seen( pixelM, sizeM );
  vec2 joint = vec2( joints( along, sizeM.x, jointM, pixelM.x ), joints( vSpot.y, sizeM.y, jointM, pixelM.y ) );
  vec2 edge = 2.0 * fract( stone - 0.5 * jointM / sizeM ) - 1.0;
  surfaceTilt = near * ( 0.5 * edge * edge * edge * edge * edge + 0.8 * fine.rb );
  float tone = 1.0 + spread * near * ownTone( floor( stone ) ) + 0.6 * fine.r + 0.4 * fine.b;
  return mix( colour * tone, mix( colour, vec3( dot( colour, vec3( 0.33 ) ) ), 0.5 ) * mortar, joint.x + joint.y - joint.x * joint.y );
}
vec3 painted( vec3 colour, float at, vec2 grainPerM, float everyM, float pixelM, float wide, vec2 dx, vec2 dy ) {
  float board = floor( at / everyM );
  float own = ownTone( vec2( board, 3.0 ) );
  float grain = drawnOut( grainPerM, vec2( 0.0, own ), dx, dy );
  float near = 1.0 - smoothstep( 0.2, 0.7, pixelM / everyM );
  // Where the paint has gone, wood is grey.
  colour = mix( colour, vec3( dot( colour, vec3( 0.5, 0.4, 0.1 ) ) ) * vec3( 1.15, 1.08, 1.0 ), 0.55 * smoothstep( 0.08, 0.3, grain + wide ) );
  return colour * ( 1.0 + 0.22 * near * own + 0.9 * grain ) * ( 1.0 - 0.62 * joints( at, everyM, 0.016, pixelM ) );
}
vec3 houseSurface( vec3 colour ) {
  int surface = int( vSurface + 0.5 );
  vec2 dx = dFdx( vSpot );
  vec2 dy = dFdy( vSpot );
  vec2 pixelM = max( abs( dx ) + abs( dy ), 1e-4 );
  vec4 fine = texture2D( uGrain, vSpot * 1.4 ) - 0.5;
  vec4 wide = texture2D( uGrain, vSpot * 0.13 + 0.37 ) - 0.5;
  float run = drawnOut( vec2( 0.45, 0.04 ), vec2( 0.0 ), dx, dy );
  if ( surface == 0 ) {
    colour *= 1.0 + 0.5 * fine.b + 0.2 * fine.r + 0.1 * wide.a;
    surfaceTilt = 0.7 * fine.rb;
  } else if ( surface == 1 ) {
    colour = painted( colour, vSpot.x, vec2( 2.3, 0.12 ), 0.16, pixelM.x, wide.r, dx, dy );
  } else if ( surface == 2 ) {
    colour = painted( colour, vSpot.y, vec2( 0.12, 2.3 ), 0.17, pixelM.y, wide.r, dx, dy );
    // Each board overlaps the one below, and shades it.
    colour *= 1.0 - 0.3 * joints( vSpot.y + 0.035, 0.17, 0.035, pixelM.y );
  } else if ( surface == 3 ) {
    colour = masonry( colour, vec2( 0.46, 0.25 ), 0.022, 1.1, 0.45, fine, pixelM );
  } else if ( surface == 4 ) {
    colour = masonry( colour, vec2( 0.25, 0.083 ), 0.012, 1.5, 0.4, fine, pixelM );
  } else if ( surface == 5 ) {
    vec2 sizeM = vec2( 0.25, 0.36 );
    vec2 tile = vSpot / sizeM;
    float near = seen( pixelM, sizeM );
    float turn = 6.2832 * tile.x;
    colour = ${dusty};
    float round = 1.0 - smoothstep( 0.15, 0.5, pixelM.x / sizeM.x );
    surfaceTilt = vec2( 0.36 * round * sin( turn ), 0.12 );
    colour *= ( 1.0 + 0.36 * near * ownTone( floor( tile ) ) + 0.5 * fine.r ) * ( 1.0 + 0.16 * round * cos( turn ) );
    // The edge of each row catches the light, and its shadow lies on the row below.
    colour *= 1.0 + 0.25 * joints( vSpot.y, 0.36, 0.04, pixelM.y ) - 0.55 * joints( vSpot.y + 0.055, 0.36, 0.055, pixelM.y );
  } else if ( surface == 6 ) {
    vec2 sizeM = vec2( 0.24, 0.2 );
    vec2 slate = vSpot / sizeM;
    slate.x += 0.5 * mod( floor( slate.y ), 2.0 );
    float near = seen( pixelM, sizeM );
    colour *= ( 1.0 + 0.42 * near * ownTone( floor( slate ) ) + 0.5 * fine.r ) * ( 1.0 - 0.4 * joints( slate.x * sizeM.x, sizeM.x, 0.014, pixelM.x ) );
    colour *= 1.0 - 0.5 * joints( vSpot.y + 0.03, 0.2, 0.03, pixelM.y );
  } else if ( surface == 7 ) {
    float turn = 41.888 * vSpot.x;
    float round = 1.0 - smoothstep( 0.15, 0.5, pixelM.x / 0.15 );
    surfaceTilt = vec2( 0.45 * round * sin( turn ), 0.0 );
    colour *= ( 1.0 + 0.14 * round * cos( turn ) ) * ( 1.0 - 0.4 * joints( vSpot.y, 1.9, 0.03, pixelM.y ) );
    colour = mix( colour, vec3( 0.26, 0.11, 0.05 ), 0.5 * smoothstep( 0.02, 0.25, run + 0.5 * wide.r ) );
  } else {
    colour *= ( 1.0 + 0.5 * fine.r ) * ( 1.0 - 0.45 * joints( vSpot.x, 0.38, 0.035, pixelM.x ) );
  }
  if ( surface < 5 ) {
    // Rain runs down, and splashes up from the ground.
    float dirt = 0.3 * smoothstep( 0.03, 0.22, run ) + 0.45 * ( 1.0 - smoothstep( 0.3, 1.4, vSpot.y + 2.5 * wide.r ) );
    return colour * mix( vec3( 1.0 ), vec3( 0.56, 0.53, 0.45 ), dirt );
  }
  // Moss and lichen grow on all roofs but those of iron.
  return mix( colour, vec3( 0.13, 0.13, 0.09 ), surface == 7 ? 0.0 : 0.45 * smoothstep( 0.04, 0.3, wide.r + 0.6 * fine.a + 0.5 * run ) );
}`;

const tiltStep = /* glsl */ `
{
  vec3 a = cross( normal, - dFdx( vViewPosition ) );
  vec3 b = cross( - dFdy( vViewPosition ), normal );
  vec2 dx = dFdx( vSpot );
  vec2 dy = dFdy( vSpot );
  vec3 along = b * dx.x + a * dy.x;
  vec3 up = b * dx.y + a * dy.y;
  float longest = max( dot( along, along ), dot( up, up ) );
  if ( longest > 0.0 ) normal = normalize( normal + ( along * surfaceTilt.x + up * surfaceTilt.y ) * inversesqrt( longest ) );
}`;

/**
 * Draws the material of walls and roofs, such as boards or tiles, in its real size and with the weather's traces.
 * `grain`: four layers of noise.
 */
export const addHouseSurfaces = materialPatch<{ grain: Texture }>("house surfaces", {
  key: "-house",
  edit({ vertex, fragment, uniforms }, { grain }) {
    uniforms.uGrain = { value: grain };
    vertex.declare("attribute float aSurface;\nvarying vec2 vSpot;\nvarying float vSurface;");
    vertex.after("#include <uv_vertex>", "vSpot = uv;\nvSurface = aSurface;");
    fragment.declare(declarations);
    fragment.after("#include <color_fragment>", "diffuseColor.rgb = houseSurface( diffuseColor.rgb );");
    fragment.after("#include <normal_fragment_maps>", tiltStep);
  },
  samples: (apply) => [apply(new MeshStandardMaterial({ vertexColors: true }), { grain: new Texture() })],
});

/**
 * For slow machines: scales a texture so that it looks like each surface. Pictures of tiles are dark, so the colours
 * below them are made brighter.
 */
export const fitHouseTexture = materialPatch("house texture", {
  key: "-house-plain",
  edit({ vertex }) {
    vertex.declare(/* glsl */ `
attribute float aSurface;
const vec3 surfaceTextures[ 9 ] = vec3[ 9 ]( vec3( 3.0, 3.0, 1.0 ), vec3( 0.8, 9.0, 1.0 ), vec3( 9.0, 0.8, 1.0 ), vec3( 3.0, 3.0, 1.0 ), vec3( 3.0, 3.0, 1.0 ),
  vec3( 3.0, 5.8, 4.0 ), vec3( 2.9, 3.2, 4.0 ), vec3( 0.7, 9.0, 4.0 ), vec3( 4.6, 9.0, 4.0 ) );`);
    vertex.after(
      "#include <color_vertex>",
      /* glsl */ `
int surface = int( aSurface + 0.5 );
vec3 surfaceTexture = surfaceTextures[ surface ];
vMapUv = uv / surfaceTexture.xy;
vec3 colour = vColor.rgb;
if ( surface == ${houseSurfaces.tiles} ) colour = ${dusty};
vColor.rgb = colour * surfaceTexture.z;`,
    );
  },
  samples: (apply) => [apply(new MeshStandardMaterial({ vertexColors: true, map: new Texture() }))],
});
