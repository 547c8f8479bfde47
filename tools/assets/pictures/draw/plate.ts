import type { Matrix4 } from "three";
import { boxOf, type Mesh } from "../../kit/mesh";
import { dot, length, minus, plus, type Point, times } from "../../kit/vectors";
import type { Camera } from "./camera";
import type { Paint } from "./paint";

export interface Thing {
  mesh: Readonly<Mesh>;
  paint: Paint;
  place?: Matrix4;
}

const nearM = 0.05;
/**
 * Numbers for each vertex: column, row, 1 / depth, then normal and shade, each divided by the depth. All of these grow
 * evenly across a picture.
 */
const perVertex = 7;

const balls = new WeakMap<Readonly<Mesh>, { centre: Point; radius: number }>();

function ballAround(mesh: Readonly<Mesh>): { centre: Point; radius: number } {
  let ball = balls.get(mesh);
  if (!ball) {
    const { min, max } = boxOf([mesh]);
    ball = { centre: times(plus(min, max), 0.5), radius: length(minus(max, min)) / 2 };
    balls.set(mesh, ball);
  }
  return ball;
}

/** What each pixel sees first: the nearest surface, how it is turned, and its paint. */
export class Plate {
  /** 1 / depth of each pixel; 0 for the sky. */
  readonly nearness: Float32Array;
  /** Number of each pixel's paint in `paints`, counted from 1; 0 for the sky. */
  readonly painted: Uint16Array;
  readonly surface: Float32Array;
  readonly paints: Paint[] = [];
  readonly #numbers = new Map<Paint, number>();

  constructor(
    readonly camera: Camera,
    private readonly isShadow = false,
  ) {
    const pixels = camera.width * camera.height;
    this.nearness = new Float32Array(pixels);
    this.painted = new Uint16Array(isShadow ? 0 : pixels);
    this.surface = new Float32Array(isShadow ? 0 : pixels * 4);
  }

  add({ mesh, paint, place }: Thing): void {
    if ((this.isShadow && paint.isShadowless) || !this.#isInSight(mesh, place)) return;
    let number = this.#numbers.get(paint);
    if (number === undefined) this.#numbers.set(paint, (number = this.paints.push(paint)));
    const vertices = this.#projected(mesh, place);
    for (let i = 0; i < mesh.indices.length; i += 3) {
      this.#triangle(
        vertices,
        mesh.indices[i] * perVertex,
        mesh.indices[i + 1] * perVertex,
        mesh.indices[i + 2] * perVertex,
        number,
        1 + (paint.lift ?? 0),
      );
    }
  }

  #isInSight(mesh: Readonly<Mesh>, place?: Matrix4): boolean {
    const { centre, radius } = ballAround(mesh);
    const m = place?.elements;
    const [x, y, z] = centre;
    const reach =
      radius *
      (m ? Math.max(Math.hypot(m[0], m[1], m[2]), Math.hypot(m[4], m[5], m[6]), Math.hypot(m[8], m[9], m[10])) : 1);
    const at: Point = m
      ? [
          m[0] * x + m[4] * y + m[8] * z + m[12],
          m[1] * x + m[5] * y + m[9] * z + m[13],
          m[2] * x + m[6] * y + m[10] * z + m[14],
        ]
      : centre;
    const { view, forward, right, up, focal, width, height } = this.camera;
    const to = minus(at, view.at);
    const depth = dot(to, forward);
    // On the safe side: twice the radius covers the slant of the picture's edges for all angles in use.
    return (
      depth > -reach &&
      Math.abs(dot(to, right)) - 2 * reach < (depth * width) / 2 / focal &&
      Math.abs(dot(to, up)) - 2 * reach < (depth * height) / 2 / focal
    );
  }

  #projected({ positions, normals, shades }: Readonly<Mesh>, place?: Matrix4): Float64Array {
    const result = new Float64Array(shades.length * perVertex);
    const {
      view: { at },
      forward,
      right,
      up,
      focal,
      width,
      height,
    } = this.camera;
    const m = place?.elements;
    for (let i = 0, v = 0; i < shades.length; i++, v += perVertex) {
      let [x, y, z] = [positions[3 * i], positions[3 * i + 1], positions[3 * i + 2]];
      let [nx, ny, nz] = [normals[3 * i], normals[3 * i + 1], normals[3 * i + 2]];
      if (m) {
        [x, y, z] = [
          m[0] * x + m[4] * y + m[8] * z + m[12],
          m[1] * x + m[5] * y + m[9] * z + m[13],
          m[2] * x + m[6] * y + m[10] * z + m[14],
        ];
        [nx, ny, nz] = [
          m[0] * nx + m[4] * ny + m[8] * nz,
          m[1] * nx + m[5] * ny + m[9] * nz,
          m[2] * nx + m[6] * ny + m[10] * nz,
        ];
      }
      x -= at[0];
      y -= at[1];
      z -= at[2];
      const depth = x * forward[0] + y * forward[1] + z * forward[2];
      const near = 1 / depth;
      result[v] = width / 2 + (x * right[0] + y * right[1] + z * right[2]) * near * focal;
      result[v + 1] = height / 2 - (x * up[0] + y * up[1] + z * up[2]) * near * focal;
      result[v + 2] = near;
      result[v + 3] = nx * near;
      result[v + 4] = ny * near;
      result[v + 5] = nz * near;
      result[v + 6] = shades[i] * near;
    }
    return result;
  }

  #triangle(v: Float64Array, a: number, b: number, c: number, paint: number, lift: number): void {
    const { width, height } = this.camera;
    // Triangles that reach behind the viewer are left out whole: no scene has large ones there.
    if (!(v[a + 2] > 0 && v[b + 2] > 0 && v[c + 2] > 0) || Math.max(v[a + 2], v[b + 2], v[c + 2]) > 1 / nearM) return;
    const [ax, ay, bx, by, cx, cy] = [v[a], v[a + 1], v[b], v[b + 1], v[c], v[c + 1]];
    const area = (bx - ax) * (cy - ay) - (by - ay) * (cx - ax);
    if (area === 0) return;
    const left = Math.max(0, Math.ceil(Math.min(ax, bx, cx) - 0.5));
    const last = Math.min(width - 1, Math.floor(Math.max(ax, bx, cx) - 0.5));
    const top = Math.max(0, Math.ceil(Math.min(ay, by, cy) - 0.5));
    const bottom = Math.min(height - 1, Math.floor(Math.max(ay, by, cy) - 0.5));
    for (let row = top; row <= bottom; row++) {
      for (let column = left; column <= last; column++) {
        const [x, y] = [column + 0.5, row + 0.5];
        const toB = ((x - ax) * (cy - ay) - (y - ay) * (cx - ax)) / area;
        const toC = ((bx - ax) * (y - ay) - (by - ay) * (x - ax)) / area;
        const toA = 1 - toB - toC;
        if (toA < 0 || toB < 0 || toC < 0) continue;
        const pixel = row * width + column;
        const near = toA * v[a + 2] + toB * v[b + 2] + toC * v[c + 2];
        if (near * lift <= this.nearness[pixel]) continue;
        this.nearness[pixel] = near * lift;
        if (this.isShadow) continue;
        this.painted[pixel] = paint;
        for (let i = 0; i < 4; i++)
          this.surface[4 * pixel + i] = (toA * v[a + 3 + i] + toB * v[b + 3 + i] + toC * v[c + 3 + i]) / near;
      }
    }
  }
}
