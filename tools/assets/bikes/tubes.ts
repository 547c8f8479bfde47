import { type BufferGeometry, Vector3 } from "three";
import { at } from "../../../src/world/riders/bikes/bikeGeometry";
import type { DetailSpec } from "../../../src/world/riders/bikes/detail";
import { splinePoints } from "../../../src/world/riders/bikes/paths";
import { sweepTube, type TubeOptions } from "../../../src/world/riders/bikes/sweepTube";
import { tubeBetween } from "../../../src/world/riders/bikes/tubes";

/** White parts take on the colour that the rider has chosen. */
export const white = 0xffffff;

interface PipeOptions extends Partial<TubeOptions> {
  /** Number of segments along the tube; a straight one needs only one. */
  segments?: number;
}

/** Builds a round tube along a smooth curve through all points. `radius` may change on the way. */
export function pipe(
  { rad, lc }: DetailSpec,
  points: readonly Vector3[],
  radius: TubeOptions["w"],
  color: TubeOptions["color"],
  { segments, ...more }: PipeOptions = {},
): BufferGeometry {
  return sweepTube(splinePoints(points, segments ?? (points.length > 2 ? lc : 1)), {
    radial: rad,
    w: radius,
    d: radius,
    color,
    ...more,
  });
}

/** A cable or a thin wire. */
export function wire(
  { lvl, lc }: DetailSpec,
  points: readonly Vector3[],
  radius: number,
  colour: number,
): BufferGeometry {
  return pipe({ rad: 3 + lvl, lc } as DetailSpec, points, radius, colour);
}

/**
 * Builds a round piece that runs across the bike from x = `left` to x = `right`, at the height and place of a point.
 */
export function across(
  { cyl }: DetailSpec,
  { y, z }: Vector3,
  left: number,
  right: number,
  radius: number,
  colour: number,
  rightRadius = radius,
): BufferGeometry {
  return tubeBetween(at(left, y, z), at(right, y, z), radius, rightRadius, cyl, colour);
}

/**
 * The socket of a steel frame: a sleeve around the end of a tube that thins out along it. `from` is where the tubes
 * meet.
 */
export function lug(
  detail: DetailSpec,
  from: Vector3,
  towards: Vector3,
  length: number,
  radius: number,
  colour = 0xe2e2e2,
): BufferGeometry {
  const way = towards.clone().sub(from).setLength(length);
  const points = [0, 0.7, 0.93, 1].map((share) => from.clone().addScaledVector(way, share));
  return pipe(detail, points, (t) => radius + 0.0022 * (t > 0.96 ? 0 : 1), colour, { segments: detail.hd ? 6 : 2 });
}

/** The seam of an aluminium frame, where a tube ends at another: a rounded ring about the tube. */
export function weld(
  detail: DetailSpec,
  at: Vector3,
  along: Vector3,
  radius: number,
  colour = 0xd8d8d8,
): BufferGeometry {
  const way = along.clone().normalize();
  const points = [-0.004, 0, 0.004].map((step) => at.clone().addScaledVector(way, step));
  return pipe(detail, points, (t) => radius + 0.0026 * Math.sin(Math.PI * t), colour, { segments: detail.hd ? 4 : 2 });
}

/** Points on a part of a circle in the side view. Degrees count from straight ahead over the top. */
export function arc({ x, y, z }: Vector3, radius: number, fromDeg: number, toDeg: number, steps: number): Vector3[] {
  return Array.from({ length: steps + 1 }, (_, k) => {
    const angle = ((fromDeg + ((toDeg - fromDeg) * k) / (steps || 1)) * Math.PI) / 180;
    return new Vector3(x, y + radius * Math.sin(angle), z + radius * Math.cos(angle));
  });
}
