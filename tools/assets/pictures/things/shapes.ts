import { BoxGeometry, CylinderGeometry, ExtrudeGeometry, type Matrix4, Shape, Vector2 } from "three";
import { linearColour } from "../../../../src/core/colour";
import { type Mesh, meshOf, placed } from "../../kit/mesh";
import type { Point } from "../../kit/vectors";
import type { Paint } from "../draw/paint";
import type { Thing } from "../draw/plate";

export const flat = (colour: number): Paint => ({ colour: linearColour(colour) });
export const shining = (colour: number): Paint => ({ colour: linearColour(colour), glows: true });

/** A box that stands on `at`. */
export const box = ([x, y, z]: Point, [width, height, depth]: Point): Mesh =>
  meshOf(new BoxGeometry(width, height, depth), placed({ at: [x, y + height / 2, z] }));
export const pillar = ([x, y, z]: Point, radius: number, height: number, endRadius = radius, sides = 16): Mesh =>
  meshOf(new CylinderGeometry(endRadius, radius, height, sides), placed({ at: [x, y + height / 2, z] }));

/** Makes a slab from an outline in x and y; it is `depth` thick, with its middle at z = 0. */
export function slab(outline: readonly (readonly [number, number])[], depth: number): Mesh {
  const shape = new Shape(outline.map(([x, y]) => new Vector2(x, y)));
  return meshOf(new ExtrudeGeometry(shape, { depth, bevelEnabled: false }).translate(0, 0, -depth / 2));
}

export const placedAll = (things: readonly Thing[], place: Matrix4): Thing[] =>
  things.map((thing) => ({ ...thing, place: thing.place ? place.clone().multiply(thing.place) : place }));
