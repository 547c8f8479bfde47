import { expect, it } from "vitest";
import { buildWorldLayout } from "../src/world/landscape/worldLayout";
import { routeEntryById } from "../src/world/routes/catalog";
import { routeDecor } from "./routeDecor";

it("has nobody and nothing on a road, in water, in the air or in something else beside the city's road", () => {
  const things = routeDecor(buildWorldLayout(routeEntryById("domrunde")!));
  expect(things.length).toBeGreaterThan(5000);
  expect(things.flatMap(({ name, atM, faults }) => faults.map((fault) => `${name} at km ${(atM / 1000).toFixed(2)} stands ${fault}`))).toEqual([]);
}, 60_000);
