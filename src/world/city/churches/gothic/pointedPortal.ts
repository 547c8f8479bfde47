import type { Point } from "../../../mesh/polygons";
import { boxCorners, boxFaces } from "../../../mesh/solids";
import { stoneCellSpec } from "../../../scenery/stone/stoneCells";
import type { StoneMeshBuilder } from "../../../scenery/stone/stoneMeshBuilder";

/** On the wall: metres beside the portal's middle, and above its foot. */
type WallPoint = readonly [aside: number, up: number];
type Ends = readonly [from: number, to: number];

/** Arches, each narrower and deeper in the wall than the one before it. */
export interface PortalShape {
  /** Half the width of the outermost arch, and the height at which all begin to bend. */
  w: number;
  a: number;
  /** How many arches, and by how many metres each is narrower on either side, and deeper in the wall. */
  n: number;
  s: number;
  /** The block that they are cut into: half its width, and its height. */
  c: number;
  l: number;
}

const stone = stoneCellSpec("STONE", 2);
const panels = stoneCellSpec("BLIND", 2, 4);
const degree = Math.PI / 180;
const doorDepthM = 0.02;
const arcSteps = [0, 1, 2, 3, 4, 5];

/** A pointed arch on straight sides, from the left foot to the right one. */
function archProfile(v: number, a: number): WallPoint[] {
  const arc = (middle: number, from: number) =>
    arcSteps.map((k): WallPoint => [
      middle + 2 * v * Math.cos((from - 10 * k) * degree),
      a + 2 * v * Math.sin((from - 10 * k) * degree),
    ]);
  return [[-v, 0], [-v, a], ...arc(v, 170), ...arc(-v, 50), [v, 0]];
}

/** Church doors within a deep pointed arch that stands out from its wall towards (dx, dz). */
export function pointedPortal(
  b: StoneMeshBuilder,
  x: number,
  z: number,
  y: number,
  dx: number,
  dz: number,
  shape: PortalShape,
  colour: number,
  detailed: boolean,
): void {
  const { w, a, n, s } = shape;
  const depth = n * s;
  const foot = [x, y, z] as const;
  const at = (aside: number, up: number, out: number): Point => [
    x - aside * dz + out * dx,
    y + up,
    z + aside * dx + out * dz,
  ];
  const hewn = stoneCellSpec("STONE", 2.2, undefined, foot);
  const profiles = Array.from({ length: n }, (_, j) => archProfile(w - j * s, a));

  profiles.forEach((profile, j) => {
    const [front, back] = [depth - j * s, depth - (j + 1) * s];
    const own = b.varyColor(colour, j % 2 === 0 ? 0.02 : 0.12);
    const narrower = profiles.at(j + 1);
    for (let i = 1; i < profile.length; i++) {
      const [p, q] = [profile[i - 1], profile[i]];
      const middle: WallPoint = [(p[0] + q[0]) / 2, (p[1] + q[1]) / 2];
      // A point within the masonry: the face looks away from it, into the opening.
      const within = at(2 * middle[0], 2 * middle[1] - 0.6 * a, (front + back) / 2);
      b.poly([at(...p, front), at(...q, front), at(...q, back), at(...p, back)], own, hewn, {
        inside: within,
        vary: 0.01,
      });
      if (!narrower) continue;
      b.poly([at(...p, back), at(...q, back), at(...narrower[i], back), at(...narrower[i - 1], back)], own, hewn, {
        inside: at(...middle, back - 1),
        vary: 0.01,
      });
    }
  });

  block(b, at, profiles[0], shape, colour);
  const e = w - (n - 1) * s;
  const top = a + e * Math.sqrt(3);
  const door = profiles[n - 1];
  b.poly(
    door.map((point) => at(...point, doorDepthM)),
    colour,
    stoneCellSpec("PORTAL", 1),
    {
      inside: at(0, a, -1),
      uvs: door.map(([aside, up]) => [0.5 + (0.42 * aside) / e, Math.min(0.998, (0.95 * up) / top)]),
    },
  );
  if (!detailed) return;

  /** A block that may be narrower at its top. */
  const solid = (aside: number, [y0, y1]: Ends, [out0, out1]: Ends, [wide, wideTop]: Ends, own: number) => {
    const corners = boxCorners(-1, y0, out0, 1, y1, out1).map(([side, up, out]) =>
      at(aside + (side * (up === y1 ? wideTop : wide)) / 2, up, out),
    );
    b.hull(
      corners,
      boxFaces.filter((_, side) => side !== 2),
      own,
      stone,
      { vary: 0 },
    );
  };
  solid(0, [0, 0.62 * a], [doorDepthM, 0.6], [0.6, 0.6], b.varyColor(colour, 0.06));
  const tall = Math.min(2.2, 0.3 * a);
  for (let j = 0; j < n - 1; j++) {
    for (const side of [-1, 1]) {
      const aside = side * (w - j * s - s / 2);
      const back = depth - (j + 1) * s;
      const own = b.varyColor(colour, 0.1);
      // A figure in a long robe, below a canopy.
      solid(aside, [1.6, 1.6 + 0.82 * tall], [back, back + 0.42], [0.76, 0.5], own);
      solid(aside, [1.6 + 0.8 * tall, 1.6 + tall], [back + 0.08, back + 0.34], [0.26, 0.2], own);
      const [px, foot, pz] = at(aside, 1.6 + tall, back + 0.21);
      b.prism(px, pz, foot + 0.15, foot + 0.95, 0.48 * s, 0, 4, colour, stone, {
        rot: Math.atan2(dz, dx) + Math.PI / 4,
      });
    }
  }
}

/** The masonry around the arch, with its sides and its top. */
function block(
  b: StoneMeshBuilder,
  at: (aside: number, up: number, out: number) => Point,
  profile: readonly WallPoint[],
  { a, n, s, c, l }: PortalShape,
  colour: number,
): void {
  const depth = n * s;
  const own = b.varyColor(colour, 0.03);
  const inside = at(0, a, -1);
  const edge = profile.map(([aside, up], i): WallPoint => {
    if (i < 2 || i > profile.length - 3) return [Math.sign(aside) * c, up];
    const reach = Math.min(c / Math.max(1e-9, Math.abs(aside)), (l - a) / Math.max(1e-9, up - a));
    return [aside * reach, a + (up - a) * reach];
  });
  const face = (points: readonly WallPoint[]) => {
    b.poly(
      points.map((point) => at(...point, depth)),
      own,
      panels,
      { inside, vary: 0 },
    );
  };
  for (let i = 1; i < profile.length; i++) {
    face([profile[i - 1], profile[i], edge[i], edge[i - 1]]);
    const [low, high] = edge[i - 1][1] < edge[i][1] ? [edge[i - 1], edge[i]] : [edge[i], edge[i - 1]];
    if (high[1] > l - 1e-6 && low[1] < l - 1e-6) face([low, high, [Math.sign(low[0]) * c, l]]);
  }
  for (const side of [-c, c])
    b.poly([at(side, 0, 0), at(side, 0, depth), at(side, l, depth), at(side, l, 0)], own, panels, {
      inside: at(0, l / 2, depth / 2),
      vary: 0.02,
    });
  b.poly([at(-c, l, 0), at(c, l, 0), at(c, l, depth), at(-c, l, depth)], own, stone, {
    inside: at(0, 0, depth / 2),
    vary: 0.02,
  });
}
