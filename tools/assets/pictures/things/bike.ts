import { CylinderGeometry, TorusGeometry } from "three";
import { linearColour } from "../../../../src/core/colour";
import { joined, type Mesh, meshOf, placed, tube } from "../../kit/mesh";
import { minus, plus, type Point, times, unit } from "../../kit/vectors";
import type { Paint } from "../draw/paint";
import type { Thing } from "../draw/plate";

export const crankM = 0.1725;
export const bottomBracket: Point = [0, 0.27, -0.09];

const black: Paint = { colour: linearColour(0x10242c) };
const rubber: Paint = { colour: linearColour(0x0b1a21) };
const metal: Paint = { colour: linearColour(0x9fb6ba) };

/** Builds a round tube through points, closed at both ends. */
function bar(points: readonly Point[], radii: readonly number[], sides = 10): Mesh {
  const last = points.length - 1;
  const beyond = (end: Point, before: Point): Point => plus(end, times(unit(minus(end, before)), 0.0005));
  return tube(
    [beyond(points[0], points[1]), ...points, beyond(points[last], points[last - 1])],
    [0, ...radii, 0],
    sides,
  );
}
const rod = (from: Point, to: Point, radius: number, endRadius = radius) => bar([from, to], [radius, endRadius]);
const bothSides = (build: (side: 1 | -1) => Mesh[]) => [...build(1), ...build(-1)];

/**
 * A road bike: its front at +Z, its wheels on the ground at y = 0. On a trainer it has no rear wheel. `crank` is the
 * left pedal's angle, 0 at its lowest.
 */
export function bike(colour: number, crank = 0, isOnTrainer = false): Thing[] {
  const wheels = isOnTrainer ? [0.495] : [-0.495, 0.495];
  const frame = joined(
    rod(bottomBracket, [0, 0.7, 0.336], 0.024),
    rod(bottomBracket, [0, 0.78, -0.24], 0.018),
    rod([0, 0.765, -0.235], [0, 0.81, 0.303], 0.018),
    rod([0, 0.845, 0.292], [0, 0.68, 0.342], 0.023),
    ...bothSides((side) => [
      rod([side * 0.03, 0.27, -0.12], [side * 0.055, 0.34, -0.495], 0.011),
      rod([0, 0.72, -0.22], [side * 0.05, 0.34, -0.495], 0.009),
      rod([side * 0.03, 0.69, 0.345], [side * 0.05, 0.34, 0.495], 0.017, 0.011),
    ]),
  );
  const saddle = bar(
    [
      [0, 0.965, -0.42],
      [0, 0.972, -0.36],
      [0, 0.965, -0.26],
      [0, 0.962, -0.15],
    ],
    [0.03, 0.066, 0.04, 0.018],
    12,
  );
  const fittings = joined(
    rod([0, 0.78, -0.24], [0, 0.95, -0.291], 0.014),
    saddle,
    rod([0, 0.85, 0.29], [0, 0.889, 0.392], 0.017),
    handlebar(),
    meshOf(
      new CylinderGeometry(0.1, 0.1, 0.012, 40),
      placed({ at: [-0.05, 0.27, -0.09], turned: [0, 0, Math.PI / 2] }),
    ),
    ...bothSides((side) => {
      const pedal = pedalAt(crank, side);
      return [
        rod([side * 0.06, 0.27, -0.09], [side * 0.075, pedal[1], pedal[2]], 0.013, 0.011),
        rod([side * 0.075, pedal[1], pedal[2]], [side * 0.17, pedal[1], pedal[2]], 0.012),
      ];
    }),
    ...wheels.map((z) =>
      meshOf(
        new TorusGeometry(0.296, 0.02, 8, 72),
        placed({ at: [0, 0.34, z], turned: [0, Math.PI / 2, 0], scaled: [1, 1, 0.55] }),
      ),
    ),
  );
  const tyres = wheels.map((z) =>
    meshOf(new TorusGeometry(0.325, 0.0145, 10, 72), placed({ at: [0, 0.34, z], turned: [0, Math.PI / 2, 0] })),
  );
  const spokes = wheels.flatMap((z) =>
    Array.from({ length: 20 }, (_, i) => {
      const turn = (i / 10) * Math.PI;
      return rod([i % 2 ? 0.02 : -0.02, 0.34, z], [0, 0.34 + 0.29 * Math.cos(turn), z + 0.29 * Math.sin(turn)], 0.0016);
    }),
  );
  return [
    { mesh: frame, paint: { colour: linearColour(colour) } },
    { mesh: fittings, paint: black },
    { mesh: joined(...tyres), paint: rubber },
    { mesh: joined(...spokes), paint: metal },
  ];
}

/** Returns the middle of a pedal; `side` is 1 for the left one. */
export function pedalAt(crank: number, side: 1 | -1): Point {
  const angle = crank + (side > 0 ? 0 : Math.PI);
  return [side * 0.125, bottomBracket[1] - crankM * Math.cos(angle), bottomBracket[2] + crankM * Math.sin(angle)];
}

export function handlebar(): Mesh {
  return joined(
    rod([-0.2, 0.889, 0.392], [0.2, 0.889, 0.392], 0.0155),
    ...bothSides((side) => [
      bar(
        [
          [side * 0.195, 0.889, 0.392],
          [side * 0.205, 0.889, 0.43],
          [side * 0.205, 0.882, 0.475],
          [side * 0.207, 0.865, 0.493],
          [side * 0.208, 0.835, 0.502],
          [side * 0.21, 0.8, 0.492],
          [side * 0.211, 0.772, 0.46],
          [side * 0.212, 0.758, 0.42],
          [side * 0.212, 0.755, 0.37],
        ],
        Array<number>(9).fill(0.0155),
        14,
      ),
      bar(
        [
          [side * 0.205, 0.893, 0.44],
          [side * 0.205, 0.9, 0.49],
          [side * 0.205, 0.93, 0.525],
          [side * 0.205, 0.95, 0.53],
        ],
        [0.02, 0.02, 0.019, 0.012],
        10,
      ),
      bar(
        [
          [side * 0.205, 0.92, 0.53],
          [side * 0.21, 0.86, 0.555],
          [side * 0.21, 0.79, 0.535],
        ],
        [0.008, 0.008, 0.006],
        8,
      ),
    ]),
  );
}
