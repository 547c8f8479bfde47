import { ClampToEdgeWrapping, type DataTexture } from "three";
import { makeDataTexture } from "../../files/bakes/bakedTextures";
import { paintMaskHeight, paintMaskWidth } from "./paint";
import { roadImageHeight, roadImageWidth } from "./roadImage";

export function asphaltTexture(bytes: Uint8Array): DataTexture {
  return makeDataTexture(bytes, roadImageWidth, roadImageHeight, false, ClampToEdgeWrapping);
}

export function paintMaskTexture(bytes: Uint8Array): DataTexture {
  return makeDataTexture(bytes, paintMaskWidth, paintMaskHeight, true, ClampToEdgeWrapping);
}
