import type { Point } from "../../../mesh/polygons";
import type { FacetMeshBuilder } from "../../mesh/facetMeshBuilder";
import { bridgePalette } from "./bridgePalette";

const footM = -3.2;
/** The chords end before the middle of their piers. */
const endM = 1.2;

/** Two curved chords with a lattice between them, from one pier to the next. Gives the height of the upper one at a share of the way. */
export function archTruss(builder: FacetMeshBuilder, x0: number, x1: number, z: number, segments: number, isDetailed: boolean): { top: (share: number) => number } {
  const spanM = x1 - x0;
  const lowerRiseM = 0.135 * spanM;
  const arc = (share: number) => Math.max(0, 1 - (2 * share - 1) ** 2);
  const top = (share: number) => footM + (lowerRiseM + 0.05 * spanM) * arc(share) ** 0.72;
  const nodes = (height: (share: number) => number) => Array.from({ length: segments + 1 }, (_, k): Point => {
    const share = k / segments;
    return [x0 + endM + (spanM - 2 * endM) * share, height(share), z];
  });
  const lower = nodes((share) => footM + lowerRiseM * arc(share));
  const upper = nodes(top);
  const member = (a: Point, b: Point, width: number, height = width, colour: number = bridgePalette.truss) =>
    builder.balken(a, b, width, height, colour, { uv: isDetailed, ohneEnden: true });

  const [width, height] = isDetailed ? [0.95, 1.05] : [1.1, 1.2];
  for (let k = 0; k < segments; k++) {
    member(upper[k], upper[k + 1], width, height, bridgePalette.chord);
    member(lower[k], lower[k + 1], 0.9 * width, 0.9 * height, bridgePalette.chord);
    if (k > 0) member(lower[k], upper[k], isDetailed ? 0.42 : 0.5);
    // They lean towards the middle, counter-diagonals away from it.
    const [inward, outward] = [[lower[k], upper[k + 1]], [upper[k], lower[k + 1]]];
    const isFirstHalf = k < segments / 2;
    const [main, counter] = isFirstHalf ? [inward, outward] : [outward, inward];
    member(main[0], main[1], 0.34);
    if (isDetailed && k >= Math.floor(0.35 * segments) && k < Math.ceil(0.65 * segments)) member(counter[0], counter[1], 0.22);
  }
  for (let k = 1; k < segments; k++) {
    const [x, y] = lower[k];
    if (isDetailed) for (const chord of [upper, lower]) addGusset(builder, chord[k - 1], chord[k], chord[k + 1], width + 0.05, height + 0.45);
    if (y > 0.6) member([x, -0.15, z], [x, y - 0.45, z], 0.24);
  }
  return { top };
}

/** The plate that holds a node's members. */
function addGusset(builder: FacetMeshBuilder, before: Point, [x, y, z]: Point, after: Point, width: number, height: number): void {
  const [dx, dy] = [after[0] - before[0], after[1] - before[1]];
  const half = 0.7 / Math.hypot(dx, dy);
  builder.balken([x - dx * half, y - dy * half, z], [x + dx * half, y + dy * half, z], width, height, bridgePalette.chord, { uv: true, ohneEnden: true });
}
