import { expect, it } from "vitest";
import type { ThemeId } from "../../records";
import { turnLeaves } from "./seasons";
import { modelCaps, standIns, topByWeight, vegetationModelNames, vegetationModels } from "./vegetationModels";

const names = (theme: ThemeId, kind: "broadleaf" | "poplar" | "pine" | "bush") =>
  vegetationModels(theme)
    .get(kind)!
    .map(({ name }) => name);

it("leaves out what doesn't grow in the theme's climate", () => {
  expect(names("hills", "broadleaf")).not.toContain("tree_d");
  expect(vegetationModelNames("hills")).not.toContain("tl_eiche");
  for (const theme of ["hills", "vineyard", "winter"] as const)
    expect(vegetationModelNames(theme).filter((name) => /hecke|hedge/i.test(name))).toEqual([]);
});

it("prefers what the scenery catalog has, in the order of the list", () => {
  const entries = Array.from({ length: 9 }, (_, i) => ({ name: `${i}`, h: 5, kit: i === 4 || i === 8 }));
  expect(topByWeight(entries, 8).map(({ name }) => name)).toEqual(["0", "1", "2", "3", "4", "5", "6", "8"]);
  expect(topByWeight(entries)).toBe(entries);
});

it("gives each place a model like its own where few are drawn", () => {
  const all = vegetationModels("hills").get("broadleaf")!;
  const kept = topByWeight(all, modelCaps.low.broadleaf);
  const inPlaceOf = Object.fromEntries(standIns(all, kept).map((list, i) => [all[i].name, kept[list].name]));
  expect(inPlaceOf).toMatchObject({ tl_linde: "tl_linde", tl_buche: "tl_buche", tl_apfel: "tl_ahorn" });
});

it.each([
  { theme: "hills", strange: /herbst|autumn|bluete/ },
  { theme: "alpine", strange: /herbst|autumn/ },
  { theme: "farmland", strange: /herbst|bluete/ },
  { theme: "vineyard", strange: /bluete|fichte|tanne|tree_pine/ },
  { theme: "coast", strange: /birke|fichte|tanne|tree_pine/ },
] as const)("$theme has trees of one season and one climate", ({ theme, strange }) => {
  const trees = (["broadleaf", "pine", "poplar"] as const).flatMap(
    (kind) =>
      vegetationModels(theme)
        .get(kind)
        ?.map(({ name }) => name) ?? [],
  );
  expect(trees.length).toBeGreaterThan(4);
  expect(trees.filter((name) => strange.test(name))).toEqual([]);
});

it("lets whole groups turn together, and leaves others green", () => {
  const rows = Array.from({ length: 4000 }, (_, i) => [40 * (i % 80), 0, 40 * Math.floor(i / 80), 0, 1, 0.5]);
  const picks = turnLeaves(Float32Array.from(rows.flat()), 3).filter((_, i) => i % 6 === 5);
  const share = (isSo: (pick: number) => boolean) => picks.filter(isSo).length / picks.length;
  expect(share((pick) => pick < 0.5)).toBeGreaterThan(0.3);
  expect(share((pick) => pick > 0.8)).toBeGreaterThan(0.1);
  const steps = picks.slice(1).map((pick, i) => Math.abs(pick - picks[i]));
  expect(steps.reduce((sum, step) => sum + step) / steps.length).toBeLessThan(0.2);
});

it("grows no summer's bushes in the snow", () => {
  expect(names("winter", "bush")).toEqual(["bush_snow", "tn_latsche_schnee", "pl_bush_snow"]);
});
