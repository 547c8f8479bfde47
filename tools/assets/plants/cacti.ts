import { chance } from "../kit/chance";
import { facesOfBall } from "../kit/growth/ball";
import { blossoms } from "../kit/growth/blossoms";
import type { Clump } from "../kit/growth/leaves";
import { addVertex, emptyMesh, joined, type Mesh, pointOf, tube } from "../kit/mesh";
import type { Part } from "../kit/model";
import { noise3 } from "../kit/noise";
import type { Ramp } from "../kit/ramp";
import { type Point, unit } from "../kit/vectors";

const green: Ramp = [0x20391f, 0x446a38, 0x6f9452, 0xa5b97c];
const pinkish: Ramp = [0xc8326a, 0xe8608a, 0xf7a9b8];
const yellow: Ramp = [0xe0a21c, 0xf4cf44, 0xfbe891];

export interface ColumnsForm {
  columns: readonly Column[];
  ribs: number;
  /** Number of flowers on the tops of all columns together. */
  flowers?: number;
}

interface Column {
  at: readonly [x: number, z: number];
  heightM: number;
  radiusM: number;
  /**
   * Arms: height at which they leave the column, direction in radians, distance from the column, and height of their
   * tip.
   */
  arms?: readonly (readonly [fromM: number, turn: number, outM: number, toM: number])[];
}

/** Ribbed columns, alone, with arms or in a group. */
export function columns(name: string, { columns: all, ribs, flowers = 0 }: ColumnsForm, isLow: boolean): Part[] {
  const draw = chance(name);
  const lines = all.flatMap(({ at: [x, z], heightM, radiusM, arms = [] }) => [
    { radiusM, points: upright(x, z, heightM, isLow ? 1 : 4) },
    ...arms.map(([fromM, turn, outM, toM]) => {
      const [cos, sin] = [Math.cos(turn), Math.sin(turn)];
      const along = (out: number, y: number): Point => [x + cos * out, y, z + sin * out];
      const points = isLow
        ? [along(0, fromM), along(outM, fromM + 0.2 * outM), along(outM, toM)]
        : [
            along(0, fromM),
            along(0.7 * outM, fromM + 0.08 * outM),
            along(outM, fromM + 0.42 * outM),
            along(outM * 1.02, (fromM + toM) / 2),
            along(outM, toM),
          ];
      return { radiusM: radiusM * 0.62, points };
    }),
  ]);
  const mesh = joined(...lines.map(({ points, radiusM }) => ribbed(points, radiusM, isLow ? 0 : ribs)));
  const tops = lines.map(({ points, radiusM }): Clump => ({
    at: points.at(-1)!,
    radius: [radiusM * 0.6, radiusM * 0.8, radiusM * 0.6],
  }));
  return [{ material: "leaves", mesh, paint: { ramp: green } }, ...flowersOn(name, tops, flowers, 0.05, isLow)];

  function upright(x: number, z: number, heightM: number, steps: number): Point[] {
    const lean = draw.between(-0.03, 0.03) * heightM;
    return Array.from({ length: steps + 1 }, (_, i) => [x + lean * (i / steps) ** 2, (heightM * i) / steps, z]);
  }
}

/** Ridges and grooves along a line, closed by a dome. */
function ribbed(points: readonly Point[], radiusM: number, ribs: number): Mesh {
  const [end, before] = [points.at(-1)!, points.at(-2)!];
  const to = unit([end[0] - before[0], end[1] - before[1], end[2] - before[2]]);
  const back = (share: number): Point => [
    end[0] - to[0] * radiusM * share,
    end[1] - to[1] * radiusM * share,
    end[2] - to[2] * radiusM * share,
  ];
  const line = [...points.slice(0, -1), back(1), back(0.3), end];
  const radii = line.map((_, i) =>
    i === line.length - 1 ? 0.02 : i === line.length - 2 ? radiusM * 0.72 : i === 0 ? radiusM * 0.88 : radiusM,
  );
  const sides = ribs === 0 ? 4 : 2 * ribs;
  const mesh = tube(line, radii, sides);
  const isGroove = (vertex: number) => ribs > 0 && (vertex % (sides + 1)) % 2 === 1;
  return flanked(
    {
      ...mesh,
      positions: mesh.positions.map((value, i) => {
        const vertex = Math.floor(i / 3);
        const middle = line[Math.floor(vertex / (sides + 1))][i % 3];
        return isGroove(vertex) ? middle + (value - middle) * 0.78 : value;
      }),
    },
    sides,
    ribs > 0,
  );
}

/** Each rib has a light flank and a dark one, from top to bottom. */
function flanked(mesh: Mesh, sides: number, hasRibs: boolean): Mesh {
  const result = emptyMesh();
  mesh.indices.forEach((vertex, i) => {
    const side = Math.floor(i / 6) % sides;
    const shade = (hasRibs ? (side % 2 ? 0.72 : 0.32) : 0.5) + 0.16 * (noise3(side * 3.7, 1, 1) - 0.5);
    result.indices.push(addVertex(result, pointOf(mesh.positions, vertex), pointOf(mesh.normals, vertex), shade));
  });
  return result;
}

interface BarrelForm {
  balls: readonly (readonly [x: number, z: number, radiusM: number, heightM: number])[];
  ribs: number;
  flowers: number;
}

/** One ribbed ball, or several that grew together. */
export function barrel(name: string, { balls, ribs, flowers }: BarrelForm, isLow: boolean): Part[] {
  const steps = isLow ? 3 : 7;
  const sides = isLow ? Math.min(12, Math.floor(30 / balls.length)) : 2 * ribs;
  const mesh = joined(
    ...balls.map(([x, z, radiusM, heightM]) => {
      const shares = Array.from({ length: steps + 1 }, (_, i) => i / steps);
      const line = shares.map((share): Point => [
        x,
        (heightM * (1 - Math.cos((0.12 + 0.88 * share) * Math.PI))) / 2 - 0.03 * heightM,
        z,
      ]);
      const round = tube(
        line,
        shares.map((share) => Math.max(0.01, radiusM * Math.sin((0.12 + 0.88 * share) * Math.PI) ** 0.8)),
        sides,
      );
      const isGroove = (vertex: number) => !isLow && (vertex % (sides + 1)) % 2 === 1;
      return flanked(
        {
          ...round,
          positions: round.positions.map((value, i) => {
            const middle = [x, value, z][i % 3];
            return isGroove(Math.floor(i / 3)) ? middle + (value - middle) * 0.84 : value;
          }),
        },
        sides,
        !isLow,
      );
    }),
  );
  const tops = balls.map(([x, z, radiusM, heightM]): Clump => ({
    at: [x, heightM * 0.86, z],
    radius: [radiusM * 0.45, heightM * 0.1, radiusM * 0.45],
  }));
  return [{ material: "leaves", mesh, paint: { ramp: green } }, ...flowersOn(name, tops, flowers, 0.045, isLow)];
}

/** Flat pads that grow out of each other's edges. */
export function pricklyPear(
  name: string,
  { pads, padM, fruits }: { pads: number; padM: number; fruits: number },
  isLow: boolean,
): Part[] {
  const draw = chance(name);
  const made: { at: Point; turn: number; tilt: number; size: number }[] = [];
  for (let i = 0; i < pads; i++) {
    const size = padM * draw.between(0.8, 1.1);
    const [turn, tilt] = [draw.between(0, Math.PI), draw.between(-0.5, 0.5)];
    if (i < Math.ceil(pads / 4)) {
      made.push({
        at: [draw.between(-0.5, 0.5) * padM * 1.6, size * 0.85, draw.between(-0.5, 0.5) * padM * 1.6],
        turn,
        tilt,
        size,
      });
      continue;
    }
    const below = made[Math.floor((i - Math.ceil(pads / 4)) / 1.6)];
    const side = i % 2 ? 0.75 : -0.65;
    const edge = onPad(below, side, Math.sqrt(1 - side * side));
    made.push({
      at: [
        edge[0] + Math.sin(tilt) * size * 0.8 * Math.cos(turn),
        edge[1] + size * 0.8,
        edge[2] + Math.sin(tilt) * size * 0.8 * Math.sin(turn),
      ],
      turn,
      tilt,
      size,
    });
  }
  const mesh = emptyMesh();
  made.forEach((pad, i) => {
    for (const corners of facesOfBall(isLow ? 0 : 1)) {
      mesh.indices.push(
        ...corners.map(([x, y, z]) =>
          addVertex(
            mesh,
            onPad(pad, x, y, z),
            onPad({ ...pad, at: [0, 0, 0], size: 1 }, x * 0.3, y * 0.3, z * 6),
            0.35 + 0.25 * y + 0.35 * noise3(x * 5 + i, y * 5, z),
          ),
        ),
      );
    }
  });
  const edges = made
    .slice(-Math.ceil(pads * 0.6))
    .map((pad): Clump => ({ at: onPad(pad, 0, 0.75), radius: [pad.size * 0.5, pad.size * 0.3, pad.size * 0.5] }));
  return [
    { material: "leaves", mesh, paint: { ramp: green } },
    ...flowersOn(name, edges, isLow ? 0 : fruits, padM * 0.13, isLow),
  ];
}

function onPad(
  { at, turn, tilt, size }: { at: Point; turn: number; tilt: number; size: number },
  x: number,
  y: number,
  z = 0,
): Point {
  // Pads are narrower at their foot.
  const across = x * size * 0.72 * (1 + 0.22 * y);
  const [up, thick] = [y * size, z * size * 0.13];
  const leaning = across + up * Math.sin(tilt);
  return [
    at[0] + leaning * Math.cos(turn) - thick * Math.sin(turn),
    at[1] + up * Math.cos(tilt),
    at[2] + leaning * Math.sin(turn) + thick * Math.cos(turn),
  ];
}

function flowersOn(name: string, tops: readonly Clump[], count: number, sizeM: number, isLow: boolean): Part[] {
  const draw = chance(`${name} flowers`);
  if (count === 0) return [];
  const colours = draw() < 0.5 ? yellow : pinkish;
  return blossoms(
    draw,
    tops,
    { material: "leaves_bluete", colours, count, sizeM: [sizeM, sizeM * 1.2] },
    isLow ? "low" : "full",
  );
}
