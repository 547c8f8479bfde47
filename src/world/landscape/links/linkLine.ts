import { lerp } from "../../../core/easing";
import type { JunctionKind, Side, Span } from "../../records";

/** A road in plan view, its points equally far apart. */
export interface LinkShape {
  xs: Float64Array;
  zs: Float64Array;
  /** Length in metres. */
  len: number;
}

/** A road that could leave the main one at its sample `k` and come back at `j`. */
export interface LinkCandidate {
  kind: JunctionKind;
  k: number;
  j: number;
  /** Side of the main road on which it leaves, and the one on which it comes back. */
  side: Side;
  sideB: Side;
  xs: Float64Array;
  zs: Float64Array;
  alts: Float64Array;
  /** Number of its last point beside the main road before it runs free, and of the first one after. */
  exitQ: number;
  joinQ: number;
  /** Stretches of the main road along which the edge is open: where the link leaves, and where it comes back. */
  exit: Span;
  join: Span;
}

/** Divides a line x0, z0, x1, z1 … into equal steps of about `spacingM`. Both ends stay where they are. */
export function resampleLine(line: Float64Array, spacingM: number): LinkShape {
  const ways = new Float64Array(line.length / 2);
  for (let k = 1; k < ways.length; k++) {
    const dx = line[2 * k] - line[2 * k - 2];
    const dz = line[2 * k + 1] - line[2 * k - 1];
    ways[k] = ways[k - 1] + Math.sqrt(dx * dx + dz * dz);
  }
  const len = ways[ways.length - 1];
  const pieces = Math.max(4, Math.round(len / spacingM));
  const xs = new Float64Array(pieces + 1);
  const zs = new Float64Array(pieces + 1);
  for (let piece = 0, k = 0; piece < pieces; piece++) {
    const way = (len * piece) / pieces;
    while (k < ways.length - 2 && ways[k + 1] <= way) k++;
    const share = (way - ways[k]) / (ways[k + 1] - ways[k] || 1);
    xs[piece] = lerp(line[2 * k], line[2 * k + 2], share);
    zs[piece] = lerp(line[2 * k + 1], line[2 * k + 3], share);
  }
  xs[pieces] = line[line.length - 2];
  zs[pieces] = line[line.length - 1];
  return { xs, zs, len };
}
