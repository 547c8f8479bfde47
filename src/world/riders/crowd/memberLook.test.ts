import { expect, it } from "vitest";
import { clipForSpeed } from "./clips";
import { clothesCut, cuts } from "./clothesCut";
import { dressed, nearestHair, pickPedestrianStyle, tintFor } from "./memberLook";
import { pedestrianStyles, tintSlotOf, tintSlots } from "./styles";

it.each([
  [0.1, "Walk", "Idle"],
  [0.1, "Clap", "Clap"],
  [0.1, undefined, "Idle"],
  [0.2, "Clap", "Walk"],
  [-0.2, "Sit", "Walk"],
  [2.59, undefined, "Walk"],
  [2.6, undefined, "Run"],
] as const)("at %d m/s, wanting %s: %s", (speed, wanted, clip) => {
  expect(clipForSpeed(speed, wanted)).toBe(clip);
});

const styleOf = (member: Partial<Parameters<typeof pickPedestrianStyle>[0]>) =>
  pickPedestrianStyle({ phase: 0.4, ...member }).id;
const phases = Array.from({ length: 200 }, (_, i) => i * 0.0137);

it("takes figures by number or name, and otherwise by chance", () => {
  expect([10, -1, 18, "man_suit"].map((style) => styleOf({ style }))).toEqual([
    "woman_casual",
    "man_jacket",
    "woman_jacket",
    "man_suit",
  ]);
  expect(styleOf({ style: "nobody" })).toBe(styleOf({}));
  expect(new Set(phases.map((phase) => styleOf({ phase }))).size).toBe(9);
});

it("chooses figures that fit the place, the weather and the skin", () => {
  const inSummer = new Set(["woman_casual", "man_sleeves", "woman_senior", "man_shirt"]);
  const choice = (member: Parameters<typeof styleOf>[0]) =>
    new Set(phases.map((phase) => styleOf({ phase, ...member })));
  expect(choice({ scene: "summer" })).toEqual(inSummer);
  // No figure of a summer scene has a coat, so the wish is left out.
  expect(choice({ scene: "summer", coat: true })).toEqual(inSummer);
  expect(choice({ scene: "cold", coat: false })).toEqual(choice({ scene: "cold" }));
  expect(choice({ skin: 0x4a2c1d })).toEqual(new Set(["woman_casual", "man_shirt"]));
  expect(choice({ skin: 0x050505 }).size).toBe(9);
});

it("gives people hair that people have, and clothes of their scene", () => {
  expect([0x00ff00, 0xffffff, 0x4b3527].map(nearestHair)).toEqual([0x8f8c88, 0xd9d6d0, 0x4a3426]);
  const member = { x: 0, z: 0, dirRad: 0, speed: 0, phase: 0.25, top: 1, bottom: 2, hair: 0x1c1a19 };
  expect(dressed({ ...member, scene: "city" })).toMatchObject({ top: 1, bottom: 2 });
  // Colours follow from the phase: floor(1.25 × 104729) = 130911 leaves 7 when divided by 8, the number of tops;
  // floor(2.25 × 104729) = 235640 leaves 2 when divided by 6, the number of bottoms.
  expect(dressed({ ...member, scene: "summer" })).toMatchObject({ top: 0xeb9a5a, bottom: 0xe8e4da });
});

it("leaves a figure what belongs to it, and shirts below coats", () => {
  const member = { x: 0, z: 0, dirRad: 0, speed: 0, phase: 0, top: 1, bottom: 2, skin: 3, hair: 4 };
  const tints = (id: string, more = {}) =>
    tintFor(
      pedestrianStyles.find((style) => style.id === id)!,
      { ...member, ...more },
    );
  const { top, coat, bottom, skin, hair } = tintSlots;
  expect(tints("woman_casual")).toEqual({ [top]: 1, [coat]: undefined, [bottom]: 2, [skin]: 3, [hair]: 4 });
  expect(tints("man_suit")).toEqual({ [top]: undefined, [skin]: 3, [hair]: 4 });
  expect(tints("man_jacket")).toMatchObject({ [top]: undefined, [coat]: 1 });
  expect(tints("man_senior", { coatColor: 9 })).toEqual({ [top]: 1, [coat]: 9, [bottom]: 2, [skin]: 3 });
});

it("cuts clothes for the weather, and no suit", () => {
  const worn = (id: string, scene?: "summer" | "cold") => {
    const style = pedestrianStyles.find((one) => one.id === id)!;
    return phases.map((phase) => clothesCut(style, { scene, phase }));
  };
  const share = (all: readonly number[], cut: number) => all.filter((one) => (one & cut) !== 0).length / all.length;
  const bare = cuts.shortSleeves + cuts.shorts;
  expect(share(worn("man_shirt", "summer"), cuts.shortSleeves)).toBeGreaterThan(0.7);
  expect(new Set(worn("man_shirt", "summer")).size).toBeGreaterThan(6);
  // People without a scene are dressed for the cold: they may run through snow.
  for (const scene of ["cold", undefined] as const) expect(share(worn("woman_casual", scene), bare)).toBe(0);
  // Woolly hats are for the snow, but not on top of another hat.
  expect([
    share(worn("man_jacket", "cold"), cuts.hat) > 0.6,
    share(worn("man_jacket", "summer"), cuts.hat),
    share(worn("man_senior", "cold"), cuts.hat),
  ]).toEqual([true, 0, 0]);
  expect(new Set(worn("man_suit", "summer"))).toEqual(new Set([0]));
});

it.each([
  ["Skin", "skin"],
  ["hair_tie", "hair"],
  ["suit top", "coat"],
  ["Sweater", "top"],
  ["jeans", "bottom"],
  ["shoes", "none"],
] as const)("%s is tinted as %s", (name, slot) => {
  expect(tintSlotOf(name)).toBe(tintSlots[slot]);
});
