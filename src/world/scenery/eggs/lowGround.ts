import type { EggContext } from "./egg";

/** The lowest ground around a place, so that nothing that stands there hangs in the air. */
export function lowGround({ placer: { groundAt } }: Pick<EggContext, "placer">, x: number, z: number, radiusM: number): number {
  const aside = 0.7 * radiusM;
  return Math.min(groundAt(x, z), groundAt(x - aside, z - aside), groundAt(x + aside, z - aside), groundAt(x - aside, z + aside), groundAt(x + aside, z + aside));
}
