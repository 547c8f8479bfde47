import { clamp } from "../../../../src/core/numbers";
import type { Chance } from "../chance";
import { addVertex, type Mesh, pointOf, triangleCount } from "../mesh";
import { length, minus, plus, type Point, times, unit } from "../vectors";

export interface Candle {
  lengthM: number;
  /** Half the width of the candle's foot. */
  halfM: number;
  /** Number of triangles, which cross each other. */
  faces: number;
}

/**
 * Adds an upright candle of blossom. Its triangles share no corners, so the program takes each for a twig and draws
 * leaves on it, which are the petals here.
 */
export function addCandle(mesh: Mesh, draw: Chance, foot: Point, { lengthM, halfM, faces }: Candle): void {
  const first = draw() * Math.PI;
  const lean: Point = [draw.between(-0.12, 0.12) * lengthM, lengthM, draw.between(-0.12, 0.12) * lengthM];
  const shade = draw.between(-0.1, 0.1);
  for (let i = 0; i < faces; i++) {
    const turn = first + (i / faces) * Math.PI;
    const [x, z] = [Math.cos(turn), Math.sin(turn)];
    const corner = (aside: number, up: number, light: number) =>
      addVertex(
        mesh,
        plus(foot, plus(times(lean, up), [x * aside * halfM, 0, z * aside * halfM])),
        unit([0.4 * x * aside, 1, 0.4 * z * aside]),
        clamp(light + shade, 0, 1),
      );
    mesh.indices.push(corner(0.1, 1, 0.9), corner(-1, 0, 0.15), corner(1, 0, 0.15));
  }
}

/** Most metres that may lie between the middle of a candle and that of the nearest spray of leaves. */
const besideM = 0.2;

/** Moves each candle to the nearest leaves: otherwise it would hang in the air beside them. */
export function onLeaves(candles: Mesh, leaves: Mesh, faces: number): Mesh {
  const middleOf = (mesh: Mesh, first: number, count: number): Point =>
    times(
      mesh.indices
        .slice(3 * first, 3 * (first + count))
        .map((vertex) => pointOf(mesh.positions, vertex))
        .reduce(plus),
      1 / (3 * count),
    );
  const sprays = Array.from({ length: triangleCount(leaves) }, (_, i) => middleOf(leaves, i, 1));
  const positions = [...candles.positions];
  for (let i = 0; i < triangleCount(candles); i += faces) {
    const middle = middleOf(candles, i, faces);
    const awayM = (spray: Point) => length(minus(spray, middle));
    const nearest = sprays.reduce((best, spray) => (awayM(spray) < awayM(best) ? spray : best));
    const move = times(minus(nearest, middle), Math.max(0, 1 - besideM / awayM(nearest)));
    for (const vertex of candles.indices.slice(3 * i, 3 * (i + faces)))
      for (let axis = 0; axis < 3; axis++) positions[3 * vertex + axis] += move[axis];
  }
  return { ...candles, positions };
}
