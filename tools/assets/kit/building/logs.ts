import type { Structure } from "./structure";
import type { WallForm } from "./walls";

interface LogWall extends WallForm {
  logM: number;
  /** Which logs reach beyond the corners: every other one, so that those of the next wall fit between. */
  ends?: "even" | "odd";
}

/**
 * A wall of level logs, round enough to catch light above and shadow below. Openings begin and end between two logs.
 */
export function logWall<Material extends string>(
  structure: Structure<Material>,
  material: Material,
  form: LogWall,
): void {
  const { width, height, rise = 0, openings = [], shade = 0.5, isBelowEaves = false, logM, ends } = form;
  const out = 0.06;
  const halfAt = (y: number) => (y <= height ? width / 2 : ((width / 2) * Math.max(0, height + rise - y)) / rise);
  const count = Math.round((height + rise) / logM);
  for (let row = 0; row < count; row++) {
    const [low, high] = [row, row + 1].map((edge) => ((height + rise) * edge) / count);
    const middle = (low + high) / 2;
    const holes = openings.filter(({ y, height: high }) => y < middle && y + high > middle).sort((a, b) => a.x - b.x);
    const own = shade + structure.chance.between(-0.08, 0.08) - (isBelowEaves && row >= count - 2 ? 0.16 : 0);
    const edges = [undefined, ...holes.flatMap(({ x, width: wide }) => [x - wide / 2, x + wide / 2]), undefined];
    for (let i = 0; i < edges.length; i += 2) {
      const [left, right] = [(y: number) => edges[i] ?? -halfAt(y), (y: number) => edges[i + 1] ?? halfAt(y)];
      structure.face(
        material,
        [
          [left(low), low, 0],
          [right(low), low, 0],
          [right(middle), middle, out],
          [left(middle), middle, out],
        ],
        own - 0.14,
      );
      structure.face(
        material,
        [
          [left(middle), middle, out],
          [right(middle), middle, out],
          [right(high), high, 0],
          [left(high), high, 0],
        ],
        own + 0.08,
      );
    }
    if (!ends || row % 2 !== (ends === "even" ? 0 : 1) || high > height + 0.01) continue;
    for (const side of [-1, 1])
      structure.box(material, [0.24, 0.86 * (high - low), 0.22], [side * (width / 2 + 0.12), low, -0.1], {
        shade: own + 0.04,
        without: side > 0 ? "-x" : "+x",
      });
  }
}

interface Corners {
  width: number;
  length: number;
  height: number;
  from?: number;
}

/** Builds posts in the corners: otherwise one would look through the corner, between the round logs of two walls. */
export function cornerPosts<Material extends string>(
  structure: Structure<Material>,
  material: Material,
  { width, length, height, from = 0 }: Corners,
): void {
  for (const x of [-1, 1])
    for (const z of [-1, 1]) {
      structure.box(material, [0.14, height, 0.14], [x * (width / 2 - 0.02), from, z * (length / 2 - 0.02)], {
        shade: 0.2,
        without: "-y+y",
      });
    }
}
