import { lerp, smoothStep } from "../../../src/core/easing";
import { clamp } from "../../../src/core/numbers";
import { type Chance, chance } from "../kit/chance";
import { addVertex, emptyMesh, joined, type Mesh, shaded, tube } from "../kit/mesh";
import type { Detail } from "../kit/growth/detail";
import { snowed } from "../kit/growth/cover";
import type { Part } from "../kit/model";
import { noise3 } from "../kit/noise";
import type { Ramp } from "../kit/ramp";
import { cross, plus, type Point, times, unit } from "../kit/vectors";

export interface ConiferForm {
  heightM: number;
  radiusM: number;
  /** Where the lowest boughs grow, as a share of the height. */
  base: number;
  whorls: number;
  boughs: number;
  /** How far boughs hang at their ends, and how they rise at the trunk. */
  droop: number;
  rise: number;
  /** 1 is a cone; with less the crown is rounder. */
  taper?: number;
  /** Breadth of a bough against its length. */
  breadth?: number;
  needles: Ramp;
  bark: Ramp;
  /** How much of what looks up is white. */
  snow?: number;
}

const details: Record<Detail | "group" | "lowGroup", { whorls: number; boughs: number; segments: number; sides: number; rings: readonly number[] }> = {
  full: { whorls: 1.1, boughs: 1.9, segments: 2, sides: 7, rings: [0, 0.03, 0.12, 0.35, 0.65, 1] },
  plain: { whorls: 0.9, boughs: 1.25, segments: 2, sides: 5, rings: [0, 0.05, 1] },
  low: { whorls: 1, boughs: 0, segments: 0, sides: 4, rings: [0, 0.35, 1] },
  group: { whorls: 0.55, boughs: 0, segments: 0, sides: 4, rings: [0, 1] },
  lowGroup: { whorls: 0.42, boughs: 0, segments: 0, sides: 3, rings: [0, 1] },
};

/** Three of different height, each simpler than one alone. */
export function coniferGroup(name: string, form: ConiferForm, isLow: boolean): Part[] {
  return ([[0, 0, 1], [0.24, 0.1, 0.74], [-0.12, 0.24, 0.58]] as const).flatMap(([x, z, scale], i) => conifer(`${name.replace(/_low$/, "")} ${i}`, form, isLow ? "lowGroup" : "group").map((part) => ({
    ...part,
    mesh: { ...part.mesh, positions: part.mesh.positions.map((value, at) => value * scale + [x, 0, z][at % 3] * form.heightM) },
  })));
}

/** Rings of boughs around a trunk. In the simple form each ring is a jagged skirt. */
export function conifer(name: string, form: ConiferForm, detail: keyof typeof details): Part[] {
  const { heightM, radiusM, base, taper = 0.86, breadth = 0.36 } = form;
  const draw = chance(name);
  const { segments, sides, rings, ...less } = details[detail];
  const lean = draw.between(-0.15, 0.15);
  const trunkAt = (share: number): Point => [lean * share * share, share * heightM * 0.94, 0];
  const trunkRadii = rings.map((share) => (0.26 * heightM / 16 * (1 - share) ** 0.9 + 0.02) * (share === 0 ? 1.5 : 1));
  const trunk = shaded(tube(rings.map(trunkAt), trunkRadii, sides), ([x, y, z]) => 0.3 + 0.5 * noise3(x * 9, y * 2, z * 9));

  // Snow lies on closed boughs.
  const isSprayed = segments > 0 && !form.snow;
  const crown = emptyMesh();
  const whorls = Math.round(form.whorls * less.whorls);
  let turn = draw() * 6;
  for (let whorl = 0; whorl < whorls; whorl++) {
    const up = whorl / (whorls - 1);
    const share = lerp(base, 0.985, up ** 0.92);
    const reachM = radiusM * ((1 - up) ** taper * 0.93 + 0.07) * draw.between(0.86, 1.1) * (up < 0.08 ? 0.8 : 1);
    const [rise, droop] = [lerp(form.rise, 0.7, up ** 2.6), form.droop * lerp(1, 0.6, up)];
    turn += 2.4;
    if (segments === 0) {
      addSkirt(crown, draw, { from: trunkAt(share), heading: turn, lengthM: reachM, rise, droop }, heightM / whorls, detail === "group");
      continue;
    }
    const add = isSprayed ? addTwigs : addBough;
    const count = Math.max(4, Math.round(form.boughs * less.boughs * lerp(1, 0.7, up)));
    for (let i = 0; i < count; i++) {
      const lengthM = reachM * draw.between(0.8, 1.12);
      const [x, y, z] = trunkAt(share);
      add(crown, draw, {
        from: [x, y + draw.between(-0.12, 0.12) * heightM / 16, z],
        heading: turn + i / count * 2 * Math.PI + draw.between(-0.2, 0.2),
        lengthM,
        rise,
        droop,
        widthM: Math.max(0.01 * heightM, lengthM * breadth * (detail === "full" ? 0.72 : 0.95) * (1 + 0.5 * up)),
        segments,
      });
    }
  }
  // Dark inside and lighter towards the top, or daylight shows between the whorls.
  const core = segments === 0 ? emptyMesh()
    : tube([[0, base * heightM + 0.2, 0], trunkAt(0.45), trunkAt(0.93)], [radiusM * 0.55, radiusM * 0.34, 0.04], detail === "full" ? 9 : 6);
  const parts: Part[] = [
    { material: "rinde", mesh: trunk, paint: { ramp: form.bark } },
    { material: isSprayed ? "leaves_sprays" : "needles", mesh: joined(crown, shaded(core, ([, y]) => 0.2 + 0.14 * (y / heightM) ** 2)), paint: { ramp: form.needles } },
  ];
  // The skirts look up everywhere.
  return form.snow ? snowed(parts, detail === "low" ? 0.7 * form.snow : form.snow, 0.2, detail === "low" ? 0.28 : 0.7) : parts;
}

interface Bough {
  from: Point;
  heading: number;
  lengthM: number;
  rise: number;
  droop: number;
}

/** Where twigs grow on a bough, and how far they turn away from it. */
const twigs = [[0.4, 0], [0.18, 0.8], [0.28, -0.8], [0.5, 0.7], [0.6, -0.7]] as const;

/** What hangs lower lies on the ground. */
const lowestM = 0.05;

/** A strip like a roof with saw-tooth eaves, seen from above and from below. */
function addBough(crown: Mesh, draw: Chance, { from, heading, lengthM, rise, droop, widthM, segments }: Bough & { widthM: number; segments: number }): void {
  const [cos, sin] = [Math.cos(heading), Math.sin(heading)];
  const lighter = draw.between(-0.08, 0.08);
  const rows = Array.from({ length: segments + 1 }, (_, row) => {
    const along = row / segments;
    const out = lengthM * along;
    const up = rise * out - droop * lengthM * along ** 1.35 + 0.16 * lengthM * smoothStep(0.72, 1, along) * droop;
    const half = row === segments ? 0 : widthM * (row === 0 ? 0.35 : 1) * (1 - along * 0.82) * (row % 2 ? 1.25 : 0.78);
    const back = out - half * 0.25;
    const y = (drop: number) => Math.max(lowestM, from[1] + up - drop);
    const side = (way: number): Point => [from[0] + cos * back - way * sin * half, y(half * 0.62), from[2] + sin * back + way * cos * half];
    return { along, ridge: [from[0] + cos * out, y(0), from[2] + sin * out] as Point, left: side(1), right: side(-1) };
  });
  const corner = (at: Point, along: number, isTop: boolean) => addVertex(crown, at,
    unit([(at[0] - from[0]) / lengthM, isTop ? 0.95 : -0.35, (at[2] - from[2]) / lengthM]),
    clamp(0.16 + 0.52 * along ** 1.3 + lighter - (isTop ? 0 : 0.18), 0, 1));
  const triangle = (...corners: [Point, number][]) => {
    crown.indices.push(...corners.map(([at, along]) => corner(at, along, true)));
    crown.indices.push(...corners.map(([at, along]) => corner(at, along, false)).reverse());
  };
  for (let i = 0; i < segments; i++) {
    const [inner, outer] = [rows[i], rows[i + 1]];
    const [near, far] = [inner.along, outer.along];
    const isTip = i === segments - 1;
    triangle([inner.ridge, near], [inner.left, near + 0.12], [isTip ? outer.ridge : outer.left, far + 0.12]);
    triangle([inner.ridge, near], [isTip ? outer.ridge : outer.right, far + 0.12], [inner.right, near + 0.12]);
    if (isTip) continue;
    triangle([inner.ridge, near], [outer.left, far + 0.12], [outer.ridge, far]);
    triangle([inner.ridge, near], [outer.ridge, far], [outer.right, far + 0.12]);
  }
}

/** Twigs along a bough, each a loose spray on which the program draws needles. */
function addTwigs(crown: Mesh, draw: Chance, { from, heading, lengthM, rise, droop }: Bough): void {
  const lighter = draw.between(-0.08, 0.08);
  const onBough = (along: number): Point => {
    const out = lengthM * along;
    return [from[0] + Math.cos(heading) * out, from[1] + rise * out - droop * lengthM * along ** 1.35 + 0.16 * lengthM * smoothStep(0.72, 1, along) * droop, from[2] + Math.sin(heading) * out];
  };
  for (const [along, aside] of twigs) {
    const foot = onBough(along);
    const turn = heading + aside + draw.between(-0.2, 0.2);
    const twigM = aside === 0 ? lengthM * (1.12 - along) : lengthM * (0.78 - 0.5 * along) * draw.between(0.8, 1.2);
    const slope = (onBough(Math.min(1, along + 0.2))[1] - foot[1]) / (0.2 * lengthM);
    const ahead = unit([Math.cos(turn), clamp(slope, -0.9, 0.6) - (aside === 0 ? 0 : 0.25 + 0.3 * droop), Math.sin(turn)]);
    const level: Point = [-Math.sin(turn), 0, Math.cos(turn)];
    const roll = draw.between(-1, 1);
    const across = plus(times(level, Math.cos(roll)), times(cross(ahead, level), Math.sin(roll)));
    const corner = (far: number, side: number) => {
      const [x, y, z] = plus(foot, plus(times(ahead, far * twigM), times(across, side * 0.36 * twigM)));
      const outer = along + 0.35 * far;
      return addVertex(crown, [x, Math.max(lowestM, y), z], unit([(x - from[0]) / lengthM, 0.6, (z - from[2]) / lengthM]), clamp(0.14 + 0.52 * outer ** 1.3 + lighter, 0, 1));
    };
    crown.indices.push(corner(1, 0), corner(-0.12, -1), corner(-0.12, 1));
  }
}

/** A cone with a jagged rim, whose tip reaches up under the next one. */
function addSkirt(crown: Mesh, draw: Chance, { from: [x, y, z], heading, lengthM, rise, droop }: Bough, gapM: number, hasUnderside: boolean): void {
  const spikes = hasUnderside ? 7 : 10;
  const fall = Math.min(lengthM * (rise - 0.84 * droop), -0.25 * lengthM);
  const tip: Point = [x, y + Math.max(lengthM * 0.45, gapM), z];
  const rim = Array.from({ length: 2 * spikes }, (_, i): Point => {
    const [turn, reach] = [heading + i / spikes * Math.PI, i % 2 ? draw.between(0.58, 0.74) : draw.between(0.85, 1.12)];
    return [x + Math.cos(turn) * lengthM * reach, Math.max(lowestM, y + fall * reach), z + Math.sin(turn) * lengthM * reach];
  });
  rim.forEach((here, i) => {
    const next = rim[(i + 1) % rim.length];
    const lighter = draw.between(-0.12, 0.12);
    const corners = [tip, next, here].map((at) =>
      addVertex(crown, at, unit([(at[0] - x) / lengthM, 0.9, (at[2] - z) / lengthM]), clamp((at === tip ? 0 : 0.4) + lighter, 0, 1)));
    crown.indices.push(...corners);
    if (hasUnderside) crown.indices.push(...[[x, y, z] as const, here, next].map((at) => addVertex(crown, at, [0, -1, 0], 0.08)));
  });
}
