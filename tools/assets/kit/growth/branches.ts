import { lerp } from "../../../../src/core/easing";
import { chance } from "../chance";
import { addVertex, emptyMesh, type Mesh, tube } from "../mesh";
import { cross, plus, type Point, times, unit } from "../vectors";

export interface Limb {
  from: Point;
  to: Point;
  lengthM: number;
  radiusM: number;
}

export interface Branching {
  /** Number of limbs on the trunk, on each of these, and so on. */
  forks: readonly number[];
  /** Length of the limbs after each fork, as a share of the limb that they grow on. */
  lengths: readonly number[];
  /** How far limbs turn away from the one that they grow on: 1 is about 60°. */
  spread: number;
  /** How crooked they are, 0 to 1. */
  crooked: number;
  /** How far the ends of limbs rise; negative if they hang. */
  lift: number;
  /** Share of a limb, from its foot, on which no others grow. */
  free: number;
  /** Length of the limbs that grow at the end of another one, against those at its foot; 0.65 if not given. */
  taper?: number;
  /** Number of sides that the trunk has; limbs have fewer with each fork. */
  sides: number;
  /** Whether the wood lies on the ground, so that nothing grows downwards. */
  isLying?: boolean;
}

/**
 * Builds a limb with all that grows on it. Each limb has random numbers of its own. In the simple form, the last twigs
 * are single triangles.
 */
export function branching(name: string, limb: Limb, form: Branching, isLow: boolean, level = 0): Mesh[] {
  const draw = chance(name);
  const { crooked, lift, free, taper = 0.65 } = form;
  const isLast = level === form.forks.length;
  if (isLast && isLow) return [twig(limb)];
  // Bends have random numbers of their own: the simple form has fewer bends, and still gets the same limbs.
  const sway = chance(`${name} sway`);
  const points = bent(
    limb,
    Math.max(1, 4 - level - (isLow ? 1 : 0)),
    () => (level === 0 ? 0.4 : 1) * sway.between(-crooked, crooked),
    level === 0 ? 0 : lift,
  );
  const last = points.length - 1;
  const thin = isLast ? 0.15 : 0.42;
  const radii = points.map((_, i) => limb.radiusM * lerp(level === 0 && i === 0 ? 1.35 : 1, thin, i / last));
  const meshes = [tube(points, radii, Math.max(3, form.sides - level * 2 - (isLow ? 2 : 0)))];
  if (isLast) return meshes;
  const count = form.forks[level];
  let turn = draw() * 2 * Math.PI;
  for (let i = 0; i < count; i++) {
    const along = i === count - 1 ? 1 : lerp(free, 1, (i + draw() * 0.6) / count);
    const place = along * last;
    const at = Math.min(last - 1, Math.floor(place));
    const from = plus(times(points[at], 1 - place + at), times(points[at + 1], place - at));
    const straight = unit(plus(points[at + 1], times(points[at], -1)));
    const aside = unit(cross(straight, [0.31, 0.2, 0.93]));
    const out = plus(times(aside, Math.cos(turn)), times(cross(straight, aside), Math.sin(turn)));
    turn += 2.4 + draw.between(-0.4, 0.4);
    const spread = form.spread * (along === 1 ? 0.3 : 1) * draw.between(0.8, 1.2);
    const to = unit(plus(times(straight, 1 - 0.4 * spread), times(out, spread)));
    meshes.push(
      ...branching(
        `${name} ${i}`,
        {
          from,
          to: form.isLying ? [to[0], Math.abs(to[1]), to[2]] : to,
          lengthM: limb.lengthM * form.lengths[level] * draw.between(0.75, 1.15) * lerp(1, taper, along),
          radiusM: limb.radiusM * lerp(1, thin, along) * (along === 1 ? 0.95 : 0.6),
        },
        form,
        isLow,
        level + 1,
      ),
    );
  }
  return meshes;
}

function bent({ from, to, lengthM }: Limb, steps: number, sway: () => number, lift: number): Point[] {
  const points = [from];
  let heading = unit(to);
  for (let i = 0; i < steps; i++) {
    points.push(plus(points[i], times(heading, lengthM / steps)));
    heading = unit(plus(heading, [sway(), sway() * 0.6 + lift / steps, sway()]));
  }
  return points;
}

function twig({ from, to, lengthM, radiusM }: Limb): Mesh {
  const mesh = emptyMesh();
  const aside = times(unit(cross(to, [0.13, 0.02, 0.99])), 2.2 * radiusM);
  const normal = unit(cross(aside, to));
  mesh.indices.push(
    ...[plus(from, aside), plus(from, times(to, lengthM)), plus(from, times(aside, -1))].map((corner) =>
      addVertex(mesh, corner, normal),
    ),
  );
  return mesh;
}
