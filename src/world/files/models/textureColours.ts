import { Color, type Texture, Vector2 } from "three";
import { srgbToLinear } from "../../../core/colour";
import { clamp } from "../../../core/numbers";

/** What a texture shows, read once while its model is baked. */
export interface TextureColours {
  mean: Color;
  /** Missing for a picture that may not be read: the mean stands for all of it. */
  pixels?: ImageData;
}

const linearOfByte = Float32Array.from({ length: 256 }, (_, byte) => srgbToLinear(byte / 255));
const largestPx = 512;
/** Texels that show less than half of their colour don't count. */
const leastAlpha = 128;
const [middle, point] = [new Vector2(), new Vector2()];

export function readTexture(texture: Texture): TextureColours {
  const image = texture.image as Partial<ImageBitmap> | undefined;
  const pixels =
    image?.width && image.height
      ? readPixels(texture, Math.min(largestPx, image.width), Math.min(largestPx, image.height))
      : undefined;
  return pixels ? { mean: meanOfOpaque(pixels), pixels } : { mean: smallMean(texture) };
}

/** Mean linear colour around the middle of a triangle, given by its texture coordinates. */
export function triangleColour({ pixels, mean }: TextureColours, texture: Texture, corners: readonly Vector2[]): Color {
  if (!pixels) return mean.clone();
  middle.copy(corners[0]).add(corners[1]).add(corners[2]).divideScalar(3);
  const sum = new Color(0, 0, 0);
  let count = 0;
  for (let i = 0; i < 4; i++) {
    const { x, y } = texture.transformUv(i < 3 ? point.copy(middle).lerp(corners[i], 0.4) : point.copy(middle));
    const column = clamp(Math.floor(x * pixels.width), 0, pixels.width - 1);
    const row = clamp(Math.floor(y * pixels.height), 0, pixels.height - 1);
    if (addTexel(sum, pixels.data, (row * pixels.width + column) * 4)) count++;
  }
  return count > 0 ? sum.multiplyScalar(1 / count) : mean.clone();
}

function meanOfOpaque({ data }: ImageData): Color {
  const sum = new Color(0, 0, 0);
  let count = 0;
  for (let at = 0; at < data.length; at += 4) if (addTexel(sum, data, at)) count++;
  return count > 0 ? sum.multiplyScalar(1 / count) : new Color(1, 1, 1);
}

function addTexel(sum: Color, data: Uint8ClampedArray, at: number): boolean {
  if (data[at + 3] < leastAlpha) return false;
  sum.r += linearOfByte[data[at]];
  sum.g += linearOfByte[data[at + 1]];
  sum.b += linearOfByte[data[at + 2]];
  return true;
}

function smallMean(texture: Texture): Color {
  const pixels = texture.image ? readPixels(texture, 16, 16) : undefined;
  if (!pixels) return new Color(1, 1, 1);
  const channel = (first: number) => {
    let sum = 0;
    for (let at = first; at < pixels.data.length; at += 4) sum += pixels.data[at];
    return srgbToLinear(sum / 256 / 255);
  };
  return new Color(channel(0), channel(1), channel(2));
}

function readPixels(texture: Texture, width: number, height: number): ImageData | undefined {
  try {
    const canvas = Object.assign(document.createElement("canvas"), { width, height });
    const context = canvas.getContext("2d", { willReadFrequently: true })!;
    context.drawImage(texture.image as CanvasImageSource, 0, 0, width, height);
    return context.getImageData(0, 0, width, height);
  } catch {
    return undefined;
  }
}
