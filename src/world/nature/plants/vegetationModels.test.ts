import { expect, it } from "vitest";
import { fewerModels, modelCaps, standIns, topByWeight, vegetationModelNames, vegetationModels } from "./vegetationModels";

const names = (theme: "hills" | "vineyard" | "winter", kind: "broadleaf" | "poplar" | "pine" | "bush") => vegetationModels(theme).get(kind)!.map(({ name }) => name);

it("leaves out what doesn't grow in the theme's climate", () => {
  expect(names("hills", "broadleaf")).not.toContain("tree_d");
  expect(vegetationModelNames("hills")).not.toContain("tl_eiche");
  expect(names("hills", "broadleaf").length).toBe(8);
  for (const theme of ["hills", "vineyard", "winter"] as const) expect(vegetationModelNames(theme).filter((name) => /hecke|hedge/i.test(name))).toEqual([]);
});

it("prefers what the scenery catalog has, in the order of the list", () => {
  const entries = Array.from({ length: 9 }, (_, i) => ({ name: `${i}`, h: 5, kit: i === 4 || i === 8 }));
  expect(topByWeight(entries, 8).map(({ name }) => name)).toEqual(["0", "1", "2", "3", "4", "5", "6", "8"]);
  expect(topByWeight(entries)).toBe(entries);
});

it("keeps the season where few models are drawn, and gives each place one like its own", () => {
  const all = vegetationModels("hills").get("broadleaf")!;
  const kept = fewerModels(all, modelCaps.low.broadleaf);
  expect(kept.length).toBe(3);
  const inPlaceOf = Object.fromEntries(standIns(all, kept).map((list, i) => [all[i].name, kept[list].name]));
  expect(inPlaceOf).toMatchObject({ tree_autumn: "tree_autumn", tl_buche: "tl_buche", tl_ahorn: "tl_linde" });
  expect(Object.values(inPlaceOf).filter((name) => name === "tree_autumn").length).toBe(1);
});

it("grows no summer's bushes in the snow", () => {
  expect(names("winter", "bush")).toEqual(["bush_snow", "tn_latsche_schnee", "pl_bush_snow"]);
});
