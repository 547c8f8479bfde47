import { cross, dot, minus, type Point, unit } from "../../kit/vectors";

export interface View {
  at: Point;
  /** What stands in the middle of the picture. */
  to: Point;
  /** Vertical field of view: from the lower to the upper edge of the picture. */
  fovDegrees: number;
}

/** Finds where things stand in a picture, and what a pixel looks at. */
export class Camera {
  readonly forward: Point;
  readonly right: Point;
  readonly up: Point;
  readonly focal: number;

  constructor(
    readonly view: View,
    readonly width: number,
    readonly height: number,
  ) {
    this.forward = unit(minus(view.to, view.at));
    this.right = unit(cross(this.forward, [0, 1, 0]));
    this.up = cross(this.right, this.forward);
    this.focal = height / 2 / Math.tan((view.fovDegrees * Math.PI) / 360);
  }

  /** Returns column, row and depth of a point. */
  project(point: Point): Point {
    const to = minus(point, this.view.at);
    const depth = dot(to, this.forward);
    return [
      this.width / 2 + (dot(to, this.right) / depth) * this.focal,
      this.height / 2 - (dot(to, this.up) / depth) * this.focal,
      depth,
    ];
  }

  /** Returns the way along the ray through a pixel that leads one metre deeper. */
  ray(column: number, row: number): Point {
    const [x, y] = [(column + 0.5 - this.width / 2) / this.focal, (this.height / 2 - row - 0.5) / this.focal];
    const { forward, right, up } = this;
    return [
      forward[0] + right[0] * x + up[0] * y,
      forward[1] + right[1] * x + up[1] * y,
      forward[2] + right[2] * x + up[2] * y,
    ];
  }
}
