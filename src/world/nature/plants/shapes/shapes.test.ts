import type { BufferGeometry } from "three";
import { expect, it } from "vitest";
import { brokenStoneGeometry, rockGeometry, stoneGeometry } from "./rocks";
import { broadleafGeometry, bushGeometry, pineGeometry, poplarGeometry } from "./trees";
import { farReedGeometry, grassTuftGeometry, reedTuftGeometry } from "./tufts";
import { vineRowGeometry } from "./vines";

const profile = { blades: 9, h: 0.52, w: 0.08, spread: 0.3, lean: 0.3, curl: 0.32 };
const colours = { base: 0x3a5a20, tip: 0x80a040, alt: 0xc0b060 };

const shapes = {
  broadleaf: { build: () => broadleafGeometry(true, 11), triangles: 628, heightM: [6, 8.5] },
  "far broadleaf": { build: () => broadleafGeometry(false, 12), triangles: 40, heightM: [6.5, 8] },
  pine: { build: () => pineGeometry(true, 21), triangles: 114, heightM: [10.7, 10.9] },
  "far pine": { build: () => pineGeometry(false, 22), triangles: 40, heightM: [9.5, 9.7] },
  poplar: { build: () => poplarGeometry(true, 31), triangles: 340, heightM: [11, 14.5] },
  "far poplar": { build: () => poplarGeometry(false, 32), triangles: 40, heightM: [12, 15] },
  bush: { build: () => bushGeometry(41), triangles: 320, heightM: [1, 2] },
  rock: { build: () => rockGeometry(true, 51), triangles: 180, heightM: [0.6, 1.1] },
  "far rock": { build: () => rockGeometry(false, 52), triangles: 80, heightM: [0.6, 1.1] },
  stone: { build: () => stoneGeometry(21, 0x888888), triangles: 180, heightM: [0.1, 0.3] },
  "broken stone": { build: () => brokenStoneGeometry(21, 0x8a5a40), triangles: 176, heightM: [0.1, 0.3] },
  reeds: { build: () => reedTuftGeometry(16, 1.6, 61, 0x5d6b38, 0xc8b878), triangles: 48, heightM: [1.5, 2] },
  "reeds in the distance": {
    build: () => farReedGeometry(18, 1.6, 62, 0x4a5a2e, 0xa8a868),
    triangles: 18,
    heightM: [1.2, 2],
  },
  grass: {
    build: () => grassTuftGeometry(profile, 9, 3, 3, colours, { flowers: 4 }),
    triangles: 9 * 5 + 4 * 6,
    heightM: [0.4, 0.7],
  },
  "simpler grass": {
    build: () => grassTuftGeometry(profile, 5, 2, 3, colours, { flowers: 4 }),
    triangles: 5 * 3 + 4 * 3,
    heightM: [0.4, 0.7],
  },
  vines: { build: () => vineRowGeometry(true, 71), triangles: 8 + 6 + 36 + 12 + 120 + 12, heightM: [1.6, 2.2] },
  "far vines": { build: () => vineRowGeometry(false, 72), triangles: 18, heightM: [1.6, 2.2] },
} satisfies Record<string, { build: () => BufferGeometry; triangles: number; heightM: [number, number] }>;

it.each(Object.entries(shapes))(
  "%s has its size and is the same every time",
  (_, { build, triangles, heightM: [least, most] }) => {
    const made = build();
    const { position } = made.attributes;
    expect(position.count / 3).toBe(triangles);
    made.computeBoundingBox();
    expect(made.boundingBox!.max.y).toBeGreaterThan(least);
    expect(made.boundingBox!.max.y).toBeLessThan(most);
    for (const { array, count } of Object.values(made.attributes)) {
      expect(count).toBe(position.count);
      expect(array.some((value) => !Number.isFinite(value))).toBe(false);
    }
    expect(Object.values(build().attributes).map(({ array }) => array)).toEqual(
      Object.values(made.attributes).map(({ array }) => array),
    );
  },
);

/** Edges that belong to one triangle only. */
function openEdges({ attributes: { position } }: BufferGeometry, from: number, to: number): number {
  const corner = (i: number) =>
    [position.getX(i), position.getY(i), position.getZ(i)].map((value) => Math.round(500 * value)).join();
  const edges = new Map<string, number>();
  for (let i = from; i < to; i += 3) {
    for (const [a, b] of [
      [i, i + 1],
      [i + 1, i + 2],
      [i + 2, i],
    ]) {
      const edge = [corner(a), corner(b)].sort().join(" ");
      edges.set(edge, (edges.get(edge) ?? 0) + 1);
    }
  }
  return [...edges.values()].filter((count) => count === 1).length;
}

it("leaves no cracks in crowns, skirts and rocks", () => {
  for (const build of [
    () => pineGeometry(true, 21),
    () => rockGeometry(true, 51),
    () => bushGeometry(41),
    () => poplarGeometry(true, 31),
  ]) {
    const made = build();
    expect(openEdges(made, 0, made.attributes.position.count)).toBe(0);
  }
});

it("lets leaves sway and take their tint, wood and posts neither", () => {
  const { position, aWind, aLeaf } = broadleafGeometry(true, 11).attributes;
  for (let i = 0; i < position.count; i++) {
    expect(aLeaf.getX(i)).toBe(i < 3 * 68 ? 0 : 1);
    expect(aWind.getX(i)).toBeCloseTo(Math.max(0, position.getY(i) - 2.5), 5);
  }
  expect(Math.max(...rockGeometry(true, 1).attributes.aWind.array)).toBe(0);
  const vines = vineRowGeometry(true, 71).attributes;
  const frame = 3 * (8 + 6 + 36);
  expect(Math.max(...vines.aWind.array.slice(0, frame))).toBe(0);
  expect(Math.max(...vines.aWind.array.slice(frame))).toBeGreaterThan(2);
});
