import type { Point } from "../../../mesh/polygons";
import type { FacetMeshBuilder } from "../../mesh/facetMeshBuilder";
import { bridgePalette } from "./bridgePalette";

const footM = -3.2;
/** The chords end before the middle of their piers. */
const endM = 1.2;
const rivetRepeatM = 0.5;
/** From afar there are half as many members, twice as thick: the lattice stays as dense. */
const fine = { vertical: 0.42, diagonal: 0.34, hanger: 0.24 };
const coarse = { vertical: 0.8, diagonal: 0.8, hanger: 0.5 };

/**
 * Builds two curved chords with a lattice between them, from one pier to the next. Returns the height of the upper one
 * at a share of the way.
 */
export function archTruss(
  builder: FacetMeshBuilder,
  x0: number,
  x1: number,
  z: number,
  segments: number,
  isDetailed: boolean,
): { top: (share: number) => number } {
  const spanM = x1 - x0;
  const lowerRiseM = 0.135 * spanM;
  const arc = (share: number) => Math.max(0, 1 - (2 * share - 1) ** 2);
  const top = (share: number) => footM + (lowerRiseM + 0.05 * spanM) * arc(share) ** 0.72;
  const nodes = (height: (share: number) => number) =>
    Array.from({ length: segments + 1 }, (_, k): Point => {
      const share = k / segments;
      return [x0 + endM + (spanM - 2 * endM) * share, height(share), z];
    });
  const lower = nodes((share) => footM + lowerRiseM * arc(share));
  const upper = nodes(top);
  const member = (a: Point, b: Point, width: number) =>
    builder.balken(a, b, width, width, bridgePalette.truss, { uv: isDetailed, ohneEnden: true });

  const { vertical, diagonal, hanger } = isDetailed ? fine : coarse;
  const [width, height] = isDetailed ? [0.95, 1.05] : [1.1, 1.2];
  addChord(builder, upper, width, height, -1, isDetailed);
  addChord(builder, lower, 0.9 * width, 0.9 * height, 1, isDetailed);
  for (let k = 0; k < segments; k++) {
    if (k > 0) member(lower[k], upper[k], vertical);
    // Diagonals lean towards the middle, counter-diagonals away from it.
    const [inward, outward] = [
      [lower[k], upper[k + 1]],
      [upper[k], lower[k + 1]],
    ];
    const isFirstHalf = k < segments / 2;
    const [main, counter] = isFirstHalf ? [inward, outward] : [outward, inward];
    member(main[0], main[1], diagonal);
    if (isDetailed && k >= Math.floor(0.35 * segments) && k < Math.ceil(0.65 * segments))
      member(counter[0], counter[1], 0.22);
    const [x, y] = lower[k];
    if (k > 0 && y > 0.6) member([x, -0.15, z], [x, y - 0.45, z], hanger);
  }
  return { top };
}

/**
 * Adds one chord, bent without a gap at its nodes. Plates hold the lattice there, which lies above or below it: they
 * taper, or the chord would look like a saw.
 */
function addChord(
  builder: FacetMeshBuilder,
  nodes: readonly Point[],
  width: number,
  height: number,
  latticeAbove: -1 | 1,
  isDetailed: boolean,
): void {
  const bends = nodes.map(([x, y, z], k) => {
    const [before, after] = [nodes[Math.max(0, k - 1)], nodes[Math.min(nodes.length - 1, k + 1)]];
    const [dx, dy] = [after[0] - before[0], after[1] - before[1]];
    const length = Math.hypot(dx, dy);
    const at = (alongM: number, upM: number, aside: number): Point => [
      x + (dx * alongM - dy * upM) / length,
      y + (dy * alongM + dx * upM) / length,
      z + aside,
    ];
    return { at, middle: [x, y, z] as const };
  });
  const corners = [
    [-1, -1],
    [-1, 1],
    [1, 1],
    [1, -1],
  ] as const;
  for (let k = 1; k < bends.length; k++) {
    const [a, b] = [bends[k - 1], bends[k]];
    const inside = a.middle.map((value, axis) => (value + b.middle[axis]) / 2) as unknown as Point;
    const repeats = Math.hypot(b.middle[0] - a.middle[0], b.middle[1] - a.middle[1]) / rivetRepeatM;
    corners.forEach(([up, aside], side) => {
      const [nextUp, nextAside] = corners[(side + 1) % 4];
      const edge = ({ at }: typeof a, above: number, beside: number) =>
        at(0, (above * height) / 2, (beside * width) / 2);
      builder.flaecheAussen(
        [edge(a, up, aside), edge(b, up, aside), edge(b, nextUp, nextAside), edge(a, nextUp, nextAside)],
        isDetailed
          ? [
              [0, 0],
              [repeats, 0],
              [repeats, 1],
              [0, 1],
            ]
          : null,
        bridgePalette.chord,
        inside,
      );
    });
  }
  if (!isDetailed) return;
  const tip = latticeAbove * (height / 2 + 0.3);
  const outline = [
    [-1.6, 0],
    [-0.45, tip],
    [0.45, tip],
    [1.6, 0],
  ] as const;
  for (const { at, middle } of bends.slice(1, -1)) {
    const [near, far] = [-1, 1].map((side) =>
      outline.map(([alongM, upM]) => at(alongM, upM, side * (width / 2 + 0.03))),
    );
    for (const side of [near, far]) builder.flaecheAussen(side, null, bridgePalette.chord, middle);
    for (let k = 1; k < outline.length; k++)
      builder.flaecheAussen([near[k - 1], near[k], far[k], far[k - 1]], null, bridgePalette.chord, middle);
  }
}
