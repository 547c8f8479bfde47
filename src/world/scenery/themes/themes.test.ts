import { expect, it } from "vitest";
import { whole } from "../../../core/steps";
import { buildWorldLayout } from "../../landscape/worldLayout";
import { routeEntryById } from "../../routes/catalog";
import { themeFeatureDistance } from "./themeFeature";

it("finds a lonely stretch for what a world is remembered by", () => {
  expect(whole(themeFeatureDistance(buildWorldLayout(routeEntryById("rotfels")!)))).toBeCloseTo(15_386, -1);
});
