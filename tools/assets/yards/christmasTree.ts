import { Structure } from "../kit/building/structure";
import { turned } from "../kit/building/turned";
import { chance } from "../kit/chance";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";
import { conifer } from "../trees/conifer";

/** A spruce on the village square, with balls, lights and a star. */
export function christmasTree(name: string, isLow: boolean): Part[] {
  const [height, radius] = [8.6, 2.42];
  const tree = conifer(
    name,
    {
      heightM: height,
      radiusM: radius,
      base: 0.07,
      whorls: 15,
      boughs: 8,
      droop: 0.2,
      rise: 0.1,
      needles: [0x16301f, 0x2c5535, 0x477a48, 0x74a063],
      bark: [0x2f241d, 0x5d4736, 0x7d6650],
    },
    isLow ? "lowGroup" : "low",
  );
  const structure = new Structure(
    { kugel_lack: [0x6a120f, 0xc42a22, 0xf08070] as Ramp, gold: [0x8a5f14, 0xe8b640, 0xfff0b0] as Ramp },
    chance(name),
  );
  const count = isLow ? 8 : 46;
  for (let i = 0; i < count; i++) {
    const share = 0.12 + (0.8 * (i + 0.5)) / count;
    const [turn, out] = [i * 2.4, radius * (1 - share) * 0.92 + 0.08];
    const size = isLow ? 0.16 : 0.11;
    turned(
      structure,
      i % 3 ? "kugel_lack" : "gold",
      [
        [0.001, -size],
        [size, 0],
        [0.001, size],
      ],
      [Math.sin(turn) * out, share * height, Math.cos(turn) * out],
      isLow ? 3 : 5,
      0.55,
    );
  }
  const spikes = 5;
  for (const side of [1, -1]) {
    const star = Array.from({ length: 2 * spikes }, (_, i): Point => {
      const [turn, reach] = [(i / spikes) * Math.PI * side, i % 2 ? 0.16 : 0.4];
      return [-Math.sin(turn) * reach, height + 0.02 + Math.cos(turn) * reach, 0];
    });
    for (let i = 0; i < star.length; i++)
      structure.face(
        "gold",
        [star[i], star[(i + 1) % star.length], [0, height + 0.02, side * 0.07]],
        i % 2 ? 0.6 : 0.8,
      );
  }
  return [...tree, ...structure.parts()];
}
