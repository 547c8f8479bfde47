import { expect, it } from "vitest";
import { packNormal } from "./packedNormal";

/** Unpacks a normal as shaders do. */
function unpack(packed: number): number[] {
  const [u, v] = [packed & 255, packed >> 8].map((byte) => byte / 127 - 1);
  const z = 1 - Math.abs(u) - Math.abs(v);
  const below = Math.max(-z, 0);
  const normal = [u - (u < 0 ? -below : below), v - (v < 0 ? -below : below), z];
  return normal.map((part) => part / Math.hypot(...normal));
}

it("keeps every direction to within a degree", () => {
  for (let i = 0; i < 2000; i++) {
    // Directions are spread evenly over a ball.
    const z = 1 - (2 * i + 1) / 2000;
    const [x, y] = [Math.cos(2.4 * i), Math.sin(2.4 * i)].map((part) => part * Math.sqrt(1 - z * z));
    const [u, v, w] = unpack(packNormal(x, y, z));
    expect((Math.acos(Math.min(1, x * u + y * v + z * w)) * 180) / Math.PI).toBeLessThan(1);
  }
});
