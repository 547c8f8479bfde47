import { timber } from "../kit/building/colours";
import { Structure } from "../kit/building/structure";
import { chance } from "../kit/chance";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";

/** One piece of a fence, lined up along x: its rails reach both ends, its only post stands at the left one. */
interface PaleForm {
  length: number;
  height: number;
  count: number;
  /** Of the two rails. */
  rails: readonly [number, number];
  wood: Ramp;
}

export const paleForms: Record<string, PaleForm> = {
  fence_a: { length: 2.4, height: 1.1, count: 13, rails: [0.28, 0.8], wood: timber.grey },
};

/** Pales split by hand: three-edged, none as tall or as straight as the next. */
export function pales(name: string, { length, height, count, rails, wood }: PaleForm): Part[] {
  const structure = new Structure({ holz_zaun: wood }, chance(name));
  const { chance: draw } = structure;
  const post = -length / 2 + 0.07;
  structure.box("holz_zaun", [0.12, height, 0.12], [post, 0, -0.06], { turned: [0.015, 0.1, 0.02], shade: 0.36, without: "-y" });
  for (const y of rails) structure.box("holz_zaun", [length, 0.08, 0.06], [0, y, 0], { shade: 0.38, without: "+x-x" });
  for (let i = 0; i < count; i++) {
    const x = -length / 2 + (i + 0.75) * length / (count + 0.5);
    const top = height - (i % 4 === 2 ? 0.02 : draw.between(0.05, 0.2));
    const [lean, wide, shade] = [draw.between(-0.035, 0.035), draw.between(0.038, 0.058), draw.between(0.42, 0.72)];
    // Two sides to the road, one away from it.
    const ring = (y: number, by: number): Point[] => [[-wide * by, 0.035], [0, 0.085], [wide * by, 0.035]].map(([out, z]): Point => [x + out + lean * y, y, z]);
    const [foot, head] = [ring(0.03, 1), ring(top, 0.45)];
    for (const [from, to, light] of [[0, 1, -0.06], [1, 2, 0.05], [2, 0, -0.05]] as const) structure.face("holz_zaun", [foot[from], foot[to], head[to], head[from]], shade + light);
  }
  return structure.parts();
}
