import { CylinderGeometry } from "three";
import { linearColour } from "../../../src/core/colour";
import { lerp, smoothStep } from "../../../src/core/easing";
import { joined, type Mesh, meshOf, pointOf, tube } from "../kit/mesh";
import type { Part } from "../kit/model";
import { polygonised } from "../kit/polygonised";
import { ball, blended, block, common, grown, mirrored, type Shape, union, without } from "../kit/shapes";
import type { Point } from "../kit/vectors";
import { plainShell, plainStraps } from "./plainHelmet";
import { visor } from "./visor";

const degrees = 180 / Math.PI;
const box = { min: [-0.12, -0.05, -0.18], max: [0.12, 0.15, 0.14] } as const;
const [foam, cloth, dark, ridge, lamp] = [0x24272c, 0x202328, 0x15171b, 0x33373d, 0xc8231c];

/**
 * A road helmet around the middle of the head, with its glasses: a lacquered shell on dark foam, open from the brow to
 * the back.
 */
export function helmet(): Part[] {
  const cell = 0.0034;
  const vents = union(...openings.map(slit));
  const hollows = common(union(...grooves.map(slit)), (x, y, z) => -outside(x, y, z) - 0.005);
  const shell = without(0.004, outside, grown(outside, -0.008), belowRim(0.003), vents, hollows);
  const core = without(0.003, grown(outside, -0.0045), inside, belowRim(0), grown(vents, -0.0018));
  const skin = withoutHidden(polygonised(shell, box, { cell, triangles: 5600 }), core);
  const padding = withoutHidden(polygonised(core, box, { cell, triangles: 2300 }), shell);
  return parts(skin, joined(visor(28, 3), ...arms(5)), [padding, foam], ...fittings());
}

/** The road helmet with few triangles, for other riders. */
export function plainHelmet(): Part[] {
  const [lacquer, hollows] = plainShell(outside);
  return parts(lacquer, joined(visor(9, 1), ...arms(3)), [hollows, foam], [plainStraps(), cloth]);
}

const parts = (shell: Mesh, glasses: Mesh, ...others: readonly (readonly [Mesh, number])[]): Part[] => [
  { material: "schale", paint: { colour: 0xd8d8d8 }, mesh: shell },
  // The arms belong to the visor, so that both are gone for riders without glasses.
  { material: "visier", paint: { colour: 0x1c1e22 }, mesh: glasses },
  rest(...others),
];

/** Outer shape: from behind it is broad above the ears and narrow at the top; the back is drawn out and cut off. */
const outside: Shape = without(
  0.012,
  blended(0.035, ball([0, 0.036, -0.006], [0.096, 0.096, 0.126]), ball([0, 0.036, -0.095], [0.062, 0.05, 0.075])),
  (_, y, z) => z + 0.152 - 0.25 * (y - 0.03),
);
const inside = ball([0, 0.028, -0.006], [0.0835, 0.087, 0.1135]);

/** Everything below the rim, which is high at the brow and low at the nape. `up` raises it. */
const belowRim =
  (up: number): Shape =>
  (_, y, z) =>
    y - up - 0.014 - 0.016 * smoothStep(0.03, 0.11, z) + 0.03 * smoothStep(-0.02, -0.12, z);

/**
 * A slit in the shell, in degrees: how far to the side, half its width, and where it ends at the back and in front.
 * Along the head, 0 is the crown, and the brow is ahead.
 */
type Slit = readonly [aside: number, half: number, back: number, front: number];
const openings: readonly Slit[] = [
  [0, 3.4, 24, 68],
  [14.5, 4.2, 4, 68],
  [29, 4.1, 2, 58],
  [43.5, 3.6, 4, 45],
  [57, 2.8, 6, 34],
  [0, 3.6, -76, -2],
  [14.5, 4.1, -84, -16],
  [29, 4, -74, -18],
  [43.5, 3.5, -54, -14],
];
/** Grooves that join the openings before and behind the crown. */
const grooves: readonly Slit[] = [
  [14.5, 3.4, -84, 68],
  [29, 3.3, -74, 58],
  [43.5, 2.8, -54, 45],
];

/** The room that a slit cuts out, through everything below it. Slits draw together towards the back. */
function slit([aside, half, back, front]: Slit): Shape {
  const perDegree = 0.112 / degrees;
  return mirrored((x, y, z) => {
    const [up, ahead] = [y - 0.012, z + 0.008];
    const along = Math.atan2(ahead, up) * degrees;
    const middle = aside * lerp(1, 0.72, smoothStep(-25, -95, along));
    const [mid, long] = [(back + front) / 2, (front - back) / 2];
    const taper = 1 - 0.45 * Math.min(1, Math.abs(along - mid) / long) ** 3;
    const out = (Math.abs(Math.atan2(x, Math.hypot(up, ahead)) * degrees - middle) - half * taper) * perDegree;
    const beyond = (Math.abs(along - mid) - long) * perDegree;
    const round = 0.006;
    return (
      Math.hypot(Math.max(out + round, 0), Math.max(beyond + round, 0)) +
      Math.min(Math.max(out, beyond) + round, 0) -
      round
    );
  });
}

/** Drops triangles that lie inside another part. */
function withoutHidden(mesh: Mesh, other: Shape): Mesh {
  const isHidden = (vertex: number) => other(...pointOf(mesh.positions, vertex)) < -0.0006;
  const indices: number[] = [];
  for (let k = 0; k < mesh.indices.length; k += 3) {
    const corners = mesh.indices.slice(k, k + 3);
    if (!corners.every(isHidden)) indices.push(...corners);
  }
  return { ...mesh, indices };
}

/** Joins the parts whose colours the program keeps. Hollows are painted darker, as it doesn't shade them. */
function rest(...parts: readonly (readonly [Mesh, number])[]): Part {
  const colours = parts.flatMap(([{ shades }, colour]) =>
    shades.flatMap((shade) => linearColour(colour).map((channel) => channel * (0.3 + 0.7 * shade))),
  );
  return { material: "rest", paint: { colours }, mesh: joined(...parts.map(([mesh]) => mesh)) };
}

const bothSides = (line: readonly Point[], radius: number, sides: number) =>
  [1, -1].map((side) =>
    tube(
      line.map(([x, y, z]): Point => [side * x, y, z]),
      line.map(() => radius),
      sides,
    ),
  );

const arms = (sides: number): Mesh[] =>
  bothSides(
    [
      [0.0865, 0.012, 0.034],
      [0.0845, 0.01, -0.012],
      [0.0775, -0.006, -0.04],
    ],
    0.003,
    sides,
  );

/**
 * The band around the back of the head with its dial, and a lamp. Straps are missing: the program adds them to the fine
 * helmet.
 */
function fittings(): (readonly [Mesh, number])[] {
  const grip = without(0.001, ball([0, 0, -0.008], [0.0835, 0.1, 0.0935]), ball([0, 0, -0.008], [0.079, 0.11, 0.088]));
  const band = common(grip, (_, y, z) => Math.max(Math.abs(y + 0.024 - 0.35 * (z + 0.11)) - 0.007, z + 0.03));
  const lens = (halfWidth: number, halfHeight: number, z: number) =>
    polygonised(
      block([0, 0.012, z], [halfWidth, halfHeight, 0.006], 0.003),
      { min: [-0.03, 0, -0.17], max: [0.03, 0.03, -0.14] },
      { cell: 0.002, triangles: 90 },
    );
  return [
    [polygonised(band, { min: [-0.1, -0.05, -0.14], max: [0.1, 0.03, -0.02] }, { cell: 0.004, triangles: 140 }), dark],
    [
      meshOf(new CylinderGeometry(0.0135, 0.015, 0.013, 20).rotateX(-Math.PI / 2 - 0.25).translate(0, -0.037, -0.096)),
      ridge,
    ],
    [lens(0.02, 0.0075, -0.1525), dark],
    [lens(0.0165, 0.0045, -0.154), lamp],
  ];
}
