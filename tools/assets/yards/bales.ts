import { lying, roundWall } from "../kit/building/round";
import { Structure } from "../kit/building/structure";
import { pole } from "../kit/building/turned";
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
const bales = (name: string, colour: Ramp) => new Structure<BaleMaterial>({ stroh: colour, schnur: twine }, chance(name));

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
    const bands = [-0.9, -0.52, -0.16, 0.2, 0.55, 0.9].map((share) => [radius - draw.between(0, isWrapped ? 0.008 : 0.022), half * share] as const);
    roundWall(structure, "stroh", { rings: [[radius * out, -half], ...bands, [radius * out, half]], sides, shade: (row) => 0.52 + (row % 2 ? 0.05 : -0.03), spread: isWrapped ? 0.02 : 0.1 });
    for (const side of [-1, 1]) {
      const spiral = isWrapped ? [1, 0.55, 0.001] : [1, 0.78, 0.56, 0.32, 0.001];
      const rings = spiral.map((share, i) => [radius * out * share, side * (half - (i % 2 ? 0.02 : 0))] as const);
      const shade = (row: number) => isWrapped ? 0.8 : 0.5 + 0.22 * (row % 2);
      roundWall(structure, "stroh", { rings: side > 0 ? rings : rings.reverse(), sides, shade, spread: isWrapped ? 0.05 : 0.1 });
    }
  });
  return structure.parts();
}

/** Three rows of round bales, the upper one in the gap between the two below. */
export function roundBaleGroup(name: string): Part[] {
  const structure = bales(name, straw);
  const { chance: draw } = structure;
  const [radius, width, gap, sides] = [0.78, 1.4, 0.07, 12];
  for (const [y, z] of [[radius - 0.05, -0.74], [radius - 0.05, 0.74], [radius + 1.28, 0]]) {
    structure.within(lying([draw.between(-0.05, 0.05), y, z]), () => {
      const own = [0, 1, 2].map(() => radius - draw.between(0, 0.06));
      const rings = own.flatMap((out, i) => [...i > 0 ? [[0.88 * out, (i - 1.5) * width] as const] : [], [out, (i - 1.5) * width + gap] as const, [out, (i - 0.5) * width - gap] as const]);
      // Between two bales it is dark.
      roundWall(structure, "stroh", { rings, sides, shade: (row) => row % 3 ? 0.12 : 0.46 + 0.04 * row, spread: 0.13 });
      for (const [edge, end] of [rings[0], rings.at(-1)!]) {
        const cover = [[edge, end], [0.001, end]] as const;
        roundWall(structure, "stroh", { rings: end > 0 ? cover : cover.toReversed(), sides, shade: 0.58, spread: 0.16 });
      }
    });
  }
  return structure.parts();
}

/** Pressed in layers, no two of one colour, and held by strings along it. With many layers its upper edges are worn round. */
export function squareBale<Material extends string>(structure: Structure<Material>, [stalks, string]: readonly [Material, Material], [length, height, depth]: Point, at: Point, turn = 0, layers = 7): void {
  const { chance: draw } = structure;
  structure.within(placed({ at, turned: [0, turn + draw.between(-0.02, 0.02), 0] }), () => {
    const tone = draw.between(-0.1, 0.1);
    // Few layers are broad ones: in strong colours they would be planks.
    const [wornM, contrast] = layers > 12 ? [0.09, 1] : [0, 0.45];
    const edges = Array.from({ length: layers + 1 }, (_, i) => -length / 2 + length * i / layers);
    const section = (x: number): Point[] => {
      const [low, high, half] = [draw.between(0, 0.015), height - draw.between(0, 0.045), depth / 2 - draw.between(0, 0.04)];
      const side = (way: number): Point[] => [[x, low, way * half], [x, high - wornM, way * half], ...wornM ? [[x, high, way * (half - wornM)] as const] : []];
      return [...side(1), ...side(-1).reverse()];
    };
    const sections = edges.map(section);
    for (let i = 0; i < layers; i++) {
      const [left, right] = [sections[i], sections[i + 1]];
      const light = 0.5 + tone + contrast * ((i % 2 ? 0.07 : -0.07) + draw.between(-0.1, 0.1));
      for (let to = 1; to < left.length; to++) structure.face(stalks, [left[to - 1], right[to - 1], right[to], left[to]], light + (to === 1 || to === left.length - 1 ? 0 : 0.1));
    }
    for (const end of [sections[0], sections[layers].toReversed()]) {
      if (wornM) structure.face(stalks, end, 0.6 + tone);
      else cutEnd(structure, stalks, end, 0.55 + tone);
    }
    for (const z of [-0.3, 0.3].map((share) => share * depth)) {
      const [half, end, top] = [0.01, length / 2 + 0.006, height + 0.004];
      structure.face(string, [[-end, top, z + half], [end, top, z + half], [end, top, z - half], [-end, top, z - half]], 0.4);
      structure.face(string, [[end, 0, z + half], [end, 0, z - half], [end, top, z - half], [end, top, z + half]], 0.4);
      structure.face(string, [[-end, 0, z - half], [-end, 0, z + half], [-end, top, z + half], [-end, top, z - half]], 0.4);
    }
  });
}

/** Stalks that the knife has cut, in bands as they were pressed. */
function cutEnd<Material extends string>(structure: Structure<Material>, stalks: Material, [low, high, farHigh, farLow]: readonly Point[], shade: number): void {
  const along = (from: Point, to: Point, share: number): Point => plus(from, times(minus(to, from), share));
  for (let band = 0; band < 4; band++) {
    const [from, to] = [band / 4, (band + 1) / 4];
    structure.face(stalks, [along(low, farLow, from), along(high, farHigh, from), along(high, farHigh, to), along(low, farLow, to)], shade + structure.chance.between(-0.06, 0.06));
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
  for (const x of [-1.2, 0, 1.2]) squareBale(structure, ["stroh", "schnur"], [2.36, height, 1.16], [x, 0, 0], Math.PI / 2);
  for (const z of [-0.6, 0.6]) squareBale(structure, ["stroh", "schnur"], [2.36, height, 1.16], [-0.55, height, z], 0);
  squareBale(structure, ["stroh", "schnur"], [2.3, height, 1.14], [1.2, height, 0], Math.PI / 2);
  for (const x of [-0.95, 0.25]) squareBale(structure, ["stroh", "schnur"], [2.3, height, 1.14], [x, 2 * height, 0], Math.PI / 2);
  return structure.parts();
}

interface Heap {
  /** Radius and height, from the ground up. */
  rings: readonly (readonly [number, number])[];
  sides: number;
  colour: Ramp;
  /** Height of the band that holds a sheaf; above it ears stand out. */
  band?: number;
}

export const heaps: Record<string, Heap> = {
  hay_sheaf: { rings: [[0.52, 0], [0.43, 0.3], [0.28, 0.72], [0.27, 0.84], [0.38, 1.16], [0.42, 1.3], [0.2, 1.4], [0.001, 1.38]], sides: 16, colour: straw, band: 0.78 },
  nb_garbe: { rings: [[0.43, 0], [0.34, 0.26], [0.2, 0.6], [0.2, 0.7], [0.3, 0.95], [0.33, 1.05], [0.17, 1.12], [0.001, 1.1]], sides: 15, colour: [0x6a4f22, 0xb99245, 0xe3c680], band: 0.65 },
  nb_heuhaufen: { rings: [[1.72, 0], [1.8, 0.35], [1.7, 0.95], [1.42, 1.6], [1, 2.2], [0.55, 2.62], [0.12, 2.85]], sides: 26, colour: hay },
};

/** Hay on a pole, or ears and stalks tied in the middle. */
export function heap(name: string, { rings, sides, colour, band }: Heap): Part[] {
  const structure = bales(name, colour);
  ragged(structure, "stroh", rings, sides, band ? 0.15 : 0.08);
  if (band) {
    const radius = rings.find(([, y]) => y > band)![0] + 0.025;
    const [outM, topM] = rings.reduce(([widest, highest], [out, y]) => [y > band ? Math.max(widest, out) : widest, Math.max(highest, y)], [0, 0]);
    for (let i = 0; i < 30; i++) {
      const [turn, out] = [i * 2.4, outM * Math.sqrt((i + 2) / 32)];
      const at = (share: number, y: number): Point => [Math.sin(turn) * out * share, y, Math.cos(turn) * out * share];
      pole(structure, "stroh", at(0.7, topM - 0.2), at(1.2, topM + 0.1 - 0.17 * (out / outM) ** 2 + structure.chance.between(-0.04, 0)), 0.055, 0.014, 3, structure.chance.between(0.45, 0.85));
    }
    roundWall(structure, "schnur", { rings: [[radius - 0.03, band - 0.05], [radius, band - 0.035], [radius, band + 0.035], [radius - 0.03, band + 0.05]], sides: 9, shade: 0.5 });
  } else {
    roundWall(structure, "schnur", { rings: [[0.05, 2.6], [0.04, 3], [0.001, 3]], sides: 5, shade: 0.45 });
  }
  return structure.parts();
}

/** Heaped by hand: it stands out a little here and there. */
export function ragged<Material extends string>(structure: Structure<Material>, material: Material, rings: Heap["rings"], sides: number, spread: number): void {
  const { chance: draw } = structure;
  const corners = rings.map(([radius, y], row) => Array.from({ length: sides }, (_, i): Point => {
    const [turn, out] = [(i + row % 2 / 2) / sides * 2 * Math.PI, radius * draw.between(0.9, 1.05)];
    return [Math.sin(turn) * out, row === 0 ? 0 : y + draw.between(-0.04, 0.02), Math.cos(turn) * out];
  }));
  for (let row = 1; row < rings.length; row++) {
    const [low, high] = [corners[row - 1], corners[row]];
    const shift = row % 2;
    for (let i = 0; i < sides; i++) {
      const next = (i + 1) % sides;
      const light = 0.42 + 0.16 * row / rings.length;
      // Every other ring is turned by half a side.
      const [one, other] = shift ? [[low[i], low[next], high[i]], [low[next], high[next], high[i]]] : [[low[i], low[next], high[next]], [low[i], high[next], high[i]]];
      for (const corner of [one, other]) structure.face(material, corner, light + draw.between(-spread, spread));
    }
  }
}
