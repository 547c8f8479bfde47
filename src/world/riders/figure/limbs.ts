import { BufferGeometry, type Curve, Float32BufferAttribute, LatheGeometry, Vector2, Vector3 } from "three";
import { joinRings } from "../bikes/colouredGeometry";
import type { Piece } from "./jointedShape";
import type { Paint } from "./paints";

/** Where a sleeve, a leg of the shorts or a sock ends: the share of the limb and the colour beyond. */
interface Cut {
  at: number;
  paint: Paint;
}

const [tipSteps, sideSteps, around] = [5, 10, 16];

/** A rounded limb along +Y with a muscle in its first half. */
export function limb(length: number, fromRadius: number, toRadius: number, paint: Paint, cut?: Cut): Piece {
  const tip = (radius: number, y: number, from: number) =>
    Array.from({ length: tipSteps }, (_, i) => {
      const angle = ((from + i / tipSteps) * Math.PI) / 2;
      return new Vector2(radius * Math.max(Math.cos(angle), 0), y + radius * Math.sin(angle));
    });
  const shares = Array.from({ length: sideSteps + 1 }, (_, i) => i / sideSteps);
  // Two rows close together keep the colours apart.
  if (cut) shares.push(cut.at - 0.001, cut.at + 0.001);
  const side = shares
    .sort((a, b) => a - b)
    .map((share) => {
      const muscle = 1 + 0.12 * Math.sin(Math.PI * Math.min(1, 1.4 * share));
      return new Vector2((fromRadius + (toRadius - fromRadius) * share) * muscle, length * share);
    });
  const profile = [...tip(fromRadius, 0, -1), ...side, ...tip(toRadius, length, 0.2)];
  const isBeyond = (vertex: number) => cut && profile[vertex % profile.length].y > cut.at * length;
  return { geometry: new LatheGeometry(profile, around), paint: (vertex) => (isBeyond(vertex) ? cut!.paint : paint) };
}

/** A flattened tube that ends in a rounded tip. */
export function curveTube(
  curve: Curve<Vector3>,
  segments: number,
  fromRadius: number,
  toRadius: number,
  around: number,
): BufferGeometry {
  const { normals, binormals } = curve.computeFrenetFrames(segments, false);
  const positions: number[] = [];
  const index: number[] = [];
  const point = new Vector3();
  for (let i = 0; i <= segments; i++) {
    const share = i / segments;
    const tip = share > 0.85 ? Math.sqrt(Math.max(0.05, 1 - ((share - 0.85) / 0.15) ** 2)) : 1;
    const radius = (fromRadius + (toRadius - fromRadius) * share) * tip;
    curve.getPointAt(share, point);
    for (let k = 0; k < around; k++) {
      const angle = (k / around) * 2 * Math.PI;
      const [cos, sin] = [Math.cos(angle) * radius, Math.sin(angle) * radius];
      const [normal, binormal] = [normals[i], binormals[i]];
      positions.push(
        point.x + 0.85 * (normal.x * cos + binormal.x * sin),
        point.y + normal.y * cos + binormal.y * sin,
        point.z + normal.z * cos + binormal.z * sin,
      );
    }
    if (i > 0) joinRings(index, (i - 1) * around, i * around, around);
  }
  const geometry = new BufferGeometry()
    .setAttribute("position", new Float32BufferAttribute(positions, 3))
    .setIndex(index);
  geometry.computeVertexNormals();
  return geometry;
}
