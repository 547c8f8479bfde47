import { smoothStep } from "../../../src/core/easing";
import { clamp } from "../../../src/core/numbers";
import { noise3 } from "../kit/noise";
import { ball, blended, grown, limb, mirrored, type Shape, union } from "../kit/shapes";
import { plus, type Point } from "../kit/vectors";
import type { LegForm, Place, QuadrupedForm } from "./form";

const middle = ([y, z]: Place): Point => [0, y, z];

/** Where the head's parts lie. */
export function headOf({ neck, head: { length, pitch } }: QuadrupedForm) {
  const poll = middle(neck.to);
  const along: Point = [0, -Math.sin(pitch), Math.cos(pitch)];
  const at = (share: number, up = 0): Point => [
    0,
    poll[1] + along[1] * length * share + along[2] * up,
    poll[2] + along[2] * length * share - along[1] * up,
  ];
  return { poll, at, nose: at(1) };
}

/** Shape of all that an animal's coat covers. */
export function bodyShape(form: QuadrupedForm): Shape {
  const { trunk, neck, fore, hind, head, tail, udder, hipsM, woolM, mane, beardM, dewlapM } = form;
  const { at } = headOf(form);
  const [forehead, muzzle] = head.radii;
  const throat = deeper(neck.deep, middle(neck.from), limb(middle(neck.from), middle(neck.to), ...neck.radii));
  const skull = blended(
    0.05,
    deeper(head.deep, at(0.3), limb(at(0.06), at(0.52), forehead, forehead * 0.86)),
    limb(at(0.5), at(0.9), forehead * 0.8, muzzle),
    ball(at(0.93, -0.01), [muzzle * 1.1, muzzle * 0.92, muzzle * 0.9]),
  );
  const [root, bend, end] = tailOf(form);
  const tuft = ball([0, end[1] + tail.tuft * 0.4, end[2]], [tail.radius * 1.9, tail.tuft * 0.6, tail.radius * 1.9]);
  const sagging: Point = [0, end[1] + (bend[1] - end[1]) * 0.4 - 0.03, end[2] + (bend[2] - end[2]) * 0.45];
  const rear = tail.brush
    ? blended(
        0.08,
        limb(root, bend, tail.radius, tail.brush * 0.85),
        limb(bend, sagging, tail.brush * 0.85, tail.brush),
        limb(sagging, end, tail.brush, tail.brush * 0.22),
      )
    : blended(0.05, limb(root, bend, tail.radius * 1.5, tail.radius), limb(bend, end, tail.radius, tail.radius), tuft);
  const [hipZ, back, , half] = trunk[2];
  const hips = hipsM ? [mirrored(ball([half * 0.8, back - 0.075, hipZ], hipsM))] : [];
  const body = blended(0.12, trunkShape(trunk), throat, ...hips);
  const legs = mirrored(union(leg(fore, 1.5), leg(hind, 2)));
  // A mane that stands up leans to one side.
  const hair =
    mane && !mane.fallM
      ? [deeper(1.6, [0.03, 0, 0], limb([0.03, ...mane.from], [0.015, ...mane.to], mane.radius, mane.radius * 0.8))]
      : [];
  const chin = at(0.72, -muzzle);
  const beard = beardM ? [limb(chin, plus(chin, [0, -beardM, -0.1 * beardM]), muzzle * 0.62, muzzle * 0.2)] : [];
  const loose = dewlapM ? [dewlap(neck, dewlapM)] : [];
  const coated = woolM ? fleece(body, form, woolM) : body;
  return blended(0.06, coated, legs, skull, rear, ...hair, ...beard, ...loose, ...(udder ? [udderShape(form)] : []));
}

/** A fold along the lower line of the neck, deepest at the breast. */
function dewlap({ from, to, radii }: QuadrupedForm["neck"], deepM: number): Shape {
  const [alongY, alongZ] = [to[0] - from[0], to[1] - from[1]];
  const lengthM = Math.hypot(alongY, alongZ);
  const below = ([y, z]: Place, radius: number): Point => [
    0,
    y - (radius * alongZ) / lengthM,
    z + (radius * alongY) / lengthM,
  ];
  return deeper(2, [0, 0, 0], limb(below(from, radii[0] * 0.95), below(to, radii[1] * 0.9), deepM, deepM * 0.55));
}

export function tailOf({
  tail: {
    from: [y, z],
    length,
    lift = 0,
  },
}: QuadrupedForm): [Point, Point, Point] {
  const [sin, cos] = [Math.sin(lift), Math.cos(lift)];
  const along = (down: number, back: number): Point => [
    0,
    y - (down * cos - back * sin) * length,
    z - (back * cos + down * sin) * length,
  ];
  return [[0, y, z], along(0.35, 0.09), along(1, 0.06)];
}

export function udderShape({ trunk, hind }: QuadrupedForm): Shape {
  const z = hind.top[1] + 0.2;
  const y = trunk.reduce((best, ring) => (Math.abs(ring[0] - z) < Math.abs(best[0] - z) ? ring : best))[2];
  return blended(
    0.04,
    ball([0, y - 0.03, z], [0.14, 0.13, 0.17]),
    mirrored(limb([0.06, y - 0.1, z + 0.07], [0.065, y - 0.2, z + 0.08], 0.024, 0.018)),
  );
}

/** Noise of a fleece: high where locks stand out, low where the shadow lies between them. */
export const curls = ([x, y, z]: Point) => noise3(x * 14, y * 14, z * 14, 3);

/** Curls on the body, which end behind the ears and above the knees. */
function fleece(body: Shape, { neck, fore, hind, trunk }: QuadrupedForm, woolM: number): Shape {
  const thighs = mirrored(
    union(
      ...[fore, hind].map(({ x, top, knee }) =>
        limb([x * 0.9, ...top], [x, knee[0] + 0.08, knee[1]], woolM * 2.4, woolM),
      ),
    ),
  );
  const [, neckEnd] = neck.to;
  return grown(blended(0.08, body, thighs), (x, y, z) => {
    const isOnBody = smoothStep(neckEnd + 0.03, neckEnd - 0.08, z) * smoothStep(trunk[0][0] - 0.1, trunk[0][0], z);
    return woolM * (0.85 + 0.16 * curls([x, y, z])) * isOnBody;
  });
}

/** Muscles above, hardly more than bone below, and a joint that shows. */
function leg({ x, top, knee, ankle, radii }: LegForm, muscle: number): Shape {
  const [above, joint, below] = [top, knee, ankle].map(([y, z], i): Point => [i === 0 ? x * 0.92 : x, y, z]);
  const halfWay: Point = [x, (above[1] + joint[1]) / 2 + 0.02, (above[2] + joint[2]) / 2];
  return blended(
    0.05,
    limb(above, halfWay, radii[0] * muscle * 0.8, radii[0]),
    limb(halfWay, joint, radii[0] * 0.9, radii[1]),
    ball(joint, radii[1] * 1.2),
    limb(joint, below, radii[1] * 0.86, radii[2]),
    ball(below, radii[2] * 1.28),
    limb(below, [x, 0.03, below[2] + 0.04], radii[2], radii[2] * 1.1),
  );
}

/** Ellipses along the body, with smooth lines between them. */
function trunkShape(rings: QuadrupedForm["trunk"]): Shape {
  const [first, last] = [rings[0], rings.at(-1)!];
  return (x, y, z) => {
    const inside = clamp(z, first[0], last[0]);
    const next = Math.max(
      1,
      rings.findIndex(([at]) => at >= inside),
    );
    const share = (inside - rings[next - 1][0]) / (rings[next][0] - rings[next - 1][0]);
    const [top, bottom, half] = [1, 2, 3].map((which) => between(rings, next, which, share));
    const [middleY, high] = [(top + bottom) / 2, (top - bottom) / 2];
    const beyond = Math.abs(z - inside);
    // Flatter sides than an ellipse has.
    const across = (Math.abs(x / half) ** 2.3 + Math.abs((y - middleY) / high) ** 2.3) ** (1 / 2.3);
    const distance = (across - 1) * Math.min(half, high);
    return beyond > 0 ? Math.hypot(Math.max(distance, 0), beyond) + Math.min(distance, 0) * 0.2 : distance;
  };
}

/** A smooth curve through the values of four neighbours. */
function between(rings: QuadrupedForm["trunk"], next: number, which: number, t: number): number {
  const value = (i: number) => rings[clamp(i, 0, rings.length - 1)][which];
  const [a, b, c, d] = [value(next - 2), value(next - 1), value(next), value(next + 1)];
  return b + 0.5 * t * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)));
}

/** Makes a shape narrower across, as necks and heads are. */
function deeper(by: number, [cx]: Point, shape: Shape): Shape {
  return (x, y, z) => shape(cx + (x - cx) * by, y, z) / Math.sqrt(by);
}
