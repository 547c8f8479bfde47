import type { Point } from "../vectors";
import { reveal } from "./openings";
import type { Structure } from "./structure";
import type { Opening, WallForm } from "./walls";

/**
 * A wall of upright boards, each weathered in its own way. They stand a little off whatever is behind them. The
 * program's photo of wood has level boards: give upright ones a material without "holz" or "balken" in its name.
 */
export function boarding<Material extends string>(
  structure: Structure<Material>,
  material: Material,
  { width, height, rise = 0, cut = rise, openings = [], shade = 0.5, isBelowEaves = false }: WallForm,
  boardM = 0.24,
  out = 0.03,
  /** Material of every other pair of boards. */
  stripe = material,
): void {
  const count = Math.max(2, 2 * Math.round(width / boardM / 2));
  const topAt = (x: number) => height + Math.max(0, Math.min(cut, rise * (1 - Math.abs(x) / (width / 2))));
  // Where the slanted edge of a gable ends at a half hip, counted from the gable's middle: that may be in the middle of
  // a board.
  const cutAt = cut < rise ? (width / 2) * (1 - cut / rise) : Infinity;
  for (let i = 0; i < count; i++) {
    // The outermost boards reach over the corner, to the boards of the next wall.
    const [from, to] = [i, i + 1].map(
      (edge) => -width / 2 + (width * edge) / count + (edge === 0 ? -out : edge === count ? out : 0),
    );
    const own = shade + structure.chance.between(-0.14, 0.14);
    const holes = openings
      .filter(({ x, width: wide }) => from + to > 2 * x - wide && from + to < 2 * x + wide)
      .sort((a, b) => a.y - b.y);
    const piece = (low: number, left: number, right: number, light = 0) => {
      if (Math.max(left, right) > low + 0.01) {
        const bends =
          left === right ? [] : [cutAt, -cutAt].filter((x) => x > from && x < to).map((x): Point => [x, topAt(x), out]);
        structure.face(
          i % 4 < 2 ? material : stripe,
          [[from, low, out], [to, low, out], [to, right, out], ...bends, [from, left, out]],
          own + light,
        );
      }
    };
    let low = 0;
    for (const { y, height: high } of holes) {
      piece(low, y, y);
      low = y + high;
    }
    const [left, right] = [topAt(from), topAt(to)];
    if (isBelowEaves && height - 0.5 > low) {
      piece(low, height - 0.5, height - 0.5);
      piece(height - 0.5, left, right, -0.16);
    } else {
      piece(low, left, right);
    }
  }
}

interface GateForm<Material extends string> {
  wall: Material;
  leaf: Material;
  frame: Material;
}

/** A gate for hay carts: two leaves of boards with braces, below a heavy beam. */
export function gateIn<Material extends string>(
  structure: Structure<Material>,
  opening: Opening,
  { wall, leaf, frame }: GateForm<Material>,
): void {
  const { x, y, width, height } = opening;
  const depth = 0.16;
  reveal(structure, opening, wall, depth);
  const count = Math.max(6, 2 * Math.round(width / 0.5));
  for (let i = 0; i < count; i++) {
    const [from, to] = [i, i + 1].map((edge) => x - width / 2 + (width * edge) / count);
    structure.face(
      leaf,
      [
        [from, y, -depth],
        [to, y, -depth],
        [to, y + height, -depth],
        [from, y + height, -depth],
      ],
      structure.chance.between(0.3, 0.52),
    );
  }
  const rail = (fromX: number, fromY: number, toX: number, toY: number) => {
    const half = 0.075;
    structure.face(
      frame,
      [
        [fromX, fromY - half, 0.03 - depth],
        [toX, toY - half, 0.03 - depth],
        [toX, toY + half, 0.03 - depth],
        [fromX, fromY + half, 0.03 - depth],
      ],
      0.56,
    );
  };
  for (const side of [-1, 1]) {
    const [inner, outer] = [x + side * 0.04, x + side * (width / 2 - 0.04)].sort((a, b) => a - b);
    const [low, high] = [y + 0.25 * height, y + 0.78 * height];
    rail(inner, low, outer, low);
    rail(inner, high, outer, high);
    rail(inner, side > 0 ? high : low, outer, side > 0 ? low : high);
  }
  structure.box(frame, [width + 0.5, 0.24, 0.14], [x, y + height, 0.02], { shade: 0.5, without: "-z" });
}
