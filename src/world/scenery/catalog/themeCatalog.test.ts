import { expect, it } from "vitest";
import { themeIds } from "../../routes/themes";
import { assetAllowedInTheme } from "./climate";
import { placementGroups, sceneryModelNames } from "./placementGroups";
import { sceneryCatalog } from "./sceneryCatalog";
import { catalogByCategory, catalogModelNames, isInTheme } from "./themeCatalog";

const whatToDo =
  "`npx vitest run tools/assets` says what a new model still lacks. Once it has all, correct these numbers";

it("keeps strangers out of each climate", () => {
  const rows = Object.fromEntries(
    themeIds.map((theme) => [theme, sceneryCatalog.filter((entry) => isInTheme(entry, theme)).length]),
  );
  expect(
    rows,
    `A new theme needs rows in the catalog: name it in those of all that belongs there, as docs/scenery.md says. ${whatToDo}`,
  ).toEqual({ farmland: 179, hills: 178, lake: 163, alpine: 135, coast: 127, vineyard: 114, canyon: 106, winter: 82 });
});

it.each([
  { name: "an_cow#2", theme: "canyon", fits: false },
  { name: "an_cow#2", theme: "farmland", fits: true },
  { name: "cowboy", theme: "canyon", fits: true },
  { name: "tree_palm", theme: "coast", fits: true },
  { name: "tree_palm", theme: "canyon", fits: false },
  { name: "tn_kiefer_knorrig", theme: "canyon", fits: true },
  { name: "tl_eiche", theme: "hills", fits: false },
] as const)("$name in $theme: $fits", ({ name, theme, fits }) => {
  expect(assetAllowedInTheme(name, theme)).toBe(fits);
});

it("sorts what a theme has by its purpose, each thing once", () => {
  const names = (theme: "alpine" | "vineyard" | "farmland" | "winter") =>
    Object.fromEntries(
      Array.from(placementGroups(theme), ([group, entries]) => [group, entries.map(({ name }) => name)]),
    );
  expect(names("vineyard").fieldTile).toContain("fa_vineyard_block");
  expect(names("farmland").garden).toContain("pl_hedge_wild");
  expect(names("winter").people).not.toContain("pp_cafe_table");
  expect(names("alpine").sued).toContain("nb_gipfelkreuz");
  expect(names("alpine").roadside).toContain("nb_baumstaemme");
  const all = themeIds.flatMap((theme) => {
    const placed = [...placementGroups(theme).values()].flat().map(({ name }) => name);
    expect(new Set(placed).size).toBe(placed.length);
    return placed;
  });
  for (const name of ["fa_vine_row", "nb_silo_rot", "pr_lighthouse", "pr_arch_finish", "na_findling"])
    expect(all).not.toContain(name);
  const sizes = (group: "sued" | "nord" | "people" | "animal") =>
    new Set(themeIds.flatMap((theme) => placementGroups(theme).get(group) ?? [])).size;
  expect([sizes("sued"), sizes("nord"), sizes("people"), sizes("animal")], whatToDo).toEqual([73, 42, 24, 31]);
});

it("names the files to load", () => {
  const [first, ...others] = catalogByCategory("winter", "grass", "conifer");
  expect(catalogModelNames("winter", ["conifer", "grass"]).slice(0, 2)).toEqual([
    first.name,
    first.lowName ?? others[0].name,
  ]);
  expect([sceneryModelNames("farmland").length, sceneryModelNames("winter").length], whatToDo).toEqual([114, 46]);
  expect(sceneryModelNames("farmland").filter((name) => /^(pp_|fa_field)/.test(name))).toEqual([]);
});
