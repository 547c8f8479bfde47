import type { RoutePath, Side } from "../../records";
import { type LinkShape, resampleLine } from "./linkLine";

/**
 * Form of a shortcut. It begins and ends with arcs of radius `r`, which turn by the share `turn` of the angle to the
 * other end. The handles of the Bézier curve between them are `h` times as long as its chord.
 */
export interface ShortcutForm {
  r: number;
  turn: number;
  h: number;
}

/**
 * Form of a loop. It begins and ends with arcs of radius `r`, which turn by `ang` degrees. The handles of the Bézier
 * curve between them are `hh` metres long.
 */
export interface LoopForm {
  r: number;
  ang: number;
  hh: number;
}

/** A place with the direction in which a line goes on. */
interface Heading {
  x: number;
  z: number;
  dirX: number;
  dirZ: number;
}

/** Metres between two points of a loop while it is drawn. */
const stepM = 2;

/** Draws a road that turns from the main one towards the place where it comes back to it. */
export function shortcutShape(
  route: RoutePath,
  k: number,
  j: number,
  { r, turn, h }: ShortcutForm,
  spacingM: number,
): LinkShape {
  const start = headingAt(route, k, 1);
  const end = headingAt(route, j, -1);
  const away = arc(start, r, turn * angleTowards(start, end), spacingM);
  const back = arc(end, r, turn * angleTowards(end, start), spacingM);
  const handleM = h * Math.hypot(back.end.x - away.end.x, back.end.z - away.end.z);
  return resampleLine(joined(away, back, handleM, spacingM), spacingM);
}

/** Draws a road that swings out to one side of the main one. */
export function loopShape(
  route: RoutePath,
  k: number,
  j: number,
  side: Side,
  { r, ang, hh }: LoopForm,
  spacingM: number,
): LinkShape {
  const angle = (side * ang * Math.PI) / 180;
  const away = arc(headingAt(route, k, 1), r, angle, stepM);
  const back = arc(headingAt(route, j, -1), r, -angle, stepM);
  return resampleLine(joined(away, back, hh, stepM), spacingM);
}

function headingAt(route: RoutePath, sample: number, way: 1 | -1): Heading {
  const [dirX, dirZ] = route.dirAt(sample);
  return { x: route.xs[sample], z: route.zs[sample], dirX: way * dirX, dirZ: way * dirZ };
}

/** Angle from a heading to the direction of another place, in radians, positive to the right. */
function angleTowards({ x, z, dirX, dirZ }: Heading, to: Heading): number {
  const [dx, dz] = [to.x - x, to.z - z];
  return Math.atan2(dirX * dz - dirZ * dx, dirX * dx + dirZ * dz);
}

/** Draws an arc that begins at the main road, as a line x0, z0, x1, z1 … */
function arc(from: Heading, r: number, angle: number, step: number): { line: Float64Array; end: Heading } {
  const arcM = r * Math.abs(angle);
  const steps = Math.max(1, Math.ceil(arcM / step));
  let { x, z } = from;
  let heading = Math.atan2(from.dirZ, from.dirX);
  const line = new Float64Array(2 * steps + 2);
  line[0] = x;
  line[1] = z;
  for (let n = 1; n <= steps; n++) {
    heading += angle / steps / 2;
    line[2 * n] = x += (Math.cos(heading) * arcM) / steps;
    line[2 * n + 1] = z += (Math.sin(heading) * arcM) / steps;
    heading += angle / steps / 2;
  }
  return { line, end: { x, z, dirX: Math.cos(heading), dirZ: Math.sin(heading) } };
}

/**
 * Joins two arcs, which both lead away from the main road, by a Bézier curve between their ends. Has to be quick: a
 * search draws thousands of lines.
 */
function joined(
  away: ReturnType<typeof arc>,
  back: ReturnType<typeof arc>,
  handleM: number,
  step: number,
): Float64Array {
  const [a, d] = [away.end, back.end];
  const b = { x: a.x + a.dirX * handleM, z: a.z + a.dirZ * handleM };
  const c = { x: d.x + d.dirX * handleM, z: d.z + d.dirZ * handleM };
  const pieces = Math.max(32, Math.ceil((Math.hypot(d.x - a.x, d.z - a.z) + 2.5 * handleM) / step));
  const line = new Float64Array(away.line.length + 2 * (pieces - 1) + back.line.length);
  line.set(away.line);
  let n = away.line.length;
  for (let piece = 1; piece < pieces; piece++) {
    const t = piece / pieces;
    const u = 1 - t;
    line[n++] = u * u * u * a.x + 3 * u * u * t * b.x + 3 * u * t * t * c.x + t * t * t * d.x;
    line[n++] = u * u * u * a.z + 3 * u * u * t * b.z + 3 * u * t * t * c.z + t * t * t * d.z;
  }
  for (let k = back.line.length - 2; k >= 0; k -= 2) {
    line[n++] = back.line[k];
    line[n++] = back.line[k + 1];
  }
  return line;
}
