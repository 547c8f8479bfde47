import { expect, it } from "vitest";
import type { VillageHouse } from "../../records";
import { houseDresses } from "./houseDress";
import { planHouse } from "./housePlan";

const house: VillageHouse = {
  x: 900,
  y: 50,
  z: -700,
  rot: 0,
  w: 8,
  d: 10,
  h: 5.4,
  wall: 0xf6f4ee,
  roof: 0x8c3b2b,
  kind: "house",
  origin: "landscape",
  pick: 0,
};
const { coast, farmland, lake, winter, canyon } = houseDresses;

it.each([
  { name: "has all that its region builds", dress: farmland, has: ["chimney", "porch", "wing"] },
  {
    name: "has windows in its roof where no wing reaches up to it",
    dress: { ...farmland, wings: 0, hips: 0 },
    has: ["chimney", "porch", "dormers"],
  },
  {
    name: "has none in a roof that leans back at its gables",
    dress: { ...farmland, wings: 0 },
    has: ["chimney", "porch"],
  },
  { name: "has no porch below a balcony, and no wing in the snow", dress: { ...winter, wings: 1 }, has: ["chimney"] },
  { name: "is of clay, below a flat roof", dress: canyon, has: ["chimney", "porch", "adobe"] },
  { name: "stays plain as a barn", own: { kind: "barn" }, dress: lake, has: [] },
  { name: "stays plain as a church", own: { kind: "church" }, dress: lake, has: [] },
] as const)("$name", ({ dress, has, ...row }) => {
  const { hasChimney, hasPorch, hasDormers, isAdobe, wing } = planHouse(
    { ...house, ...("own" in row && row.own) },
    dress,
    () => 0,
    () => 0,
  );
  expect(
    Object.entries({ chimney: hasChimney, porch: hasPorch, dormers: hasDormers, wing, adobe: isAdobe })
      .filter(([, is]) => is)
      .map(([part]) => part),
  ).toEqual(has);
});

it("leads through a door to its balcony, and has no roof of its own below that", () => {
  const { openings, hasBalcony } = planHouse(
    house,
    winter,
    () => 0,
    () => 0,
  );
  expect([hasBalcony, openings.filter(({ isOnBalcony }) => isOnBalcony).length]).toEqual([true, 1]);
});

it.each([
  { name: "edges what opens a large wall of plaster", own: {}, chance: 0.99, isEdged: true },
  { name: "leaves low houses as they are", own: { h: 3 }, chance: 0.99, isEdged: false },
  { name: "leaves walls of bricks as they are", own: {}, chance: 0, isEdged: false },
])("$name", ({ own, chance, isEdged }) => {
  const {
    look: { surround },
    stone,
  } = planHouse(
    { ...house, ...own },
    farmland,
    () => chance,
    () => 0,
  );
  expect([stone !== undefined, surround !== farmland.surround]).toEqual([isEdged, isEdged]);
});

it("is no home as a school", () => {
  const { look, hasPorch, hasBalcony, wing } = planHouse(
    house,
    { ...winter, ...farmland },
    () => 0,
    () => 0,
    [],
    true,
  );
  expect([look.flowers, look.shutter, hasPorch, hasBalcony, wing]).toEqual([
    undefined,
    undefined,
    false,
    false,
    undefined,
  ]);
});

it("gives a village's street roofs of its own, and the landscape's houses those that they came with", () => {
  const [alone, inStreet] = (["landscape", "street"] as const).map((origin) =>
    planHouse(
      { ...house, origin },
      coast,
      () => 0,
      () => 0,
    ),
  );
  expect([alone.roof.colour, inStreet.roof.colour]).toEqual([house.roof, coast.street!.tiles[0]]);
  expect(inStreet.roofM).toBeLessThan(alone.roofM);
});
