import { expect, it } from "vitest";
import { sceneryCatalog } from "./sceneryCatalog";

const whatToDo =
  "A slip in one of the many rows changes worlds that riders know. After adding a model, correct these numbers. `npx vitest run tools/assets` says what else it needs";

it("is complete", () => {
  const lowNames = sceneryCatalog.flatMap(({ lowName }) => lowName ?? []);
  const inTheme = (theme: "farmland" | "winter") =>
    sceneryCatalog.filter(({ themes }) => themes === "all" || themes.includes(theme)).length;
  expect(
    {
      rows: sceneryCatalog.length,
      names: new Set(sceneryCatalog.map(({ name }) => name)).size,
      withLow: lowNames.length,
      lowNames: new Set(lowNames).size,
      heightsM: Number(sceneryCatalog.reduce((sum, { heightM }) => sum + heightM, 0).toFixed(2)),
      farmland: inTheme("farmland"),
      winter: inTheme("winter"),
    },
    whatToDo,
  ).toEqual({ rows: 396, names: 396, withLow: 231, lowNames: 230, heightsM: 1662.93, farmland: 181, winter: 83 });
});

it("has its rows in their categories", () => {
  const counts: Record<string, number> = {};
  for (const { category } of sceneryCatalog) counts[category] = (counts[category] ?? 0) + 1;
  expect(counts, whatToDo).toEqual({
    prop: 149,
    rock: 42,
    animal: 31,
    tree: 29,
    bush: 22,
    fence: 13,
    flower: 12,
    grass: 12,
    boat: 12,
    conifer: 12,
    crop: 12,
    landmark: 11,
    house: 9,
    barn: 6,
    vehicle: 5,
    bench: 4,
    church: 4,
    windmill: 3,
    farmhouse: 3,
    hut: 3,
    lamp: 2,
  });
});
