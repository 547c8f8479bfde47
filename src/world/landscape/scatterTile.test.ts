import { expect, it } from "vitest";
import { hillyLand } from "../../../tests/tools/hillyWorld";
import type { FieldOptions, RouteEntry, ScatterKind, ScatterTile, ThemeId } from "../records";
import { cropPlotAt } from "../terrain/cropLattice";
import { LandscapeLayout } from "./landscapeLayout";
import { rowBesideM } from "./roadRows";

interface Plant {
  kind: ScatterKind;
  x: number;
  y: number;
  z: number;
  pick: number;
  /** Distance to the road in metres. */
  d: number;
}

/** Tiles along the road's easternmost kilometre. */
const tiles = Array.from({ length: 40 }, (_, n) => [10 + (n % 5), Math.floor(n / 5) - 4] as const);

function plantsOf(layout: LandscapeLayout): Plant[] {
  const { grid } = layout.inp;
  return tiles.flatMap(([ix, iz]) =>
    Object.entries(layout.tile(ix, iz).layers).flatMap(([kind, values]) =>
      Array.from({ length: values.length / 6 }, (_, n) => {
        const [x, y, z, , , pick] = values.subarray(6 * n);
        return { kind: kind as ScatterKind, x, y, z, pick, d: grid.dRoadAt(x, z) };
      }),
    ),
  );
}

const planted = (theme: ThemeId, features: Partial<RouteEntry> = {}, ground: Partial<FieldOptions> = {}) =>
  new LandscapeLayout(hillyLand(theme, features, ground));

it.each([
  { theme: "hills", kinds: ["broadleaf", "bush", "pine", "poplar", "rock"] },
  { theme: "vineyard", kinds: ["broadleaf", "bush", "crop", "pine", "poplar", "rock", "vine"] },
  { theme: "farmland", kinds: ["broadleaf", "bush", "crop", "pine", "poplar", "rock"] },
  { theme: "coast", kinds: ["broadleaf", "bush", "dune", "pine", "poplar", "rock"] },
] as const)("what grows in $theme keeps off the road", ({ theme, kinds }) => {
  const extra = new Float32Array(5000).fill(80);
  const layout = planted(
    theme,
    {},
    { coast: theme === "coast" ? { side: -1, level: 94, depth: 9, extra } : undefined },
  );
  const plants = plantsOf(layout);
  const clear: Partial<Record<ScatterKind, number>> = { rock: 10.6, vine: 10.4, crop: 8.1, dune: 7.6 };
  // Places are stored with 32 bits, so distances are a little off.
  expect(plants.filter(({ kind, d }) => d < (clear[kind] ?? 8.6) - 0.001)).toEqual([]);
  expect([...new Set(plants.map(({ kind }) => kind))].sort()).toEqual(kinds);
});

it("a tile is the same whenever it is made, and no plant stands in two of them", () => {
  const [first, second] = [planted("farmland"), planted("farmland")];
  const forwards = tiles.map(([ix, iz]) => first.tile(ix, iz));
  const backwards = [...tiles]
    .reverse()
    .map(([ix, iz]) => second.tile(ix, iz))
    .reverse();
  expect(backwards).toEqual(forwards);
  const inside = ({ ix, iz, layers }: ScatterTile) =>
    ["vine", "crop"]
      .flatMap((kind) => Array.from(layers[kind as ScatterKind]))
      .every((value, n) =>
        n % 6 === 0
          ? value >= 128 * ix && value <= 128 * ix + 128
          : n % 6 !== 2 || (value >= 128 * iz && value <= 128 * iz + 128),
      );
  expect(forwards.every(inside)).toBe(true);
  const trees = plantsOf(first)
    .filter(({ kind }) => kind !== "crop")
    .map(({ x, z }) => `${x} ${z}`);
  expect(new Set(trees).size).toBe(trees.length);
});

it("each plot carries its own crop, and without woods nothing else", () => {
  const layout = planted("farmland", { zones: [{ from: 0, to: 1, scatter: { forestCover: 0 } }] });
  const fields = layout.inp.theme.fields!;
  const grownAt = plantsOf(layout).map(({ kind, x, z, pick }) => {
    const { crop, edge } = cropPlotAt(fields, layout.seed, x, z);
    return { kind, pick, edge, crop: fields.crops[crop].kind };
  });
  const crops = grownAt.filter(({ kind }) => kind === "crop");
  expect(new Set(crops.map(({ pick, crop }) => `${crop} ${pick < 0.5}`))).toEqual(
    new Set(["wheat true", "corn false"]),
  );
  expect(Math.min(...crops.map(({ edge }) => edge))).toBeGreaterThan(fields.margin);
  expect(
    grownAt.filter(({ kind, crop, edge }) => kind !== "crop" && crop !== "pasture" && edge > fields.margin + 0.01),
  ).toEqual([]);
});

it("fields end before the trees along a road", () => {
  const layout = planted("farmland", {
    seed: 5,
    zones: [{ from: 0, to: 1, scatter: { forestCover: 0, openDensity: 0, hedgerow: 0 } }],
  });
  const trees = plantsOf(layout).filter(({ kind, d }) => kind === "broadleaf" && Math.abs(d - rowBesideM) < 0.5);
  expect(trees.length).toBeGreaterThan(20);
  const sownM = (away: number) => trees.map(({ x, z }) => layout.sownFromRoadM(x, z, away));
  // Crops begin some 10 m from a road.
  expect(Math.max(...sownM(rowBesideM + 4))).toBeLessThan(9.5);
  expect(sownM(60)).toEqual(trees.map(() => 60));
});

it("houses, keep-outs and water stay free; reeds mark the shore", () => {
  const lake = { x: 1420, z: 0, r: 120, depth: 5, level: 99 };
  const layout = planted("hills", { villages: [{ at: 0.03, side: -1, houses: 12, church: false }] }, { lakes: [lake] });
  const before = plantsOf(layout);
  const [tree] = before.filter(({ kind }) => kind === "broadleaf");
  layout.setFootprints([
    { x: tree.x, z: tree.z, r: 30 },
    { x: 0, z: 0, r: 0 },
  ]);
  expect(layout.cachedTiles).toBe(0);
  const plants = plantsOf(layout);
  const near = (list: Plant[]) => list.filter(({ x, z }) => Math.hypot(x - tree.x, z - tree.z) < 30).length;
  expect([near(before) > 0, near(plants)]).toEqual([true, 0]);
  for (const { x, z } of layout.houses(0))
    expect(plants.some((plant) => Math.hypot(plant.x - x, plant.z - z) < 5)).toBe(false);
  const wet = plants.filter(({ x, y, z }) => y < (layout.inp.field.waterAt(x, z) ?? -Infinity));
  expect(wet.length).toBeGreaterThan(5);
  expect(new Set(wet.map(({ kind }) => kind))).toEqual(new Set(["reed"]));
});

it("what people planted grows in its place, once, and nothing beside it", () => {
  const layout = planted("hills");
  // One of these places lies on the border of two tiles.
  const places = [
    [1400, 40],
    [1408, 60],
    [1420, 90],
  ] as const;
  layout.setFootprints(places.map(([x, z]) => ({ x, z, r: 8, plant: { kind: "poplar", scale: 0.5 } })));
  const around = plantsOf(layout).filter((plant) => places.some(([x, z]) => Math.hypot(plant.x - x, plant.z - z) < 8));
  expect(around.map(({ kind, x, z }) => [kind, x, z])).toEqual(
    expect.arrayContaining(places.map((place) => ["poplar", ...place])),
  );
  expect(around).toHaveLength(places.length);
});

it.each(["lake", "hills"] as const)("trees in the open land of %s stand in groups", (theme) => {
  const plants = plantsOf(planted(theme, { zones: [{ from: 0, to: 1, scatter: { forestCover: 0 } }] }));
  const trees = plants.filter(({ kind }) => kind === "broadleaf" || kind === "pine" || kind === "poplar");
  const near = (tree: Plant, reachM: number) =>
    trees.filter((other) => Math.hypot(other.x - tree.x, other.z - tree.z) < reachM).length - 1;
  expect(trees.length).toBeGreaterThan(200);
  // Scattered evenly, one in eight would have two so near.
  expect(trees.filter((tree) => near(tree, 14) > 1).length / trees.length).toBeGreaterThan(0.6);
});

it("hedges run along the edges of fields, with gaps", () => {
  const layout = planted("farmland", { zones: [{ from: 0, to: 1, scatter: { forestCover: 0, openDensity: 0 } }] });
  const fields = layout.inp.theme.fields!;
  const inHedge = plantsOf(layout).filter(
    ({ kind, x, z, d }) => kind === "bush" && d > 20 && cropPlotAt(fields, layout.seed, x, z).edge < 0.3,
  );
  const alike = inHedge.filter(
    ({ x, z }) => inHedge.filter((other) => Math.hypot(other.x - x, other.z - z) < 8).length > 2,
  );
  expect(inHedge.length).toBeGreaterThan(500);
  expect(alike.length / inHedge.length).toBeGreaterThan(0.7);
});

it("above the tree line the mountains are bare", () => {
  const layout = planted("alpine");
  const high = Array.from({ length: 60 }, (_, n) => layout.tile(16 + (n % 10), Math.floor(n / 10))).flatMap(
    ({ layers }) => {
      const heights = (kind: ScatterKind) => Array.from(layers[kind]).filter((_, n) => n % 6 === 1);
      return [...heights("pine"), ...heights("bush")];
    },
  );
  const limit = layout.inp.route.minAlt + layout.inp.theme.scatter.treeLine + 60;
  expect(high.length).toBeGreaterThan(100);
  expect(Math.max(...high)).toBeLessThan(limit);
});
