import { BoxGeometry, type BufferGeometry, CylinderGeometry, Float32BufferAttribute, Quaternion, Vector3 } from "three";
import { linearColour } from "../../../core/colour";

const up = new Vector3(0, 1, 0);

/** A closed cylinder between two points, without a colour. */
export function cylinderBetween(
  from: Vector3,
  to: Vector3,
  fromRadius: number,
  toRadius = fromRadius,
  segments = 8,
): BufferGeometry {
  return between(from, to, fromRadius, toRadius, segments, true);
}

export function tubeBetween(
  from: Vector3,
  to: Vector3,
  fromRadius: number,
  toRadius: number,
  segments: number,
  colour: number,
  isClosed = true,
): BufferGeometry {
  return tintGeometry(between(from, to, fromRadius, toRadius, segments, isClosed), colour);
}

export function colouredBox(
  width: number,
  height: number,
  depth: number,
  { x, y, z }: Vector3,
  colour: number,
): BufferGeometry {
  return tintGeometry(new BoxGeometry(width, height, depth).translate(x, y, z), colour);
}

/** Gives all vertices one colour, in place of texture coordinates. */
export function tintGeometry(geometry: BufferGeometry, colour: number): BufferGeometry {
  const colours = new Float32Array(3 * geometry.attributes.position.count);
  const rgb = linearColour(colour);
  for (let i = 0; i < colours.length; i += 3) colours.set(rgb, i);
  return geometry.deleteAttribute("uv").setAttribute("color", new Float32BufferAttribute(colours, 3));
}

function between(
  from: Vector3,
  to: Vector3,
  fromRadius: number,
  toRadius: number,
  segments: number,
  isClosed: boolean,
): BufferGeometry {
  const way = to.clone().sub(from);
  const length = way.length();
  return new CylinderGeometry(toRadius, fromRadius, length, segments, 1, !isClosed)
    .translate(0, length / 2, 0)
    .applyQuaternion(new Quaternion().setFromUnitVectors(up, way.normalize()))
    .translate(from.x, from.y, from.z);
}
