import { expect, it } from "vitest";
import { topByWeight, vegetationModelNames, vegetationModels } from "./vegetationModels";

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
