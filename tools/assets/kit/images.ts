import sharp, { type Sharp } from "sharp";
import type { Field } from "./field";

/** Rows from the top, the channels of a pixel side by side: grey, red green blue, or these with opacity. */
export interface Pixels {
  width: number;
  height: number;
  channels: 1 | 3 | 4;
  data: Uint8Array;
}

/**
 * Pixels, or the text of an SVG, drawn in the size that it gives itself. Letters in it must be paths: texts would take
 * this machine's fonts.
 */
export type Image = Pixels | string;

interface Encoding {
  /** 1 to 100. */
  quality?: number;
  /** New width in pixels; the height follows. */
  width?: number;
}

// One thread for each picture: the command already runs a worker for each core.
sharp.concurrency(1);

/** `fullColour` keeps the colours as fine as the brightness: normal maps need it. */
export function jpg(
  image: Image,
  { quality = 78, width, fullColour = false }: Encoding & { fullColour?: boolean } = {},
): Promise<Uint8Array> {
  const chromaSubsampling = fullColour ? "4:4:4" : "4:2:0";
  return opened(image, width)
    .flatten({ background: "#000" })
    .jpeg({ quality, mozjpeg: true, chromaSubsampling })
    .toBuffer();
}

export function webp(image: Image, { quality = 82, width }: Encoding = {}): Promise<Uint8Array> {
  return opened(image, width).webp({ quality, effort: 5 }).toBuffer();
}

export function png(image: Image, { width }: Pick<Encoding, "width"> = {}): Promise<Uint8Array> {
  return opened(image, width).png({ compressionLevel: 9 }).toBuffer();
}

/** Turns an SVG into pixels with opacity, to paint on them. */
export async function drawn(svg: string): Promise<Pixels> {
  const { data, info } = await sharp(Buffer.from(svg)).ensureAlpha().raw().toBuffer({ resolveWithObject: true });
  return { width: info.width, height: info.height, channels: 4, data };
}

/** Turns a field into grey pixels, from 0 (black) to 1 (white). */
export function greyPixels({ size, values }: Field): Pixels {
  return { width: size, height: size, channels: 1, data: Uint8Array.from(values, (value) => Math.round(value * 255)) };
}

function opened(image: Image, width?: number): Sharp {
  const source =
    typeof image === "string"
      ? sharp(Buffer.from(image))
      : sharp(image.data, { raw: { width: image.width, height: image.height, channels: image.channels } });
  return width ? source.resize({ width }) : source;
}
