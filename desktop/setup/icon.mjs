import sharp from "sharp";

/** Widths in pixels, from the Explorer's list of files to its large tiles. */
const sizes = [16, 20, 24, 32, 40, 48, 64, 256];

/** A picture as Windows wants its icons: one file with all sizes. @param {string} picture */
export async function windowsIcon(picture) {
  const images = await Promise.all(
    sizes.map(async (size) => {
      const small = sharp(picture).resize(size).ensureAlpha();
      return size === 256 ? small.png().toBuffer() : bitmap(size, await small.raw().toBuffer());
    }),
  );
  const list = Buffer.alloc(6 + 16 * sizes.length);
  list.writeUInt16LE(1, 2);
  list.writeUInt16LE(sizes.length, 4);
  let start = list.length;
  images.forEach((image, i) => {
    const at = 6 + 16 * i;
    // 256 doesn't fit into a byte, and is written as 0.
    list.writeUInt8(sizes[i] % 256, at);
    list.writeUInt8(sizes[i] % 256, at + 1);
    list.writeUInt16LE(1, at + 4);
    list.writeUInt16LE(32, at + 6);
    list.writeUInt32LE(image.length, at + 8);
    list.writeUInt32LE(start, at + 12);
    start += image.length;
  });
  return Buffer.concat([list, ...images]);
}

/**
 * Returns a picture as icons hold it: rows from the bottom up, blue before red, then a mask of one bit for each pixel
 * in rows of whole 32 bits. The mask means nothing beside an alpha channel.
 * @param {number} size @param {Buffer} rgba
 */
function bitmap(size, rgba) {
  const header = Buffer.alloc(40);
  header.writeUInt32LE(40, 0);
  header.writeInt32LE(size, 4);
  // Height of the pixels and the mask together.
  header.writeInt32LE(2 * size, 8);
  header.writeUInt16LE(1, 12);
  header.writeUInt16LE(32, 14);
  const rows = Array.from({ length: size }, (_, y) => rgba.subarray(4 * size * (size - 1 - y), 4 * size * (size - y)));
  const points = Buffer.concat(rows).swap32();
  // From ABGR to BGRA.
  for (let i = 0; i < points.length; i += 4) points.writeUInt32BE(((points.readUInt32BE(i) << 8) | points[i]) >>> 0, i);
  return Buffer.concat([header, points, Buffer.alloc(size * 4 * Math.ceil(size / 32))]);
}
