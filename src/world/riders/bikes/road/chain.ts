import { type BufferGeometry, CylinderGeometry, ExtrudeGeometry, Shape, Vector2 } from "three";
import { mergeGeometries } from "three/addons/utils/BufferGeometryUtils.js";
import { clamp } from "../../../../core/numbers";
import { bottomBracket, chainPitch, pitchRadius, rearAxle } from "../bikeGeometry";
import type { SidePoint } from "../paths";
import { tintGeometry } from "../tubes";

export interface ChainCircle extends SidePoint {
  radius: number;
  /** Whether the chain runs around it one way (1) or the other (−1). */
  direction: 1 | -1;
}

export const jockeys = {
  lower: { z: rearAxle.z + 0.022, y: rearAxle.y - 0.14 },
  upper: { z: rearAxle.z - 0.012, y: rearAxle.y - 0.068 },
};

export const chainCircles: readonly ChainCircle[] = [
  { z: rearAxle.z, y: rearAxle.y, radius: pitchRadius(17), direction: 1 },
  { z: bottomBracket.z, y: bottomBracket.y, radius: pitchRadius(50), direction: 1 },
  { ...jockeys.lower, radius: pitchRadius(12), direction: 1 },
  { ...jockeys.upper, radius: pitchRadius(12), direction: -1 },
];

/** Place of the chain across the bike. It runs a little outwards on its way to the front. */
export function chainX(z: number): number {
  return -0.0412 - 0.0043 * clamp((z - rearAxle.z) / (bottomBracket.z - rearAxle.z), 0, 1);
}

/** A closed line around circles, in their order. It begins with the straight run from the first to the second. */
export function chainPath(circles: readonly ChainCircle[]): SidePoint[] {
  const following = (i: number) => (i + 1) % circles.length;
  const runs = circles.map((from, i) => straightRun(from, circles[following(i)]));
  return runs.flatMap((run, i) => {
    const { z, y, radius, direction } = circles[following(i)];
    const angleOf = (point: SidePoint) => Math.atan2(point.y - y, point.z - z);
    const start = angleOf(run[1]);
    const sweep = direction * (start - angleOf(runs[following(i)][0]));
    const turn = sweep - Math.floor(sweep / (2 * Math.PI)) * 2 * Math.PI;
    const steps = Math.max(1, Math.ceil(turn / 0.08));
    const arc = Array.from({ length: steps - 1 }, (_, k) => {
      const angle = start - (direction * turn * (k + 1)) / steps;
      return { z: z + radius * Math.cos(angle), y: y + radius * Math.sin(angle) };
    });
    return [...run, ...arc];
  });
}

/** The line that touches both circles. */
function straightRun(from: ChainCircle, to: ChainCircle): [SidePoint, SidePoint] {
  const distance = Math.hypot(to.z - from.z, to.y - from.y);
  const [alongZ, alongY] = [(to.z - from.z) / distance, (to.y - from.y) / distance];
  const [start, end] = [from.direction * from.radius, to.direction * to.radius];
  const slant = clamp((start - end) / distance, -1, 1);
  const square = Math.sqrt(1 - slant ** 2);
  const normal = { z: alongZ * slant - alongY * square, y: alongY * slant + alongZ * square };
  return [
    { z: from.z + normal.z * start, y: from.y + normal.y * start },
    { z: to.z + normal.z * end, y: to.y + normal.y * end },
  ];
}

/** One link from its first pin, at the origin, towards +Z. */
export function chainLinkGeometry(isOuter: boolean): BufferGeometry {
  const gap = isOuter ? 0.0034 : 0.0025;
  const half = isOuter ? 0.0041 : 0.0038;
  const outline = new Shape(
    [
      [-0.0042, 0],
      [-0.00189, half],
      [0.01459, half],
      [0.0169, 0],
      [0.01459, -half],
      [-0.00189, -half],
    ].map(([x, y]) => new Vector2(x, y)),
  );
  const plates = [gap + 0.0008, -gap].map((x) =>
    tintGeometry(
      new ExtrudeGeometry(outline, { depth: 0.0008, bevelEnabled: false }).rotateY(-Math.PI / 2).translate(x, 0, 0),
      isOuter ? 0xa7acb2 : 0x4d5158,
    ),
  );
  const [radius, length, sides, colour] = isOuter
    ? ([0.0019, 2 * gap + 0.0034, 4, 0xd0d4d9] as const)
    : ([0.0038, 2 * gap, 6, 0x3a3d43] as const);
  const pins = [0, chainPitch].map((z) =>
    tintGeometry(new CylinderGeometry(radius, radius, length, sides).rotateZ(Math.PI / 2).translate(0, 0, z), colour),
  );
  const pieces = [...plates, ...pins].map((piece) => (piece.index ? piece.toNonIndexed() : piece));
  const link = mergeGeometries(pieces);
  link.computeVertexNormals();
  return link;
}
