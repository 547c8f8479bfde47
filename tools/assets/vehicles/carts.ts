import { metal, timber } from "../kit/building/colours";
import { lofted } from "../kit/building/lofted";
import { Structure } from "../kit/building/structure";
import { pole } from "../kit/building/turned";
import { chance } from "../kit/chance";
import { placed } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";
import { hay } from "../yards/bales";
import { spokedWheel } from "./wheels";

interface Cart {
  /** Half the width between the wheels, and of the bed. */
  track: number;
  half: number;
  /** Ends of the bed. */
  back: number;
  front: number;
  floor: number;
  rail: number;
  /** How far the sides lean out. */
  lean: number;
  wheels: readonly { z: number; radius: number }[];
  sides: "ladders" | "boards";
  /** Ends of the pole or of the two shafts, in front. */
  pole: { x: number; to: Point };
  /** Height of the top of its hay above the ground. */
  load?: number;
  /** One side has lost its wheels. */
  isBroken?: boolean;
  wood: Ramp;
}

export const carts: Record<string, Cart> = {
  nb_leiterwagen: {
    track: 0.87,
    half: 0.42,
    back: -2.05,
    front: 1.05,
    floor: 0.72,
    rail: 1.57,
    lean: 0.36,
    wheels: [
      { z: -1.4, radius: 0.56 },
      { z: 0.5, radius: 0.47 },
    ],
    sides: "ladders",
    pole: { x: 0, to: [0, 0.32, 2.1] },
    wood: timber.grey,
  },
  nb_leiterwagen_b: {
    track: 0.9,
    half: 0.44,
    back: -2.15,
    front: 1.15,
    floor: 0.74,
    rail: 1.5,
    lean: 0.36,
    wheels: [
      { z: -1.45, radius: 0.58 },
      { z: 0.55, radius: 0.48 },
    ],
    sides: "ladders",
    pole: { x: 0, to: [0, 0.34, 2.2] },
    load: 2.2,
    wood: timber.brown,
  },
  nb_handkarren: {
    track: 0.69,
    half: 0.5,
    back: -1.25,
    front: 0.45,
    floor: 0.68,
    rail: 1.12,
    lean: 0.06,
    wheels: [{ z: -0.4, radius: 0.6 }],
    sides: "boards",
    pole: { x: 0.42, to: [0.36, 0.62, 1.33] },
    load: 1.6,
    wood: timber.grey,
  },
  na_handkarren: {
    track: 0.41,
    half: 0.28,
    back: -0.93,
    front: 0.22,
    floor: 0.36,
    rail: 0.8,
    lean: 0.09,
    wheels: [
      { z: -0.68, radius: 0.24 },
      { z: 0, radius: 0.21 },
    ],
    sides: "boards",
    pole: { x: 0, to: [0, 0.5, 0.93] },
    wood: timber.brown,
  },
};

/** A cart that horses or people pull, towards +z. */
export function cart(name: string, form: Cart, isLow: boolean): Part[] {
  const {
    track,
    half,
    back,
    front,
    floor,
    rail,
    lean,
    wheels,
    sides,
    pole: { x, to },
    load,
    isBroken,
    wood,
  } = form;
  const structure = new Structure({ holz_wagen: wood, metall_reif: metal.rust, heu: hay }, chance(name));
  const { chance: draw } = structure;
  const [length, middle, size] = [front - back, (front + back) / 2, Math.min(1, floor / 0.7)];
  for (const { z, radius } of wheels) {
    for (const side of isBroken ? [-1] : [-1, 1]) {
      spokedWheel(structure, [side * track, radius, z], {
        wood: "holz_wagen",
        iron: "metall_reif",
        radius,
        width: 0.075 * size,
        side,
        isLow,
      });
    }
    structure.box("holz_wagen", [2 * track, 0.09 * size, 0.1 * size], [0, radius - 0.04, z], { shade: 0.3 });
    if (!isLow)
      structure.box(
        "holz_wagen",
        [1.7 * half, Math.max(0.03, floor - radius - 0.04), 0.12 * size],
        [0, radius + 0.03, z],
        { shade: 0.35 },
      );
  }
  const boards = isLow ? 1 : 5;
  for (let i = 0; i < boards; i++) {
    const x = 2 * half * ((i + 0.5) / boards - 0.5);
    structure.box("holz_wagen", [(2 * half) / boards - 0.008, 0.035, length], [x, floor, middle], {
      shade: draw.between(0.4, 0.66),
    });
  }
  const at = (side: number, share: number, z: number): Point => [
    side * (half + lean * share),
    floor + (rail - floor) * share,
    z,
  ];
  const beam = (from: Point, end: Point, radius: number) =>
    pole(structure, "holz_wagen", from, end, radius * size, radius * size, isLow ? 3 : 5, 0.45);
  for (const side of [-1, 1]) {
    if (sides === "ladders") {
      for (const share of [0.12, 1]) beam(at(side, share, back), at(side, share, front), 0.036);
      const rungs = isLow ? 3 : 11;
      for (let i = 0; i < rungs; i++) {
        const z = back + (length * (i + 0.5)) / rungs;
        beam(at(side, 0.05, z), at(side, 1, z), i % 5 === 0 ? 0.03 : 0.019);
      }
    } else {
      const rows = isLow ? 1 : 3;
      for (let i = 0; i < rows; i++) {
        const [low, high] = [(i + 0.03) / rows, (i + 0.95) / rows];
        const outer = [at(side, low, front), at(side, low, back), at(side, high, back), at(side, high, front)];
        const shade = draw.between(0.42, 0.68);
        structure.face("holz_wagen", side > 0 ? outer : outer.toReversed(), shade);
        const inner = outer.map(([px, y, z]): Point => [px - side * 0.025, y, z]);
        structure.face("holz_wagen", side > 0 ? inner.toReversed() : inner, shade - 0.2);
      }
      if (!isLow) for (const z of [back + 0.08, middle, front - 0.08]) beam(at(side, -0.1, z), at(side, 1, z), 0.032);
    }
    if (x || side > 0) beam([side * x, floor - 0.04, x ? middle : front - 0.5], [side * to[0], to[1], to[2]], 0.04);
  }
  if (!x && !isLow) beam([-0.16 * size, to[1], to[2] - 0.03], [0.16 * size, to[1], to[2] - 0.03], 0.028);
  if (sides === "boards") {
    for (const z of [back, front])
      structure.box("holz_wagen", [2 * half, (rail - floor) * 0.92, 0.03], [0, floor, z], {
        shade: draw.between(0.42, 0.6),
      });
  } else if (!isLow) {
    for (const z of [back, front]) for (const share of [0.35, 0.95]) beam(at(-1, share, z), at(1, share, z), 0.024);
  }
  if (load) {
    const cuts = isLow ? 3 : 8;
    lofted(
      structure,
      "heu",
      Array.from({ length: cuts }, (_, i) => {
        const along = i / (cuts - 1);
        const high =
          rail -
          0.12 +
          (load - rail + 0.12) *
            Math.sin(Math.PI * (0.12 + 0.76 * along)) *
            (i === Math.floor(cuts / 2) ? 1 : draw.between(0.88, 1));
        const wide = half + lean;
        const loose = () => draw.between(-0.05, 0.05);
        const side = (high + rail) / 2;
        return [
          [-half, floor + 0.04],
          [half, floor + 0.04],
          [wide * 0.96, rail - 0.04],
          [wide * 0.9 + loose(), side],
          [wide * 0.42 + loose(), high],
          [-wide * 0.4 + loose(), high - 0.03],
          [-wide * 0.92 + loose(), side],
          [-wide * 0.96, rail - 0.04],
        ].map(([px, y]): Point => [px, y, back + 0.05 + (length - 0.1) * along]);
      }),
      0.55,
      0.14,
    );
  }
  return structure.parts();
}

/** A cart that lies on its axle, with one wheel leaning beside it. */
export function brokenCart(name: string): Part[] {
  const wood: Ramp = [0x3a342d, 0x7c7164, 0xada294];
  const structure = new Structure<string>({ holz_wagen: wood, metall_reif: metal.rust }, chance(name));
  const whole = cart(
    name,
    {
      track: 0.6,
      half: 0.36,
      back: -1.35,
      front: 0.5,
      floor: 0.9,
      rail: 1.32,
      lean: 0.04,
      wheels: [{ z: -0.45, radius: 0.8 }],
      sides: "boards",
      pole: { x: 0.3, to: [0.28, 0.55, 1.37] },
      isBroken: true,
      wood,
    },
    false,
  );
  structure.within(placed({ at: [-0.33, -0.314, 0], turned: [0, 0, -0.55] }), () => {
    for (const { material, mesh } of whole) structure.add(material, mesh);
  });
  structure.within(placed({ at: [0.82, 0, 0.1], turned: [0, 0, 0.15] }), () =>
    spokedWheel(structure, [0, 0.8, 0], {
      wood: "holz_wagen",
      iron: "metall_reif",
      radius: 0.8,
      width: 0.075,
      side: 1,
      isLow: false,
    }),
  );
  return structure.parts();
}

/** Left in the middle of work: one wheel, two legs, a tray. */
export function wheelbarrow(name: string): Part[] {
  const structure = new Structure({ holz_wagen: timber.grey, metall_reif: metal.rust }, chance(name));
  const { chance: draw } = structure;
  spokedWheel(structure, [0, 0.22, 0.57], {
    wood: "holz_wagen",
    iron: "metall_reif",
    radius: 0.22,
    width: 0.06,
    side: 1,
    isLow: false,
    spokes: 6,
    sides: 12,
  });
  for (const side of [-1, 1]) {
    pole(structure, "holz_wagen", [side * 0.09, 0.22, 0.62], [side * 0.3, 0.56, -0.79], 0.024, 0.02, 5, 0.5);
    pole(structure, "holz_wagen", [side * 0.24, 0, -0.32], [side * 0.22, 0.46, -0.26], 0.026, 0.026, 4, 0.4);
    const outer: Point[] = [
      [side * 0.17, 0.34, 0.32],
      [side * 0.24, 0.42, -0.36],
      [side * 0.37, 0.74, -0.42],
      [side * 0.33, 0.78, 0.5],
    ];
    const inner = outer.map(([x, y, z]): Point => [x - side * 0.025, y, z]);
    structure.face("holz_wagen", side > 0 ? outer : outer.toReversed(), 0.55);
    structure.face("holz_wagen", side > 0 ? inner.toReversed() : inner, 0.35);
  }
  for (let i = 0; i < 4; i++) {
    const [from, to] = [i, i + 1].map((edge) => edge / 4);
    const at = (share: number, side: number): Point => [
      side * (0.17 + 0.07 * share),
      0.34 + 0.08 * share,
      0.32 - 0.68 * share,
    ];
    structure.face("holz_wagen", [at(from, -1), at(from, 1), at(to, 1), at(to, -1)], draw.between(0.4, 0.6));
    structure.face(
      "holz_wagen",
      [at(to, -1), at(to, 1), at(from, 1), at(from, -1)].map(([x, y, z]): Point => [x, y - 0.02, z]),
      0.2,
    );
  }
  const nose: Point[] = [
    [-0.17, 0.34, 0.32],
    [0.17, 0.34, 0.32],
    [0.33, 0.78, 0.5],
    [-0.33, 0.78, 0.5],
  ];
  structure.face("holz_wagen", nose, 0.6);
  structure.face("holz_wagen", nose.map(([x, y, z]): Point => [x, y, z - 0.025]).reverse(), 0.4);
  return structure.parts();
}
