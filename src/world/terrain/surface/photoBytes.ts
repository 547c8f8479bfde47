import { settleWithin } from "../../../core/settleWithin";
import { loadImage } from "../../files/assets";
import { assetUrl } from "../../files/assetUrl";
import { worldThread } from "../../files/worldThread";

const patienceMs = 15_000;

/**
 * Red, green, blue and alpha of a photo scaled to a square. Undefined when it is missing, broken or too slow, or where
 * no canvas can read it.
 */
export type ReadPhoto = (file: string, size: number) => Promise<Uint8ClampedArray | undefined>;

/**
 * Reads a photo in the worker thread, but only once the photo has arrived here: a worker that had to wait for a slow
 * connection would be given up.
 */
export const readPhotoBytes: ReadPhoto = async (file, size) => {
  if (!(await settleWithin(loadImage(file), patienceMs))) return undefined;
  return (await worldThread.ask("photo", assetUrl(`textures/${file}`), size)) ?? readHere(file, size);
};

export const readHere: ReadPhoto = async (file, size) => {
  const image = await settleWithin(loadImage(file), patienceMs);
  const context =
    image &&
    Object.assign(document.createElement("canvas"), { width: size, height: size }).getContext("2d", {
      willReadFrequently: true,
    });
  if (!context) return undefined;
  const bitmap = await createImageBitmap(image, {
    resizeWidth: size,
    resizeHeight: size,
    resizeQuality: "high",
    colorSpaceConversion: "none",
  }).catch(() => undefined);
  context.drawImage(bitmap ?? image, 0, 0, size, size);
  bitmap?.close();
  return context.getImageData(0, 0, size, size).data;
};
