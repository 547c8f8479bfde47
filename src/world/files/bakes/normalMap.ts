import type { Steps } from "../../../core/steps";

/** Makes a normal map of a square field of heights that repeats both ways. */
export function* normalsFromHeight(height: Float32Array, size: number, strength: number): Steps<Uint8Array> {
  const bytes = new Uint8Array(4 * size * size);
  for (let y = 0, k = 0; y < size; y++) {
    const row = y * size;
    const below = ((y + 1) % size) * size;
    const above = ((y + size - 1) % size) * size;
    for (let x = 0; x < size; x++, k += 4) {
      const dx = (height[row + ((x + 1) % size)] - height[row + ((x + size - 1) % size)]) * strength;
      const dy = (height[below + x] - height[above + x]) * strength;
      const scale = 0.5 / Math.sqrt(dx * dx + dy * dy + 1);
      bytes[k] = Math.round(255 * (0.5 - dx * scale));
      bytes[k + 1] = Math.round(255 * (0.5 - dy * scale));
      bytes[k + 2] = Math.round(255 * (0.5 + scale));
      bytes[k + 3] = 255;
    }
    if (y % 64 === 63) yield;
  }
  return bytes;
}
