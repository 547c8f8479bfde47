import { CatmullRomCurve3, type Curve, Vector3 } from "three";
import type { LinearColour } from "../../../core/colour";
import type { FourCorners, TriBuilder } from "./triBuilder";

type Along = number | ((share: number) => number);
const at = (value: Along, share: number) => (typeof value === "number" ? value : value(share));

/** A smooth line through these points, which are counted from `head`. */
export const lineThrough = (
  head: Vector3,
  ...points: readonly (readonly [x: number, y: number, z: number])[]
): CatmullRomCurve3 => new CatmullRomCurve3(points.map((point) => new Vector3(...point).add(head)));

export interface RectSweep {
  /** Direction in which the height is measured, for all points or for each. */
  up: Vector3 | readonly Vector3[];
  width: Along;
  height: Along;
  colour: Readonly<LinearColour>;
  isOpen?: boolean;
}

/** Builds a strap or bar with a flat section along some points. */
export function sweepRect(
  builder: TriBuilder,
  points: readonly Vector3[],
  { up, width, height, colour, isOpen = false }: RectSweep,
): void {
  const last = points.length - 1;
  const sections = points.map((point, i) => {
    const tangent = points[Math.min(i + 1, last)]
      .clone()
      .sub(points[Math.max(i - 1, 0)])
      .normalize();
    const side = tangent
      .clone()
      .cross(up instanceof Vector3 ? up : up[i])
      .normalize();
    const out = side.clone().cross(tangent).normalize();
    const across = side.clone().multiplyScalar(at(width, i / last) / 2);
    const outwards = out.clone().multiplyScalar(at(height, i / last) / 2);
    const corner = (o: 1 | -1, s: 1 | -1) => point.clone().addScaledVector(outwards, o).addScaledVector(across, s);
    const corners: FourCorners = [corner(1, 1), corner(1, -1), corner(-1, -1), corner(-1, 1)];
    return { tangent, corners, normals: [out, side.clone().negate(), out.clone().negate(), side] };
  });
  for (let i = 0; i < last; i++) {
    const [{ corners: from, normals }, { corners: to }] = [sections[i], sections[i + 1]];
    for (let k = 0; k < 4; k++) builder.quad([from[k], from[(k + 1) % 4], to[(k + 1) % 4], to[k]], normals[k], colour);
  }
  if (isOpen) return;
  builder.quad(sections[0].corners, sections[0].tangent.clone().negate(), colour);
  builder.quad(sections[last].corners, sections[last].tangent, colour);
}

export interface TubeSweep {
  segments: number;
  sides: number;
  radius: Along;
  colour: Readonly<LinearColour>;
  squash?: number;
}

/** Builds a round tube along a curve, open at both ends. */
export function tubeAlongCurve(
  builder: TriBuilder,
  curve: Curve<Vector3>,
  { segments, sides, radius, colour, squash = 1 }: TubeSweep,
): void {
  const { normals, binormals } = curve.computeFrenetFrames(segments);
  const rings = normals.map((normal, i) => {
    const middle = curve.getPointAt(i / segments);
    const thick = at(radius, i / segments);
    return Array.from({ length: sides }, (_, k) => {
      const angle = (k / sides) * 2 * Math.PI;
      const out = normal.clone().multiplyScalar(Math.cos(angle)).addScaledVector(binormals[i], Math.sin(angle));
      return { out, at: new Vector3(out.x * squash, out.y, out.z).multiplyScalar(thick).add(middle) };
    });
  });
  for (let i = 0; i < segments; i++) {
    for (let k = 0; k < sides; k++) {
      const corners = [rings[i][k], rings[i][(k + 1) % sides], rings[i + 1][(k + 1) % sides], rings[i + 1][k]];
      builder.quad(
        corners.map((corner) => corner.at) as unknown as FourCorners,
        corners.map(({ out }) => out) as unknown as FourCorners,
        colour,
      );
    }
  }
}
