import { RepeatWrapping, SRGBColorSpace, Texture } from "three";
import { luminance, srgbToLinear } from "../../../core/colour";
import { loadImage, settleWithin } from "../../assets";

const patienceMs = 10_000;
const samplePx = 32;

export interface GroundPhoto {
  tex: Texture;
  /** Mean brightness as light, at least 0.02. */
  lum: number;
}

/** A photo of the ground close by. Undefined when it is missing, broken or too slow. */
export async function loadGroundPhoto(file: string): Promise<GroundPhoto | undefined> {
  const image = await settleWithin(loadImage(file), patienceMs);
  if (!image) return undefined;
  const tex = new Texture(image);
  tex.wrapS = tex.wrapT = RepeatWrapping;
  tex.colorSpace = SRGBColorSpace;
  tex.anisotropy = 8;
  tex.needsUpdate = true;
  return { tex, lum: meanLuminance(image) };
}

function meanLuminance(image: HTMLImageElement): number {
  const context = Object.assign(document.createElement("canvas"), { width: samplePx, height: samplePx }).getContext("2d");
  if (!context) return 0.5;
  context.drawImage(image, 0, 0, samplePx, samplePx);
  const { data } = context.getImageData(0, 0, samplePx, samplePx);
  const light = (k: number) => srgbToLinear(data[k] / 255);
  let sum = 0;
  for (let k = 0; k < data.length; k += 4) sum += luminance([light(k), light(k + 1), light(k + 2)]);
  return Math.max(0.02, sum / samplePx ** 2);
}
