import { stone, timber } from "../kit/building/colours";
import { roundWall } from "../kit/building/round";
import { Structure } from "../kit/building/structure";
import { pole } from "../kit/building/turned";
import { chance } from "../kit/chance";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";
import { hay } from "./bales";

/** Where deer are fed in hard winters: a rack of hay below a roof of boards. */
export function feedingRack(name: string, isLow: boolean): Part[] {
  const structure = new Structure({ holz_pfosten: timber.brown, holz_dach: timber.grey, heu: hay }, chance(name));
  const { chance: draw } = structure;
  const [half, eaves, ridge, out] = [1.3, 1.62, 2.2, 0.88];
  for (const x of [-0.95, 0.95])
    for (const z of [-0.5, 0.5])
      structure.box("holz_pfosten", [0.1, eaves + 0.18, 0.1], [x, 0, z], { shade: 0.42, without: "-y+y" });
  const boards = isLow ? 1 : 5;
  for (const side of [-1, 1]) {
    const at = (share: number, x: number, lift = 0): Point => [
      side * x,
      ridge - (ridge - eaves) * share + lift,
      side * out * share,
    ];
    for (let i = 0; i < boards; i++) {
      // Each board lies on the one below.
      const [from, to, lift] = [i / boards, (i + 1) / boards, isLow ? 0 : 0.03];
      const shade = draw.between(0.4, 0.66);
      structure.face("holz_dach", [at(to, -half, lift), at(to, half, lift), at(from, half), at(from, -half)], shade);
      if (!isLow)
        structure.face("holz_dach", [at(to, -half), at(to, half), at(to, half, lift), at(to, -half, lift)], 0.15);
    }
    structure.face(
      "holz_dach",
      [at(0, -half, -0.04), at(0, half, -0.04), at(1, half, -0.04), at(1, -half, -0.04)],
      0.15,
    );
    // The rack opens upwards.
    const rack = (x: number, share: number): Point => [x, 0.62 + 0.72 * share, side * (0.08 + 0.38 * share)];
    const slats = isLow ? 4 : 9;
    for (let i = 0; i < slats; i++) {
      const x = -0.86 + (1.72 * i) / (slats - 1);
      pole(structure, "holz_pfosten", rack(x, 0), rack(x, 1.05), 0.022, 0.022, 3, 0.55);
    }
    const inner = (x: number, share: number): Point => [side * x, rack(0, share)[1], side * (0.04 + 0.37 * share)];
    const parts = isLow ? 1 : 5;
    for (let i = 0; i < parts; i++) {
      const [from, to] = [i, i + 1].map((edge) => -0.9 + (1.8 * edge) / parts);
      structure.face("heu", [inner(from, 0), inner(to, 0), inner(to, 1), inner(from, 1)], draw.between(0.35, 0.65));
      structure.face(
        "heu",
        [inner(from, 1), inner(to, 1), [side * to, 1.5, 0], [side * from, 1.5, 0]],
        draw.between(0.5, 0.8),
      );
    }
  }
  for (const x of [-0.95, 0.95]) structure.box("holz_pfosten", [0.09, 0.1, 1.1], [x, 0.55, 0], { shade: 0.4 });
  return structure.parts();
}

/** Stones in a ring, burnt logs and ashes. */
export function firePlace(name: string, isLow: boolean): Part[] {
  const structure = new Structure(
    {
      stein_ring: stone.grey,
      asche: [0x1c1a18, 0x4a4641, 0x8a857d] as Ramp,
      holz_tot: [0x0e0c0a, 0x2a211a, 0x6a5846] as Ramp,
    },
    chance(name),
  );
  const { chance: draw } = structure;
  const count = isLow ? 8 : 12;
  for (let i = 0; i < count; i++) {
    const turn = (i / count) * 2 * Math.PI;
    const [high, wide] = [draw.between(0.14, 0.24), 3.5 / count];
    const shade = draw.between(0.35, 0.7);
    const at: Point = [Math.sin(turn) * 0.59, 0, Math.cos(turn) * 0.59];
    if (isLow) structure.box("stein_ring", [wide, high, 0.26], at, { turned: [0, turn, 0], shade, without: "-y" });
    else
      roundWall(structure, "stein_ring", {
        rings: [
          [wide * 0.52, 0],
          [wide * 0.5, high * 0.6],
          [wide * 0.28, high],
          [0.001, high * 1.04],
        ],
        sides: 6,
        shade: (row) => shade + 0.06 * row,
        spread: 0.08,
        at,
      });
  }
  roundWall(structure, "asche", {
    rings: [
      [0.55, 0.03],
      [0.25, 0.07],
      [0.001, 0.09],
    ],
    sides: isLow ? 6 : 10,
    shade: (row) => 0.3 + 0.3 * row,
    spread: 0.15,
  });
  for (const [turn, length] of [
    [0.4, 0.42],
    [2.3, 0.36],
    [4.1, 0.44],
    [5.4, 0.34],
  ]) {
    const tip = turn + 2.9;
    pole(
      structure,
      "holz_tot",
      [Math.sin(turn) * length, 0.06, Math.cos(turn) * length],
      [Math.sin(tip) * 0.06, 0.38, Math.cos(tip) * 0.06],
      0.05,
      0.035,
      isLow ? 3 : 5,
      0.35,
    );
  }
  return structure.parts();
}
