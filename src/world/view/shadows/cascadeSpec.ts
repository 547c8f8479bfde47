import { clamp } from "../../../core/numbers";
import type { QualityPreset } from "../../quality/preset";

/** One shadow map over a disc of ground. Lengths are metres, `size` is texels. */
export interface CascadeSpec {
  size: number;
  r: number;
  /** How far ahead of the rider the disc's middle lies. */
  ahead: number;
  /** Height up to which things cast shadows. */
  h: number;
  /** Number of frames for which the map is kept; 1 draws it in every frame. */
  every: number;
  soft: number;
}

export interface CascadeSettings {
  near: CascadeSpec;
  far?: CascadeSpec;
}

export function shadowCascadeSpec(preset: QualityPreset): CascadeSettings | undefined {
  const { shadowMapSize: size, shadowNearR: r, shadowFarSize, shadowFarR, shadowFarEvery } = preset;
  if (size <= 0 || r <= 0) return undefined;
  if (shadowFarSize <= 0 || shadowFarR <= 0) return { near: { size, r, ahead: 0.4 * r, h: 16, every: 1, soft: 2.2 } };
  return {
    near: { size, r, ahead: 0.45 * r, h: 8, every: 1, soft: 2.6 * clamp(size / 2048, 1, 1.35) },
    far: {
      size: shadowFarSize,
      r: shadowFarR,
      ahead: 0.6 * shadowFarR,
      h: 40,
      every: Math.max(1, shadowFarEvery),
      soft: 1.6,
    },
  };
}

/** Half sizes of the box in front of the sun that holds the disc and what stands on it. */
export function cascadeExtent(
  { x, y, z }: { x: number; y: number; z: number },
  r: number,
  h: number,
): { hx: number; hy: number; depth: number } {
  const sin = Math.min(1, Math.abs(y) / Math.hypot(x, y, z));
  const cos = Math.sqrt(1 - sin ** 2);
  return { hx: r, hy: Math.max(Math.min(r * sin + h * cos, r + h), h), depth: r * cos + h * sin };
}

/** How far the light stands outside of the box: further when the sun is low and shadows are long. */
export const lightMarginM = (sunY: number): number => Math.min(320, 30 / Math.max(Math.abs(sunY), 0.08)) + 20;
