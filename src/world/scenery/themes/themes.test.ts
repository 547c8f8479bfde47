import { expect, it } from "vitest";
import { StepRunner, type Steps } from "../../../core/steps";
import { buildWorldLayout } from "../../landscape/worldLayout";
import { routeEntryById } from "../../routes/catalog";
import { themeFeatureDistance } from "./themeFeature";

function run<T>(steps: Steps<T>): T {
  const runner = new StepRunner(steps);
  runner.runUntil(Infinity);
  return runner.result!;
}

it("finds a lonely stretch for what a world is remembered by", () => {
  expect(run(themeFeatureDistance(buildWorldLayout(routeEntryById("rotfels")!)))).toBeCloseTo(15_386, -1);
});
