import { linearColour } from "../../../../src/core/colour";
import { boxOf, type Mesh, placed, pointOf } from "../../kit/mesh";
import { polygonised } from "../../kit/polygonised";
import { ball, blended, limb, normalAt, type Shape } from "../../kit/shapes";
import { mixed as on, type Point, plus, times } from "../../kit/vectors";
import type { Paint } from "../draw/paint";
import type { Thing } from "../draw/plate";
import type { Figure, Limb, Outfit } from "./figure";
import { headMeshes } from "./head";

const beside = ([x, y, z]: Point, side: number, out: number): Point => [x + side * out, y, z];
const sides = [1, -1] as const;

/**
 * Builds a rider. Skin and clothes are bodies of their own, so each garment ends in a clear edge. `cell` is the finest
 * detail in metres.
 */
export function rider(figure: Figure, outfit: Outfit, cell = 0.011): Thing[] {
  const { hips, waist, chest, neck, head, arms, legs, feet } = figure;
  const jersey = blended(
    0.07,
    ...sides.flatMap((side) => [
      limb(beside(waist, side, 0.055), beside(chest, side, 0.075), 0.098, 0.108),
      limb(beside(on(hips, waist, 0.5), side, 0.052), beside(waist, side, 0.055), 0.099, 0.098),
      limb(beside(chest, side, 0.07), beside(neck, side, 0.02), 0.1, 0.056),
    ]),
    ...arms.flatMap((arm) => [
      limb(on(neck, arm.from, 0.2), on(neck, arm.from, 0.92), 0.062, 0.055),
      limb(on(neck, arm.from, 0.92), on(arm.from, arm.bend, 0.58), 0.056, 0.05),
    ]),
  );
  const shorts = blended(
    0.045,
    ball(plus(hips, [0, 0.01, -0.015]), [0.165, 0.115, 0.125]),
    ...legs.map((leg) => limb(leg.from, on(leg.from, leg.bend, 0.66), 0.094, 0.069)),
  );
  const paint = (colour: number): Paint => ({ colour: linearColour(colour) });
  const [skin, socks, shoes] = [outfit.skin, 0xeef6f4, outfit.shoes].map(paint);
  const place = placed({ at: head, turned: [figure.nod, figure.turn, 0] });
  const jerseyAround = [hips, waist, chest, neck, ...arms.flatMap(({ from, bend }) => [from, on(from, bend, 0.6)])];
  return [
    { mesh: smoothed(jersey, surface(jersey, jerseyAround, 0.13, cell)), paint: paint(outfit.jersey) },
    {
      mesh: surface(shorts, [hips, ...legs.flatMap(({ from, bend }) => [from, on(from, bend, 0.66)])], 0.13, cell),
      paint: paint(outfit.shorts),
    },
    {
      mesh: surface(limb(plus(neck, [0, -0.03, -0.01]), on(neck, head, 0.7), 0.056, 0.052), [neck, head], 0.07, cell),
      paint: skin,
    },
    ...(outfit.collar === undefined
      ? []
      : [
          {
            mesh: surface(limb(neck, on(neck, head, 0.3), 0.074, 0.068), [neck, head], 0.08, cell),
            paint: paint(outfit.collar),
          },
        ]),
    ...legs.flatMap((leg, i) => [
      { mesh: surface(legShape(leg), [on(leg.from, leg.bend, 0.4), leg.bend, leg.to], 0.09, cell), paint: skin },
      {
        mesh: surface(
          limb(on(leg.bend, leg.to, 0.7), leg.to, 0.043, 0.038),
          [on(leg.bend, leg.to, 0.7), leg.to],
          0.06,
          cell,
        ),
        paint: socks,
      },
      { mesh: surface(shoe(leg.to, feet[i]), [leg.to, plus(leg.to, times(feet[i], 0.19))], 0.12, cell), paint: shoes },
    ]),
    ...bareArms(figure, outfit, cell),
    ...headMeshes(outfit, cell).map(({ mesh, paint: own }) => ({ mesh, paint: own, place })),
  ];
}

/** Builds arms and hands: all that riders see of themselves. */
export function bareArms({ arms }: Figure, { skin }: Outfit, cell: number): Thing[] {
  return arms.flatMap((arm) => [
    {
      mesh: surface(armShape(arm), [on(arm.from, arm.bend, 0.3), arm.bend, arm.to], 0.06, cell),
      paint: { colour: linearColour(skin) },
    },
    { mesh: surface(hand(arm), [arm.to], 0.14, cell), paint: { colour: linearColour(0x12303a) } },
  ]);
}

function surface(shape: Shape, around: readonly Point[], room: number, cell: number): Mesh {
  const { min, max } = boxOf([{ positions: around.flat(), normals: [], indices: [], shades: [] }]);
  return polygonised(
    shape,
    {
      min: min.map((value) => value - room) as unknown as Point,
      max: max.map((value) => value + room) as unknown as Point,
    },
    { cell },
  );
}

/** Gives cloth the normals of a wider shape: it bridges small hollows. */
function smoothed(shape: Shape, mesh: Mesh): Mesh {
  return { ...mesh, normals: mesh.shades.flatMap((_, i) => normalAt(shape, pointOf(mesh.positions, i), 0.035)) };
}

function armShape({ from, bend, to }: Limb): Shape {
  return blended(
    0.025,
    limb(on(from, bend, 0.3), bend, 0.044, 0.036),
    limb(bend, on(bend, to, 0.3), 0.038, 0.04),
    limb(on(bend, to, 0.3), to, 0.04, 0.025),
  );
}

function legShape({ from, bend, to }: Limb): Shape {
  const back = times(plus(on(from, to, 0.5), times(bend, -1)), 0.16);
  return blended(
    0.03,
    limb(on(from, bend, 0.4), bend, 0.076, 0.052),
    ball(plus(bend, times(back, -0.25)), 0.052),
    limb(plus(on(bend, to, 0.12), back), plus(on(bend, to, 0.42), back), 0.046, 0.05),
    limb(on(bend, to, 0.3), to, 0.046, 0.033),
  );
}

function shoe(ankle: Point, toes: Point): Shape {
  const down: Point = [0, -toes[2], toes[1]];
  const at = (along: number, below: number) => plus(plus(ankle, times(toes, along)), times(down, below));
  return blended(
    0.03,
    limb(at(-0.03, 0.025), at(0.07, 0.05), 0.04, 0.036),
    limb(at(-0.03, 0.055), at(0.17, 0.062), 0.034, 0.03),
  );
}

function hand({ bend, to }: Limb): Shape {
  const along = times(plus(to, times(bend, -1)), 1 / 0.255);
  return blended(
    0.02,
    limb(to, plus(to, times(along, 0.05)), 0.028, 0.034),
    ball(plus(to, plus(times(along, 0.07), [0, -0.015, 0])), [0.034, 0.032, 0.036]),
  );
}
