import { type CanvasTexture, ClampToEdgeWrapping, type DataTexture, LinearFilter } from "three";
import { makeDataTexture } from "../../files/bakes/bakedTextures";
import { normalsFromHeight } from "../../files/bakes/normalMap";
import { finish } from "../../files/bakes/stones";
import { bannerTexture } from "./banner";
import { blobImage, detailImage, gravelImage, heightFields, plasterImage, roofImage, stoneImage, woodImage } from "./worldImages";

/** What all worlds draw with, whatever their theme. The set owns its textures. */
export interface WorldTextureSet {
  /** Four layers of noise that have nothing to do with each other. */
  terrainDetail: DataTexture;
  terrainNormal: DataTexture;
  asphaltNormal: DataTexture;
  gravel: DataTexture;
  plaster: DataTexture;
  roof: DataTexture;
  wood: DataTexture;
  stone: DataTexture;
  stoneNormal: DataTexture;
  waterNormals: DataTexture;
  /** Over the start, and over the finish. */
  banner: CanvasTexture;
  /** A soft round shadow. */
  blob: DataTexture;
}

let set: WorldTextureSet | undefined;
let users = 0;

/** The set, made for its first user. Keep nothing of it after `releaseWorldTextures`. */
export function acquireWorldTextures(newCanvas = () => document.createElement("canvas")): WorldTextureSet {
  set ??= makeWorldTextures(newCanvas());
  users++;
  return set;
}

export function releaseWorldTextures(): void {
  users = Math.max(0, users - 1);
  if (users > 0 || !set) return;
  for (const texture of Object.values(set) as (DataTexture | CanvasTexture)[]) texture.dispose();
  set = undefined;
}

function makeWorldTextures(canvas: HTMLCanvasElement): WorldTextureSet {
  const texture = (bytes: Uint8Array, size: number, isSrgb: boolean) => {
    const made = makeDataTexture(bytes, size, size, isSrgb);
    made.anisotropy = 8;
    return made;
  };
  const normals = (height: Float32Array, size: number, strength: number) => texture(finish(normalsFromHeight(height, size, strength)), size, false);
  const stoneHeight = heightFields.stone(256);

  const blob = makeDataTexture(blobImage(64), 64, 64, false, ClampToEdgeWrapping);
  blob.wrapT = ClampToEdgeWrapping;
  blob.minFilter = LinearFilter;
  blob.generateMipmaps = false;
  blob.anisotropy = 1;

  return {
    terrainDetail: texture(detailImage(512), 512, false),
    terrainNormal: normals(heightFields.terrain(512), 512, 2.2),
    // Any stronger, and a road without photos looks like rubble.
    asphaltNormal: normals(heightFields.asphalt(512), 512, 1.4),
    gravel: texture(gravelImage(256), 256, true),
    plaster: texture(plasterImage(256), 256, true),
    roof: texture(roofImage(256), 256, true),
    wood: texture(woodImage(256), 256, true),
    stone: texture(stoneImage(256, stoneHeight), 256, true),
    stoneNormal: normals(stoneHeight, 256, 4),
    waterNormals: normals(heightFields.water(256), 256, 6),
    banner: bannerTexture(canvas),
    blob,
  };
}
