import { expect, it } from "vitest";
import { whole } from "../../../core/steps";
import { buildWorldLayout } from "../../landscape/worldLayout";
import { Footway } from "../../road/footway";
import { routeEntryById } from "../../routes/catalog";
import { isBesideHouses } from "./besideHouses";
import { streetMouths } from "./houseGaps";
import { streetBlocks } from "./streetBlocks";
import { ensureTramLines } from "./tramLines";

const city = buildWorldLayout(routeEntryById("domrunde")!);

it("lowers the kerb where a side street meets the road, and nowhere else", () => {
  const footway = new Footway(city);
  for (const section of [0, 1]) whole(ensureTramLines(city, section));
  const mouths = streetMouths(city, 1);
  expect(mouths.length).toBeGreaterThan(3);
  for (const { side, from, to } of mouths) {
    const kerbAt = (d: number) => footway.heightAt(d, 5.5 * side);
    expect(kerbAt((from + to) / 2)).toBeLessThan(0);
    for (const beside of [from - 3, to + 3]) expect(kerbAt(beside)).toBeGreaterThan(0.04);
  }
});

it("the road has a pavement of its own before the cable car, and none before houses", () => {
  for (const section of [8, 9, 10]) whole(ensureTramLines(city, section));
  expect([9220, 9280, 9330].map((d) => isBesideHouses(city, d, 1))).toEqual([true, false, true]);
  const { a, b } = city.sections[9];
  expect(streetBlocks(city, a, b).filter(({ at, side }) => !isBesideHouses(city, at, side))).toEqual([]);
});
