import { type CanvasTexture, ClampToEdgeWrapping, type DataTexture, LinearFilter } from "three";
import { makeDataTexture } from "../../files/bakes/bakedTextures";
import { bannerTexture } from "./banner";
import { worldImages } from "./worldImages";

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
  /** Banner over the start and the finish. */
  banner: CanvasTexture;
  /** A soft round shadow. */
  blob: DataTexture;
}

let set: WorldTextureSet | undefined;
let users = 0;

/**
 * The set, made for its first user: run the steps of `worldImages` before, or this takes a while. Keep nothing of it
 * after `releaseWorldTextures`.
 */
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
  const { picture } = worldImages;
  const texture = (bytes: Uint8Array, isSrgb = false) => {
    const size = Math.sqrt(bytes.length / 4);
    const made = makeDataTexture(bytes, size, size, isSrgb);
    made.anisotropy = 8;
    return made;
  };

  const blob = makeDataTexture(picture.blob, 64, 64, false, ClampToEdgeWrapping);
  blob.wrapT = ClampToEdgeWrapping;
  blob.minFilter = LinearFilter;
  blob.generateMipmaps = false;
  blob.anisotropy = 1;

  return {
    terrainDetail: texture(picture.terrainDetail),
    terrainNormal: texture(picture.terrainNormal),
    asphaltNormal: texture(picture.asphaltNormal),
    gravel: texture(picture.gravel, true),
    plaster: texture(picture.plaster, true),
    roof: texture(picture.roof, true),
    wood: texture(picture.wood, true),
    stone: texture(picture.stone, true),
    stoneNormal: texture(picture.stoneNormal),
    waterNormals: texture(picture.waterNormals),
    banner: bannerTexture(canvas),
    blob,
  };
}
