import { expect, it } from "vitest";
import { whole } from "../../../core/steps";
import { buildWorldLayout } from "../../landscape/worldLayout";
import { routeEntryById } from "../../routes/catalog";
import { apartAlong } from "../../routes/loopDistance";
import { routePlace } from "../../routes/routePlace";
import { villageGardens } from "./gardens";
import { villageHomes } from "./homes";
import { houseExtent } from "./houseExtent";
import { alongPath } from "./lanes";

const world = buildWorldLayout(routeEntryById("buchenhoehen")!);
const villages = world.def.villages.map((_, village) => ({
  first: world.scenery.houses(village),
  ...villageHomes(world, village),
}));

it("keeps the landscape's houses, and gives each village a street with houses on both sides", () => {
  for (const { first, houses } of villages) {
    expect(houses.slice(0, first.length)).toEqual(first);
    const sides = houses.slice(first.length).map(({ x, z }) => Math.sign(routePlace(world, x, z)!.lat));
    expect([sides.filter((side) => side < 0).length > 1, sides.filter((side) => side > 0).length > 1]).toEqual([
      true,
      true,
    ]);
  }
});

it("lets no house stand in another one, on a road or on somebody's way home", () => {
  for (const { houses, lanes } of villages) {
    for (const [i, one] of houses.entries()) {
      const apartM = Math.min(...houses.slice(0, i).map((other) => Math.hypot(other.x - one.x, other.z - one.z)));
      expect(apartM).toBeGreaterThan(Math.max(one.w, one.d));
      expect(world.grid.dRoadAt(one.x, one.z)).toBeGreaterThan(one.d / 2 + 7);
    }
    for (const { house, path } of lanes) {
      const others = houses.filter((other) => other !== house);
      for (const [x, z] of alongPath(path, 1))
        expect(
          Math.min(...others.map((other) => Math.hypot(other.x - x, other.z - z) - Math.min(other.w, other.d) / 2)),
        ).toBeGreaterThan(1);
    }
  }
});

it("lines a street with houses that differ: gables and eaves, near and set back, behind walls, fences or a lawn", () => {
  const street = villages
    .flatMap(({ houses }) => houses.filter(({ origin }) => origin === "street"))
    .map((house) => {
      const { d, lat } = routePlace(world, house.x, house.z)!;
      const { alongM, deepM } = houseExtent(world, house, d);
      return { isAlong: Math.abs(alongM - house.d) < Math.abs(alongM - house.w), frontM: Math.abs(lat) - deepM / 2 };
    });
  const share = (is: (house: (typeof street)[number]) => boolean) => street.filter(is).length / street.length;
  expect(
    [share(({ isAlong }) => isAlong), share(({ frontM }) => frontM < 11.5), share(({ frontM }) => frontM > 12)].every(
      (part) => part > 0.15 && part < 0.8,
    ),
  ).toBe(true);
  // Some houses stand behind the others, at the end of a lane.
  expect(share(({ frontM }) => frontM > 25)).toBeGreaterThan(0);
  const borders = villages.flatMap(({ yards }) => yards.flatMap(({ fronts }) => fronts.map(({ border }) => border)));
  expect(new Set(borders).size).toBe(2);
  expect([0.4, 0.95].map((part) => borders.length > part * street.length)).toEqual([true, false]);
});

it("lets no yard reach across a way to somebody who lives outside of it", () => {
  const { route } = world;
  const crossed = villages.flatMap(({ yards, lanes }) =>
    yards.flatMap(({ a, b, side, houses }) =>
      lanes
        .filter((lane) => lane.side === side && !houses.includes(lane.house))
        .filter(({ atM }) => apartAlong(route, atM, route.wrap((a + b) / 2)) < (b - a) / 2),
    ),
  );
  expect(villages.flatMap(({ yards }) => yards).length).toBeGreaterThan(world.def.villages.length);
  expect(crossed.map(({ atM }) => Math.round(atM))).toEqual([]);
});

it("leaves the place before a church open", () => {
  const snowy = buildWorldLayout(routeEntryById("raureif")!);
  const before = snowy.def.villages
    .flatMap((_, village) => villageHomes(snowy, village))
    .flatMap(({ houses }) =>
      houses
        .filter(({ kind }) => kind === "church")
        .flatMap((church) => {
          const [at, ...others] = [church, ...houses.filter(({ origin }) => origin === "street")].map(({ x, z }) =>
            routePlace(snowy, x, z)!,
          );
          return others
            .filter(({ lat }) => lat * at.lat > 0 && Math.abs(lat) < Math.abs(at.lat))
            .map(({ d }) => Math.abs(d - at.d));
        }),
    );
  expect(before.length).toBeGreaterThan(0);
  expect(Math.min(...before)).toBeGreaterThan(16);
});

it("plants trees and bushes around most houses, in nobody's way", () => {
  const gardens = whole(villageGardens(world));
  const houses = villages.flatMap((village) => village.houses);
  const ways = villages.flatMap(({ lanes }) => lanes.flatMap(({ path }) => alongPath(path, 1)));
  const nearest = (kind: "tree" | "bush", awayM: (x: number, z: number) => number) =>
    Math.min(
      ...gardens
        .filter(({ plant }) => plant && (plant.kind === "bush") === (kind === "bush"))
        .map(({ x, z }) => awayM(x, z)),
    );
  const fromWall = (x: number, z: number) =>
    Math.min(...houses.map((house) => Math.hypot(house.x - x, house.z - z) - Math.min(house.w, house.d) / 2));
  const fromWay = (x: number, z: number) => Math.min(...ways.map(([wayX, wayZ]) => Math.hypot(wayX - x, wayZ - z)));
  expect(gardens.length).toBeGreaterThan(houses.length);
  expect(nearest("tree", (x, z) => world.grid.dRoadAt(x, z))).toBeGreaterThan(10);
  expect([
    nearest("tree", fromWall) > 2,
    nearest("bush", fromWall) > 0.3,
    nearest("tree", fromWay) > 2,
    nearest("bush", fromWay) > 1.5,
  ]).toEqual([true, true, true, true]);
  // Large crowns end before the next roof.
  const large = gardens.filter(({ plant }) => plant && plant.kind !== "bush" && plant.scale > 0.8);
  expect(large.length).toBeGreaterThan(0.4 * houses.length);
  expect(large.filter(({ x, z, plant }) => fromWall(x, z) < 5.9 * plant!.scale)).toEqual([]);
  // Nothing grows where people dry their washing.
  const yards = gardens.filter(({ plant }) => !plant);
  expect(yards.length).toBeGreaterThan(0.3 * houses.length);
  expect(
    gardens.some((one) => one.plant && yards.some((yard) => Math.hypot(yard.x - one.x, yard.z - one.z) < yard.r)),
  ).toBe(false);
});

it("leads a way from the road to nearly every door", () => {
  const [ways, doors] = [villages.flatMap(({ lanes }) => lanes), villages.flatMap(({ houses }) => houses)];
  expect(ways.length).toBeGreaterThan(0.8 * doors.length);
  for (const {
    path: [start],
    side,
  } of ways)
    expect(Math.abs(routePlace(world, ...start)!.lat * side - 5.4)).toBeLessThan(0.1);
});

it("lets a bell call everywhere", () => {
  expect(
    villages.map(
      ({ school, houses }, i) => world.def.villages[i].church || (school !== undefined && houses.includes(school)),
    ),
  ).not.toContain(false);
});
