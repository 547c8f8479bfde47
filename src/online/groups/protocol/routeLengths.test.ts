import { expect, it } from "vitest";
import { routeCatalog, routePathFor } from "../../../world/routes/catalog";
import { routeLengthsKm } from "./routeLengths";

it("knows how long each route is", () => {
  expect([...routeLengthsKm]).toEqual(
    routeCatalog.map((entry) => [entry.id, Math.round(routePathFor(entry).length / 100) / 10]),
  );
});
