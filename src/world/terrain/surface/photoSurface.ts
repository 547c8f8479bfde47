import { type DataTexture, type IUniform, MeshStandardMaterial, type Vector4 } from "three";
import type { SurfaceKind } from "../../files/models/surfaceKinds";
import { materialPatch } from "../../shaders/shaderPatch";
import { declarePhotoReads } from "./photoShader";
import { photoTexture } from "./packPhotos";
import { PhotoTexturePacks } from "./photoTexturePacks";
import { texturePackFor } from "./texturePacks";

/** Surface kinds of the ground beside those of `surfaceKinds`, for vertices only: bare earth, and a floor of stones. */
export const [earthKind, pavingKind] = [10, 11] as const;

interface SurfaceOptions {
  packs: PhotoTexturePacks;
  /** Surface kind of the whole material; 0 takes it from the vertices. */
  kind: SurfaceKind;
  /** Whether bare earth and paving are among the vertices' kinds. */
  hasEarth?: boolean;
}

const declarations = /* glsl */ `
varying float vSurf;
uniform sampler2D tBuild;
uniform sampler2D tBuild2;
uniform vec4 mBuild;
uniform vec4 mBuild2;
uniform vec3 uTint7;
uniform vec3 uTint8;
const float surfaceSizes[ 8 ] = float[ 8 ]( 2.2, 1.5, 3.0, 1.8, 1.0, 2.7, 4.0, 2.0 );
const float surfaceStrengths[ 8 ] = float[ 8 ]( 0.8, 1.0, 0.9, 0.6, 1.0, 0.8, 1.1, 1.1 );
// Reads a photo of tiles in level rows, whichever way a house is turned. Directions are rounded, so that all parts of a
// sagging roof share one pattern.
vec4 readSlope( sampler2D tex, vec3 n, float sizeM ) {
  float perM = 1.0 / sizeM;
  float turn = floor( atan( n.z, n.x ) * 11.459 + 0.5 ) / 11.459;
  vec2 across = vec2( sin( turn ), -cos( turn ) );
  float fall = -1.0 / max( floor( length( n.xz ) * 20.0 + 0.5 ) / 20.0, 0.1 );
  vec2 place = vec2( dot( vPlace.xz, across ), vPlace.y * fall );
  vec2 origin = vec2( dot( placeOrigin.xz, across ), placeOrigin.y * fall );
  vec2 gx = vec2( dot( photoDx.xz, across ), photoDx.y * fall );
  vec2 gy = vec2( dot( photoDy.xz, across ), photoDy.y * fall );
  return readPlane( tex, placeUv( place, origin, perM ), gx, gy, vec2( dot( photoMove.xz, across ), photoMove.y * fall ), perM );
}`;

const photoStep = /* glsl */ `
startPhotos();
int surface = int( floor( vSurf + 0.5 ) ) - 1;
if ( surface >= 0 && surface < 8 ) {
  vec3 w = triWeights( vPlaceNormal );
  float sizeM = surfaceSizes[ surface ];
  bool isRoof = ( surface == 1 || surface == 2 ) && vPlaceNormal.y * vPlaceNormal.y < 0.98;
  vec4 read = isRoof ? readSlope( tBuild, vPlaceNormal, sizeM ) : surface < 4 ? readTri( tBuild, w, sizeM, 0.0 ) : readTri( tBuild2, w, sizeM, 0.0 );
  vec4 mean = surface < 4 ? mBuild : mBuild2;
  int channel = surface % 4;
  // Fine structure would flicker in the distance.
  vec3 texel = abs( photoDx ) + abs( photoDy );
  float strength = surfaceStrengths[ surface ] * ( 1.0 - 0.8 * smoothstep( 0.008, 0.06, texel.x + texel.y + texel.z ) );
  diffuseColor.rgb *= photoDetail( read[ channel ] / max( mean[ channel ], 0.001 ), strength );
  if ( surface == 6 ) {
    diffuseColor.rgb *= uTint7;
    // Red stones have broken faces, bleached and dusty where they look up: otherwise, they would be lumps of clay from
    // afar.
    vec3 face = normalize( cross( photoDx, photoDy ) + vec3( 0.0, 1e-9, 0.0 ) );
    float red = smoothstep( 0.5, 0.7, 1.0 - diffuseColor.b / max( diffuseColor.r, 0.001 ) );
    diffuseColor.rgb *= mix( vec3( 1.0 ), mix( vec3( 0.72 + 0.14 * sin( 5.0 * face.x + 3.0 * face.z ) ), vec3( 0.95, 1.12, 1.3 ), smoothstep( 0.35, 0.85, face.y ) ), red );
  }
  if ( surface == 7 ) diffuseColor.rgb *= uTint8;
}`;

const earthDeclarations = /* glsl */ `
uniform sampler2D tPhT;
uniform vec4 uPhT;`;

/** The land's own soil and small stones. At its edges, grass reaches over it in tufts. */
const earthStep = /* glsl */ `
if ( surface == ${earthKind - 1} ) {
  vec4 fine = readGround( tPhT, 1.7, 0.0 ) / uPhT;
  vec4 wide = readGround( tPhT, 4.3, 0.41 ) / uPhT;
  diffuseColor.rgb *= clamp( 1.0 + 1.9 * ( 0.6 * fine.b + 0.4 * wide.b - 1.0 ), 0.4, 1.9 );
  // Small stones lie on the earth, in their own grey.
  diffuseColor.rgb = mix( diffuseColor.rgb, vec3( 0.3, 0.28, 0.25 ), 0.7 * smoothstep( 1.25, 1.7, fine.g ) );
  float tufts = 0.5 * fine.a + 0.5 * wide.g - 1.0;
  diffuseColor.a = smoothstep( 0.25, 0.6, diffuseColor.a + 1.5 * tufts * ( 1.0 - diffuseColor.a ) );
}`;

/**
 * Stones like those of the region's walls, but twice as large: seen at a slant from the road, smaller ones would be a
 * bare sheet. Rows finer than a pixel fade, or they would flicker.
 */
const pavingStep = /* glsl */ `
if ( surface == ${pavingKind - 1} ) {
  float strength = 2.0 - 1.4 * smoothstep( 0.2, 0.5, length( photoDx ) + length( photoDy ) );
  diffuseColor.rgb *= photoDetail( readGround( tBuild2, 4.0, 0.0 ).a / mBuild2.a, strength );
}`;

const addSurfacePhotos = materialPatch<SurfaceOptions>("surface photos", {
  key: ({ kind, hasEarth }) => `-surf${kind}${hasEarth ? "-earth" : ""}`,
  edit(shader, { packs, kind, hasEarth }) {
    const { vertex, fragment } = shader;
    const { tBuild, tBuild2, mBuild, mBuild2, tint7, tint8 } = packs;
    Object.assign(shader.uniforms, { tBuild, tBuild2, mBuild, mBuild2, uTint7: tint7, uTint8: tint8 });
    declarePhotoReads(shader);
    if (kind === 0) vertex.declare("attribute float aSurf;");
    vertex.declare("varying float vSurf;");
    vertex.after("#include <uv_vertex>", `vSurf = ${kind === 0 ? "aSurf" : kind.toFixed(1)};`);
    fragment.declare(declarations);
    if (hasEarth) {
      Object.assign(shader.uniforms, { tPhT: packs.tTerrain, uPhT: packs.mTerrain });
      fragment.declare(earthDeclarations);
    }
    fragment.after("#include <color_fragment>", photoStep + (hasEarth ? earthStep + pavingStep : ""));
  },
  samples(apply) {
    const packs = new PhotoTexturePacks("low", false, texturePackFor("alpine"));
    return [
      ...([0, 8] as const).map((kind) => apply(new MeshStandardMaterial(), { packs, kind })),
      apply(new MeshStandardMaterial(), { packs, kind: 0, hasEarth: true }),
    ];
  },
});

/**
 * Lays the photo of a surface kind over a material's colour. With kind 0, each vertex has a kind of its own (`aSurf`).
 */
export function applyPhotoTextures(
  material: MeshStandardMaterial,
  packs: PhotoTexturePacks | undefined,
  kind: SurfaceKind = 0,
): void {
  if (packs?.on) addSurfacePhotos(material, { packs, kind });
}

/** Lays photos over the colours of what lies flat on the ground, bare earth and paving included. */
export function applyGroundPhotos(material: MeshStandardMaterial, packs: PhotoTexturePacks | undefined): void {
  if (packs?.on) addSurfacePhotos(material, { packs, kind: 0, hasEarth: true });
}

interface ChannelOptions {
  channel: 0 | 1 | 2 | 3;
  mean: IUniform<number>;
}

const addChannel = materialPatch<ChannelOptions>("photo channel", {
  key: ({ channel }) => `pk-${channel}`,
  edit({ fragment, uniforms }, { channel, mean }) {
    uniforms.uPackMean = mean;
    fragment.declare("uniform float uPackMean;");
    fragment.replace(
      "#include <map_fragment>",
      `diffuseColor.rgb *= clamp( texture2D( map, vMapUv )[ ${channel} ] / uPackMean, 0.3, 1.9 );`,
    );
  },
  samples: (apply) => [
    apply(new MeshStandardMaterial({ map: photoTexture(new Uint8Array(4), 1) }), { channel: 1, mean: { value: 1 } }),
  ],
});

/**
 * Makes one photo of a layer the map of a material, which `lay` may turn or shift. Call the result whenever photos have
 * arrived.
 */
export function usePackChannel(
  material: MeshStandardMaterial,
  layer: IUniform<DataTexture>,
  means: IUniform<Vector4>,
  channel: ChannelOptions["channel"],
  repeat: number,
  lay?: (photo: DataTexture) => void,
): () => void {
  const mean = { value: 1 };
  let shown: DataTexture | undefined;
  let copy: DataTexture | undefined;
  const refresh = () => {
    mean.value = means.value.getComponent(channel);
    if (layer.value === shown) return;
    shown = layer.value;
    copy?.dispose();
    copy = layer.value.clone();
    copy.repeat.set(repeat, repeat);
    lay?.(copy);
    copy.needsUpdate = true;
    material.map = copy;
  };
  refresh();
  material.addEventListener("dispose", () => copy?.dispose());
  addChannel(material, { channel, mean });
  return refresh;
}
