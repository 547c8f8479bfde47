import { common, metal } from "../kit/building/colours";
import { lofted, section } from "../kit/building/lofted";
import { Structure } from "../kit/building/structure";
import { pole, ring } from "../kit/building/turned";
import { chance } from "../kit/chance";
import { placed } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";
import { rubber, tyredWheel } from "./wheels";

interface Tractor {
  height: number;
  paint: Ramp;
  rims: Ramp;
  /** Older ones have a roof on four posts. */
  hasCab: boolean;
}

export const tractors: Record<string, Tractor> = {
  fa_tractor: {
    height: 2.6,
    paint: [0x3f120e, 0x96281e, 0xc2503f],
    rims: [0x6d695f, 0xbdb7a8, 0xe4dfd2],
    hasCab: true,
  },
  nb_traktor: {
    height: 2.8,
    paint: [0x1c3442, 0x3f6e86, 0x7ba3b5],
    rims: [0x5a2417, 0xa04a30, 0xc67c5c],
    hasCab: false,
  },
};

type TractorMaterial = "lack" | "reifen" | "felge" | "metall_block" | "fenster_glas" | "lampe";

/** It drives towards +z. Paint is dull, and mud sits on everything near the ground. */
export function tractor(name: string, { height, paint, rims, hasCab }: Tractor, isLow: boolean): Part[] {
  const structure = new Structure<TractorMaterial>(
    {
      lack: paint,
      reifen: rubber,
      felge: rims,
      metall_block: metal.iron,
      fenster_glas: common.fenster_glas,
      lampe: [0x8f8a78, 0xd8d2bc, 0xfff8e0],
    },
    chance(name),
  );
  for (const side of [1, -1]) {
    tyredWheel(structure, [side * 0.82, 0.8, -1.02], {
      tyre: "reifen",
      rim: "felge",
      radius: 0.8,
      width: 0.44,
      side,
      isLow,
      sides: 18,
      lugs: 22,
    });
    tyredWheel(structure, [side * 0.76, 0.5, 1.2], {
      tyre: "reifen",
      rim: "felge",
      radius: 0.5,
      width: 0.28,
      side,
      isLow,
      sides: 14,
    });
    fender(structure, side, isLow);
  }
  structure.box("metall_block", [0.46, 0.5, 2.9], [0, 0.48, 0.1], { shade: 0.4 });
  const bonnet = [
    section(0.1, 0.37, 0.95, 1.62, 0.1),
    section(1.15, 0.35, 0.93, 1.52, 0.1),
    section(1.72, 0.32, 0.9, 1.4, 0.1),
    section(1.86, 0.27, 0.94, 1.3, 0.08),
  ];
  lofted(structure, "lack", isLow ? [bonnet[0], bonnet[3]] : bonnet, 0.55);
  if (hasCab) cab(structure, height, isLow);
  else openSeat(structure, height, isLow);
  if (isLow) return structure.parts();
  structure.box("metall_block", [0.5, 0.36, 0.3], [0, 0.5, 1.75], { shade: 0.3, without: "-z" });
  structure.box("metall_block", [0.5, 0.12, 0.3], [0, 0.55, -1.74], { shade: 0.5 });
  structure.box("metall_block", [1.3, 0.12, 0.14], [0, 0.45, 1.2], { shade: 0.3 });
  structure.box("metall_block", [0.4, 0.3, 0.012], [0, 0.97, 1.862], { shade: 0.1, without: "-z" });
  for (const side of [1, -1]) {
    structure.box("lampe", [0.11, 0.09, 0.03], [side * 0.21, 1.16, 1.86], { shade: 0.7, without: "-z" });
    for (let i = 0; i < 4; i++)
      structure.box("metall_block", [0.012, 0.05, 0.62], [side * 0.352, 1.02 + 0.08 * i, 1.05], { shade: 0.15 });
    structure.box("metall_block", [0.3, 0.04, 0.34], [side * 0.56, 0.5, 0.02], { shade: 0.55 });
    structure.box("metall_block", [0.26, 0.04, 0.28], [side * 0.54, 0.76, 0.02], { shade: 0.55 });
  }
  pole(structure, "metall_block", [0.28, 1.4, 0.95], [0.28, 2.25, 0.93], 0.045, 0.04, 6, 0.4);
  pole(structure, "metall_block", [0.28, 1.62, 0.945], [0.28, 2, 0.935], 0.065, 0.065, 6, 0.5);
  return structure.parts();
}

/** Sheet metal over a rear wheel. */
function fender(structure: Structure<TractorMaterial>, side: number, isLow: boolean): void {
  const [inner, outer, radius] = [0.5, 1.03, isLow ? 0.96 : 0.9];
  const turns = isLow ? [-1.1, -0.35, 0.4, 1.2] : [-1.25, -0.8, -0.35, 0.1, 0.55, 1, 1.35];
  const at = (turn: number, x: number, reach = radius): Point => [
    side * x,
    0.8 + Math.cos(turn) * reach,
    -1.02 + Math.sin(turn) * reach,
  ];
  for (let i = 1; i < turns.length; i++) {
    const [back, front] = [turns[i - 1], turns[i]];
    const both = (corners: Point[], shade: number) =>
      structure.face("lack", side > 0 ? corners : corners.reverse(), shade);
    both([at(front, inner), at(front, outer), at(back, outer), at(back, inner)], 0.55);
    if (isLow) continue;
    both(
      [
        at(back, inner, radius - 0.03),
        at(back, outer, radius - 0.03),
        at(front, outer, radius - 0.03),
        at(front, inner, radius - 0.03),
      ],
      0.15,
    );
    both([at(front, outer), at(front, outer, radius - 0.06), at(back, outer, radius - 0.06), at(back, outer)], 0.42);
  }
}

function cab(structure: Structure<TractorMaterial>, height: number, isLow: boolean): void {
  const [low, sill, top, middle] = [0.95, 1.42, height - 0.16, -0.5];
  lofted(structure, "lack", [section(-1.16, 0.56, low, sill), section(0.16, 0.56, low, sill)], 0.45);
  for (const [turn, width, out] of [
    [0, 1.16, 0.66],
    [1, 1.3, 0.58],
    [2, 1.16, 0.66],
    [3, 1.3, 0.58],
  ]) {
    const angle = (turn * Math.PI) / 2;
    structure.within(
      placed({ at: [Math.sin(angle) * out, 0, middle + Math.cos(angle) * out], turned: [0, angle, 0] }),
      () => {
        const split = sill + (top - sill) * structure.chance.between(0.4, 0.6);
        const half = width / 2;
        structure.face(
          "fenster_glas",
          [
            [-half, sill, 0],
            [half, sill, 0],
            [half, split, 0],
            [-half, split, 0],
          ],
          0.28,
        );
        structure.face(
          "fenster_glas",
          [
            [-half, split, 0],
            [half, split, 0],
            [half, top, 0],
            [-half, top, 0],
          ],
          0.6,
        );
        if (isLow) return;
        for (const side of [-1, 1])
          structure.box("metall_block", [0.07, top - sill, 0.05], [side * (half - 0.03), sill, 0], {
            shade: 0.35,
            without: "-y+y",
          });
        if (turn % 2)
          structure.box("metall_block", [0.05, top - sill, 0.03], [turn === 1 ? 0.2 : -0.2, sill, 0.005], {
            shade: 0.3,
            without: "-y+y-z",
          });
      },
    );
  }
  const roof = (z: number, half: number) => section(z, half, top, height, 0.07);
  lofted(
    structure,
    "lack",
    isLow
      ? [roof(-1.28, 0.68), roof(0.32, 0.68)]
      : [roof(-1.28, 0.62), roof(-1.1, 0.69), roof(0.18, 0.69), roof(0.34, 0.62)],
    0.62,
  );
  if (isLow) return;
  for (const x of [-0.48, 0.48]) structure.box("lampe", [0.14, 0.08, 0.04], [x, top + 0.02, 0.335], { shade: 0.6 });
}

function openSeat(structure: Structure<TractorMaterial>, height: number, isLow: boolean): void {
  structure.box("metall_block", [1, 0.1, 1.2], [0, 0.92, -0.5], { shade: 0.45 });
  structure.box("metall_block", [0.46, 0.1, 0.42], [0, 1.28, -0.85], { shade: 0.55 });
  const top = height - 0.09;
  for (const z of isLow ? [-1.2] : [-1.2, 0.12]) {
    for (const x of [-0.52, 0.52])
      structure.box("metall_block", [0.055, top - 0.95, 0.055], [x, 0.95, z], { shade: 0.45, without: "-y+y" });
  }
  structure.box("lack", [1.34, 0.09, 1.7], [0, top, -0.55], { shade: 0.6 });
  if (isLow) return;
  structure.box("metall_block", [0.44, 0.36, 0.07], [0, 1.36, -1.07], { turned: [-0.15, 0, 0], shade: 0.5 });
  structure.box("metall_block", [0.2, 0.36, 0.2], [0, 1, -0.85], { shade: 0.3 });
  pole(structure, "metall_block", [0, 1.3, 0.1], [0, 1.66, -0.18], 0.022, 0.022, 4, 0.4);
  ring(structure, "metall_block", [0, 1.68, -0.2], 0.2, 0.018, {
    turned: [Math.PI / 2 - 0.7, 0, 0],
    round: 10,
    sides: 3,
    shade: 0.3,
  });
}
