import { BoxGeometry, ConeGeometry, CylinderGeometry, ExtrudeGeometry, type Matrix4, Shape, Vector2 } from "three";
import { linearColour } from "../../../../src/core/colour";
import { joined, type Mesh, meshOf, placed, tube } from "../../kit/mesh";
import type { Point } from "../../kit/vectors";
import type { Paint } from "../draw/paint";
import type { Thing } from "../draw/plate";

export const flat = (colour: number): Paint => ({ colour: linearColour(colour) });
export const shining = (colour: number): Paint => ({ colour: linearColour(colour), glows: true });

/** A box that stands on `at`. */
export const box = ([x, y, z]: Point, [width, height, depth]: Point): Mesh => meshOf(new BoxGeometry(width, height, depth), placed({ at: [x, y + height / 2, z] }));
export const cone = ([x, y, z]: Point, radius: number, height: number, sides = 4, turn = Math.PI / 4): Mesh =>
  meshOf(new ConeGeometry(radius, height, sides).toNonIndexed(), placed({ at: [x, y + height / 2, z], turned: [0, turn, 0] }));
export const pillar = ([x, y, z]: Point, radius: number, height: number, endRadius = radius, sides = 16): Mesh =>
  meshOf(new CylinderGeometry(endRadius, radius, height, sides), placed({ at: [x, y + height / 2, z] }));

/** An outline in x and y, `depth` long in z around 0. */
export function slab(outline: readonly (readonly [number, number])[], depth: number, holes: readonly (readonly (readonly [number, number])[])[] = []): Mesh {
  const points = (list: readonly (readonly [number, number])[]) => list.map(([x, y]) => new Vector2(x, y));
  const shape = new Shape(points(outline));
  shape.holes = holes.map((hole) => new Shape(points(hole)));
  return meshOf(new ExtrudeGeometry(shape, { depth, bevelEnabled: false }).translate(0, 0, -depth / 2));
}

interface House {
  width?: number;
  depth?: number;
  height?: number;
  roof?: number;
  wall?: number;
  lit?: number;
}

/** Its gable looks along Z. */
export function house({ width = 8, depth = 11, height = 5, roof = 0xc4623f, wall = 0xf1e7d6, lit = 0x2d5661 }: House = {}): Thing[] {
  const top = height + width * 0.5;
  const [half, over] = [width / 2, width / 2 + 0.5];
  const windows: Mesh[] = [];
  for (const side of [-1, 1]) {
    for (const x of [-0.25, 0.25]) for (let y = 1; y + 1.6 < height; y += 2.5) windows.push(box([x * width, y, side * depth / 2], [1, 1.4, 0.12]));
    for (const z of [-0.3, 0, 0.3]) for (let y = 1; y + 1.6 < height; y += 2.5) windows.push(box([side * half, y, z * depth], [0.12, 1.4, 1]));
  }
  return [
    { mesh: slab([[-half, -3], [half, -3], [half, height], [0, top], [-half, height]], depth), paint: flat(wall) },
    { mesh: slab([[-over, height - 0.5], [0, top], [over, height - 0.5], [over, height - 0.1], [0, top + 0.45], [-over, height - 0.1]], depth + 1), paint: flat(roof) },
    { mesh: joined(...windows), paint: lit === 0x2d5661 ? flat(lit) : shining(lit) },
  ];
}

/** A village church, its tower before the nave. */
export function church(roof = 0x2d6872, wall = 0xf4ecdc): Thing[] {
  return [
    ...house({ width: 9, depth: 18, height: 8, roof: 0xb9573a, wall }).map((thing) => ({ ...thing, place: placed({ at: [0, 0, -11] }) })),
    { mesh: box([0, -3, 0], [5.4, 22, 5.4]), paint: flat(wall) },
    { mesh: joined(cone([0, 19, 0], 4.5, 12)), paint: flat(roof) },
    { mesh: joined(box([0, 14, 0], [1.3, 2.6, 5.6]), box([0, 14, 0], [5.6, 2.6, 1.3])), paint: flat(0x2d5661) },
  ];
}

/** Walls, a keep and round towers. */
export function castle(wall = 0xe4cfae, roof = 0xb4543a): Thing[] {
  const towers: [Point, number, number][] = [[[-17, -6, 8], 4, 20], [[16, -6, 9], 4.4, 18], [[18, -6, -10], 3.6, 22], [[-14, -6, -11], 3.6, 17]];
  const teeth = Array.from({ length: 12 }, (_, i) => box([-15 + i * 2.7, 7, 9], [1.4, 1.5, 1.6]));
  return [
    { mesh: joined(
      ...towers.map(([at, radius, height]) => pillar(at, radius, height)), box([0, -6, 9], [32, 13, 2]), box([17, -6, 0], [2, 13, 20]), box([-16, -6, -1], [2, 13, 20]),
      box([-1, -4, -3], [11, 27, 10]), box([8, -4, -5], [11, 17, 9]), ...teeth,
    ), paint: flat(wall) },
    { mesh: joined(...towers.map(([[x, y, z], radius, height]) => cone([x, y + height, z], radius + 0.7, 8, 16)), cone([-1, 23, -3], 8.6, 8), cone([8, 13, -5], 8, 6)), paint: flat(roof) },
    { mesh: joined(...[4, 9, 15].flatMap((y) => [-3.5, 0.9].map((x) => box([x, y, 2], [1, 2, 0.3]))), box([0, 0, 10], [3, 4, 0.4])), paint: flat(0x2d5661) },
  ];
}

export const placedAll = (things: readonly Thing[], place: Matrix4): Thing[] =>
  things.map((thing) => ({ ...thing, place: thing.place ? place.clone().multiply(thing.place) : place }));

/** Red and white, 24 m high. */
export function lighthouse(): Thing[] {
  const ring = (y: number, height: number) => pillar([0, y, 0], 3 - y * 0.06, height, 3 - (y + height) * 0.06, 24);
  return [
    { mesh: joined(ring(-3, 7), ring(8, 4), ring(16, 3)), paint: flat(0xf7f1e4) },
    { mesh: joined(ring(4, 4), ring(12, 4), pillar([0, 19, 0], 2.7, 0.5), cone([0, 22.4, 0], 2, 2.4, 24)), paint: flat(0xd9542f) },
    { mesh: pillar([0, 19.5, 0], 1.4, 2.9), paint: shining(0xffe6b0) },
  ];
}

/** Two towers of 157 m before a long nave; the towers stand at Z = 0. */
export function cathedral(stone = 0x5f8088, lit = 0xffc77f): Thing[] {
  const parts: Mesh[] = [];
  const glass: Mesh[] = [];
  for (const side of [-1, 1]) {
    const x = side * 18;
    const stages: [number, number, number][] = [[0, 48, 23], [48, 28, 20], [76, 24, 15]];
    for (const [y, height, width] of stages) {
      parts.push(box([x, y, 0], [width, height, width]));
      for (const dx of [-0.5, 0.5]) for (const dz of [-0.5, 0.5]) parts.push(box([x + dx * width, y, dz * width], [3.4, height + 3, 3.4]), cone([x + dx * width, y + height + 3, dz * width], 2.4, 12));
      for (const dx of [-0.22, 0.22]) glass.push(box([x + dx * width, y + 6, -width / 2], [width * 0.16, height - 13, 0.6]), box([x + dx * width, y + 6, width / 2], [width * 0.16, height - 13, 0.6]));
    }
    parts.push(cone([x, 100, 0], 8.4, 57, 8, 0));
  }
  parts.push(slab([[-15, 0], [15, 0], [15, 44], [0, 62], [-15, 44]], 110));
  const nave = parts.pop()!;
  const long = { ...nave, positions: nave.positions.map((value, i) => i % 3 === 2 ? value + 62 : value) };
  parts.push(long, box([0, 0, 62], [44, 20, 108]), box([0, 0, 2], [14, 50, 14]), cone([0, 60, 84], 3.5, 44, 8));
  for (let z = 20; z <= 112; z += 11.5) {
    for (const side of [-1, 1]) {
      parts.push(box([side * 23, 0, z], [3, 34, 3]), cone([side * 23, 34, z], 2.4, 12));
      glass.push(box([side * 15, 23, z + 5.7], [0.6, 17, 5]));
    }
  }
  return [{ mesh: joined(...parts), paint: flat(stone) }, { mesh: joined(...glass), paint: shining(lit) }];
}

/** Three bows of steel side by side along X, each `span` metres wide. */
export function archBridge(span = 128, steel = 0x2f7f83): Thing[] {
  const rods: Mesh[] = [];
  for (const z of [-6, 6]) {
    for (const bow of [-1, 0, 1]) {
      const top = bow === 0 ? 30 : 23;
      const arc = (share: number, drop = 0): Point => [(bow + share - 0.5) * span, 10 + (top - drop) * 4 * share * (1 - share), z];
      const steps = Array.from({ length: 25 }, (_, i) => i / 24);
      rods.push(tube(steps.map((share) => arc(share)), steps.map(() => 1.1), 6), tube(steps.map((share) => arc(share, 5)), steps.map(() => 0.7), 6));
      for (const share of steps) rods.push(tube([arc(share), [arc(share)[0], 8, z]], [0.32, 0.32], 5));
    }
  }
  return [
    { mesh: joined(...rods, box([0, 7, 0], [span * 3, 2.6, 14])), paint: flat(steel) },
    { mesh: joined(...[-1.5, -0.5, 0.5, 1.5].map((at) => box([at * span, -8, 0], [9, 17, 20]))), paint: flat(0x8f9c98) },
  ];
}
