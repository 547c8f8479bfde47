import { expect, it } from "vitest";
import type { Place } from "../records";
import { themeIds, themePresets } from "../routes/themes";
import { CropLattice, cropPlotAt } from "./cropLattice";
import { landformFor } from "./landform";
import { alpineBasin } from "./reliefs/alpine";
import { ridgeProfile } from "./reliefs/vineyard";

const places: Place[] = Array.from({ length: 400 }, (_, n) => [((n * 617) % 9001) - 4500, ((n * 1013) % 8009) - 4000]);

it.each([
  { theme: "lake", highest: [60, 200] },
  { theme: "hills", highest: [120, 320] },
  { theme: "alpine", highest: [500, 1200] },
  { theme: "coast", highest: [50, 160] },
  { theme: "vineyard", highest: [90, 260] },
  { theme: "canyon", highest: [250, 600] },
  { theme: "winter", highest: [400, 1000] },
  { theme: "farmland", highest: [40, 110] },
] as const)("the relief of $theme leaves the road alone and rises with the distance", ({ theme, highest }) => {
  const { relief } = landformFor(themePresets[theme].shape, 77)!;
  const heightsAt = (d: number) => places.map(([x, z]) => relief(x, z, d));
  expect(heightsAt(14).every((h) => h === 0)).toBe(true);
  expect(Math.max(...heightsAt(25).map(Math.abs))).toBeLessThan(12);
  const top = Math.max(...heightsAt(1100));
  expect(top).toBeGreaterThan(highest[0]);
  expect(top).toBeLessThan(highest[1]);
});

it("only a theme's own record gets its landform", () => {
  expect(themeIds.map((id) => landformFor(themePresets[id].shape, 1)?.id)).toEqual(themeIds);
  expect(landformFor({ ...themePresets.alpine.shape }, 1)).toBeUndefined();
});

it("plots of farmland meet at their edges, and differ inside", () => {
  const { relief } = landformFor(themePresets.farmland.shape, 1234)!;
  const lattice = new CropLattice(themePresets.farmland.fields!, 1234);
  const steps = places.map(([x, z]) => {
    const { edge, ex, ez } = lattice.at(x, z);
    const across = (beyondM: number) => relief(x + ex * (1 + beyondM / edge), z + ez * (1 + beyondM / edge), 200);
    return { atEdge: Math.abs(across(0.01) - across(-0.01)), inside: Math.abs(across(6) - across(-6)) };
  });
  expect(Math.max(...steps.map(({ atEdge }) => atEdge))).toBeLessThan(0.03);
  expect(Math.max(...steps.map(({ inside }) => inside))).toBeGreaterThan(1);
});

it("vines stand on terraces with steps of 3.5 m", () => {
  const fields = themePresets.vineyard.fields!;
  const { relief } = landformFor(themePresets.vineyard.shape, 5505)!;
  const lattice = new CropLattice(fields, 5505);
  // On terraces, more ground lies right on a step than halfway to the next.
  const parts = (isVine: boolean) => {
    const heights = Array.from({ length: 40_000 }, (_, n): Place => [(n % 200) * 13.1, Math.floor(n / 200) * 11.7])
      .filter(([x, z]) => {
        const { pick, edge } = lattice.at(x, z);
        return edge > 14 && pick < lattice.vineCut === isVine;
      })
      .map(([x, z]) => relief(x, z, 300) / 3.5);
    return heights.filter((h) => h - Math.floor(h) < 0.5).length / heights.length;
  };
  expect(lattice.vineCut).toBeCloseTo(0.72, 9);
  expect(parts(false)).toBeCloseTo(0.5, 1);
  expect(parts(true)).toBeGreaterThan(0.53);
});

it("a plot's place, crop and nearest edge fit together", () => {
  const fields = themePresets.farmland.fields!;
  const found = places.map(([x, z]) => ({ x, z, plot: cropPlotAt(fields, -3, x, z) }));
  for (const { x, z, plot } of found) {
    expect(Math.hypot(plot.toEdgeX, plot.toEdgeZ)).toBeCloseTo(plot.edge, 9);
    expect(cropPlotAt(fields, -3, x + plot.toEdgeX, z + plot.toEdgeZ).edge).toBeCloseTo(0, 6);
    expect(cropPlotAt(fields, 94, x, z)).toEqual(plot);
  }
  expect(new Set(found.map(({ plot }) => plot.crop)).size).toBe(fields.crops.length);
  expect(new Set(found.map(({ plot }) => plot.alongV)).size).toBe(2);
  expect(
    new CropLattice(
      { ...fields, crops: [...fields.crops, { kind: "vines", weight: 1, soil: 0, row: 0, spacing: 2 }] },
      1,
    ).vineCut,
  ).toBe(0);
});

it("ridges and basins begin and end at ground level", () => {
  expect([-1, 0, 2].map((whole) => ridgeProfile(whole, 0.74))).toEqual([0, 0, 0]);
  expect(ridgeProfile(-1e-6, 0.74)).toBeCloseTo(0, 6);
  expect(ridgeProfile(5.74, 0.74)).toBeCloseTo(1, 9);
  const depths = Array.from({ length: 90_000 }, (_, n) => alpineBasin((n % 300) * 30, Math.floor(n / 300) * 30, 5));
  expect(depths.filter((depth) => depth === 0).length / depths.length).toBeGreaterThan(0.8);
  expect(Math.max(...depths)).toBeGreaterThan(100);
  expect(Math.max(...depths)).toBeLessThanOrEqual(180);
});
