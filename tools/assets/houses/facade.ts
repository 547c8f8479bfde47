import { lerp } from "../../../src/core/easing";
import { boarding } from "../kit/building/boards";
import type { Structure } from "../kit/building/structure";
import type { Opening } from "../kit/building/walls";
import { placed } from "../kit/mesh";

interface FlatWindow<M extends string> {
  pane: M;
  frame: M;
  shutters?: M;
}

/** Builds a window, a door or a hatch for simple forms: flat on the wall, in the colours that it has close by. */
export function flatWindow<M extends string>(
  structure: Structure<M>,
  { x, y, width, height }: Opening,
  { pane, frame, shutters }: FlatWindow<M>,
): void {
  const layer = (material: M, aside: number, above: number, z: number, shade: number) =>
    structure.face(
      material,
      [
        [x - width / 2 - aside, y - above, z],
        [x + width / 2 + aside, y - above, z],
        [x + width / 2 + aside, y + height + above, z],
        [x - width / 2 - aside, y + height + above, z],
      ],
      shade,
    );
  if (shutters) layer(shutters, 0.42 * width, 0, 0.03, 0.5);
  layer(frame, 0.06, 0.06, 0.045, 0.5);
  layer(pane, -0.04, -0.04, 0.06, 0.36);
}

/** Geraniums below a window, or along a balcony `out` metres before the wall. */
export function flowerBox<M extends string>(
  structure: Structure<M | "blumen">,
  { x, y, width }: Opening,
  { box, out = 0 }: { box: M; out?: number },
): void {
  structure.box(box, [width + 0.1, 0.17, 0.18], [x, y - 0.2, out + 0.12], { without: "-z" });
  const count = 5;
  for (let i = 0; i < count; i++) {
    const at = x + (i / (count - 1) - 0.5) * width * 0.95;
    const [wide, high] = [structure.chance.between(0.13, 0.18), structure.chance.between(0.14, 0.24)];
    // Leaves below, blossoms above them.
    structure.box("blumen", [2 * wide, 0.1, 0.22], [at, y - 0.08, out + 0.13], {
      turned: [0, i, 0],
      shade: 0.2,
      without: "-y",
    });
    structure.box("blumen", [wide, high - 0.06, 0.16], [at, y, out + 0.14], {
      turned: [0.2, 2 * i, 0.2],
      shade: structure.chance.between(0.5, 0.8),
      without: "-y",
    });
  }
}

interface BalconyForm<M extends string> {
  wood: M;
  width: number;
  depth: number;
  y: number;
  posts?: boolean;
  isBare?: boolean;
  isLow: boolean;
}

/** Boards along an upper storey, with geraniums all along unless `isBare`, as in winter. */
export function balcony<M extends string>(
  structure: Structure<M | "blumen">,
  { wood, width, depth, y, posts = false, isBare = false, isLow }: BalconyForm<M>,
): void {
  structure.box(wood, [width, 0.1, depth], [0, y - 0.06, depth / 2], { shade: 0.42, without: "-z" });
  structure.within(placed({ at: [0, y + 0.02, depth - 0.06] }), () =>
    boarding(structure, wood, { width, height: 0.83, shade: 0.56 }, isLow ? width / 2 : 0.2, 0),
  );
  structure.box(wood, [width + 0.06, 0.07, 0.12], [0, y + 0.85, depth - 0.06], { shade: 0.6 });
  if (isLow) return;
  if (!isBare)
    for (let i = 0; i < 5; i++)
      flowerBox(
        structure,
        { x: lerp(-0.4, 0.4, i / 4) * width, y: y + 0.92, width: width / 6.2, height: 0 },
        { box: wood, out: depth },
      );
  if (posts)
    for (const side of [-1, 0, 1])
      structure.box(wood, [0.13, y - 0.06, 0.13], [side * (width / 2 - 0.1), 0, depth - 0.1], {
        shade: 0.5,
        without: "+y-y",
      });
}
