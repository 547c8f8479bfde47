import { expect, it } from "vitest";
import { buildWorldLayout } from "../../landscape/worldLayout";
import type { CityBlock } from "../../records";
import { routeEntryById } from "../../routes/catalog";
import { houseOn } from "../houses/houseReach";
import { streetHouses } from "./fronts";

type Place = readonly [x: number, z: number];

/** How far corners of neighbours may reach into each other. */
const touchM = 0.2;

const frontOf = ({ x, z, ax, az, side, w, d }: CityBlock): [Place, Place] => {
  const at = (along: number): Place => [x + ax * along + (side * az * d) / 2, z + az * along - (side * ax * d) / 2];
  return [at(touchM - w / 2), at(w / 2 - touchM)];
};

const isLeft = ([ax, az]: Place, [bx, bz]: Place, [x, z]: Place) => (bx - ax) * (z - az) > (bz - az) * (x - ax);

const cross = ([a, b]: [Place, Place], [c, d]: [Place, Place]) =>
  isLeft(a, b, c) !== isLeft(a, b, d) && isLeft(c, d, a) !== isLeft(c, d, b);

it("no house of the city breaks through the front of the next one, not even inside bends", () => {
  const world = buildWorldLayout(routeEntryById("domrunde")!);
  const houses = streetHouses(world, 0, world.route.length).map(({ block, reach }) => houseOn(block, reach));
  expect(houses.length).toBeGreaterThan(600);
  expect(Math.min(...houses.map(({ w }) => w))).toBeGreaterThan(4);
  const broken = houses.flatMap((house, k) =>
    houses
      .slice(k + 1, k + 7)
      .filter((other) => cross(frontOf(house), frontOf(other)))
      .map((other) => `${house.at.toFixed(0)} and ${other.at.toFixed(0)}`),
  );
  expect(broken).toEqual([]);
});
