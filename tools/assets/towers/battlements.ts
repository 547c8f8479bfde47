import { masonry, onRound, roundWall } from "../kit/building/round";
import type { Structure } from "../kit/building/structure";

/** Shade of a wall at a height: darker where earth splashes, and below the battlements, where rain runs down. */
export const weathering =
  (foot: number, top: number) =>
  (y: number): number =>
    0.53 - 0.16 * Math.max(0, 1 - (y - foot) / 1) - 0.1 * Math.max(0, 1 - (top - y) / 1.2);

interface BattlementedWall {
  length: number;
  from: number;
  to: number;
  /** Height of one course of stones, and how long its stones are. */
  rowM: number;
  blockM: number;
  merlons: number;
  merlonM: number;
  /** How thick the parapet is, and how high on its inner side. */
  thick: number;
  parapetM: number;
}

/** A wall of stones along x, with battlements on top. */
export function battlementedWall<Material extends string>(
  structure: Structure<Material>,
  material: Material,
  form: BattlementedWall,
): void {
  const { length, from, to, rowM, blockM, merlons, merlonM, thick, parapetM } = form;
  const half = length / 2;
  masonry(structure, material, {
    at: (share, y) => [(share - 0.5) * length, y, 0],
    from,
    to,
    rows: Math.round((to - from) / rowM),
    blocks: Math.round(length / blockM),
    shadeAt: weathering(from, to),
  });
  const wide = length / (2 * merlons - 1);
  for (let i = 0; i < merlons; i++) {
    structure.box(material, [wide, merlonM, thick], [-half + wide * (2 * i + 0.5), to, -thick / 2], {
      shade: structure.chance.between(0.46, 0.64),
      without: "-y",
    });
  }
  // The inner side of the parapet, seen through its gaps.
  structure.face(
    material,
    [
      [half, to - parapetM, -thick],
      [-half, to - parapetM, -thick],
      [-half, to, -thick],
      [half, to, -thick],
    ],
    0.36,
  );
  structure.face(
    material,
    [
      [-half, to, 0],
      [half, to, 0],
      [half, to, -thick],
      [-half, to, -thick],
    ],
    0.62,
  );
}

interface RoundTower {
  /** Radius at the foot, and below the parapet. */
  radii: readonly [foot: number, top: number];
  from: number;
  to: number;
  rowM: number;
  blocks: number;
}

/** A round wall of stones. Courses meet with small steps, so a dark core closes the cracks. */
export function roundTower<Material extends string>(
  structure: Structure<Material>,
  material: Material,
  { radii: [foot, top], from, to, rowM, blocks }: RoundTower,
): void {
  const radiusAt = (y: number) => {
    const share = (y - from) / (to - from);
    return top + (foot - top) * (1 - share) ** 2.2;
  };
  masonry(structure, material, {
    at: (share, y) => {
      const turn = share * 2 * Math.PI;
      return [Math.sin(turn) * radiusAt(y), y, Math.cos(turn) * radiusAt(y)];
    },
    from,
    to,
    rows: Math.round((to - from) / rowM),
    blocks,
    isClosed: true,
    shadeAt: weathering(from, to),
  });
  roundWall(structure, material, {
    rings: [
      [foot * 0.93, from],
      [top * 0.93, from + 0.4 * (to - from)],
      [top * 0.93, to],
    ],
    sides: 10,
    shade: 0,
    spread: 0,
  });
}

interface Crown {
  /** Radius of the tower at its top. */
  radius: number;
  /** How far the parapet stands out from the tower. */
  out: number;
  y: number;
  height: number;
  merlons: number;
  merlonM: number;
}

/** A parapet wider than its tower, with the stones that carry it, and battlements. */
export function crown<Material extends string>(
  structure: Structure<Material>,
  material: Material,
  { radius, out, y, height, merlons, merlonM }: Crown,
): void {
  const corbels = merlons * 2;
  for (let i = 0; i < corbels; i++) {
    structure.within(onRound(((i + 0.5) / corbels) * 2 * Math.PI, radius - 0.1, y - 0.62), () => {
      structure.box(material, [0.3, 0.3, out * 0.6 + 0.1], [0, 0, out * 0.3], { shade: 0.36, without: "-z" });
      structure.box(material, [0.34, 0.34, out + 0.1], [0, 0.3, out * 0.5], { shade: 0.46, without: "-z+y" });
    });
  }
  const sides = merlons * 2;
  const wall = radius + out;
  roundWall(structure, material, {
    rings: [
      [radius - 0.1, y],
      [wall, y],
      [wall, y + height / 2],
      [wall, y + height],
      [wall - 0.45, y + height],
      [wall - 0.45, y + 0.1],
      [0.001, y + 0.1],
    ],
    sides,
    shade: (row) => [0.08, 0.5, 0.55, 0.64, 0.3, 0.4][row],
    spread: 0.08,
  });
  for (let i = 0; i < merlons; i++) {
    const turn = ((2 * i + 0.5) / sides) * 2 * Math.PI;
    const wide = 2 * Math.sin(Math.PI / sides) * wall;
    structure.within(onRound(turn, wall * Math.cos(Math.PI / sides) - 0.225, y + height), () => {
      structure.box(material, [wide, merlonM, 0.45], [0, 0, 0], {
        shade: structure.chance.between(0.48, 0.62),
        without: "-y+y",
      });
      structure.box(material, [wide + 0.08, 0.1, 0.53], [0, merlonM, 0], { shade: 0.62 });
    });
  }
}

/** An arrow slit, framed by light stones. */
export function slit<Material extends string>(structure: Structure<Material>, stone: Material, dark: Material): void {
  const height = 1.1;
  structure.box(dark, [0.16, height, 0.02], [0, 0, 0.05], { shade: 0, without: "-z-x+x-y+y" });
  for (const side of [1, -1])
    structure.box(stone, [0.2, height + 0.1, 0.1], [side * 0.18, -0.05, 0.03], { shade: 0.66, without: "-z" });
  structure.box(stone, [0.62, 0.2, 0.12], [0, height, 0.03], { shade: 0.7, without: "-z" });
  structure.box(stone, [0.62, 0.16, 0.14], [0, -0.16, 0.04], { shade: 0.7, without: "-z" });
}
