import { type BufferGeometry, Vector3 } from "three";
import { colouredGeometry, joinRings } from "./colouredGeometry";
import { insertBreaks } from "./paths";

type Along = number | ((t: number, point: Vector3) => number);

/** `t` runs from 0 to 1 along the tube; `x` and `y` from -1 to 1 across its section. */
export interface TubeOptions {
  /** How many sides the tube has. */
  radial: number;
  /** 2 is an ellipse, more is squarer. */
  n?: number;
  /** Direction along which the width is measured. */
  side?: Vector3;
  /** Half of the width, half of the depth. */
  w: Along;
  d: Along;
  /** Narrows the half that faces back, like a wing. */
  aero?: number;
  warp?: (x: number, y: number, t: number, angle: number, point: Vector3) => [x: number, y: number];
  color: number | ((t: number, x: number, y: number, position: Vector3) => number);
  caps?: boolean;
  closed?: boolean;
  /** Where along the tube the colour changes at once. */
  breaks?: readonly number[];
}

const right = new Vector3(1, 0, 0);
const up = new Vector3(0, 1, 0);

/** Builds a tube with a section between ellipse and rectangle, which may change on the way. */
export function sweepTube(
  path: readonly Vector3[],
  { radial, n = 2, side = right, w, d, aero = 0, warp, color, caps, closed, breaks }: TubeOptions,
): BufferGeometry {
  const points = breaks ? insertBreaks(path, breaks) : path;
  const last = points.length - 1;
  const passed = [0];
  for (let k = 1; k <= last; k++) passed.push(passed[k - 1] + points[k].distanceTo(points[k - 1]));
  const length = passed[last] || 1;
  const positions: number[] = [];
  const colours: number[] = [];
  const indices: number[] = [];
  const [forward, across, deep, vertex] = Array.from({ length: 4 }, () => new Vector3());
  const root = (value: number) => Math.sign(value) * Math.abs(value) ** (2 / n);
  for (const [k, point] of points.entries()) {
    const previous = closed ? points[(k + last) % points.length] : points[Math.max(k - 1, 0)];
    const next = closed ? points[(k + 1) % points.length] : points[Math.min(k + 1, last)];
    forward.copy(next).sub(previous).normalize();
    across.copy(side).addScaledVector(forward, -side.dot(forward));
    if (across.lengthSq() < 1e-8) across.copy(up).addScaledVector(forward, -forward.y);
    across.normalize();
    deep.crossVectors(forward, across);
    const t = passed[k] / length;
    const width = typeof w === "function" ? w(t, point) : w;
    const depth = typeof d === "function" ? d(t, point) : d;
    const back = deep.z >= 0 ? -1 : 1;
    for (let j = 0; j < radial; j++) {
      const angle = (j / radial) * 2 * Math.PI;
      let [x, y] = [root(Math.cos(angle)), root(Math.sin(angle))];
      x *= 1 - aero * Math.max(0, y * back);
      if (warp) [x, y] = warp(x, y, t, angle, point);
      vertex
        .copy(point)
        .addScaledVector(across, width * x)
        .addScaledVector(deep, depth * y);
      positions.push(vertex.x, vertex.y, vertex.z);
      colours.push(typeof color === "function" ? color(t, x, y, vertex) : color);
    }
    if (k < last || closed) joinRings(indices, k * radial, k < last ? (k + 1) * radial : 0, radial);
  }
  if (caps && !closed) {
    closeEnd(positions, colours, indices, 0, radial, true);
    closeEnd(positions, colours, indices, last * radial, radial, false);
  }
  return colouredGeometry(positions, colours, indices);
}

/** Closes an end of a tube with vertices of its own, so that the edge stays sharp. */
function closeEnd(
  positions: number[],
  colours: number[],
  indices: number[],
  ring: number,
  count: number,
  isStart: boolean,
): void {
  const first = colours.length;
  const middle = [0, 0, 0];
  for (let j = 0; j < count; j++) {
    for (let axis = 0; axis < 3; axis++) {
      const value = positions[3 * (ring + j) + axis];
      positions.push(value);
      middle[axis] += value / count;
    }
    colours.push(colours[ring + j]);
  }
  positions.push(...middle);
  colours.push(colours[first]);
  const centre = first + count;
  for (let j = 0; j < count; j++) {
    const next = first + ((j + 1) % count);
    if (isStart) indices.push(centre, next, first + j);
    else indices.push(centre, first + j, next);
  }
}
