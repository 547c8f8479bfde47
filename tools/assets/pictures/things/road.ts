import { CatmullRomCurve3, Vector3 } from "three";
import { hexColour, linearColour, mixColours } from "../../../../src/core/colour";
import { lerp, smoothStep } from "../../../../src/core/easing";
import { clamp } from "../../../../src/core/numbers";
import { addVertex, emptyMesh, type Mesh } from "../../kit/mesh";
import type { Point } from "../../kit/vectors";
import type { Paint } from "../draw/paint";
import type { Thing } from "../draw/plate";

/** Height of the ground at x, z. */
export type Land = (x: number, z: number) => number;

export interface RoadOptions {
  halfWidthM?: number;
  colour?: number;
}

const cellM = 24;
/**
 * How far beside the road the ground is still level with it, and from where on it has its own height again, in metres.
 */
const shoulderM = 1.5;
const slopeM = 16;
const keyOf = (column: number, row: number) => column * 65_536 + row;

/** A road over the land, by the points that it passes on the map. */
export class Road {
  readonly points: readonly Point[];
  readonly #cells = new Map<number, number[]>();
  readonly #options: Required<RoadOptions>;

  constructor(
    passes: readonly (readonly [x: number, z: number])[],
    private readonly wild: Land,
    options: RoadOptions = {},
  ) {
    this.#options = { halfWidthM: 3.2, colour: 0x64919b, ...options };
    const curve = new CatmullRomCurve3(
      passes.map(([x, z]) => new Vector3(x, 0, z)),
      false,
      "centripetal",
    );
    const flat = curve.getSpacedPoints(Math.ceil(curve.getLength() / 1.2));
    const heights = flat.map(({ x, z }) => wild(x, z));
    // A mean over about 70 m: roads cut through bumps and bridge dips.
    this.points = flat.map(({ x, z }, i) => {
      const around = heights.slice(Math.max(0, i - 28), i + 29);
      return [x, around.reduce((sum, height) => sum + height, 0) / around.length, z];
    });
    this.points.forEach(([x, , z], i) => {
      const key = keyOf(Math.floor(x / cellM), Math.floor(z / cellM));
      this.#cells.set(key, [...(this.#cells.get(key) ?? []), i]);
    });
  }

  /**
   * Returns the distance to the road's middle and the road's height there. From 24 m on, these may be Infinity and 0.
   */
  nearest(x: number, z: number): { distance: number; height: number } {
    let [least, nearest] = [Infinity, 0];
    const [column, row] = [Math.floor(x / cellM), Math.floor(z / cellM)];
    for (let i = column - 1; i <= column + 1; i++) {
      for (let j = row - 1; j <= row + 1; j++) {
        for (const point of this.#cells.get(keyOf(i, j)) ?? []) {
          const distance = (this.points[point][0] - x) ** 2 + (this.points[point][2] - z) ** 2;
          if (distance < least) [least, nearest] = [distance, point];
        }
      }
    }
    if (least === Infinity) return { distance: Infinity, height: 0 };
    // Between its points the road rises evenly: without this, the ground beside it would be terraced.
    const i = Math.min(Math.max(1, nearest), this.points.length - 2);
    const [before, after, [px, height, pz]] = [this.points[i - 1], this.points[i + 1], this.points[nearest]];
    const [dx, dz] = [after[0] - before[0], after[2] - before[2]];
    const ahead = clamp(((x - px) * dx + (z - pz) * dz) / (dx * dx + dz * dz), -0.5, 0.5);
    return { distance: Math.sqrt(least), height: height + ahead * (after[1] - before[1]) };
  }

  /** The ground with the road built into it. */
  readonly land: Land = (x, z) => {
    const { distance, height } = this.nearest(x, z);
    const wild = this.wild(x, z);
    if (distance > cellM) return wild;
    const { halfWidthM } = this.#options;
    const sunk = height - 0.12;
    return lerp(sunk, wild, smoothStep(halfWidthM + shoulderM, Math.min(cellM, halfWidthM + slopeM), distance));
  };

  /**
   * A point `along` metres from the start, `beside` metres to the right, and how the road runs there: radians from +Z,
   * and metres up per metre.
   */
  at(along: number, beside = 0): { at: Point; yaw: number; grade: number } {
    const i = Math.min(Math.max(1, Math.round(along / 1.2)), this.points.length - 2);
    const [x, y, z] = this.points[i];
    const yaw = Math.atan2(
      this.points[i + 1][0] - this.points[i - 1][0],
      this.points[i + 1][2] - this.points[i - 1][2],
    );
    const grade = (this.points[i + 1][1] - this.points[i - 1][1]) / 2.4;
    return { at: [x - Math.cos(yaw) * beside, y, z + Math.sin(yaw) * beside], yaw, grade };
  }

  things(eye: Point): Thing[] {
    const { halfWidthM, colour } = this.#options;
    const paint = (hex: number, lift: number): Paint => ({ colour: linearColour(hex), lift, isShadowless: true });
    const isFar = (i: number) => Math.hypot(this.points[i][0] - eye[0], this.points[i][2] - eye[2]) > 130;
    const edge = halfWidthM - 0.25;
    const line = paint(0xe6f0ea, 0.003);
    return [
      { mesh: this.#ribbon(-halfWidthM, halfWidthM, 0, (i) => !isFar(i)), paint: paint(colour, 0.002) },
      // The road's far part is lifted more: far ground is coarse and would cover it.
      {
        mesh: this.#ribbon(-halfWidthM, halfWidthM, 0, isFar),
        paint: paint(hexColour(mixColours(linearColour(colour), linearColour(0xe6f0ea), 0.12)), 0.012),
      },
      ...[-1, 1].map((side) => ({
        mesh: this.#ribbon(side * edge - 0.07, side * edge + 0.07, 0.01, (i) => !isFar(i)),
        paint: line,
      })),
      { mesh: this.#ribbon(-0.07, 0.07, 0.01, (i) => i % 8 < 3 && !isFar(i)), paint: line },
    ];
  }

  #ribbon(from: number, to: number, above: number, isPainted: (i: number) => boolean): Mesh {
    const mesh = emptyMesh();
    const columns = 4;
    this.points.forEach((_, i) => {
      for (let column = 0; column <= columns; column++) {
        const {
          at: [x, y, z],
        } = this.at(i * 1.2, lerp(from, to, column / columns));
        addVertex(mesh, [x, y + above, z], [0, 1, 0], column / columns);
      }
      if (i === 0 || !isPainted(i)) return;
      for (let column = 0; column < columns; column++) {
        const at = i * (columns + 1) + column;
        mesh.indices.push(at, at + 1, at - columns - 1, at + 1, at - columns, at - columns - 1);
      }
    });
    return mesh;
  }
}
