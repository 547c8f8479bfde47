import { lerp, smoothStep } from "../../../src/core/easing";
import { clamp } from "../../../src/core/numbers";
import { type Chance, chance } from "../kit/chance";
import { addVertex, emptyMesh, joined, type Mesh, shaded, tube } from "../kit/mesh";
import type { Detail } from "../kit/growth/detail";
import { snow as snowRamp } from "../kit/growth/cover";
import { addSnowCushion, lowestM, snowCushionMaterial } from "../kit/growth/snowCushion";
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
  /** Breadth of a bough against its length, in forms where each bough is a single twig. */
  breadth?: number;
  needles: Ramp;
  bark: Ramp;
  /** Share of the boughs with snow on them. */
  snow?: number;
}

const details: Record<
  Detail | "group" | "lowGroup",
  { whorls: number; boughs: number; isPlain: boolean; sides: number; rings: readonly number[] }
> = {
  full: { whorls: 1.1, boughs: 1.9, isPlain: false, sides: 7, rings: [0, 0.03, 0.12, 0.35, 0.65, 1] },
  plain: { whorls: 0.9, boughs: 1.25, isPlain: false, sides: 5, rings: [0, 0.05, 1] },
  low: { whorls: 1, boughs: 2.4, isPlain: true, sides: 4, rings: [0, 0.35, 1] },
  group: { whorls: 1, boughs: 2.6, isPlain: true, sides: 4, rings: [0, 1] },
  lowGroup: { whorls: 0.6, boughs: 1.3, isPlain: true, sides: 3, rings: [0, 1] },
};

/** Three conifers of different height, each simpler than one alone. */
export function coniferGroup(name: string, form: ConiferForm, isLow: boolean): Part[] {
  const plainName = name.replace(/_low$/, "");
  return (
    [
      [0, 0, 1],
      [0.24, 0.1, 0.74],
      [-0.12, 0.24, 0.58],
    ] as const
  ).flatMap(([x, z, scale], i) =>
    conifer(`${plainName} ${i}`, form, isLow ? "lowGroup" : "group").map((part) => ({
      ...part,
      mesh: {
        ...part.mesh,
        positions: part.mesh.positions.map((value, at) => value * scale + [x, 0, z][at % 3] * form.heightM),
      },
    })),
  );
}

/** Rings of boughs around a trunk, all of loose twigs. In the simple form each bough is a single twig. */
export function conifer(name: string, form: ConiferForm, detail: keyof typeof details): Part[] {
  const { heightM, radiusM, base, taper = 0.86, breadth = 0.36 } = form;
  const draw = chance(name);
  const { isPlain, sides, rings, ...less } = details[detail];
  const lean = draw.between(-0.15, 0.15);
  const trunkAt = (share: number): Point => [lean * share * share, share * heightM * 0.94, 0];
  const trunkRadii = rings.map(
    (share) => (((0.26 * heightM) / 16) * (1 - share) ** 0.9 + 0.02) * (share === 0 ? 1.5 : 1),
  );
  const trunk = shaded(
    tube(rings.map(trunkAt), trunkRadii, sides),
    ([x, y, z]) => 0.3 + 0.5 * noise3(x * 9, y * 2, z * 9),
  );

  const [crown, snow] = [emptyMesh(), emptyMesh()];
  const whorls = Math.round(form.whorls * less.whorls);
  let turn = draw() * 6;
  for (let whorl = 0; whorl < whorls; whorl++) {
    const up = whorl / (whorls - 1);
    const reachM = radiusM * ((1 - up) ** taper * 0.93 + 0.07) * draw.between(0.86, 1.1) * (up < 0.08 ? 0.8 : 1);
    const [x, y, z] = trunkAt(lerp(base, 0.985, up ** 0.92));
    turn += 2.4;
    const count = Math.max(4, Math.round(form.boughs * less.boughs * lerp(1, isPlain ? 0.5 : 0.7, up)));
    for (let i = 0; i < count; i++) {
      const bough: Bough = {
        from: [x, y + (draw.between(-0.12, 0.12) * heightM) / 16, z],
        heading: turn + (i / count) * 2 * Math.PI + draw.between(-0.2, 0.2),
        lengthM: reachM * draw.between(0.8, 1.12),
        rise: lerp(form.rise, 0.7, up ** 2.6),
        droop: form.droop * lerp(1, 0.6, up),
        lighter: draw.between(-0.08, 0.08),
      };
      const isSnowy = draw() < (form.snow ?? 0);
      if (isPlain) {
        if (isSnowy && i % 2) addSnow(snow, draw, bough, draw.between(0.55, 0.95), 0.58);
        else addTwig(crown, draw, bough, 0.3, draw.between(-0.3, 0.3), 0.85, breadth * 1.5);
        continue;
      }
      for (const [along, aside] of twigs) {
        addTwig(
          crown,
          draw,
          bough,
          along,
          aside + draw.between(-0.2, 0.2),
          aside === 0 ? 1.12 - along : (0.78 - 0.5 * along) * draw.between(0.8, 1.2),
          0.36,
        );
      }
      if (isSnowy) for (const [along, share] of cushions) addSnow(snow, draw, bough, along, share);
    }
  }
  addTop(crown, trunkAt(0.9), heightM, turn);
  // A closed core, dark inside and lighter towards the top: without it, daylight would show between the whorls.
  const core = tube(
    [[0, base * heightM + 0.2, 0], trunkAt(0.45), trunkAt(0.93)],
    [radiusM * 0.55, radiusM * 0.34, 0.04],
    detail === "full" ? 9 : isPlain ? 5 : 6,
  );
  return [
    { material: "rinde", mesh: trunk, paint: { ramp: form.bark } },
    {
      material: "leaves_sprays",
      mesh: joined(
        crown,
        shaded(core, ([, y]) => 0.2 + 0.14 * (y / heightM) ** 2),
      ),
      paint: { ramp: form.needles },
    },
    ...(form.snow ? [{ material: snowCushionMaterial, mesh: snow, paint: { ramp: snowRamp } }] : []),
  ];
}

interface Bough {
  from: Point;
  heading: number;
  lengthM: number;
  rise: number;
  droop: number;
  lighter: number;
}

/** Where twigs grow on a bough, and how far they turn away from it. */
const twigs = [
  [0.4, 0],
  [0.18, 0.8],
  [0.28, -0.8],
  [0.5, 0.7],
  [0.6, -0.7],
] as const;
/** Cushions of snow: where they lie on a bough, and their size as a share of its length. */
const cushions = [
  [0.5, 0.42],
  [0.75, 0.4],
  [0.98, 0.32],
] as const;

function onBough({ from: [x, y, z], heading, lengthM, rise, droop }: Bough, along: number): Point {
  const out = lengthM * along;
  return [
    x + Math.cos(heading) * out,
    y + rise * out - droop * lengthM * along ** 1.35 + 0.16 * lengthM * smoothStep(0.72, 1, along) * droop,
    z + Math.sin(heading) * out,
  ];
}

/** A loose spray on which the program draws needles. */
function addTwig(
  crown: Mesh,
  draw: Chance,
  bough: Bough,
  along: number,
  aside: number,
  share: number,
  breadth: number,
): void {
  const { from, heading, lengthM, droop, lighter } = bough;
  const foot = onBough(bough, along);
  const turn = heading + aside;
  const twigM = lengthM * share;
  const slope = (onBough(bough, Math.min(1, along + 0.2))[1] - foot[1]) / (0.2 * lengthM);
  const ahead = unit([
    Math.cos(turn),
    clamp(slope, -0.9, 0.6) - (Math.abs(aside) < 0.4 ? 0 : 0.25 + 0.3 * droop),
    Math.sin(turn),
  ]);
  const level: Point = [-Math.sin(turn), 0, Math.cos(turn)];
  const roll = draw.between(-1, 1);
  const across = plus(times(level, Math.cos(roll)), times(cross(ahead, level), Math.sin(roll)));
  const corner = (far: number, side: number) => {
    const [x, y, z] = plus(foot, plus(times(ahead, far * twigM), times(across, side * breadth * twigM)));
    const outer = along + 0.35 * far;
    return addVertex(
      crown,
      [x, Math.max(lowestM, y), z],
      unit([(x - from[0]) / lengthM, 0.6, (z - from[2]) / lengthM]),
      clamp(0.14 + 0.52 * outer ** 1.3 + lighter, 0, 1),
    );
  };
  crown.indices.push(corner(1, 0), corner(-0.12, -1), corner(-0.12, 1));
}

/** Twigs that stand up around the end of the trunk. */
function addTop(crown: Mesh, [x, y, z]: Point, heightM: number, heading: number): void {
  for (const turn of [heading, heading + 2.1, heading + 4.2]) {
    const [cos, sin] = [Math.cos(turn), Math.sin(turn)];
    const corner = (side: number, up: number, shade: number) =>
      addVertex(crown, [x + cos * side, up, z + sin * side], unit([-sin, 0.5, cos]), shade);
    crown.indices.push(corner(0, heightM, 0.6), corner(-0.022 * heightM, y, 0.4), corner(0.022 * heightM, y, 0.4));
  }
}

/** Snow that hangs over a bough. */
function addSnow(snow: Mesh, draw: Chance, bough: Bough, along: number, share: number): void {
  const sizeM = share * bough.lengthM * draw.between(0.85, 1.2);
  addSnowCushion(snow, draw, {
    at: plus(onBough(bough, along), [0, 0.1 * sizeM, 0]),
    heading: bough.heading + draw.between(-0.4, 0.4),
    steep: draw.between(0.45, 0.9),
    sizeM,
    shade: 0.75 + bough.lighter,
  });
}
