import { type Color, DoubleSide, MeshStandardMaterial } from "three";
import type { WaterPalette, WaterUniforms, WaterVariant } from "../records";

/**
 * The surface of one kind of water. Its geometry brings `aShore`, the metres from the shore, and for rivers `aFlow`, the way that it flows. So far it
 * is smooth, in one colour.
 */
export function waterMaterial({ kind }: WaterVariant, { deep, shallow }: WaterPalette, _uniforms: WaterUniforms): MeshStandardMaterial {
  const isWide = kind === "lake" || kind === "sea";
  const material = new MeshStandardMaterial({
    color: deep.clone().lerp(shallow, isWide ? 0.2 : 0.5), roughness: 0.05, metalness: 0.02, transparent: kind !== "sea", opacity: kind === "sea" ? 1 : 0.96,
  });
  // Else the renderer would draw transparent water from both sides, one after the other.
  if (kind === "river" || kind === "sea") Object.assign(material, { side: DoubleSide, forceSinglePass: true });
  return material;
}

/** Frozen water. */
export function iceMaterial(color: Color): MeshStandardMaterial {
  return new MeshStandardMaterial({ color, roughness: 0.32, metalness: 0.02 });
}
