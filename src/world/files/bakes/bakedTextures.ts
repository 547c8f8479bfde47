import {
  DataArrayTexture, DataTexture, LinearFilter, LinearMipmapLinearFilter, NoColorSpace, RepeatWrapping, SRGBColorSpace, type Texture, type Wrapping,
} from "three";
import { normalsFromHeight } from "./normalMap";
import { finish, type StoneBake } from "./stones";

/** A texture that repeats along the road, for whoever asks to free it. */
export function makeDataTexture(bytes: Uint8Array, width: number, height: number, isSrgb: boolean, across: Wrapping = RepeatWrapping): DataTexture {
  const texture = new DataTexture(bytes, width, height);
  texture.wrapS = across;
  texture.wrapT = RepeatWrapping;
  texture.magFilter = LinearFilter;
  texture.minFilter = LinearMipmapLinearFilter;
  texture.generateMipmaps = true;
  texture.anisotropy = 16;
  texture.colorSpace = isSrgb ? SRGBColorSpace : NoColorSpace;
  texture.needsUpdate = true;
  return texture;
}

/** Square pictures, each a layer of its own: it repeats by itself, and no neighbour shows at its edges, however far away. */
export function makeLayerTexture(bytes: Uint8Array, px: number, isSrgb: boolean, anisotropy: number): DataArrayTexture {
  return Object.assign(new DataArrayTexture(bytes, px, px, bytes.length / (4 * px * px)), {
    wrapS: RepeatWrapping, wrapT: RepeatWrapping, magFilter: LinearFilter, minFilter: LinearMipmapLinearFilter,
    generateMipmaps: true, anisotropy, colorSpace: isSrgb ? SRGBColorSpace : NoColorSpace, needsUpdate: true,
  } satisfies Partial<Texture>);
}

/** Colours and normals. The normals are quick when `normalsFromHeight` was run before, with the same strength. */
export function stoneTextures({ size, color, height }: StoneBake, strength: number): [colours: DataTexture, normals: DataTexture] {
  return [makeDataTexture(color, size, size, true), makeDataTexture(finish(normalsFromHeight(height, size, strength)), size, size, false)];
}
