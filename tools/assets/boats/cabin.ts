import { lerp } from "../../../src/core/easing";
import type { Structure } from "../kit/building/structure";
import type { Point } from "../kit/vectors";

interface CabinForm {
  /** Middle of the cabin's foot. */
  at: Point;
  width: number;
  length: number;
  height: number;
  /** How far the walls lean in at their top, in metres: at the sides, and at the front. */
  lean?: readonly [sides: number, front: number];
  /** Number of windows on each side, at the front and at the back. */
  windows: readonly [sides: number, front: number, back: number];
  /** Lower and upper edge of the windows, as shares of the height. */
  panes?: readonly [from: number, to: number];
  /** How far the roof reaches beyond the walls. */
  eaves?: number;
}

interface CabinMaterials<Material extends string> {
  wall: Material;
  roof: Material;
  glass: Material;
}

/** Builds a wheelhouse, or the low roof of a cabin. */
export function cabin<Material extends string>(
  structure: Structure<Material>,
  { wall, roof, glass }: CabinMaterials<Material>,
  form: CabinForm,
  isLow = false,
): void {
  const {
    at: [x, y, z],
    width,
    length,
    height,
    lean: [sides, front] = [0.05, 0.15],
    windows: [beside, ahead, behind],
    panes: [from, to] = [0.5, 0.85],
    eaves = 0.1,
  } = form;
  const corner = (across: number, up: number, along: number, out = 0): Point => [
    x + across * (width / 2 - sides * up),
    y + height * up,
    z + (along > 0 ? lerp(0, length / 2 - front * up, along) : (along * length) / 2) + out,
  ];
  const side = (count: number, light: number, place: (share: number, up: number, out: number) => Point) => {
    const quad = (
      material: Material,
      left: number,
      right: number,
      low: number,
      high: number,
      shade: number,
      out = 0,
    ) => {
      structure.face(
        material,
        [place(left, low, out), place(right, low, out), place(right, high, out), place(left, high, out)],
        shade,
      );
    };
    quad(wall, 0, 1, 0, 0.3, 0.46 + light);
    quad(wall, 0, 1, 0.3, 1, 0.54 + light);
    for (let i = 0; i < (isLow ? Math.min(1, count) : count); i++) {
      const [left, right] = isLow ? [0.1, 0.9] : [(i + 0.14) / count, (i + 0.86) / count];
      const split = lerp(from, to, 0.55);
      quad(glass, left, right, from, split, 0.26, 0.012);
      quad(glass, left, right, split, to, 0.6, 0.012);
    }
  };
  const beyond = (way: number, out: number) => way * (1 + (2 * out) / width);
  side(ahead, 0, (share, up, out) => corner(2 * share - 1, up, 1, out));
  side(behind, -0.04, (share, up, out) => corner(1 - 2 * share, up, -1, -out));
  side(beside, -0.03, (share, up, out) => corner(beyond(1, out), up, 1 - 2 * share));
  side(beside, -0.03, (share, up, out) => corner(beyond(-1, out), up, 2 * share - 1));
  structure.box(
    roof,
    [width - 2 * sides + 2 * eaves, 0.07, length - front + 2 * eaves],
    [x, y + height, z - front / 2],
    { shade: 0.55 },
  );
}
