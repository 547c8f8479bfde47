import { lerp } from "../../../src/core/easing";
import { clamp } from "../../../src/core/numbers";
import { type Chance, chance } from "../kit/chance";
import { addVertex, boxOf, emptyMesh, fitted, type Mesh } from "../kit/mesh";
import type { Part } from "../kit/model";
import { noise3 } from "../kit/noise";
import type { Ramp } from "../kit/ramp";
import { cross, minus, type Point, unit } from "../kit/vectors";

export interface FieldForm {
  /** Edge of the square, and height. */
  sizeM: number;
  heightM: number;
  /** Rows along Z. One row is a closed field of grain. */
  rows: number;
  /** Width of a row against the distance to the next. */
  dense: number;
  leaves: Ramp;
  /** What sticks out on top: its size, how high above the leaves it begins, and how many leaves hang out for each. */
  tops: { colours: Ramp; halfM: number; lengthM: number; share: number; kind: "ear" | "disc" };
  /** Bare ground below. */
  soil?: Ramp;
  /** Width of the lane for the tractor in the middle. */
  laneM?: number;
}

/** A tile of a field: rows as jagged ridges, with ears, leaves or blossoms on them. */
export function field(name: string, form: FieldForm, isLow: boolean): Part[] {
  const draw = chance(name);
  const { sizeM, heightM, rows, dense, leaves, tops, soil, laneM = 0 } = form;
  const bodyM = heightM - tops.lengthM * 0.75;
  const [green, colour] = [emptyMesh(), emptyMesh()];
  const pitchM = sizeM / rows;
  const most = isLow ? 245 : 2460;
  const strips = rows === 1
    ? [[-sizeM / 2, -laneM / 2], [laneM / 2, sizeM / 2]]
    : Array.from({ length: isLow ? Math.min(rows, 10) : rows }, (_, i) => {
      const count = isLow ? Math.min(rows, 10) : rows;
      const middle = ((i + 0.5) / count - 0.5) * sizeM;
      const half = sizeM / count * dense / 2;
      return [middle - half, middle + half];
    });
  const steps = isLow ? Math.max(1, Math.floor(90 / strips.length / 4)) : rows === 1 ? 14 : Math.max(3, Math.floor(1000 / strips.length / 6));
  const across = rows === 1 ? isLow ? 2 : 7 : 2;
  for (const [from, to] of strips) addRidge(green, { from, to, lengthM: sizeM, heightM: bodyM, steps, across, isRound: rows > 1 });
  const left = most - green.indices.length / 3 - (soil ? 2 : 0);
  const each = tops.kind === "ear" ? 1 : 3;
  const count = Math.floor(left * tops.share / each);
  const larger = isLow ? 2.4 : 1;
  const spot = (i: number, all: number): Point => {
    const [from, to] = strips[i % strips.length];
    const z = ((Math.floor(i / strips.length) + draw()) / Math.ceil(all / strips.length) - 0.5) * sizeM * 0.99;
    return [lerp(from, to, draw.between(0.08, 0.92)), bodyM, z];
  };
  for (let i = 0; i < count; i++) {
    const [x, y, z] = spot(i, count);
    if (tops.kind === "ear") addEar(colour, draw, [x, y - 0.25 * tops.lengthM, z], tops.halfM * larger, tops.lengthM * draw.between(0.75, 1));
    else addDisc(colour, draw, [x, y + tops.lengthM * 0.4, z], tops.halfM * larger);
  }
  const blades = Math.floor(left - count * each);
  for (let i = 0; i < blades; i++) {
    const [from, to] = strips[i % strips.length];
    const isRight = draw() < 0.5;
    const y = bodyM * draw.between(0.35, 0.95);
    addEar(green, draw, [rows === 1 ? lerp(from, to, draw()) : isRight ? to : from, rows === 1 ? bodyM * 0.9 : y, draw.between(-0.5, 0.5) * sizeM * 0.98], 0.09 * pitchM ** 0.3 * larger, 0.3 * bodyM);
  }
  const parts: Part[] = [{ material: "grass", mesh: green, paint: { ramp: leaves } }, { material: "leaves_bluete", mesh: colour, paint: { ramp: tops.colours } }];
  const box = boxOf([green, colour]);
  const to = { min: [-sizeM / 2, 0, -sizeM / 2], max: [sizeM / 2, heightM, sizeM / 2] } as const;
  const grown = parts.map((part) => ({ ...part, mesh: fitted(part.mesh, { min: [box.min[0], 0, box.min[2]], max: box.max }, to) }));
  return soil ? [...grown, { material: "erde", mesh: ground(sizeM), paint: { ramp: soil } }] : grown;
}

interface Ridge {
  from: number;
  to: number;
  lengthM: number;
  heightM: number;
  steps: number;
  across: number;
  isRound: boolean;
}

/** A long body with an uneven top, open below. */
function addRidge(mesh: Mesh, { from, to, lengthM, heightM, steps, across, isRound }: Ridge): void {
  const at = (column: number, step: number): Point => {
    const z = (step / steps - 0.5) * lengthM;
    if (column < 0 || column > across) return [column < 0 ? from : to, 0, z];
    const x = lerp(from, to, isRound && across === 2 ? [0.16, 0.5, 0.84][column] : column / across);
    const edge = isRound && column !== across / 2 ? 0.78 : 1;
    return [x, heightM * edge * (0.84 + 0.22 * noise3(x * 1.3 + 40, 0, z * 1.1 + 40)), z];
  };
  const face = (corners: readonly Point[]) => {
    const normal = unit(cross(minus(corners[1], corners[0]), minus(corners[2], corners[0])));
    const rough = 0.2 * (noise3(corners[0][0] * 2.1, 3, corners[0][2] * 2.1) - 0.5);
    mesh.indices.push(...corners.map((corner) => {
      // A field's side is stalks, nearly as light as their ears: dark, it would be a wall of earth.
      const side = (corner[1] > 0 ? 0.68 : 0.4) + 0.5 * (noise3(corner[0] * 3.7, 9, corner[2] * 3.7) - 0.5);
      const shade = clamp(lerp(side, 0.16 + 0.48 * normal[1], clamp(3 * normal[1], 0, 1)) + rough, 0, 1);
      return addVertex(mesh, corner, unit([normal[0], normal[1] + 0.5, normal[2]]), shade);
    }));
  };
  for (let step = 0; step < steps; step++) {
    for (let column = -1; column <= across; column++) {
      const [a, b, c, d] = [at(column, step), at(column + 1, step), at(column + 1, step + 1), at(column, step + 1)];
      face([a, c, b]);
      face([a, d, c]);
    }
  }
  // Both ends.
  for (const step of [0, steps]) {
    for (let column = 0; column < across; column++) {
      const [a, b] = [at(column, step), at(column + 1, step)];
      const [belowA, belowB]: Point[] = [[a[0], 0, a[2]], [b[0], 0, b[2]]];
      face(step === 0 ? [belowA, a, b] : [belowA, b, a]);
      face(step === 0 ? [belowA, b, belowB] : [belowA, belowB, b]);
    }
  }
}

function addEar(mesh: Mesh, draw: Chance, [x, y, z]: Point, halfM: number, lengthM: number): void {
  const turn = draw() * 2 * Math.PI;
  const [cos, sin] = [Math.cos(turn) * halfM, Math.sin(turn) * halfM];
  const lean = 0.35 * lengthM;
  const shade = draw.between(0.25, 1);
  const corners: Point[] = [[x - cos, y, z - sin], [x + draw.between(-lean, lean), y + lengthM, z + draw.between(-lean, lean)], [x + cos, y, z + sin]];
  mesh.indices.push(...corners.map((corner) => addVertex(mesh, corner, unit([-sin * 3, 0.8, cos * 3]), shade)));
}

/** A sunflower's head: it looks to +X, and a little up. */
function addDisc(mesh: Mesh, draw: Chance, [x, y, z]: Point, halfM: number): void {
  const up = 0.35 * halfM;
  const petal = draw.between(0.65, 1);
  const ring = [[-1, -0.3], [0.2, -1], [1, 0.2], [-0.1, 1]].map(([high, wide]): Point => [x - up * high, y + high * halfM, z - wide * halfM]);
  const heart = [[-0.42, -0.3], [0.42, 0], [-0.3, 0.42]].map(([high, wide]): Point => [x - up * high + 0.03, y + high * halfM, z - wide * halfM]);
  const face = (corners: readonly Point[], shade: number) => mesh.indices.push(...corners.map((corner) => addVertex(mesh, corner, [0.9, 0.43, 0], shade)));
  face([ring[0], ring[2], ring[1]], petal);
  face([ring[0], ring[3], ring[2]], petal);
  face([heart[0], heart[2], heart[1]], 0);
}

function ground(sizeM: number): Mesh {
  const mesh = emptyMesh();
  const half = sizeM / 2;
  mesh.indices.push(...([[-half, -half], [-half, half], [half, half], [-half, -half], [half, half], [half, -half]] as const)
    .map(([x, z]) => addVertex(mesh, [x, 0.015, z], [0, 1, 0], 0.5)));
  return mesh;
}
