import type { LinearColour } from "../../../src/core/colour";

/** Writes a Radiance picture, whose light may go far beyond white. `width` is 8 to 32,767. */
export function hdr(
  width: number,
  height: number,
  colourAt: (x: number, y: number) => Readonly<LinearColour>,
): Uint8Array {
  const rows = [Buffer.from(`#?RADIANCE\nFORMAT=32-bit_rle_rgbe\n\n-Y ${height} +X ${width}\n`)];
  const planes = Array.from({ length: 4 }, () => new Uint8Array(width));
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      const colour = colourAt(x, y);
      // One exponent for all three channels: the brightest one uses its byte fully.
      const exponent = Math.floor(Math.log2(Math.max(...colour, 1e-9))) + 1;
      for (let i = 0; i < 3; i++) planes[i][x] = Math.min(255, Math.floor(colour[i] * 2 ** (8 - exponent)));
      planes[3][x] = exponent + 128;
    }
    rows.push(Buffer.from([2, 2, width >> 8, width & 255, ...planes.flatMap(packed)]));
  }
  return Buffer.concat(rows);
}

/** Packs bytes by run length: repeated ones as count + 128 and the byte, others as count and the bytes. */
function packed(bytes: Uint8Array): number[] {
  const runAt = (from: number) => {
    let to = from + 1;
    while (to < bytes.length && to - from < 127 && bytes[to] === bytes[from]) to++;
    return to - from;
  };
  const out: number[] = [];
  for (let at = 0; at < bytes.length;) {
    const run = runAt(at);
    if (run > 3) {
      out.push(128 + run, bytes[at]);
      at += run;
      continue;
    }
    let end = at;
    while (end < bytes.length && end - at < 128 && runAt(end) <= 3) end++;
    out.push(end - at, ...bytes.subarray(at, end));
    at = end;
  }
  return out;
}
