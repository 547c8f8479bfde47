import {
  DataArrayTexture,
  DataTexture,
  LinearFilter,
  LinearMipmapLinearFilter,
  NoColorSpace,
  RepeatWrapping,
  SRGBColorSpace,
  type Texture,
  type Wrapping,
} from "three";
import type { StonePicture } from "./stones";

/** Makes a texture that repeats along the road. The caller has to free it. */
export function makeDataTexture(
  bytes: Uint8Array,
  width: number,
  height: number,
  isSrgb: boolean,
  across: Wrapping = RepeatWrapping,
): DataTexture {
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

/**
 * Makes a texture of square pictures, each in a layer of its own: it repeats by itself, and no neighbour shows at its
 * edges, however far away.
 */
export function makeLayerTexture(bytes: Uint8Array, px: number, isSrgb: boolean, anisotropy: number): DataArrayTexture {
  return Object.assign(new DataArrayTexture(bytes, px, px, bytes.length / (4 * px * px)), {
    wrapS: RepeatWrapping,
    wrapT: RepeatWrapping,
    magFilter: LinearFilter,
    minFilter: LinearMipmapLinearFilter,
    generateMipmaps: true,
    anisotropy,
    colorSpace: isSrgb ? SRGBColorSpace : NoColorSpace,
    needsUpdate: true,
  } satisfies Partial<Texture>);
}

export function stoneTextures({ size, colours, normals }: StonePicture): [colours: DataTexture, normals: DataTexture] {
  return [makeDataTexture(colours, size, size, true), makeDataTexture(normals, size, size, false)];
}
