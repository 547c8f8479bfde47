import { lerp, smoothStep } from "../../../src/core/easing";
import { clamp } from "../../../src/core/numbers";
import { addVertex, emptyMesh, type Mesh } from "../kit/mesh";
import { normalAt, type Shape } from "../kit/shapes";
import { minus, plus, type Point, times, unit } from "../kit/vectors";

/** How hair is combed: from a parting to both sides, in locks as wide as a hand's finger. */
export interface Cut {
  /** The outside of all the hair, and the skin below it. */
  hair: Shape;
  skin: Shape;
  /** Number of locks on each side of the parting. */
  locks: number;
  /** Number of rows of vertices along each lock. */
  rows: number;
  /** How far left of the middle the parting runs, in metres. It leads from the forehead to the crown. */
  partingM: number;
  /** Direction of the foremost lock's end, from straight ahead, in radians. */
  face: number;
  /** How high the hairline stays before it turns down at the temple. */
  forehead: number;
  /** Height at which a lock ends, by its direction. */
  endM: (direction: number) => number;
  /** Whether this is the simple form. It has no parting: with few triangles, that would lay the skull bare. */
  isLow: boolean;
  /**
   * Most metres by which curls stand out from the hair's surface or lie below it. Without curls, hair is smooth along
   * its locks and shows its parting.
   */
  curlM?: number;
  /** Whether the hair hangs free; short hair lies on the skin. */
  hangs: boolean;
}

const middle: Point = [0, 1.7, -0.012];

/** Builds hair in locks. Each has a tone and a length of its own, and its edges go down to the skin. */
export function locksOf({
  hair,
  skin,
  locks,
  rows,
  partingM,
  face,
  forehead,
  endM,
  hangs,
  isLow,
  curlM = 0,
}: Cut): Mesh {
  const mesh = emptyMesh();
  /** Returns the outermost point of `shape` on the way out from the middle, or from the neck's axis below it. */
  const outermost = (shape: Shape, from: Point, way: Point): Point => {
    let out = 0.22;
    for (let step = 0; step < 26; step++) out = Math.max(0.01, out - 0.8 * shape(...plus(from, times(way, out))));
    return plus(from, times(way, out));
  };
  for (const side of [1, -1]) {
    const column = (i: number): { outer: Point[]; inner: Point[] } => {
      const share = i / locks;
      const direction = lerp(face, Math.PI, share);
      const top = unit([partingM, 0.092, lerp(0.074, -0.035, share)]);
      const endY = endM(direction) + (hangs ? 0.016 : 0.006) * ragged(i + 3 * side) * (share < 1 ? 1 : 0);
      // The way over the skull is a quarter of a circle; from there hair falls.
      const dome = 0.14;
      const overSkull = isLow ? rows - 1 : rows - 2;
      const wholeM = dome + middle[1] - endY;
      const places = Array.from({ length: rows + 1 }, (_, row) => {
        const alongM = !hangs
          ? (row / rows) * wholeM
          : row <= overSkull
            ? (row / overSkull) * dome
            : lerp(dome, wholeM, (row - overSkull) / (rows - overSkull));
        const turn = Math.min(1, alongM / dome);
        const fallenM = Math.max(0, alongM - dome);
        const aside = direction + (Math.PI - direction) * 0.42 * smoothStep(0.07, 0.2, fallenM);
        const level: Point = [side * Math.sin(aside), 0, Math.cos(aside)];
        const arch = forehead * Math.sin(Math.PI * turn) * (1 - share) ** 2;
        const way =
          turn < 1
            ? unit(
                plus(plus(times(top, Math.cos((turn * Math.PI) / 2)), times(level, Math.sin((turn * Math.PI) / 2))), [
                  0,
                  arch,
                  0,
                ]),
              )
            : level;
        const from: Point = [0, middle[1] - fallenM, middle[2] - 0.16 * Math.max(0, fallenM - 0.04)];
        return {
          from,
          way,
          relief: curlM
            ? curlM * ragged(3 * i + 5 * row)
            : (i % 2 === 0 ? 0.0022 : -0.0022) * smoothStep(0, 0.4, row / rows),
        };
      });
      const inner = places.map(({ from, way }) => plus(outermost(skin, from, way), times(way, -0.004)));
      return {
        inner,
        outer: places.map(({ from, way, relief }, row) =>
          row === 0 && !isLow && !curlM
            ? plus(inner[0], times(way, 0.012))
            : plus(outermost(hair, from, way), times(way, relief)),
        ),
      };
    };
    const columns = Array.from({ length: locks + 1 }, (_, i) => column(i));
    const lock = (left: readonly Point[], right: readonly Point[], tone: number) => {
      const rounding = 0.35;
      const vertices = left.map((place, row) => {
        const across = unit(minus(right[row], place));
        const shade = clamp(
          tone - 0.2 * smoothStep(0.3, 0, row / left.length) + (curlM ? 0.25 : 0.06) * ragged(7 * row + 40 * tone),
          0,
          1,
        );
        return [
          [place, -rounding],
          [right[row], rounding],
        ].map(([at, by]) =>
          addVertex(
            mesh,
            at as Point,
            unit(plus(normalAt(hair, at as Point, 0.004), times(across, by as number))),
            shade,
          ),
        );
      });
      for (let row = 1; row < vertices.length; row++) {
        const [[a, b], [c, d]] = [vertices[row - 1], vertices[row]];
        mesh.indices.push(...(side > 0 ? [a, c, b, b, c, d] : [a, b, c, b, d, c]));
      }
    };
    // Along the face the first lock turns in to the skin.
    lock(columns[0].inner, columns[0].outer, 0.3);
    for (let i = 0; i < locks; i++) {
      const [left, right] = [columns[i], columns[i + 1]];
      const ends = ({ outer, inner }: typeof left) => [...outer, ...(isLow && hangs ? [] : [inner[rows]])];
      lock(ends(left), ends(right), 0.5 + 0.28 * ragged(5 * i + 2 * side));
    }
  }
  return mesh;
}

/** −1 to 1, without any order that an eye would find. */
const ragged = (which: number): number => Math.sin(which * 12.9898 + 1.3) * Math.cos(which * 4.1414);
