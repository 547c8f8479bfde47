import { ColorMeshBuilder, type FaceOptions } from "../src/world/city/mesh/colorMeshBuilder";
import type { CityDetailChunks } from "../src/world/city/street/cityDetailChunks";
import type { Point } from "../src/world/mesh/polygons";

/** The box that a solid fills, in the frame of its thing. */
interface Ground {
  x: number;
  z: number;
  yaw: number;
  low: Point;
  high: Point;
}

/** Somebody steps over what is lower, and walks below what is higher. */
const stepM = 0.3;
const headM = 1.65;

/** Remembers where the small things of a street stand. */
export class GroundBuilder extends ColorMeshBuilder {
  readonly #grounds: Ground[] = [];
  #at = { x: 0, y: 0, z: 0, yaw: 0 };

  override frame(x = 0, y = 0, z = 0, yaw = 0, scale = 1): this {
    this.#at = { x, y, z, yaw };
    return super.frame(x, y, z, yaw, scale);
  }

  override hull(
    points: readonly Point[],
    faces: readonly (readonly number[])[],
    hex: number,
    options: FaceOptions = {},
  ): void {
    super.hull(points, faces, hex, options);
    const { x, y, z, yaw } = this.#at;
    const end = (pick: typeof Math.min): Point => [
      pick(...points.map((point) => point[0])),
      y + pick(...points.map((point) => point[1])),
      pick(...points.map((point) => point[2])),
    ];
    this.#grounds.push({ x, z, yaw, low: end(Math.min), high: end(Math.max) });
  }

  /**
   * How deep somebody or something round who stands there reaches into the nearest solid; negative if they stand free.
   */
  depthAt({ x, y, z }: Record<"x" | "y" | "z", number>, radius: number): number {
    return Math.max(
      -Infinity,
      ...this.#grounds.map((ground) => {
        const [dx, dz] = [x - ground.x, z - ground.z];
        if (Math.abs(dx) > 25 || Math.abs(dz) > 25 || ground.high[1] < y + stepM || ground.low[1] > y + headM)
          return -Infinity;
        const [cos, sin] = [Math.cos(ground.yaw), Math.sin(ground.yaw)];
        const out = (at: number, axis: 0 | 2) => Math.max(0, ground.low[axis] - at, at - ground.high[axis]);
        return radius - Math.hypot(out(dx * cos + dz * sin, 0), out(dz * cos - dx * sin, 2));
      }),
    );
  }
}

/** Makes all pieces of a street remember where their things stand. */
export function watchGrounds({ list }: CityDetailChunks): GroundBuilder[] {
  return list.map((chunk) => {
    const detail = new GroundBuilder();
    Object.assign(chunk, { detail });
    return detail;
  });
}
