import { lerp } from "../../../../src/core/easing";
import { chance } from "../chance";
import { joined, type Mesh, shaded, tube } from "../mesh";
import { noise3 } from "../noise";
import { cross, plus, type Point, times, unit } from "../vectors";

export interface Limb {
  from: Point;
  to: Point;
  lengthM: number;
  radiusM: number;
}

export interface Branching {
  /** How many times limbs fork. */
  levels: number;
  /** Limbs on each one. */
  forks: number;
  /** How far they turn away from their limb, 0 to 1. */
  spread: number;
  /** Length of a limb against the one that it grows on. */
  shorter: number;
  /** How crooked they are, 0 to 1. */
  crooked: number;
  /** Positive: ends rise, negative: they hang. */
  lift: number;
  /** Share of a limb that stays free of others. */
  free?: number;
  /** Edges of the first limb; each fork has fewer. */
  sides: number;
}

/** A limb with all that grows on it. Each has chances of its own, so a form with fewer levels keeps the same boughs. */
export function branching(name: string, limb: Limb, form: Branching, level = 0): Mesh[] {
  const draw = chance(name);
  const { crooked, lift, forks, free = 0.35 } = form;
  const points = bent(limb, Math.max(2, 4 - level), () => draw.between(-crooked, crooked), lift);
  const last = points.length - 1;
  const thin = level === form.levels ? 0.12 : 0.45;
  const sides = Math.max(3, form.sides - level * 2);
  const meshes = [tube(points, points.map((_, i) => limb.radiusM * lerp(1, thin, i / last)), sides)];
  if (level === form.levels) return meshes;
  let turn = draw() * 2 * Math.PI;
  for (let i = 0; i < forks; i++) {
    const along = i === forks - 1 ? 1 : lerp(free, 1, (i + draw() * 0.6) / forks);
    const place = along * last;
    const [below, above] = [points[Math.floor(place)], points[Math.min(last, Math.floor(place) + 1)]];
    const from = plus(times(below, 1 - place % 1), times(above, place % 1));
    const straight = unit(plus(points[last], times(points[last - 1], -1)));
    const aside = unit(cross(straight, [0.31, 0.2, 0.93]));
    const out = plus(times(aside, Math.cos(turn)), times(cross(straight, aside), Math.sin(turn)));
    turn += 2.4 + draw.between(-0.4, 0.4);
    const spread = form.spread * (along === 1 ? 0.35 : 1) * draw.between(0.8, 1.2);
    meshes.push(...branching(`${name} ${i}`, {
      from,
      to: unit(plus(times(straight, 1 - spread * 0.6), times(out, spread))),
      lengthM: limb.lengthM * form.shorter * draw.between(0.75, 1.15) * (along === 1 ? 1 : lerp(1, 0.65, along)),
      radiusM: limb.radiusM * lerp(1, thin, along) * (along === 1 ? 0.95 : 0.62),
    }, form, level + 1));
  }
  return meshes;
}

function bent({ from, to, lengthM }: Limb, steps: number, sway: () => number, lift: number): Point[] {
  const points = [from];
  let heading = to;
  for (let i = 0; i < steps; i++) {
    points.push(plus(points[i], times(heading, lengthM / steps)));
    heading = unit(plus(heading, [sway(), sway() * 0.6 + lift / steps, sway()]));
  }
  return points;
}

/** Bark that runs along the trunk. */
export function barked(...meshes: readonly Mesh[]): Mesh {
  return shaded(joined(...meshes), ([x, y, z]) => 0.25 + 0.6 * noise3(x * 7, y * 1.5, z * 7));
}
