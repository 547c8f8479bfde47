import { expect, it } from "vitest";
import { whole } from "../../../core/steps";
import { buildWorldLayout } from "../../landscape/worldLayout";
import { routeEntryById } from "../../routes/catalog";
import { footprintRadius, standingBlocks } from "./backgroundBlocks";

it("no house behind the streets stands in another one, also where the road comes back to the same quarter", () => {
  const city = buildWorldLayout(routeEntryById("domrunde")!);
  const blocks = city.sections.flatMap((section) => whole(standingBlocks(city, section, () => false)));
  expect(blocks.length).toBeGreaterThan(1200);
  const touching = blocks.flatMap((block, k) => blocks.slice(k + 1)
    .filter((other) => Math.hypot(other.x - block.x, other.z - block.z) < footprintRadius(other) + footprintRadius(block))
    .map((other) => `${block.key} and ${other.key}`));
  expect(touching).toEqual([]);
  const dom = city.scenery.citySites().find(({ kind }) => kind === "dom")!;
  expect(Math.min(...blocks.filter(({ style }) => style === 2).map(({ x, z }) => Math.hypot(x - dom.x, z - dom.z)))).toBeGreaterThanOrEqual(900);
});
