import { lerp } from "../../../src/core/easing";
import { goldenAngle } from "../../../src/core/numbers";
import { type Chance, chance } from "../kit/chance";
import { barked } from "../kit/growth/bark";
import { addBlade, addFrond } from "../kit/growth/blades";
import { blossoms } from "../kit/growth/blossoms";
import { addVertex, emptyMesh, type Mesh, shaded, tube } from "../kit/mesh";
import type { Part } from "../kit/model";
import { noise3 } from "../kit/noise";
import type { Ramp } from "../kit/ramp";
import { cross, plus, type Point, times, unit } from "../kit/vectors";

export interface RosetteForm {
  blades: number;
  lengthM: number;
  halfM: number;
  widest: number;
  groove: number;
  bend: number;
  segments: number;
  leaves: Ramp;
  /** How high the leaves sit above the ground. */
  stemM?: number;
  /** A flower stalk above the leaves. Its height counts from the ground. */
  flower?: { heightM: number; colours: Ramp };
}

/** Stiff leaves around one point: agave, aloe, yucca. */
export function rosette(name: string, form: RosetteForm, isLow: boolean): Part[] {
  const draw = chance(name);
  const { lengthM, halfM, widest, groove, bend, leaves, stemM = 0, flower } = form;
  const green = emptyMesh();
  const count = isLow ? Math.min(14, form.blades) : form.blades;
  for (let i = 0; i < count; i++) {
    const up = (i + 0.5) / count;
    addBlade(green, {
      from: [0, stemM + 0.06 * lengthM * up, 0],
      heading: i * goldenAngle + draw.between(-0.15, 0.15),
      lengthM: lengthM * lerp(0.95, 0.8, up) * draw.between(0.9, 1.1),
      halfM: halfM * (isLow ? Math.sqrt(form.blades / count) : 1),
      rise: lerp(0.2, 1.45, up),
      bend: bend * lerp(1, 0.4, up),
      segments: isLow ? Math.min(2, form.segments) : form.segments,
      widest,
      groove: isLow ? 0 : groove,
      shades: [0.1 + 0.2 * up, 0.8],
      isSolid: true,
    });
  }
  const stalkM = flower ? flower.heightM - stemM : 0;
  const stem = tube(
    [
      [0, 0, 0],
      [0.02, Math.max(0.05, stemM), 0],
    ],
    [1.4 * halfM + 0.05, halfM + 0.03],
    isLow ? 4 : 7,
  );
  const parts: Part[] = [
    { material: "leaves", mesh: green, paint: { ramp: leaves } },
    {
      material: "rinde",
      mesh: stemM > 0 ? barked(stem) : emptyMesh(),
      paint: { ramp: [0x4d4030, 0x7c6a50, 0xa08c6c] },
    },
  ];
  if (!flower) return parts;
  const stalk = tube(
    [
      [0, stemM, 0],
      [0.03, flower.heightM * 0.97, 0],
    ],
    [0.035, 0.015],
    isLow ? 3 : 5,
  );
  const spray = {
    at: [0.03, flower.heightM - 0.24 * stalkM, 0] as Point,
    radius: [0.075 * stalkM, 0.24 * stalkM, 0.075 * stalkM] as Point,
  };
  return [
    ...parts,
    { material: "leaves_stiel", mesh: shaded(stalk, () => 0.6), paint: { ramp: leaves } },
    ...blossoms(
      draw,
      [spray],
      { material: "leaves_bluete", colours: flower.colours, count: isLow ? 40 : 42, sizeM: [0.05, 0.06] },
      isLow ? "low" : "full",
    ),
  ];
}

/** A curved trunk with rings, and fronds that arch over. */
export function palm(name: string, isLow: boolean): Part[] {
  const draw = chance(name);
  const heightM = 7.6;
  const trunkAt = (share: number): Point => [0.9 * share ** 2, share * heightM, 0.2 * share];
  const shares = isLow ? [0, 0.5, 1] : Array.from({ length: 9 }, (_, i) => i / 8);
  const trunk = shaded(
    tube(
      shares.map(trunkAt),
      shares.map((share, i) => (share === 0 ? 0.27 : 0.17) * (i % 2 ? 1.08 : 0.94)),
      isLow ? 4 : 6,
    ),
    ([x, y, z]) => 0.3 + 0.35 * (Math.floor(y * 2.2) % 2) + 0.3 * noise3(x * 6, y * 3, z * 6),
  );
  const crown = emptyMesh();
  const fronds = isLow ? 26 : 34;
  for (let i = 0; i < fronds; i++) {
    const up = (i + 0.5) / fronds;
    addFrond(crown, {
      from: trunkAt(1),
      heading: i * goldenAngle,
      lengthM: draw.between(2.5, 3.1),
      halfM: isLow ? 1 : 0.85,
      rise: lerp(-0.15, 1.35, up),
      bend: lerp(1.1, 1.9, up),
      leaflets: isLow ? 7 : 13,
      droop: 0.55,
      shades: [0.1 + 0.3 * up, 0.85],
    });
  }
  // Dead fronds hang below the crown, around the trunk.
  const skirt = emptyMesh();
  const dead = isLow ? 9 : 14;
  for (let i = 0; i < dead; i++) {
    addFrond(skirt, {
      from: trunkAt(0.99),
      heading: i * goldenAngle + 0.6,
      lengthM: draw.between(1.3, 1.7),
      halfM: 0.5,
      rise: -0.5,
      bend: 1.5,
      leaflets: isLow ? 4 : 7,
      droop: 0.7,
      shades: [0.1, 0.8],
    });
  }
  return [
    { material: "rinde", mesh: trunk, paint: { ramp: [0x4f4232, 0x83705a, 0xab977a] } },
    { material: "leaves", mesh: crown, paint: { ramp: [0x24401c, 0x4b7430, 0x7f9e48, 0xb5c270] } },
    { material: "leaves_welk", mesh: skirt, paint: { ramp: [0x4a3a24, 0x7d6640, 0xa68c5c] } },
  ];
}

export interface JoshuaForm {
  trunkM: number;
  radiusM: number;
  /** How often it forks. */
  levels: number;
  /** Length of the leaves at the ends of its limbs. */
  leafM: number;
}

/** A Joshua tree: thick forked limbs, each with a ball of dagger-like leaves at its end. */
export function joshuaTree(name: string, form: JoshuaForm, isLow: boolean): Part[] {
  const draw = chance(name);
  const tubes: Mesh[] = [];
  const ends: { at: Point; to: Point }[] = [];
  fork(
    draw,
    [0, 0, 0],
    [draw.between(-0.12, 0.12), 1, draw.between(-0.12, 0.12)],
    form.trunkM,
    form.radiusM,
    form.levels,
  );
  const green = emptyMesh();
  const each = Math.floor(
    isLow ? Math.min(36, (580 - tubes.length * 8) / ends.length / 2) : Math.min(70, 4200 / ends.length / 2),
  );
  for (const { at, to } of ends) addDaggers(green, draw, at, to, each, form.leafM, isLow ? 0.055 : 0.028);
  return [
    { material: "rinde", mesh: barked(...tubes), paint: { ramp: [0x43372b, 0x75634d, 0x9c8a6d] } },
    { material: "leaves", mesh: green, paint: { ramp: [0x4a4a2a, 0x5f7038, 0x8b9a55, 0xbcc384] } },
  ];

  function fork(chances: Chance, from: Point, to: Point, lengthM: number, radiusM: number, levels: number): void {
    const heading = unit(to);
    const end = plus(from, times(heading, lengthM));
    const middle = plus(from, plus(times(heading, lengthM * 0.5), [0, -0.04 * lengthM, 0]));
    const footM = radiusM * (levels === form.levels ? 1.35 : 1);
    tubes.push(
      isLow
        ? tube([from, end], [radiusM, radiusM * 0.8], 4)
        : tube([from, middle, end], [footM, radiusM * 0.9, radiusM * 0.8], 7),
    );
    if (levels === 0) {
      ends.push({ at: end, to: heading });
      return;
    }
    const forks = chances() < 0.4 ? 3 : 2;
    const turn = chances() * 6.3;
    for (let i = 0; i < forks; i++) {
      const angle = turn + (i / forks) * 2 * Math.PI + chances.between(-0.4, 0.4);
      const out = chances.between(0.55, 0.95);
      const way: Point = [heading[0] * 0.6 + Math.cos(angle) * out, 0.75, heading[2] * 0.6 + Math.sin(angle) * out];
      fork(chances, end, way, lengthM * chances.between(0.5, 0.75), radiusM * 0.78, levels - 1);
    }
  }
}

function addDaggers(
  mesh: Mesh,
  draw: Chance,
  at: Point,
  to: Point,
  count: number,
  lengthM: number,
  halfM: number,
): void {
  for (let i = 0; i < count; i++) {
    const [turn, up] = [i * goldenAngle, draw.between(-0.75, 1)];
    const flat = Math.sqrt(1 - up * up);
    const aside = unit(cross(to, [0.31, 0.2, 0.93]));
    const out = unit(
      plus(times(to, up), plus(times(aside, Math.cos(turn) * flat), times(cross(to, aside), Math.sin(turn) * flat))),
    );
    const foot = plus(at, times(to, -0.25 * lengthM * draw()));
    const wide = times(unit(cross(out, [0.2, 0.9, 0.3])), halfM);
    const tip = plus(foot, times(out, lengthM * draw.between(0.85, 1.1)));
    // Old leaves hang below, dry and grey.
    const shade = up < -0.3 ? draw.between(0, 0.2) : draw.between(0.4, 0.95);
    const corners = [plus(foot, wide), tip, plus(foot, times(wide, -1))];
    for (const around of [corners, [...corners].reverse()])
      mesh.indices.push(...around.map((corner) => addVertex(mesh, corner, out, shade)));
  }
}

/** Fronds around one point. */
export function fern(
  name: string,
  { fronds, lengthM, leaves }: { fronds: number; lengthM: number; leaves: Ramp },
): Part[] {
  const draw = chance(name);
  const green = emptyMesh();
  for (let i = 0; i < fronds; i++) {
    addFrond(green, {
      from: [0, 0, 0],
      heading: (i / fronds) * 2 * Math.PI + draw.between(-0.25, 0.25),
      lengthM: lengthM * draw.between(0.8, 1.1),
      halfM: 0.3 * lengthM,
      rise: draw.between(0.95, 1.3),
      bend: draw.between(1.3, 1.7),
      leaflets: Math.floor(120 / fronds),
      droop: 0.12,
      shades: [0.15, 0.85],
    });
  }
  return [{ material: "leaves", mesh: green, paint: { ramp: leaves } }];
}
