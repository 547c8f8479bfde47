import { BoxGeometry, BufferAttribute, BufferGeometry } from "three";
import { mergeGeometries } from "three/addons/utils/BufferGeometryUtils.js";
import { linearColour } from "../../../core/colour";

/** A shape and its colour, 0xRRGGBB. */
export type ColouredPart = readonly [geometry: BufferGeometry, colour: number];

export function boxAt(width: number, height: number, depth: number, x: number, y: number, z: number): BufferGeometry {
  return new BoxGeometry(width, height, depth).translate(x, y, z);
}

/** Joins parts into one geometry with the colours in its vertices. The parts are used up. */
export function mergeColoured(parts: readonly ColouredPart[]): BufferGeometry {
  const flat = parts.map(([geometry, colour]) => {
    const part = geometry.index ? geometry.toNonIndexed() : geometry.clone();
    const { count } = part.attributes.position;
    const colours = new Float32Array(3 * count);
    const rgb = linearColour(colour);
    for (let i = 0; i < count; i++) colours.set(rgb, 3 * i);
    part.setAttribute("color", new BufferAttribute(colours, 3));
    if (!part.hasAttribute("uv")) part.setAttribute("uv", new BufferAttribute(new Float32Array(2 * count), 2));
    return part;
  });
  const merged = mergeGeometries(flat) as BufferGeometry | null;
  for (const geometry of [...flat, ...parts.map(([part]) => part)]) geometry.dispose();
  return merged ?? new BufferGeometry();
}
