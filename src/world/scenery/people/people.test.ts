import { Color } from "three";
import { expect, it } from "vitest";
import type { ModelPart } from "../../files/models/worldModel";
import { people } from "../catalog/people";
import {
  coloursApart,
  nameSeededRandom,
  personColorApplier,
  type PersonColorMap,
  personColors,
  personLook,
} from "./personColors";
import { bottoms, dogPairs, flagPairs, greyHairs } from "./personPalettes";
import { personRoles, pickWeightedRole, roleModelNames } from "./personRoles";

it("every people model of the catalog has a role", () => {
  expect(Object.keys(personRoles)).toEqual(people.map(({ name }) => name));
});

it("roles offer their models in the catalog's order, and cafés close in winter", () => {
  expect(roleModelNames("spectator", "winter")).toEqual([
    "pp_fan_clap_f",
    "pp_fan_clap_m",
    "pp_fan_wave_f",
    "pp_fan_wave_m",
    "pp_fan_cheer_m",
    "pp_fan_stand_f",
  ]);
  expect(roleModelNames("cafe", "winter")).toEqual([]);
  expect(roleModelNames("cafe")).toHaveLength(3);
});

it.each([
  [0.6, "spectator"],
  [0.9, "flag"],
  [0, "spectator"],
  [1.0001, "flag"],
] as const)("a draw of %d is a %s", (draw, role) => {
  expect(
    pickWeightedRole(
      () => draw,
      [
        ["spectator", 6],
        ["flag", 3],
      ],
    ),
  ).toBe(role);
});

it("names and numbers seed streams of their own", () => {
  const [first, again, other, next] = [
    ["pp_a", 1],
    ["pp_a", 1],
    ["pp_b", 1],
    ["pp_a", 2],
  ].map(([name, seed]) => nameSeededRandom(name as string, seed as number)());
  expect(again).toBe(first);
  expect(new Set([first, other, next]).size).toBe(3);
});

it("recolours people alone, and leaves marshals their vest", () => {
  expect([
    personColors("pp_fan_clap_f", 0),
    personColors("pp_fan_clap_f", -2),
    personColors("pp_cafe_table", 1),
  ]).toEqual([{}, {}, {}]);
  const all = [
    "skin",
    "hair",
    "top",
    "bottom",
    "shoes",
    "hat",
    "bag",
    "scarf",
    "legwear",
    "flag",
    "flag_b",
    "dog",
    "dog_b",
  ].sort();
  expect(Object.keys(personColors("pp_walker_f", 1)).sort()).toEqual(all);
  expect(Object.keys(personColors("somebody_new", 1)).sort()).toEqual(all);
  expect(Object.keys(personColors("pp_marshal_flag", 1)).sort()).toEqual(
    all.filter((part) => part !== "top" && part !== "hat"),
  );
  for (let variant = 1; variant < 20; variant++) {
    const { hair, flag, flag_b, dog, dog_b } = personColors("pp_walker_senior", variant);
    expect(greyHairs).toContain(hair);
    expect(flagPairs).toContainEqual([flag, flag_b]);
    expect(dogPairs).toContainEqual([dog, dog_b]);
  }
});

it("tints parts by their exact names", () => {
  const tinted = (name: string, colours: PersonColorMap = { skin: 0xf1d0b5 }) => {
    const color = new Color(0x123456);
    personColorApplier(colours)(color, { name } as ModelPart);
    return color.getHex();
  };
  expect(["skin", "Skin", "vest", "toString"].map((name) => tinted(name))).toEqual([
    0xf1d0b5, 0x123456, 0x123456, 0x123456,
  ]);
  // Sleeves are part of the top, unless an arm is bare.
  expect([tinted("sleeves", { top: 0x222222 }), tinted("sleeves", { top: 0x222222, sleeves: 0xf1d0b5 })]).toEqual([
    0x222222, 0xf1d0b5,
  ]);
});

it("dresses whoever has the same number alike", () => {
  expect(personLook(3)).toMatchObject({ top: 0x7fb0d8, bottom: 0x8a7a5a });
});

it("dresses people in trousers of eight colours that don't look like bare legs, and not mostly in four of them", () => {
  const looks = Array.from({ length: 3000 }, (_, seed) => personLook(seed));
  const worn = bottoms
    .map((colour) => looks.filter(({ bottom }) => bottom === colour).length / looks.length)
    .sort((a, b) => b - a);
  expect([
    worn.filter((share) => share > 0.05).length,
    worn.slice(0, 4).reduce((sum, share) => sum + share) < 0.65,
  ]).toEqual([8, true]);
  expect(Math.min(...looks.map(({ bottom, skin }) => coloursApart(bottom, skin)))).toBeGreaterThan(70);
});
