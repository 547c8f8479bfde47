import {
  BackSide,
  ImageLoader,
  type IUniform,
  LinearMipmapLinearFilter,
  Mesh,
  RepeatWrapping,
  ShaderMaterial,
  SphereGeometry,
  SRGBColorSpace,
  Texture,
} from "three";
import { luminance, srgbToLinear } from "../../../core/colour";
import { Disposer } from "../../../core/disposer";
import { assetUrl } from "../../files/assetUrl";
import { SharedFiles } from "../../files/sharedFiles";
import { skyPhotoShader } from "./skyPhotoShader";

/** A photo of the sky around the camera, in place of the coarse sky that lights the world. */
export interface SkyPhotoDome {
  mesh: Mesh;
  intensity: IUniform<number>;
  dispose: () => void;
}

const photos = new SharedFiles(async (url) => {
  const photo = await new ImageLoader().loadAsync(url);
  await photo.decode();
  return photo;
});

/** Address of the photo that belongs to a sky file. */
export function skyPhotoUrl(hdri: string, highResolution: boolean): string {
  return assetUrl(`sky/${hdri.replace(/_1k\.hdr$/, "")}_${highResolution ? "4k" : "2k"}.jpg`);
}

/** Loads the photo of a sky, as bright above the horizon as `horizonLuminance`. Undefined when it is missing. */
export async function loadSkyPhoto(
  hdri: string,
  highResolution: boolean,
  horizonLuminance: number,
): Promise<SkyPhotoDome | undefined> {
  const photo = await photos.get(skyPhotoUrl(hdri, highResolution));
  if (!photo) return undefined;
  const owned = new Disposer();
  const texture = owned.own(new Texture(photo));
  // Not anisotropic: some renderers leave bright specks in the sky then.
  Object.assign(texture, {
    colorSpace: SRGBColorSpace,
    wrapS: RepeatWrapping,
    minFilter: LinearMipmapLinearFilter,
    needsUpdate: true,
  });
  const intensity = { value: 1 };
  const material = owned.own(
    new ShaderMaterial({
      ...skyPhotoShader,
      uniforms: {
        tSky: { value: texture },
        uScale: { value: horizonLuminance / skyHorizonLuminance(photo) },
        uIntensity: intensity,
      },
      side: BackSide,
      depthTest: false,
      depthWrite: false,
      fog: false,
    }),
  );
  const mesh = new Mesh(owned.own(new SphereGeometry(5000, 48, 24)), material);
  mesh.name = "sky-dome";
  mesh.frustumCulled = false;
  mesh.renderOrder = -10;
  return { mesh, intensity, dispose: () => owned.dispose() };
}

const degreesHigh = 98;

/**
 * Mean luminance of a sky photo from 1° to 4° above the horizon, with its highlights expanded as in the dome: at least
 * 0.02, and 0.5 when the photo can't be read.
 */
export function skyHorizonLuminance(photo: HTMLImageElement | HTMLCanvasElement): number {
  try {
    const width = 256;
    const height = Math.max(8, Math.round((width * photo.height) / photo.width));
    const canvas = Object.assign(document.createElement("canvas"), { width, height });
    const context = canvas.getContext("2d", { willReadFrequently: true })!;
    context.drawImage(photo, 0, 0, width, height);
    const [from, to] = [Math.floor((86 / degreesHigh) * height), Math.ceil((89 / degreesHigh) * height)];
    const { data } = context.getImageData(0, from, width, Math.max(1, to - from));
    const light = (i: number) => {
      const channel = srgbToLinear(data[i] / 255);
      return channel / (1 - 0.7 * channel);
    };
    let sum = 0;
    for (let i = 0; i < data.length; i += 4) sum += luminance([light(i), light(i + 1), light(i + 2)]);
    return Math.max(0.02, sum / (data.length / 4));
  } catch {
    return 0.5;
  }
}
