import { Matrix4 } from "three";
import { linearColour } from "../../../../src/core/colour";
import { boxOf, type Mesh, placed } from "../../kit/mesh";
import { polygonised } from "../../kit/polygonised";
import { ball, blended, limb, type Shape, union } from "../../kit/shapes";
import { type Point, plus, times } from "../../kit/vectors";
import { lerp } from "../../../../src/core/easing";
import type { Thing } from "../draw/plate";
import type { Figure, Limb } from "./figure";
import { headMeshes } from "./head";

export interface Outfit {
  jersey: number;
  shorts: number;
  helmet: number;
  skin: number;
  shoes: number;
  /** A ponytail of this colour. */
  hair?: number;
}

const on = (a: Point, b: Point, share: number): Point => [lerp(a[0], b[0], share), lerp(a[1], b[1], share), lerp(a[2], b[2], share)];
const beside = ([x, y, z]: Point, side: number, out: number): Point => [x + side * out, y, z];
const sides = [1, -1] as const;

/** Skin and clothes are bodies of their own, so each garment ends in a clear edge. `cell` is the finest detail in metres. */
export function rider(figure: Figure, outfit: Outfit, cell = 0.011): Thing[] {
  const { hips, waist, chest, neck, arms, legs, feet } = figure;
  const jersey = blended(0.05,
    ...sides.flatMap((side) => [
      limb(beside(waist, side, 0.055), beside(chest, side, 0.075), 0.098, 0.108),
      limb(beside(hips, side, 0.05), beside(waist, side, 0.055), 0.1, 0.098),
      limb(beside(chest, side, 0.07), beside(neck, side, 0.02), 0.1, 0.056),
    ]),
    ...arms.flatMap((arm) => [limb(on(neck, arm.from, 0.2), on(neck, arm.from, 0.92), 0.062, 0.055), limb(on(neck, arm.from, 0.92), on(arm.from, arm.bend, 0.58), 0.056, 0.05)]),
  );
  const shorts = blended(0.045,
    ball(plus(hips, [0, 0.01, -0.015]), [0.165, 0.115, 0.125]),
    ...legs.map((leg) => limb(leg.from, on(leg.from, leg.bend, 0.66), 0.094, 0.069)),
  );
  const skin = union(...arms.map(armShape), ...legs.map(legShape), limb(plus(neck, [0, -0.03, -0.01]), on(neck, figure.head, 0.7), 0.056, 0.052));
  const socks = union(...legs.map((leg) => limb(on(leg.bend, leg.to, 0.7), leg.to, 0.043, 0.038)));
  const shoes = union(...legs.map((leg, i) => shoe(leg.to, feet[i])));
  const gloves = union(...arms.map(hand));
  const things: Thing[] = [
    [jersey, outfit.jersey, [hips, waist, chest, neck, ...arms.flatMap(({ from, bend }) => [from, bend])]],
    [shorts, outfit.shorts, [hips, ...legs.flatMap(({ from, bend }) => [from, bend])]],
    [skin, outfit.skin, [neck, figure.head, ...[...arms, ...legs].flatMap(({ from, bend, to }) => [from, bend, to])]],
    [socks, 0xeef6f4, legs.flatMap(({ bend, to }) => [bend, to])],
    [shoes, outfit.shoes, legs.map(({ to }) => to)],
    [gloves, 0x12303a, arms.map(({ to }) => to)],
  ].map(([shape, colour, around]) => ({ mesh: surface(shape as Shape, around as Point[], cell), paint: { colour: linearColour(colour as number) } }));
  const place = placed({ at: figure.head, turned: [figure.nod, figure.turn, 0] });
  return [...things, ...headMeshes(outfit, cell).map(({ mesh, paint }) => ({ mesh, paint, place }))];
}

/** Moves a whole group of things. */
export function moved(things: readonly Thing[], place: Matrix4): Thing[] {
  return things.map((thing) => ({ ...thing, place: thing.place ? place.clone().multiply(thing.place) : place }));
}

function surface(shape: Shape, around: readonly Point[], cell: number): Mesh {
  const { min, max } = boxOf([{ positions: around.flat(), normals: [], indices: [], shades: [] }]);
  const room = 0.24;
  return polygonised(shape, { min: min.map((value) => value - room) as unknown as Point, max: max.map((value) => value + room) as unknown as Point }, { cell });
}

function armShape({ from, bend, to }: Limb): Shape {
  return blended(0.025, limb(on(from, bend, 0.3), bend, 0.044, 0.036), limb(bend, on(bend, to, 0.3), 0.038, 0.04), limb(on(bend, to, 0.3), to, 0.04, 0.025));
}

function legShape({ from, bend, to }: Limb): Shape {
  const back = times(plus(on(from, to, 0.5), times(bend, -1)), 0.16);
  return blended(0.03,
    limb(on(from, bend, 0.4), bend, 0.076, 0.052), ball(plus(bend, times(back, -0.25)), 0.052),
    limb(plus(on(bend, to, 0.12), back), plus(on(bend, to, 0.42), back), 0.046, 0.05),
    limb(on(bend, to, 0.3), to, 0.046, 0.033),
  );
}

function shoe(ankle: Point, toes: Point): Shape {
  const down: Point = [0, -toes[2], toes[1]];
  const at = (along: number, below: number) => plus(plus(ankle, times(toes, along)), times(down, below));
  return blended(0.03, limb(at(-0.03, 0.025), at(0.07, 0.05), 0.04, 0.036), limb(at(-0.03, 0.055), at(0.17, 0.062), 0.034, 0.03));
}

function hand({ bend, to }: Limb): Shape {
  const along = times(plus(to, times(bend, -1)), 1 / 0.255);
  return blended(0.02, limb(to, plus(to, times(along, 0.05)), 0.028, 0.034), ball(plus(to, plus(times(along, 0.07), [0, -0.015, 0])), [0.034, 0.032, 0.036]));
}
