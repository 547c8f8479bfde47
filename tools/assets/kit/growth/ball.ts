import { IcosahedronGeometry } from "three";
import type { Point } from "../vectors";

const known = new Map<number, readonly (readonly Point[])[]>();

/** Triangles of a ball of radius 1, as their corners: 20 × (detail + 1)². */
export function facesOfBall(detail: number): readonly (readonly Point[])[] {
  const faces = known.get(detail) ?? readFaces(detail);
  known.set(detail, faces);
  return faces;
}

/** Returns a coarse ball of eight triangles, turned another way for each `turn`. */
export function coarseBall(turn: number): Point[][] {
  const [cos, sin] = [Math.cos(turn * 1.3), Math.sin(turn * 1.3)];
  const tilt = 0.35 * Math.sin(turn * 2.1);
  const ring = [0, 1, 2, 3].map((corner): Point =>
    corner % 2
      ? [-sin * (corner - 2), tilt * (corner - 2), cos * (corner - 2)]
      : [cos * (1 - corner), 0, sin * (1 - corner)],
  );
  return ring.flatMap(
    (here, i) =>
      [
        [[0, 1, 0], here, ring[(i + 1) % 4]],
        [[0, -1, 0], ring[(i + 1) % 4], here],
      ] as Point[][],
  );
}

function readFaces(detail: number): Point[][] {
  const { array } = new IcosahedronGeometry(1, detail).attributes.position;
  const corner = (i: number): Point => [array[i * 3], array[i * 3 + 1], array[i * 3 + 2]];
  return Array.from({ length: array.length / 9 }, (_, face) => [0, 1, 2].map((i) => corner(face * 3 + i)));
}
