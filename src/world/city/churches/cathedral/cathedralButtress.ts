import type { Point } from "../../../mesh/polygons";
import { boxCorners, boxFaces } from "../../../mesh/solids";
import { stoneCellSpec } from "../../../scenery/stone/stoneCells";
import type { GroundPoint, StoneMeshBuilder } from "../../../scenery/stone/stoneMeshBuilder";
import { flyingButtress } from "../gothic/flyingButtress";
import { pinnacle } from "../gothic/pinnacle";
import { type CathedralContext, stoneTone, tallPanels } from "./cathedralContext";

type Ends = readonly [from: number, to: number];

const stone = stoneCellSpec("STONE", 2);
const archWidth = 0.9;
const archThick = 0.55;
const archPieces = 5;
/** Longer arches rest on a pier half-way. */
const longestFlightM = 9;

/** Returns a function that finds the point `a` metres from a base along a direction, and `aside` metres to its side. */
const along =
  ([x, z]: GroundPoint, [ux, uz]: GroundPoint) =>
  (a: number, y: number, aside = 0): Point => [x + a * ux - aside * uz, y, z + a * uz + aside * ux];

/** A block from `a0` to `a1` metres along a direction. Its top may rise inwards by `slope`. */
export function buttressPier(
  b: StoneMeshBuilder,
  base: GroundPoint,
  dir: GroundPoint,
  [a0, a1]: Ends,
  halfWidth: number,
  [y0, y1]: Ends,
  colour: number,
  slope = 0,
): void {
  const at = along(base, dir);
  const panels = tallPanels(2 * halfWidth, y1 - y0, at(a0, y0, -halfWidth));
  const corners = boxCorners(a0, y0, -halfWidth, a1, y1, halfWidth).map(([a, y, aside]) => at(a, y, aside));
  b.hull(
    corners,
    boxFaces.filter((_, side) => side !== 2),
    colour,
    panels,
  );
  if (slope <= 0) return;
  const edge = (a: number, y: number) => [at(a, y, -halfWidth), at(a, y, halfWidth)];
  b.hull(
    [...edge(a0, y1), ...edge(a1, y1), ...edge(a1, y1 + slope)],
    [
      [0, 1, 5, 4],
      [2, 3, 5, 4],
      [0, 2, 4],
      [1, 3, 5],
    ],
    colour,
    stone,
  );
}

/**
 * Holds the vault from outside: a pier on the aisle's wall, from which arches reach `span` metres to the wall above.
 * `depth` is how far it stands out.
 */
export function cathedralButtress(
  context: CathedralContext,
  base: GroundPoint,
  dir: GroundPoint,
  span: number,
  depth: number,
): void {
  const { b, hi } = context;
  const colour = stoneTone(context);
  const at = along(base, dir);
  if (!hi) {
    buttressPier(b, base, dir, [-depth, 0.6], 1.2, [-0.5, 30], colour);
    for (const [a, y0, y1, radius] of [
      [-depth / 2 + 0.3, 30, 41, 1.3],
      [span - 0.5, 19.5, 53, 0.8],
    ]) {
      const [x, , z] = at(a, y0);
      b.prism(x, z, y0, y1, radius, 0, 4, colour, stone);
    }
    b.beam(at(0.3, 31), at(span - 0.8, 40), 0.9, 1.2, colour, stone);
    return;
  }

  const top = (a: number, y: number, h: number, radius: number, aside = 0) => {
    const [x, , z] = at(a, y, aside);
    pinnacle(b, x, y, z, h, radius, colour, true);
  };
  buttressPier(b, base, dir, [-depth, 0.6], 1.25, [-0.5, 16], colour, 1.2);
  buttressPier(b, base, dir, [-0.62 * depth, 0.6], 1.15, [16, 33], colour);
  top(-0.31 * depth + 0.3, 33, 13, 1);
  for (const aside of [-1.05, 1.05]) top(-0.31 * depth + 0.3, 32, 7.5, 0.45, aside);
  top(-0.82 * depth, 17.2, 6, 0.5);
  const isLong = span > longestFlightM;
  if (isLong) {
    buttressPier(b, base, dir, [span / 2 - 0.9, span / 2 + 0.9], 1, [19, 37], colour);
    top(span / 2, 37, 10, 0.8);
  }
  buttressPier(b, base, dir, [span - 0.9, span], 0.9, [19, 45.5], colour);
  top(span - 0.6, 45.5, 9, 0.65);

  const flight = (from: Ends, to: Ends, rise: number) => {
    flyingButtress(b, at(...from), at(...to), archWidth, archThick, rise, colour, archPieces);
  };
  for (const [low, high] of [
    [33, 41.5],
    [27, 35],
  ]) {
    const middle = low + 0.48 * (high - low);
    if (isLong) {
      flight([0.4, low], [span / 2 - 0.9, middle], 1.8);
      flight([span / 2 + 0.9, middle + 0.3], [span - 0.9, high], 1.6);
    } else {
      flight([0.4, low], [span - 0.9, high], 1.8);
    }
  }
}
