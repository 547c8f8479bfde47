import { timber } from "../kit/building/colours";
import { Structure } from "../kit/building/structure";
import { chance } from "../kit/chance";
import type { Part } from "../kit/model";
import type { Point } from "../kit/vectors";

/** Half a trunk on two stumps, grey and worn where people sit. */
export function logBench(name: string): Part[] {
  // The lying trunk has a material of wood instead of bark: the photo of bark stands upright, as trees do, and would
  // run round it.
  const structure = new Structure(
    { holz_sitz: [0x4a4238, 0x958979, 0xc4b9a6], holz_borke: timber.brown, holz_rinde: timber.brown },
    chance(name),
  );
  const [length, radius, top, sides] = [1.6, 0.22, 0.5, 7];
  const ends = [-length / 2, -0.3, 0.35, length / 2];
  // The trunk gets thinner, and its edge isn't straight.
  const ring = (x: number): Point[] =>
    Array.from({ length: sides + 1 }, (_, i) => {
      const angle = (Math.PI * i) / sides;
      const wide = radius * (1 - 0.05 * x) * (1 + 0.04 * Math.sin(7 * x + i));
      return [x, top - 0.02 - Math.sin(angle) * wide * 0.8, Math.cos(angle) * wide];
    });
  const rings = ends.map(ring);
  for (let part = 1; part < rings.length; part++) {
    const [left, right] = [rings[part - 1], rings[part]];
    for (let i = 0; i < sides; i++)
      structure.face(
        "holz_borke",
        [left[i], left[i + 1], right[i + 1], right[i]],
        0.62 - 0.5 * Math.sin((Math.PI * (i + 0.5)) / sides),
      );
    // The seat: three strips of wood, palest in the middle.
    const [front, back] = [left[0], left[sides]];
    const lifted = ([x, , z]: Point, share = 1): Point => [x, top, z * share];
    for (const [from, to, shade] of [
      [1, 0.35, 0.5],
      [0.35, -0.35, 0.78],
      [-0.35, -1, 0.56],
    ] as const) {
      const at = (end: Point[], share: number): Point => lifted(share >= 0 ? end[0] : end[sides], Math.abs(share));
      structure.face(
        "holz_sitz",
        [at(left, from), at(right, from), at(right, to), at(left, to)],
        shade + structure.chance.between(-0.05, 0.05),
      );
    }
    structure.face("holz_borke", [front, right[0], lifted(right[0]), lifted(front)], 0.5);
    structure.face("holz_borke", [right[sides], back, lifted(back), lifted(right[sides])], 0.4);
  }
  for (const [end, side] of [
    [rings[0], -1],
    [rings.at(-1)!, 1],
  ] as const) {
    const corners = [[end[0][0], top, end[0][2]] as Point, ...end, [end[0][0], top, end[sides][2]] as Point];
    structure.face("holz_sitz", side > 0 ? corners : corners.reverse(), 0.62);
  }
  for (const x of [-0.52, 0.5]) stump(structure, x, structure.chance.between(0.13, 0.15));
  return structure.parts();
}

function stump(structure: Structure<"holz_sitz" | "holz_borke" | "holz_rinde">, x: number, radius: number): void {
  const sides = 8;
  const corner = (i: number, y: number): Point => {
    const [angle, wide] = [(i / sides) * 2 * Math.PI, radius * (y > 0 ? 1 : 1.15)];
    return [x + Math.cos(angle) * wide, y, -Math.sin(angle) * wide * 1.15];
  };
  for (let i = 0; i < sides; i++)
    structure.face(
      "holz_rinde",
      [corner(i, 0), corner(i + 1, 0), corner(i + 1, 0.36), corner(i, 0.36)],
      structure.chance.between(0.25, 0.45),
    );
}
