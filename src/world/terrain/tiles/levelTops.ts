import { BufferAttribute, BufferGeometry, type TypedArray } from "three";
import type { WorldLayout } from "../../records";

/** Least distance of table lands and towers to any road, in metres. */
const fromRoadM = 100;
/** A node counts as a top if at least this many of its eight neighbours lie far below it, and none far above. */
const fewestBelow = 5;
/** Drop that counts as "far below", and rise that counts as "far above", in steps of the grid. */
const farBelow = 0.8;
const farAbove = 0.25;

/**
 * Finds the nodes of a tile that are the level top of a desert's steep tower, 1 for each; undefined when there are
 * none. Where only a node or two reach a top, straight lines to their neighbours would draw a pointed hat. `ground` has
 * one more row on each side.
 */
export function findTops(
  { theme, grid }: Pick<WorldLayout, "theme" | "grid">,
  ground: Float32Array,
  side: number,
  step: number,
  x0: number,
  z0: number,
): Uint8Array | undefined {
  if (theme.id !== "canyon") return undefined;
  let tops: Uint8Array | undefined;
  for (let node = 0; node < side * side; node++) {
    const [i, j] = [node % side, Math.floor(node / side)];
    const at = (j + 1) * (side + 2) + i + 1;
    let below = 0;
    let isTop = true;
    for (let k = 0; k < 9; k++) {
      const drop = ground[at] - ground[at + (Math.floor(k / 3) - 1) * (side + 2) + (k % 3) - 1];
      if (drop > farBelow * step) below++;
      isTop &&= drop > -farAbove * step;
    }
    if (!isTop || below < fewestBelow || grid.dRoadAt(x0 + i * step, z0 + j * step) < fromRoadM) continue;
    tops ??= new Uint8Array(side * side);
    tops[node] = 1;
  }
  return tops;
}

/**
 * Whether the cell whose first corner is vertex `a` is cut into triangles from there to the far corner, or across. The
 * flatter way follows ledges and shores; any other rule cuts teeth into them.
 */
export function isCutForwards(heights: Float32Array, a: number, side: number): boolean {
  return Math.abs(heights[a + side + 1] - heights[a]) <= Math.abs(heights[a + 1] - heights[a + side]);
}

/**
 * Share of the way from a top to the node at its foot at which the rim lies. Each differs, or towers would be boxes.
 */
export const rimShare = (footM: number): number => 0.7 + 0.16 * (3.7 * footM - Math.floor(3.7 * footM));
export const rimHeight = (topM: number, footM: number): number => topM - 0.05 * (topM - footM);

/**
 * Height at a place in the cell whose first corner is node `at`. Undefined where the ground is drawn straight from node
 * to node.
 */
export function heightNearTop(
  heights: Float32Array,
  tops: Uint8Array,
  at: number,
  side: number,
  u: number,
  v: number,
  isCutForwards: boolean,
): number | undefined {
  const alongX = at + 1;
  const alongZ = at + side;
  const across = alongZ + 1;
  // The corners come in the same order as in the mesh, since it decides where the walls are cut.
  if (isCutForwards)
    return u >= v
      ? heightWithin(heights, tops, at, across, alongX, v, u - v)
      : heightWithin(heights, tops, at, alongZ, across, v - u, u);
  return u + v <= 1
    ? heightWithin(heights, tops, at, alongZ, alongX, v, u)
    : heightWithin(heights, tops, across, alongX, alongZ, 1 - v, 1 - u);
}

/**
 * Height in the triangle of three nodes. `nearB` and `nearC` are barycentric coordinates: the weights of the second and
 * the third.
 */
function heightWithin(
  heights: Float32Array,
  tops: Uint8Array,
  a: number,
  b: number,
  c: number,
  nearB: number,
  nearC: number,
): number | undefined {
  if (tops[a] === tops[b] && tops[b] === tops[c]) return undefined;
  const nearA = 1 - nearB - nearC;
  // Turns the triangle until its first corner is the one that differs from both others.
  if (tops[a] === tops[c]) return heightWithin(heights, tops, b, c, a, nearC, nearA);
  if (tops[a] === tops[b]) return heightWithin(heights, tops, c, a, b, nearA, nearB);
  const [hA, hB, hC] = [heights[a], heights[b], heights[c]];
  if (tops[a]) {
    const [shareB, shareC] = [rimShare(hB), rimShare(hC)];
    const [rimB, rimC] = [rimHeight(hA, hB), rimHeight(hA, hC)];
    const [toRimB, toRimC] = [nearB / shareB, nearC / shareC];
    if (toRimB + toRimC <= 1) return hA + (rimB - hA) * toRimB + (rimC - hA) * toRimC;
    if (toRimB + nearC <= 1)
      return rimC + (rimB - rimC) * toRimB + ((hC - rimC) * (nearC - shareC * (1 - toRimB))) / (1 - shareC);
    return rimB + ((hB - rimB) * (nearB - shareB * (1 - nearC))) / (1 - shareB) + (hC - rimB) * nearC;
  }
  const share = rimShare(hA);
  const [rimB, rimC] = [rimHeight(hB, hA), rimHeight(hC, hA)];
  const [toRimB, toRimC, toRims] = [nearB / (1 - share), nearC / (1 - share), nearA / share];
  if (toRims >= 1) return hA + (rimB - hA) * toRimB + (rimC - hA) * toRimC;
  if (toRims <= toRimC) return hB + (hC - hB) * (nearC - toRims * (1 - share)) + (rimC - hB) * toRims;
  return hB + (rimC - hB) * toRimC + (rimB - hB) * (toRims - toRimC);
}

/** Normal of the rim between the level top and the wall, which falls towards `x` and `z`. */
export function rimNormal(x: number, z: number): [x: number, y: number, z: number] {
  const lengthM = Math.hypot(x, z);
  return [(0.85 * x) / lengthM, 0.53, (0.85 * z) / lengthM];
}

/**
 * Adds a rim around the tops of a tile's ground. Its nodes stay the first vertices, row by row. At the tile's edge, the
 * ground meets its neighbour as before.
 */
export function withLevelTops(ground: BufferGeometry, tops: Uint8Array | undefined, side: number): BufferGeometry {
  if (!tops) return ground;
  const nodes = side * side;
  const { attributes, index } = ground;
  const first = attributes.position.count;
  const height = (vertex: number) => attributes.position.getY(vertex);
  const rims: { top: number; foot: number }[] = [];
  const known = new Map<number, number>();
  const rimOf = (top: number, foot: number): number => {
    const key = top * nodes + foot;
    if (!known.has(key)) known.set(key, first + rims.push({ top, foot }) - 1);
    return known.get(key)!;
  };
  const isOnEdge = (a: number, b: number) => {
    const [rowA, rowB] = [Math.floor(a / side), Math.floor(b / side)];
    return (rowA === rowB && rowA % (side - 1) === 0) || (a % side === b % side && (a % side) % (side - 1) === 0);
  };

  const triangles: number[] = [];
  for (let o = 0; o < index!.count; o += 3) {
    const corners = [index!.getX(o), index!.getX(o + 1), index!.getX(o + 2)];
    const count = Math.max(...corners) < nodes ? corners.reduce((sum, corner) => sum + tops[corner], 0) : 0;
    if (count % 3 === 0) {
      triangles.push(...corners);
      continue;
    }
    const k = corners.findIndex((corner) => tops[corner] === count % 2);
    const [a, b, c] = [corners[k], corners[(k + 1) % 3], corners[(k + 2) % 3]];
    const [rimB, rimC] = count === 1 ? [rimOf(a, b), rimOf(a, c)] : [rimOf(b, a), rimOf(c, a)];
    triangles.push(a, rimB, rimC);
    if (count === 1) triangles.push(rimB, c, rimC, rimB, b, c);
    else triangles.push(rimB, b, rimC, b, c, rimC);
    // The skirt at the tile's edge only reaches up to the straight line between two nodes: this closes the gap to the
    // rim.
    if (isOnEdge(a, b)) triangles.push(b, rimB, a);
    if (isOnEdge(a, c)) triangles.push(a, rimC, c);
  }

  const drawn = new BufferGeometry();
  for (const [name, { array, itemSize }] of Object.entries(attributes)) {
    const values = new (array.constructor as new (length: number) => TypedArray)(array.length + rims.length * itemSize);
    values.set(array);
    rims.forEach(({ top, foot }, n) => {
      const share = rimShare(height(foot));
      for (let k = 0; k < itemSize; k++)
        values[array.length + n * itemSize + k] =
          array[top * itemSize + k] * (1 - share) + array[foot * itemSize + k] * share;
    });
    drawn.setAttribute(name, new BufferAttribute(values, itemSize));
  }
  const { position, normal, aMix } = drawn.attributes;
  rims.forEach(({ top, foot }, n) => {
    position.setY(first + n, rimHeight(height(top), height(foot)));
    normal.setXYZ(
      first + n,
      ...rimNormal(position.getX(foot) - position.getX(top), position.getZ(foot) - position.getZ(top)),
    );
    // The top and its rim are bare rock.
    for (const vertex of [top, first + n]) aMix.setX(vertex, 1);
  });
  return drawn.setIndex(new BufferAttribute(new Uint16Array(triangles), 1));
}
