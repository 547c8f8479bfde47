import { type DataTexture, type IUniform, Vector3 } from "three";
import { packGreyLayers, photoTexture } from "../../terrain/surface/packPhotos";
import { readPhotoBytes, type ReadPhoto } from "../../terrain/surface/photoBytes";

const photoPx = 512;
/** Plaster, brick, slate. */
const files = ["ko_putz_lum_512.jpg", "ko_ziegel_lum_512.jpg", "ko_schiefer_lum_512.jpg"];

/** Photos of what walls and roofs are made of, one in each channel as brightness. Shared by all facades: these see them arrive. */
export const facadeDetailUniforms = {
  tex: { value: photoTexture(new Uint8Array(4).fill(255), 1) } as IUniform<DataTexture>,
  /** How bright each photo is on the whole. */
  mean: { value: new Vector3(1, 1, 1) } as IUniform<Vector3>,
  /** 1 once they are there. */
  on: { value: 0 } as IUniform<number>,
};

let wasAsked = false;

/** Tries once, however many cities follow. Without one of the photos, walls stay as they are painted. */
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
