import { BufferGeometry, Float32BufferAttribute, LineSegments, type Vector3 } from "three";
import type { Point } from "../../mesh/polygons";
import type { ModelSize } from "../placement/modelShelf";
import type { Placed } from "../placement/placed";
import type { DecorKit } from "./decorKit";
import type { EggSink } from "./eggSink";

/** Where a wire hangs on a pylon: to its side, and up. */
export type WireAnchor = readonly [alongM: number, upM: number];

const segments = 8;
/** Sag of a wire at its lowest place, for each metre between two pylons. */
const sag = 0.035;

/** Finds where wires hang on a pylon: at both ends of its arms, and at its tip. */
export function pylonAnchors({ attributes: { position } }: BufferGeometry, size: ModelSize): WireAnchor[] {
  const halfM = size.x / 2;
  let sum = 0;
  let count = 0;
  for (let i = 0; i < position.count; i++) {
    if (Math.abs(position.getX(i)) <= 0.85 * halfM) continue;
    sum += position.getY(i);
    count++;
  }
  const armM = count > 0 ? sum / count : 0.8 * size.y;
  return [
    [-0.95 * halfM, armM],
    [0.95 * halfM, armM],
    [0, 0.99 * size.y],
  ];
}

function yawOffset({ x, y, z, yaw }: Placed, [alongM, upM]: WireAnchor): Point {
  return [x + alongM * Math.cos(yaw), y + upM, z - alongM * Math.sin(yaw)];
}

/** The ends of all pieces of the wires between two pylons. */
export function wiresBetween(one: Placed, next: Placed, anchors: readonly WireAnchor[]): Point[] {
  return anchors.flatMap((anchor) => {
    const [from, to] = [yawOffset(one, anchor), yawOffset(next, anchor)];
    const sagM = sag * Math.hypot(to[0] - from[0], to[2] - from[2]);
    const at = (u: number): Point => [
      from[0] + u * (to[0] - from[0]),
      from[1] + u * (to[1] - from[1]) - 4 * sagM * u * (1 - u),
      from[2] + u * (to[2] - from[2]),
    ];
    return Array.from({ length: segments }, (_, i) => [at(i / segments), at((i + 1) / segments)]).flat();
  });
}

export function addWires(
  { group, owned }: Pick<EggSink, "group" | "owned">,
  { wireMaterial }: DecorKit,
  points: readonly Point[],
): void {
  if (points.length === 0) return;
  const { x, y, z }: Vector3 = group.position;
  const lines = new LineSegments(owned.own(new BufferGeometry()), wireMaterial);
  lines.geometry.setAttribute(
    "position",
    new Float32BufferAttribute(
      points.flatMap((point) => [point[0] - x, point[1] - y, point[2] - z]),
      3,
    ),
  );
  lines.name = "wires";
  lines.matrixAutoUpdate = false;
  group.add(lines);
}
