import { type DataTexture, type IUniform, Vector3 } from "three";
import { packGreyLayers, photoTexture } from "../../terrain/surface/packPhotos";
import { readPhotoBytes, type ReadPhoto } from "../../terrain/surface/photoBytes";

const photoPx = 512;
/** Plaster, brick, slate. */
const files = ["ko_putz_lum_512.jpg", "ko_ziegel_lum_512.jpg", "ko_schiefer_lum_512.jpg"];

/**
 * Photos of plaster, brick and slate, one in each channel as brightness. All facades share these uniforms, and show the
 * photos as soon as they have loaded.
 */
export const facadeDetailUniforms = {
  tex: { value: photoTexture(new Uint8Array(4).fill(255), 1) } as IUniform<DataTexture>,
  /** Mean brightness of each photo. */
  mean: { value: new Vector3(1, 1, 1) } as IUniform<Vector3>,
  /** 1 once the photos have loaded, else 0. */
  on: { value: 0 } as IUniform<number>,
};

let wasAsked = false;

/** Loads the photos, once for all cities. Without one of them, walls stay as they are painted. */
export async function loadFacadeDetailPhotos(anisotropy: number, read: ReadPhoto = readPhotoBytes): Promise<void> {
  if (wasAsked || globalThis.document === undefined) return;
  wasAsked = true;
  const photos = await Promise.all(files.map((file) => read(file, photoPx)));
  if (photos.includes(undefined)) return;
  const layer = await packGreyLayers(async (file) => photos[files.indexOf(file)], files, photoPx);
  const { tex, mean, on } = facadeDetailUniforms;
  tex.value.dispose();
  tex.value = Object.assign(layer!.tex, { anisotropy });
  mean.value.set(layer!.mean.x, layer!.mean.y, layer!.mean.z);
  on.value = 1;
}
