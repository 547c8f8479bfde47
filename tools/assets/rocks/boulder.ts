import { lerp } from "../../../src/core/easing";
import { type Chance, chance } from "../kit/chance";
import { coarseBall, facesOfBall } from "../kit/growth/ball";
import { addVertex, emptyMesh, type Mesh } from "../kit/mesh";
import { noise3, roughNoise3 } from "../kit/noise";
import { cross, dot, minus, onSphere, type Point, unit } from "../kit/vectors";

export interface BoulderShape {
  /** Radii along X, Y and Z. */
  radius: Point;
  /** Flat faces that broke off: few make a round stone, many an angular one. */
  breaks: number;
  /** How deep the broken faces cut into the stone, 0 to 1. */
  depth: number;
  rough: number;
  /** Width at the top against that at the foot: needles are pointed. */
  taper?: number;
  /** Number of layers, soft and hard by turns and slightly aslant: hard ones stand out. */
  layers?: number;
}

/** One stone whose middle stands at `at`. What lies below the ground is left out. */
export function boulder(
  name: string,
  at: Point,
  { radius, breaks, depth, rough, taper = 1, layers = 0 }: BoulderShape,
  triangles: number,
): Mesh {
  const draw = chance(name);
  const planes = Array.from({ length: breaks }, () => ({
    normal: onSphere(draw() * 2 * Math.PI, draw.between(-0.5, 1)),
    away: 1 - depth * draw.between(0.25, 1),
  }));
  const seed = Math.floor(draw() * 1000);
  const turned = turnedAt(draw);
  const place = (way: Point): Point => {
    const to = turned(way);
    let out = 1;
    for (const { normal, away } of planes) {
      const towards = dot(normal, to);
      if (towards > 0.05) out = Math.min(out, away / towards);
    }
    out *= 1 + rough * (roughNoise3(to[0] * 2 + 5, to[1] * 2, to[2] * 2, seed) - 0.5);
    const hard = layers > 0 ? 0.62 + 0.7 * hardness(to[0] * out, to[1] * out, to[2] * out) : 1;
    const narrow = hard * lerp(1, taper, (to[1] * out + 1) / 2);
    return [
      at[0] + to[0] * out * radius[0] * narrow,
      at[1] + to[1] * out * radius[1],
      at[2] + to[2] * out * radius[2] * narrow,
    ];
  };
  const hardness = (x: number, y: number, z: number) =>
    noise3(
      Math.floor(((y + 0.16 * x + 0.1 * z + 0.06 * noise3(x * 3, y, z * 3, seed)) * layers) / 2) * 3.7,
      0.5,
      0.5,
      seed + 3,
    );
  const layered = ([x, y, z]: Point, normal: Point) => {
    const [u, v, w] = [(x - at[0]) / radius[0], (y - at[1]) / radius[1], (z - at[2]) / radius[2]];
    return 0.02 + 0.2 * normal[1] + 0.85 * hardness(u, v, w) + 0.35 * (roughNoise3(u * 3, v * 6, w * 3, 11) - 0.5);
  };
  const mesh = emptyMesh();
  const detail = Math.floor(Math.sqrt(triangles / 20)) - 1;
  for (const corners of detail < 0 ? coarseBall(seed) : facesOfBall(detail))
    addFace(mesh, corners.map(place), radius[1], layers > 0 ? layered : undefined);
  return mesh;
}

/** Adds a triangle with hard edges, lighter or darker as it looks up or down. Below the ground nothing is built. */
export function addFace(
  mesh: Mesh,
  corners: readonly Point[],
  sizeM: number,
  shadeAt?: (middle: Point, normal: Point) => number,
): void {
  if (corners.every(([, y]) => y <= 0)) return;
  const [a, b, c] = corners.map(([x, y, z]): Point => [x, Math.max(0, y), z]);
  const normal = unit(cross(minus(b, a), minus(c, a)));
  const middle: Point = [(a[0] + b[0] + c[0]) / 3, (a[1] + b[1] + c[1]) / 3, (a[2] + b[2] + c[2]) / 3];
  const grain = 2.5 / sizeM;
  const veins = () => roughNoise3(middle[0] * grain, middle[1] * grain * 1.6, middle[2] * grain, 11) - 0.5;
  const grit = () => noise3(middle[0] * 40, middle[1] * 40, middle[2] * 40) - 0.5;
  const shade = shadeAt?.(middle, normal) ?? 0.42 + 0.22 * normal[1] + 0.5 * veins() + 0.14 * grit();
  mesh.indices.push(...[a, b, c].map((corner) => addVertex(mesh, corner, normal, shade)));
}

function turnedAt(draw: Chance): (way: Point) => Point {
  const turn = draw() * 6.3;
  const [sin, cos] = [Math.sin(turn), Math.cos(turn)];
  return ([x, y, z]) => [x * cos - z * sin, y, x * sin + z * cos];
}
