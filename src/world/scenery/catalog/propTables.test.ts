import { expect, it } from "vitest";
import { themeIds } from "../../routes/themes";
import { animalClips, animalHabitat, herdSize, isLandAnimal } from "./animalTraits";
import { animals } from "./animals";
import { catalogHerdSpecs } from "./herds";
import { modelBoxes } from "./modelBoxes";
import { baseModelName, modelSpec, variantSpec } from "./modelSpec";
import { placementGroups } from "./placementGroups";
import { propModels } from "./propModels";
import { wantedCount } from "./sceneryDensities";
import { lookupCatalogEntry } from "./sceneryCatalog";
import { themeCatalogProps } from "./themeCatalogProps";
import { themeDecorKits, themeHerds } from "./themeDecorKits";

it("knows the size of everything that is placed, and of nothing else", () => {
  const specs = Object.values(propModels);
  expect(new Set(specs.map(({ name }) => name)).size).toBe(46);
  const unplaced = ["pr_arch_finish", "pr_guardrail", "pr_lighthouse", "nb_silo_rot"];
  const grouped = themeIds.flatMap((theme) =>
    [...placementGroups(theme)].flatMap(([group, entries]) =>
      group === "fieldTile" ? [] : entries.map(({ name }) => name),
    ),
  );
  expect(Object.keys(modelBoxes).toSorted()).toEqual(
    [...new Set([...grouped, ...unplaced, ...specs.map(({ name }) => name)])].toSorted(),
  );
  for (const [name, [, , height]] of Object.entries(modelBoxes))
    expect([name, height === undefined]).toEqual([name, modelSpec(name)!.h !== undefined]);
});

it("has houses that fit their plots", () => {
  const longest = (name: string) => Math.max(modelBoxes[name][0], modelBoxes[name][1]);
  const homes = themeIds.flatMap((theme) => themeDecorKits[theme].houses);
  for (const { name } of homes) expect([name, longest(name) <= 9.8]).toEqual([name, true]);
  for (const theme of themeIds)
    for (const { name } of themeCatalogProps(theme).houses) expect([name, longest(name) <= 17.9]).toEqual([name, true]);
});

it("knows how animals live, also those that are not in its table", () => {
  expect([...animalClips.keys()]).toEqual(animals.map(({ name }) => name));
  expect(["an_duck", "goose_a", "cow", "an_marmot"].map(animalHabitat)).toEqual(["Wasser", "Wasser", "Weide", "Fels"]);
  expect(["an_pig", "an_ibex", "an_gull"].map(isLandAnimal)).toEqual([false, true, false]);
  expect([herdSize("an_sheep", [2, 5]), herdSize("cow", [2, 5])]).toEqual([
    [5, 12],
    [2, 5],
  ]);
});

it("keeps herds out of climates that they can't stand, and shares pastures and woods by weight", () => {
  expect(themeHerds("canyon").map(({ def }) => def.name)).toEqual(["horse"]);
  const winter = catalogHerdSpecs(themeCatalogProps("winter").animals.filter(({ name }) => isLandAnimal(name)));
  const reindeer = winter.find(({ def }) => def.name === "an_reindeer");
  expect(reindeer).toMatchObject({ min: 3, max: 8, spread: 26, off: [24, 90], free: true, wild: true });
  expect(reindeer!.perKm).toBeCloseTo(0.167, 3);
  const [cow, goat] = catalogHerdSpecs([lookupCatalogEntry("an_cow")!, { name: "hen", heightM: 0.4 }]);
  expect([cow.perKm, cow.spread, goat.spread, goat.free]).toEqual([(0.8 * 3) / 4, 22, 6, true]);
});

it("counts by the length of the road, with chance for the last one", () => {
  expect([0, 0.56, 0.57].map((chance) => wantedCount(1.6, 0.6, chance, true))).toEqual([0, 0, 1]);
  expect(wantedCount(1.6, 1, 0.4)).toBe(2);
});

it("finds sizes by name, also of somebody in other clothes", () => {
  expect(modelSpec("an_cow_low")).toEqual({ name: "an_cow_low", h: 1.5 });
  expect(modelSpec("pp_walker_f#2")).toBeUndefined();
  expect(variantSpec("pp_walker_f", 2, 1.69)).toBe(modelSpec("pp_walker_f#2"));
  expect(baseModelName("pp_walker_f#2")).toBe("pp_walker_f");
});
