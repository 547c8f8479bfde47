import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { type Steps, waiting } from "../../../core/steps";
import type { Figures } from "../../riders/figure/figures";
import { emptyWorld, type WorldProviders } from "../providers";
import { Suppliers } from "./suppliers";

let warnings: ReturnType<typeof vi.spyOn>;

beforeEach(() => {
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout", "performance"] });
  warnings = vi.spyOn(console, "warn").mockImplementation(() => {});
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const leaving = new AbortController();
const fail = () => {
  throw new Error("broken");
};
const suppliers = (providers: Partial<WorldProviders>, { signal } = leaving) =>
  new Suppliers({ ...emptyWorld, ...providers }, signal);

/** Landmarks that wait, or do something else, after their first step; `held` counts what isn't freed. */
function landmarks(next: () => unknown) {
  const place = { held: 0 };
  function* buildLandmarkGroup(): Steps<never> {
    place.held++;
    try {
      for (;;) yield next();
    } finally {
      place.held--;
    }
  }
  return { place, buildLandmarkGroup };
}

it.each([
  { what: "throws", next: fail },
  { what: "never comes", next: () => waiting },
  {
    what: "never ends",
    next: () => {
      vi.advanceTimersByTime(1000);
    },
  },
])("builds an empty place where an area's work $what", async ({ next }) => {
  const { place, buildLandmarkGroup } = landmarks(next);
  const building = suppliers({ buildLandmarkGroup }).build((from) =>
    from.buildLandmarkGroup({} as never, () => 1, {} as never),
  );
  await vi.advanceTimersByTimeAsync(70_000);
  expect((await building).group.name).toBe("wahrzeichen");
  expect([place.held, warnings.mock.calls.length]).toEqual([0, 1]);
});

it("gives up quietly when the rider leaves", async () => {
  const { place, buildLandmarkGroup } = landmarks(() => waiting);
  const rider = new AbortController();
  const building = suppliers({ buildLandmarkGroup }, rider).build((from) =>
    from.buildLandmarkGroup({} as never, () => 1, {} as never),
  );
  rider.abort();
  const end = expect(building).rejects.toThrow("abort");
  await vi.advanceTimersByTimeAsync(20);
  await end;
  expect([place.held, warnings.mock.calls.length]).toEqual([0, 0]);
});

it("rides without figures that don't come in time, and frees them when they do", async () => {
  let arrive!: (figures: Figures) => void;
  const loading = suppliers({
    loadFigures: () =>
      new Promise((resolve) => {
        arrive = resolve;
      }),
  }).load((from) => from.loadFigures());
  await vi.advanceTimersByTimeAsync(30_000);
  const dispose = vi.fn();
  const late = { ...(await loading), dispose };
  arrive(late);
  await vi.advanceTimersByTimeAsync(0);
  expect(dispose).toHaveBeenCalledOnce();
  expect(await suppliers({ loadFigures: async () => late }).load((from) => from.loadFigures())).toBe(late);
});
