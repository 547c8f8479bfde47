import { lerp } from "../../../../src/core/easing";
import { clamp } from "../../../../src/core/numbers";
import { addVertex, type Mesh } from "../mesh";
import { type Point, unit } from "../vectors";

export interface Blade {
  from: Point;
  /** Direction in which the leaf grows, as an angle from +X to +Z. */
  heading: number;
  lengthM: number;
  /** Half of the leaf's breadth where it is widest. */
  halfM: number;
  /** How steeply the leaf rises at its foot, and how far it bends down until its tip, in radians. */
  rise: number;
  bend: number;
  segments: number;
  /** Where along the leaf it is widest, 0 to 1; at its foot if not given. */
  widest?: number;
  /** How deep the leaf's middle lies below its edges, as a share of half its breadth. */
  groove?: number;
  /** Shades at foot and tip. */
  shades?: readonly [number, number];
  /** Whether the leaf also has an underside, for plants that are drawn from the front only. */
  isSolid?: boolean;
}

/** A leaf like those of grass, agaves or palms' leaflets: it bends over and ends in a point. */
export function addBlade(mesh: Mesh, blade: Blade): void {
  const { heading, halfM, segments, widest = 0, groove = 0, shades = [0.15, 0.9], isSolid = false } = blade;
  const [cos, sin] = [Math.cos(heading), Math.sin(heading)];
  const line = spine(blade);
  const rows = line.map(({ at, climb }, i) => {
    const along = i / segments;
    const half =
      i === segments
        ? 0
        : halfM * (along < widest ? lerp(0.55, 1, along / widest) : 1 - ((along - widest) / (1 - widest)) ** 1.6 * 0.9);
    const sunk = groove * half;
    return {
      along,
      normal: unit([-cos * Math.sin(climb), Math.cos(climb), -sin * Math.sin(climb)]),
      left: [at[0] - sin * half, at[1], at[2] + cos * half] as Point,
      middle: [at[0], at[1] - sunk, at[2]] as Point,
      right: [at[0] + sin * half, at[1], at[2] - cos * half] as Point,
    };
  });
  const face = (corners: readonly Point[], along: number, normal: Point, lighter: number) => {
    const shade = clamp(lerp(shades[0], shades[1], along) + lighter, 0, 1);
    mesh.indices.push(...corners.map((corner) => addVertex(mesh, corner, normal, shade)));
    if (isSolid)
      mesh.indices.push(
        ...[...corners]
          .reverse()
          .map((corner) =>
            addVertex(mesh, corner, [-normal[0], -normal[1] * 0.3, -normal[2]], clamp(shade - 0.15, 0, 1)),
          ),
      );
  };
  for (let i = 0; i < segments; i++) {
    const [near, far] = [rows[i], rows[i + 1]];
    const along = (near.along + far.along) / 2;
    const isTip = i === segments - 1;
    if (groove === 0) {
      face([near.right, near.left, far.left], along, near.normal, 0);
      if (!isTip) face([near.right, far.left, far.right], along, near.normal, 0);
      continue;
    }
    face([near.middle, near.left, far.left], along, near.normal, 0.06);
    face([near.right, near.middle, isTip ? far.middle : far.right], along, near.normal, -0.06);
    if (isTip) continue;
    face([near.middle, far.left, far.middle], along, near.normal, 0.06);
    face([near.middle, far.middle, far.right], along, near.normal, -0.06);
  }
}

type Spine = Pick<Blade, "from" | "heading" | "lengthM" | "rise" | "bend" | "segments">;

/** Points along a bending leaf, with how steeply it climbs there. */
export function spine({ from, heading, lengthM, rise, bend, segments }: Spine): { at: Point; climb: number }[] {
  const points = [{ at: from, climb: rise }];
  for (let i = 1; i <= segments; i++) {
    const { at } = points[i - 1];
    const climb = rise - (bend * (i - 0.5)) / segments;
    const stepM = lengthM / segments;
    points.push({
      at: [
        at[0] + Math.cos(heading) * Math.cos(climb) * stepM,
        at[1] + Math.sin(climb) * stepM,
        at[2] + Math.sin(heading) * Math.cos(climb) * stepM,
      ],
      climb,
    });
  }
  return points;
}

export interface Frond extends Omit<Blade, "widest" | "groove" | "segments" | "isSolid"> {
  leaflets: number;
  /** How far the leaflets hang down, as a share of their length. */
  droop: number;
}

/** A feather: leaflets on both sides of a bending stalk. `halfM` is the length of the longest. */
export function addFrond(mesh: Mesh, frond: Frond): void {
  const { heading, halfM, leaflets, droop, shades = [0.15, 0.9] } = frond;
  const line = spine({ ...frond, segments: leaflets });
  for (let i = 0; i < leaflets; i++) {
    const along = (i + 0.5) / leaflets;
    const lengthM = halfM * Math.min(1, 0.45 + 2.2 * along) * (1 - along ** 3 * 0.8);
    const [foot, next] = [line[i].at, line[i + 1].at];
    for (const side of [1, -1]) {
      const turn = heading + side * lerp(1.25, 0.6, along);
      const tip: Point = [
        next[0] + Math.cos(turn) * lengthM,
        next[1] - droop * lengthM,
        next[2] + Math.sin(turn) * lengthM,
      ];
      const corners = side > 0 ? [foot, tip, next] : [foot, next, tip];
      const shade = clamp(lerp(shades[0], shades[1], along) + side * 0.06, 0, 1);
      const normal = unit([Math.cos(turn) * 0.4, 0.9, Math.sin(turn) * 0.4]);
      mesh.indices.push(...corners.map((corner) => addVertex(mesh, corner, normal, shade)));
    }
  }
}
