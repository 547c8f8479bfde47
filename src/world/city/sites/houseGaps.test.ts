import { expect, it } from "vitest";
import { whole } from "../../../core/steps";
import { buildWorldLayout } from "../../landscape/worldLayout";
import { Footway } from "../../road/footway";
import { routeEntryById } from "../../routes/catalog";
import { streetMouths } from "./houseGaps";
import { ensureTramLines } from "./tramLines";

it("lowers the kerb where a side street meets the road, and nowhere else", () => {
  const city = buildWorldLayout(routeEntryById("domrunde")!);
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
