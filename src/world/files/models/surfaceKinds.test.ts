import { expect, it } from "vitest";
import { surfaceKindOf, surfaceKinds } from "./surfaceKinds";

it.each([
  { name: "Dach_Ziegel", kind: "ziegel" },
  { name: "dach_grau", kind: "schiefer" },
  { name: "holz_schindel", kind: "schiefer" },
  { name: "holz_tot", kind: "rinde" },
  { name: "fensterrahmen_holz", kind: "none" },
  { name: "mossy", kind: "fels" },
  { name: "moss_stein", kind: "fels" },
  { name: "stone_wall", kind: "fels" },
  { name: "wall_stone", kind: "none" },
  { name: "mauer_alt", kind: "stein" },
] as const)("$name looks like $kind", ({ name, kind }) => {
  expect(surfaceKindOf(name)).toBe(surfaceKinds[kind]);
});
