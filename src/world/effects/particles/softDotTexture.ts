import { DataTexture, LinearFilter } from "three";
import { smoothUnit } from "../../../core/easing";

const size = 32;
let dot: DataTexture | undefined;
let users = 0;

/** Returns a white dot that fades outwards. All callers share it, and each call needs one `releaseSoftDot`. */
export function softDotTexture(): DataTexture {
  users++;
  return (dot ??= drawn());
}

export function releaseSoftDot(): void {
  if (users === 0 || --users > 0) return;
  dot?.dispose();
  dot = undefined;
}

function drawn(): DataTexture {
  const data = new Uint8Array(4 * size * size).fill(255);
  for (let i = 0; i < size * size; i++) {
    const awayShare = Math.hypot(((i % size) + 0.5) / size - 0.5, (Math.floor(i / size) + 0.5) / size - 0.5);
    data[4 * i + 3] = Math.round(255 * smoothUnit(1 - 2 * awayShare));
  }
  const texture = new DataTexture(data, size, size);
  texture.magFilter = texture.minFilter = LinearFilter;
  texture.needsUpdate = true;
  return texture;
}
