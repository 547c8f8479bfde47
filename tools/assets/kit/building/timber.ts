import type { Structure } from "./structure";

type Place = readonly [x: number, y: number];

/**
 * A beam that shows in a wall, in the wall's frame. Seen from the road its front is enough; `out` keeps crossing beams
 * apart.
 */
export function beam<Material extends string>(
  structure: Structure<Material>,
  material: Material,
  from: Place,
  to: Place,
  width = 0.18,
  out = 0.03,
): void {
  const [dx, dy] = [to[0] - from[0], to[1] - from[1]];
  const [acrossX, acrossY] = [-dy, dx].map((value) => ((value / Math.hypot(dx, dy)) * width) / 2);
  structure.face(
    material,
    [
      [from[0] - acrossX, from[1] - acrossY, out],
      [to[0] - acrossX, to[1] - acrossY, out],
      [to[0] + acrossX, to[1] + acrossY, out],
      [from[0] + acrossX, from[1] + acrossY, out],
    ],
    structure.chance.between(0.34, 0.62),
  );
}

interface FrameForm {
  width: number;
  height: number;
  /** Number of bays, which posts separate. */
  bays: number;
  /** Bays with a window, counted from the left. */
  windows: readonly number[];
  /** The bay with the door, if there is one. */
  door?: number;
  /** Lower and upper edge of its windows. */
  sill: number;
  head: number;
}

/** The timber frame of one storey: sill and plate, posts, rails at the windows' edges, and braces in the outer bays. */
export function timberFrame<Material extends string>(
  structure: Structure<Material>,
  material: Material,
  { width, height, bays, windows, door, sill, head }: FrameForm,
): void {
  const bay = width / bays;
  const at = (post: number) => -width / 2 + post * bay;
  for (let post = 0; post <= bays; post++) {
    const inwards = post === 0 ? 0.1 : post === bays ? -0.1 : 0;
    beam(structure, material, [at(post) + inwards, 0], [at(post) + inwards, height], post % bays === 0 ? 0.22 : 0.16);
  }
  for (let i = 0; i < bays; i++) {
    const [left, right] = [at(i) + 0.06, at(i + 1) - 0.06];
    if (i === door) continue;
    if (windows.includes(i)) {
      beam(structure, material, [left, 0.16], [right, sill - 0.1], 0.11, 0.02);
      beam(structure, material, [left, sill - 0.1], [right, 0.16], 0.11, 0.022);
      continue;
    }
    const isOuter = i === 0 || i === bays - 1;
    if (isOuter)
      beam(
        structure,
        material,
        i === 0 ? [left + 0.08, height - 0.12] : [left, 0.16],
        i === 0 ? [right, 0.16] : [right - 0.08, height - 0.12],
        0.15,
        0.02,
      );
    for (const y of isOuter ? [(sill + head) / 2] : [sill, head])
      beam(structure, material, [left, y], [right, y], 0.13, 0.026);
  }
  // The sill beam ends at a door.
  const sills =
    door === undefined
      ? [[0, bays]]
      : [
          [0, door],
          [door + 1, bays],
        ];
  for (const [from, to] of sills) beam(structure, material, [at(from), 0.09], [at(to), 0.09], 0.2, 0.036);
  beam(structure, material, [-width / 2, height - 0.08], [width / 2, height - 0.08], 0.18, 0.036);
}

/**
 * The frame of a gable: two collars, posts up to the rafters, and braces. `width` and `rise` are those of the gable.
 */
export function gableFrame<Material extends string>(
  structure: Structure<Material>,
  material: Material,
  width: number,
  rise: number,
): void {
  const halfAt = (y: number) => (width / 2) * (1 - y / rise);
  const [lower, upper] = [0.42 * rise, 0.72 * rise];
  for (const y of [lower, upper]) beam(structure, material, [-halfAt(y), y], [halfAt(y), y], 0.17, 0.036);
  for (const share of [-0.56, -0.2, 0.2, 0.56]) {
    const x = (share * width) / 2;
    beam(
      structure,
      material,
      [x, 0],
      [x, Math.min(share * share < 0.1 ? upper : lower, rise * (1 - Math.abs(share)))],
      0.15,
    );
  }
  for (const side of [-1, 1]) {
    beam(structure, material, [(side * 0.9 * width) / 2, 0.1], [(side * 0.58 * width) / 2, lower - 0.1], 0.13, 0.02);
    beam(structure, material, [(side * 0.5 * width) / 2, 0.1], [(side * 0.24 * width) / 2, lower - 0.1], 0.13, 0.02);
    beam(structure, material, [(side * width) / 2, 0], [0, rise], 0.2, 0.032);
  }
}
