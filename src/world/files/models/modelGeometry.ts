import { BufferAttribute, BufferGeometry, Color } from "three";
import { mergeGeometries } from "three/addons/utils/BufferGeometryUtils.js";
import { linearColour } from "../../../core/colour";
import { clamp } from "../../../core/numbers";
import { isGreen, isLeafName, surfaceKindOf, surfaceKinds } from "./surfaceKinds";
import type { ModelPart, WorldModel } from "./worldModel";

export interface ModelGeometryOptions {
  /** Height in metres; the model's own if left out. */
  height?: number;
  /** Share of the model's height above which the wind moves it. */
  windFrom?: number;
  /** Gets a copy of the part's mean colour, and may change it. */
  tint?: (color: Color, part: ModelPart) => void;
  /** Colour of the snow that lies on all surfaces that face up. */
  snow?: Color;
  /** Whether no snow is laid on a part. */
  isSheltered?: (part: ModelPart) => boolean;
  /** Whether a part is foliage. Without it, names and colours decide. */
  leaf?: (part: ModelPart) => boolean;
  /** Whether a light shines behind a triangle, by its part and the middle of its box. */
  isLit?: (part: ModelPart, x: number, y: number, z: number) => boolean;
}

/** Smallest `y` of a normal on which snow stays: steeper surfaces have none. */
const lyingY = 0.6;

/**
 * Joins all parts into one geometry, with the attributes that wind, foliage and surfaces need. It belongs to the
 * caller.
 */
export function modelGeometry(
  { parts, size }: WorldModel,
  { height, windFrom = 0.35, tint, snow, isSheltered, leaf, isLit }: ModelGeometryOptions = {},
): BufferGeometry {
  const scale = height ? height / Math.max(0.01, size.y) : 1;
  const heightM = size.y * scale;
  const copies = parts.map((part) => {
    const geometry = part.geometry.clone().scale(scale, scale, scale);
    const tinted = part.color.clone();
    tint?.(tinted, part);
    const ratio = (["r", "g", "b"] as const).map((channel) => tinted[channel] / Math.max(0.0001, part.color[channel]));
    const isFoliage = leaf ? leaf(part) : isLeafName(part.name);
    const surface = surfaceKindOf(part.name);
    const fallen = isSheltered?.(part) ? undefined : snow;
    const { position, normal, color } = geometry.attributes;
    const [aWind, aLeaf, aSurf] = [
      new Float32Array(position.count),
      new Float32Array(position.count),
      new Uint8Array(position.count),
    ];
    const colour = new Color();
    for (let i = 0; i < position.count; i++) {
      const y = position.getY(i);
      colour.fromBufferAttribute(color, i);
      aWind[i] = Math.max(0, y - windFrom * heightM);
      aLeaf[i] = isFoliage || (!leaf && isGreen(colour)) ? 1 : 0;
      aSurf[i] = aLeaf[i] ? surfaceKinds.none : surface;
      // Darker towards the ground, or things would look pasted on.
      const light = 0.72 + 0.28 * clamp(y / Math.max(0.01, 0.6 * heightM), 0, 1);
      color.setXYZ(i, colour.r * ratio[0] * light, colour.g * ratio[1] * light, colour.b * ratio[2] * light);
      if (fallen && normal.getY(i) > lyingY) {
        color.setXYZ(i, fallen.r, fallen.g, fallen.b);
        aSurf[i] = surfaceKinds.none;
      }
    }
    if (isLit) markLit(geometry, aSurf, (x, y, z) => isLit(part, x, y, z));
    return geometry
      .setAttribute("aWind", new BufferAttribute(aWind, 1))
      .setAttribute("aLeaf", new BufferAttribute(aLeaf, 1))
      .setAttribute("aSurf", new BufferAttribute(aSurf, 1));
  });
  const merged = (mergeGeometries(copies) as BufferGeometry | null) ?? new BufferGeometry();
  for (const copy of copies) copy.dispose();
  merged.computeBoundingSphere();
  return merged;
}

function markLit(
  { attributes: { position } }: BufferGeometry,
  surfaces: Uint8Array,
  isLit: (x: number, y: number, z: number) => boolean,
): void {
  const middle = (i: number, axis: 0 | 1 | 2) => {
    const [a, b, c] = [0, 1, 2].map((corner) => position.getComponent(i + corner, axis));
    return (Math.min(a, b, c) + Math.max(a, b, c)) / 2;
  };
  for (let i = 0; i < position.count; i += 3)
    if (isLit(middle(i, 0), middle(i, 1), middle(i, 2))) surfaces.fill(surfaceKinds.light, i, i + 3);
}

export function isLeafy({ name, color }: ModelPart): boolean {
  return isLeafName(name) || isGreen(color);
}

export function modelTriangles({ parts }: WorldModel): number {
  return parts.reduce((sum, { geometry }) => sum + geometry.attributes.position.count / 3, 0);
}

/** Mean colours of foliage and of everything else. */
export function leafWoodColors({ parts }: WorldModel): { leaf: Color; wood: Color } {
  const sums = { leaf: { color: new Color(0, 0, 0), count: 0 }, wood: { color: new Color(0, 0, 0), count: 0 } };
  const colour = new Color();
  for (const {
    geometry: {
      attributes: { color },
    },
    name,
  } of parts) {
    for (let i = 0; i < color.count; i++) {
      colour.fromBufferAttribute(color, i);
      const sum = sums[isLeafName(name) || isGreen(colour) ? "leaf" : "wood"];
      sum.color.add(colour);
      sum.count++;
    }
  }
  const mean = ({ color, count }: typeof sums.leaf, without: number) =>
    count > 0 ? color.multiplyScalar(1 / count) : new Color(...linearColour(without));
  return { leaf: mean(sums.leaf, 0x4a7a32), wood: mean(sums.wood, 0x6b5038) };
}
