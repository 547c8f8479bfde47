import { LatheGeometry, Vector2 } from "three";
import { metal } from "../kit/building/colours";
import { Structure } from "../kit/building/structure";
import { chance } from "../kit/chance";
import { meshOf, placed, shaded, tube } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";

interface ArmLamp {
  height: number;
  /** Distance from the mast's foot to the end of the head, seen from above. */
  reach: number;
  paint: Ramp;
}

export const armLamps: Record<string, ArmLamp> = { street_light: { height: 4.6, reach: 1.42, paint: metal.green } };

/** How far below a lamp's top the program hangs its bulb: a flat ball, 0.44 m wide and 0.26 m high. */
export const bulbUnderTopM = (height: number): number => Math.min(0.35, 0.08 * height) + 0.12;
/** Distance from the bulb to the end of the lamp's arm. */
const bulbBeforeEndM = 0.25;

/** An iron mast that bends over the road and ends in a shade of enamel, as villages have had them for eighty years. */
export function armLamp(name: string, { height, reach, paint }: ArmLamp, isLow: boolean): Part[] {
  const structure = new Structure({ metall_mast: paint, lack_schirm: [0x8d8f8a, 0xd9d8cf, 0xf3f1e8] }, chance(name));
  const sides = isLow ? 4 : 7;
  const head = reach - bulbBeforeEndM;
  const rise = 0.55;
  const bend = Array.from({ length: isLow ? 3 : 7 }, (_, i, all = isLow ? 2 : 6): Point => {
    const angle = (Math.PI * i) / all;
    return [0, height - rise - 0.02 + Math.sin(angle) * (rise - 0.02), (head / 2) * (1 - Math.cos(angle))];
  });
  const mast: Point[] = [
    [0, 0, 0],
    [0, 0.75, 0],
    [0, 0.8, 0],
    [0, 2.4, 0],
  ];
  const radii = [0.085, 0.085, 0.056, 0.05, ...bend.slice(0, -1).map((_, i) => 0.042 - 0.002 * i), 0.024];
  structure.add(
    "metall_mast",
    shaded(
      tube([...mast, ...bend.slice(0, -1), [0, height - 0.3, head]], radii, sides),
      ([, y], [x, up]) => 0.42 + 0.2 * up + 0.12 * x - (y < 0.3 ? 0.2 : 0),
    ),
  );
  structure.box("metall_mast", [0.26, 0.04, 0.26], [0, 0, 0], { shade: 0.3, without: "-y" });
  if (!isLow) structure.box("metall_mast", [0.09, 0.3, 0.02], [0, 0.32, 0.08], { shade: 0.62, without: "-z" });
  // A shade like a hat: its brim ends below the middle of the bulb.
  const brim = height - bulbUnderTopM(height);
  const profile = [
    [0.25, brim - 0.02],
    [0.235, brim + 0.05],
    [0.15, brim + 0.15],
    [0.07, brim + 0.2],
    [0.05, brim + 0.3],
    [0.001, brim + 0.31],
  ].map(([x, y]) => new Vector2(x, y));
  const round = isLow ? 6 : 12;
  const place = placed({ at: [0, 0, head], scaled: [0.82, 1, 1] });
  structure.add(
    "metall_mast",
    shaded(meshOf(new LatheGeometry(profile, round), place), (_, [, up]) => 0.4 + 0.3 * up),
  );
  const inside = [
    [0.001, brim + 0.16],
    [0.14, brim + 0.13],
    [0.235, brim - 0.02],
  ].map(([x, y]) => new Vector2(x, y));
  structure.add(
    "lack_schirm",
    shaded(meshOf(new LatheGeometry(inside, round), place), () => 0.6),
  );
  return structure.parts();
}

interface ModernLamp {
  height: number;
  reach: number;
  paint: Ramp;
}

export const modernLamps: Record<string, ModernLamp> = {
  pr_lamp_modern: { height: 6.56, reach: 1.8, paint: metal.zinc },
};

/** A tall mast of zinc whose arm carries a flat head over the road. */
export function modernLamp(name: string, { height, reach, paint }: ModernLamp): Part[] {
  const structure = new Structure({ metall_mast: paint, lamp_glow: [0xb9a77a, 0xf2e2b4, 0xfff6da] }, chance(name));
  const under = height - bulbUnderTopM(height) + 0.12;
  const places: Point[] = [
    [0, 0, 0],
    [0, 0.9, 0],
    [0, 0.95, 0],
    [0, height - 1, 0],
    [0, height - 0.45, 0.06],
    [0, height - 0.16, 0.32],
    [0, height - 0.04, 0.75],
    [0, under + 0.13, reach - 0.55],
  ];
  structure.add(
    "metall_mast",
    shaded(
      tube(places, [0.09, 0.09, 0.07, 0.052, 0.046, 0.042, 0.038, 0.034], 8),
      ([, y], [x, up]) => 0.45 + 0.25 * up + 0.12 * x - (y < 0.3 ? 0.16 : 0),
    ),
  );
  structure.box("metall_mast", [0.1, 0.42, 0.02], [0, 0.4, 0.085], { shade: 0.6, without: "-z" });
  structure.box("metall_mast", [0.32, 0.09, 0.64], [0, under + 0.02, reach - 0.32], { shade: 0.5 });
  structure.box("metall_mast", [0.2, 0.05, 0.4], [0, under + 0.11, reach - 0.36], { shade: 0.55, without: "-y" });
  structure.box("lamp_glow", [0.26, 0.02, 0.5], [0, under, reach - 0.28], { shade: 0.7, without: "+y" });
  return structure.parts();
}
