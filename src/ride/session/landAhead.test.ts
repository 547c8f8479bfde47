import { expect, it, vi } from "vitest";
import { whole } from "../../core/steps";
import { worldLayoutSteps } from "../../world/landscape/worldLayout";
import type { RouteEntry, WorldLayout } from "../../world/records";
import { routeCatalog } from "../../world/routes/catalog";
import { LandAhead } from "./landAhead";

const [def, other] = routeCatalog;

/** Creates a `LandAhead` that works only when the test calls `pause`, as if the page had time then. */
function atLeisure() {
  let next: ((budgetMs: number) => void) | undefined;
  const land = new LandAhead((run) => {
    next = run;
    return () => {
      next = undefined;
    };
  });
  const pause = () => {
    const run = next;
    next = undefined;
    run?.(Infinity);
    return run !== undefined;
  };
  return { land, pause };
}

it("gives a ride the land that was laid out for its route, once", async () => {
  const { land, pause } = atLeisure();
  let laid: WorldLayout | undefined;
  const survey = vi.fn(function* (entry: RouteEntry) {
    return (laid = yield* worldLayoutSteps(entry));
  });
  land.choose(def, survey);
  land.choose(def, survey);
  while (pause());
  const taken = await land.take(def);
  expect(taken).toBe(laid);
  expect(survey).toHaveBeenCalledOnce();
  expect(await land.take(def)).not.toBe(taken);
});

it("finishes what a quick rider doesn't wait for, and gives up what isn't chosen any more", async () => {
  const { land, pause } = atLeisure();
  const ended: string[] = [];
  const survey = function* (entry: RouteEntry) {
    try {
      yield;
      const layout = whole(worldLayoutSteps(entry));
      ended.push(entry.id);
      return layout;
    } finally {
      ended.push("end");
    }
  };
  land.choose(other, survey);
  land.choose(def, survey);
  expect((await land.take(def)).def).toBe(def);
  expect(ended).toEqual([def.id, "end"]);
  expect(pause()).toBe(false);
});

it("lays the land out anew when that failed ahead", async () => {
  const warn = vi.spyOn(console, "warn").mockReturnValue();
  const { land, pause } = atLeisure();
  land.choose(def, function* () {
    yield;
    throw new Error("something is broken");
  });
  while (pause());
  expect((await land.take(def)).def).toBe(def);
  expect(warn).toHaveBeenCalledOnce();
  warn.mockRestore();
});

it("works on no other land beside a ride", async () => {
  const { land, pause } = atLeisure();
  land.choose(other, worldLayoutSteps);
  expect((await land.take(def)).def).toBe(def);
  expect(pause()).toBe(false);
});
