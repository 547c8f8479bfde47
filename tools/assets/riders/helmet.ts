import { smoothStep } from "../../../src/core/easing";
import { joined, type Mesh, tube } from "../kit/mesh";
import type { Part } from "../kit/model";
import { polygonised } from "../kit/polygonised";
import { ball, blended, common, mirrored, type Shape, turned, union, without } from "../kit/shapes";
import type { Point } from "../kit/vectors";
import { visor } from "./visor";

/** A road helmet around the middle of the head, with its glasses and straps. */
export function helmet(isLow: boolean): Part[] {
  const outside = blended(0.03, ball([0, 0.036, -0.008], [0.097, 0.096, 0.127]), ball([0, 0.03, -0.085], [0.06, 0.05, 0.062]));
  const inside = ball([0, 0.028, -0.006], [0.0835, 0.087, 0.1135]);
  const shell = without(0.007, outside, inside, (_, y, z) => y - rimAt(z), common(vents, (_, y, z) => rimAt(z) + 0.024 - y));
  return [
    { material: "schale", paint: { colour: 0xd8d8d8 }, mesh: polygonised(shell, { min: [-0.12, -0.05, -0.17], max: [0.12, 0.15, 0.14] }, { cell: isLow ? 0.0075 : 0.0046, triangles: isLow ? 880 : 3350 }) },
    { material: "visier", paint: { colour: 0x1c1e22 }, mesh: visor(isLow ? 9 : 28, isLow ? 1 : 3) },
    { material: "rest", paint: { colour: 0x202328 }, mesh: fittings(isLow) },
  ];
}

/** Up at the brow, over the ears and down at the nape. */
const rimAt = (z: number) => 0.014 + 0.016 * smoothStep(0.03, 0.11, z) - 0.03 * smoothStep(-0.02, -0.12, z);

const slit = (x: number, z: number, width: number, length: number, turn: number): Shape =>
  turned(ball([x, 0.09, z], [width, 0.085, length]), [x, 0.09, z], [0, turn, 0]);

/** Long slits from the brow to the crown and from there to the back; between them run the ribs. */
const vents: Shape = union(
  slit(0, 0.07, 0.0085, 0.043, 0),
  mirrored(union(
    slit(0.03, 0.06, 0.0082, 0.05, 0.1), slit(0.058, 0.04, 0.0075, 0.045, 0.22),
    slit(0.016, -0.05, 0.0078, 0.04, -0.06), slit(0.045, -0.052, 0.0078, 0.042, -0.16),
    turned(ball([0.022, 0.055, -0.125], [0.0085, 0.04, 0.04]), [0.022, 0.055, -0.125], [0, 0, -0.12]))));

/** Straps, the arms of the glasses, and the band around the back of the head. */
function fittings(isLow: boolean): Mesh {
  const sides = isLow ? 3 : 5;
  const lines: Point[][] = [
    [[0.085, 0.024, 0.03], [0.0825, -0.03, 0.018], [0.0765, -0.078, 0.006], [0.053, -0.119, 0.029], [0.022, -0.135, 0.042], [0, -0.137, 0.045]],
    [[0.082, 0.012, -0.05], [0.0885, -0.03, -0.026], [0.0765, -0.078, 0.006]],
    [[0.0865, 0.012, 0.034], [0.0845, 0.01, -0.012], [0.0775, -0.006, -0.04]],
  ];
  const tubes = [1, -1].flatMap((side) => lines.map((line) => tube(line.map(([x, y, z]): Point => [side * x, y, z]), line.map(() => 0.003), sides)));
  if (isLow) return joined(...tubes);
  const grip = without(0.001, ball([0, 0, -0.012], [0.0835, 0.1, 0.0995]), ball([0, 0, -0.012], [0.079, 0.11, 0.094]));
  const band = common(grip, (_, y, z) => Math.max(Math.abs(y + 0.024 - 0.35 * (z + 0.11)) - 0.007, z + 0.03));
  return joined(...tubes, polygonised(band, { min: [-0.1, -0.05, -0.14], max: [0.1, 0.03, -0.02] }, { cell: 0.004, triangles: 140 }));
}
