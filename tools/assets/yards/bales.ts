import { lying, type Ring, roundWall } from "../kit/building/round";
import { Structure } from "../kit/building/structure";
import { chance } from "../kit/chance";
import { placed } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import { minus, plus, type Point, times } from "../kit/vectors";

export const straw: Ramp = [0x5e4a24, 0xa98a48, 0xd9bf7c];
export const hay: Ramp = [0x4f4a28, 0x8f8650, 0xbdb37c];
const film: Ramp = [0x7f8a86, 0xc3cbc6, 0xeef1ec];
export const twine: Ramp = [0x4a3b20, 0x826a3c, 0xb0975f];

type BaleMaterial = "stroh" | "schnur";
const bales = (name: string, colour: Ramp) =>
  new Structure<BaleMaterial>({ stroh: colour, schnur: twine }, chance(name));

interface RoundBale {
  width: number;
  radius: number;
  colour: Ramp;
  isWrapped?: boolean;
}

export const roundBales: Record<string, RoundBale> = {
  pr_hay_round: { width: 1.28, radius: 0.73, colour: hay },
  pr_hay_wrapped: { width: 1.3, radius: 0.73, colour: film, isWrapped: true },
  fa_bale_round: { width: 1.28, radius: 0.785, colour: straw },
  fa_bale_wrapped: { width: 1.3, radius: 0.785, colour: [0x4e6660, 0x91aaa0, 0xd0ddd6], isWrapped: true },
};

/** Rolled up, so that both ends show a spiral; its own weight has flattened it below. */
export function roundBale(name: string, { width, radius, colour, isWrapped = false }: RoundBale): Part[] {
  const structure = bales(name, colour);
  const { chance: draw } = structure;
  const sides = 18;
  const out = isWrapped ? 0.86 : 0.965;
  const half = width / 2;
  structure.within(lying([0, radius - 0.045, 0]), () => {
    const bands = [-0.9, -0.52, -0.16, 0.2, 0.55, 0.9].map(
      (share) => [radius - draw.between(0, isWrapped ? 0.008 : 0.022), half * share] as const,
    );
    const shade = (row: number) => 0.52 + (row % 2 ? 0.05 : -0.03);
    roundWall(structure, "stroh", {
      rings: [[radius * out, -half], ...bands, [radius * out, half]],
      sides,
      shade,
      spread: isWrapped ? 0.02 : 0.1,
    });
    for (const side of [-1, 1]) {
      const spiral = isWrapped ? [1, 0.55, 0.001] : [1, 0.78, 0.56, 0.32, 0.001];
      const rings = spiral.map((share, i) => [radius * out * share, side * (half - (i % 2 ? 0.02 : 0))] as const);
      const shade = (row: number) => (isWrapped ? 0.8 : 0.5 + 0.22 * (row % 2));
      roundWall(structure, "stroh", {
        rings: side > 0 ? rings : rings.reverse(),
        sides,
        shade,
        spread: isWrapped ? 0.05 : 0.1,
      });
    }
  });
  return structure.parts();
}

/** Three rows of round bales, the upper one in the gap between the two below. */
export function roundBaleGroup(name: string): Part[] {
  const structure = bales(name, straw);
  const { chance: draw } = structure;
  const [radius, width, gap, sides] = [0.78, 1.4, 0.07, 12];
  for (const [y, z] of [
    [radius - 0.05, -0.74],
    [radius - 0.05, 0.74],
    [radius + 1.28, 0],
  ]) {
    structure.within(lying([draw.between(-0.05, 0.05), y, z]), () => {
      const own = [0, 1, 2].map(() => radius - draw.between(0, 0.06));
      const rings = own.flatMap((out, i) => {
        const [from, to] = [(i - 1.5) * width, (i - 0.5) * width];
        return [...(i > 0 ? [[0.88 * out, from] as const] : []), [out, from + gap] as const, [out, to - gap] as const];
      });
      // Between two bales it is dark.
      roundWall(structure, "stroh", {
        rings,
        sides,
        shade: (row) => (row % 3 ? 0.12 : 0.46 + 0.04 * row),
        spread: 0.06,
        isSmooth: true,
      });
      for (const [edge, end] of [rings[0], rings.at(-1)!]) {
        const cover = [
          [edge, end],
          [0.001, end],
        ] as const;
        roundWall(structure, "stroh", {
          rings: end > 0 ? cover : cover.toReversed(),
          sides,
          shade: 0.58,
          spread: 0.16,
        });
      }
    });
  }
  return structure.parts();
}

/**
 * Pressed in layers, no two of one colour, and held by strings along it. With many layers its upper edges are worn
 * round.
 */
export function squareBale<Material extends string>(
  structure: Structure<Material>,
  [stalks, string]: readonly [Material, Material],
  [length, height, depth]: Point,
  at: Point,
  turn = 0,
  layers = 7,
): void {
  const { chance: draw } = structure;
  structure.within(placed({ at, turned: [0, turn + draw.between(-0.02, 0.02), 0] }), () => {
    const tone = draw.between(-0.1, 0.1);
    // Few layers are broad ones: in strong colours they would look like planks.
    const [wornM, contrast] = layers > 12 ? [0.09, 1] : [0, 0.45];
    const edges = Array.from({ length: layers + 1 }, (_, i) => -length / 2 + (length * i) / layers);
    const section = (x: number): Point[] => {
      const [low, high, half] = [
        draw.between(0, 0.015),
        height - draw.between(0, 0.045),
        depth / 2 - draw.between(0, 0.04),
      ];
      const side = (way: number): Point[] => [
        [x, low, way * half],
        [x, high - wornM, way * half],
        ...(wornM ? [[x, high, way * (half - wornM)] as const] : []),
      ];
      return [...side(1), ...side(-1).reverse()];
    };
    const sections = edges.map(section);
    for (let i = 0; i < layers; i++) {
      const [left, right] = [sections[i], sections[i + 1]];
      const light = 0.5 + tone + contrast * ((i % 2 ? 0.07 : -0.07) + draw.between(-0.1, 0.1));
      for (let to = 1; to < left.length; to++)
        structure.face(
          stalks,
          [left[to - 1], right[to - 1], right[to], left[to]],
          light + (to === 1 || to === left.length - 1 ? 0 : 0.1),
        );
    }
    for (const end of [sections[0], sections[layers].toReversed()]) {
      if (wornM) structure.face(stalks, end, 0.6 + tone);
      else cutEnd(structure, stalks, end, 0.55 + tone);
    }
    for (const z of [-0.3, 0.3].map((share) => share * depth)) {
      const [half, end, top] = [0.01, length / 2 + 0.006, height + 0.004];
      structure.face(
        string,
        [
          [-end, top, z + half],
          [end, top, z + half],
          [end, top, z - half],
          [-end, top, z - half],
        ],
        0.4,
      );
      structure.face(
        string,
        [
          [end, 0, z + half],
          [end, 0, z - half],
          [end, top, z - half],
          [end, top, z + half],
        ],
        0.4,
      );
      structure.face(
        string,
        [
          [-end, 0, z - half],
          [-end, 0, z + half],
          [-end, top, z + half],
          [-end, top, z - half],
        ],
        0.4,
      );
    }
  });
}

/** Stalks that the knife has cut, in bands as they were pressed. */
function cutEnd<Material extends string>(
  structure: Structure<Material>,
  stalks: Material,
  [low, high, farHigh, farLow]: readonly Point[],
  shade: number,
): void {
  const along = (from: Point, to: Point, share: number): Point => plus(from, times(minus(to, from), share));
  for (let band = 0; band < 4; band++) {
    const [from, to] = [band / 4, (band + 1) / 4];
    structure.face(
      stalks,
      [along(low, farLow, from), along(high, farHigh, from), along(high, farHigh, to), along(low, farLow, to)],
      shade + structure.chance.between(-0.06, 0.06),
    );
  }
}

interface SquareBale {
  size: Point;
  colour: Ramp;
}

export const squareBales: Record<string, SquareBale> = {
  pr_hay_square: { size: [2.38, 0.91, 1.1], colour: hay },
  fa_bale_square: { size: [2.28, 0.92, 1.1], colour: straw },
};

export function oneSquareBale(name: string, { size, colour }: SquareBale): Part[] {
  const structure = bales(name, colour);
  squareBale(structure, ["stroh", "schnur"], size, [0, 0, 0], 0, 22);
  return structure.parts();
}

/** Each layer lies across the one below, so that the stack holds. */
export function baleStack(name: string): Part[] {
  const structure = bales(name, straw);
  const height = 0.9;
  for (const x of [-1.2, 0, 1.2])
    squareBale(structure, ["stroh", "schnur"], [2.36, height, 1.16], [x, 0, 0], Math.PI / 2);
  for (const z of [-0.6, 0.6]) squareBale(structure, ["stroh", "schnur"], [2.36, height, 1.16], [-0.55, height, z], 0);
  squareBale(structure, ["stroh", "schnur"], [2.3, height, 1.14], [1.2, height, 0], Math.PI / 2);
  for (const x of [-0.95, 0.25])
    squareBale(structure, ["stroh", "schnur"], [2.3, height, 1.14], [x, 2 * height, 0], Math.PI / 2);
  return structure.parts();
}

interface Sheaf {
  height: number;
  /** Its radius at the ground, at the twine and where the ears hang. */
  foot: number;
  waist: number;
  head: number;
  colour: Ramp;
  stalks: number;
  ears: number;
}

export const sheaves: Record<string, Sheaf> = {
  // A simple one, since it stands in fields, 70 m or more from the road.
  hay_sheaf: { height: 1.5, foot: 0.45, waist: 0.21, head: 0.55, colour: straw, stalks: 27, ears: 44 },
  nb_garbe: {
    height: 1.2,
    foot: 0.34,
    waist: 0.165,
    head: 0.41,
    colour: [0x6a4f22, 0xb99245, 0xe3c680],
    stalks: 46,
    ears: 100,
  },
};

/**
 * Stalks tied in the middle: frayed at the ground, and above the twine their ears bend outwards under their own weight.
 */
export function sheaf(name: string, { height, foot, waist, head, colour, stalks, ears }: Sheaf): Part[] {
  const structure = bales(name, colour);
  const { chance: draw } = structure;
  const tied = 0.56 * height;
  const at = (turn: number, out: number, y: number): Point => [Math.sin(turn) * out, y, Math.cos(turn) * out];
  // Between the stalks it is dark.
  roundWall(structure, "stroh", {
    rings: [
      [0.8 * foot, 0],
      [0.92 * waist, tied],
      [0.56 * head, 0.86 * height],
      [0.001, 0.93 * height],
    ],
    sides: 9,
    shade: (row) => [0.2, 0.2, 0.4][row],
    spread: 0.08,
  });
  for (let i = 0; i < stalks; i++) {
    const turn = ((i + draw.between(-0.4, 0.4)) / stalks) * 2 * Math.PI;
    // The fewer stalks there are, the more each has to cover.
    const [wide, out, lean] = [
      (46 / stalks) * draw.between(0.07, 0.13),
      foot * draw.between(0.84, 1.12),
      draw.between(-0.12, 0.12),
    ];
    const stalk = [
      at(turn + lean - wide, out, draw.between(0, 0.07)),
      at(turn + lean + wide, out, draw.between(0, 0.07)),
      at(turn, waist * draw.between(0.96, 1.08), tied + 0.02),
    ];
    structure.face("stroh", stalk, draw.between(0.32, 0.82));
  }
  for (let i = 0; i < ears; i++) {
    // Outer ears hang, inner ones stand.
    const share = Math.sqrt((i + 1) / ears);
    const turn = i * 2.4 + draw.between(-0.15, 0.15);
    const out = head * share * draw.between(0.82, 0.98);
    const top = height * (0.985 - 0.13 * share ** 2) - draw.between(0, 0.07);
    const neck = at(turn, waist * (0.3 + 0.66 * share), tied);
    const bend = at(turn, 0.84 * out, top);
    const tip = at(turn + draw.between(-0.12, 0.12), out + 0.05 * share, top + 0.1 * height * (0.25 - share));
    const across = times(at(turn + Math.PI / 2, 1, 0), ((1.9 / ears) * height) / 1.5);
    const shade = draw.between(0.45, 0.9);
    if (share > 0.5)
      structure.face(
        "stroh",
        [minus(neck, across), plus(neck, across), plus(bend, across), minus(bend, across)],
        shade - 0.2,
      );
    const ear = [minus(bend, across), tip, plus(bend, across)];
    structure.face("stroh", ear, shade);
    structure.face("stroh", ear.toReversed(), shade - 0.25);
  }
  roundWall(structure, "schnur", {
    rings: [
      [waist * 1.02, tied - 0.018],
      [waist * 1.14, tied],
      [waist * 1.02, tied + 0.018],
    ],
    sides: 10,
    shade: 0.4,
  });
  return structure.parts();
}

/** Radius and height, from the ground up. */
const haystackRings = [
  [1.72, 0],
  [1.8, 0.35],
  [1.7, 0.95],
  [1.42, 1.6],
  [1, 2.2],
  [0.55, 2.62],
  [0.12, 2.85],
] as const;

/** Hay on a pole. */
export function haystack(name: string): Part[] {
  const structure = bales(name, hay);
  ragged(structure, "stroh", haystackRings, 26, 0.08);
  roundWall(structure, "schnur", {
    rings: [
      [0.05, 2.6],
      [0.04, 3],
      [0.001, 3],
    ],
    sides: 5,
    shade: 0.45,
  });
  return structure.parts();
}

/** A heap made by hand, which stands out a little here and there. */
export function ragged<Material extends string>(
  structure: Structure<Material>,
  material: Material,
  rings: readonly Ring[],
  sides: number,
  spread: number,
): void {
  const { chance: draw } = structure;
  const corners = rings.map(([radius, y], row) =>
    Array.from({ length: sides }, (_, i): Point => {
      const [turn, out] = [((i + (row % 2) / 2) / sides) * 2 * Math.PI, radius * draw.between(0.9, 1.05)];
      return [Math.sin(turn) * out, row === 0 ? 0 : y + draw.between(-0.04, 0.02), Math.cos(turn) * out];
    }),
  );
  for (let row = 1; row < rings.length; row++) {
    const [low, high] = [corners[row - 1], corners[row]];
    const shift = row % 2;
    for (let i = 0; i < sides; i++) {
      const next = (i + 1) % sides;
      const light = 0.42 + (0.16 * row) / rings.length;
      // Every other ring is turned by half a side.
      const [one, other] = shift
        ? [
            [low[i], low[next], high[i]],
            [low[next], high[next], high[i]],
          ]
        : [
            [low[i], low[next], high[next]],
            [low[i], high[next], high[i]],
          ];
      for (const corner of [one, other]) structure.face(material, corner, light + draw.between(-spread, spread));
    }
  }
}
