import { BoxGeometry, ConeGeometry, CylinderGeometry, ExtrudeGeometry, type Matrix4, Shape, Vector2 } from "three";
import { linearColour } from "../../../../src/core/colour";
import { type Mesh, meshOf, placed } from "../../kit/mesh";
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

export const placedAll = (things: readonly Thing[], place: Matrix4): Thing[] =>
  things.map((thing) => ({ ...thing, place: thing.place ? place.clone().multiply(thing.place) : place }));
