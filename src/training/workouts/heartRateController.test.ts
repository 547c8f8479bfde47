import { expect, it } from "vitest";
import { HeartRateController, hrZoneMidBpm } from "./heartRateController";

const controller = (ftpW = 200, targetBpm = 140) => new HeartRateController({ targetBpm, ftpW, maxHr: 185 });

/** Rides on in steps of a quarter of a second, as the screen does. Returns the watts. */
function ride(control: HeartRateController, seconds: number, bpm: number | null): number {
  for (let i = 0; i < seconds * 4; i++) control.update(0.25, bpm);
  return control.watts;
}

it("raises the power while the pulse is too low, ever more gently than a heart answers", () => {
  const control = controller(240);
  expect([300, 10, 50, 120].map((seconds) => ride(control, seconds, 130))).toEqual(
    [144, 149, 157.6, 172].map((watts) => expect.closeTo(watts, 1)),
  );
  const before = control.watts;
  expect(ride(control, 10, 150)).toBeGreaterThanOrEqual(before - 5);
});

it("warms up until the pulse is nearly there, and starts from what was reached", () => {
  const control = controller();
  expect(ride(control, 150, 90)).toBe(110);
  control.update(0.25, 138);
  expect([control.state, control.base]).toEqual(["control", 110]);
});

it("goes easy without a pulse and comes back with it", () => {
  const control = controller();
  ride(control, 310, 139);
  const held = control.watts;
  expect([ride(control, 9.75, null), control.state]).toEqual([held, "control"]);
  expect([ride(control, 0.25, 0), control.state]).toEqual([100, "noSignal"]);
  control.update(0.25, 120);
  expect([control.state, control.base]).toEqual(["control", 100]);
});

it.each([
  { after: null, state: "overMax" },
  { after: 180, state: "overMax" },
  { after: 179, state: "control" },
])(
  "drops at the highest pulse, even while warming up; after that a pulse of $after means $state",
  ({ after, state }) => {
    const control = controller();
    ride(control, 100, 100);
    expect([control.update(0.25, 185), control.state]).toEqual([100, "overMax"]);
    // The power also stays low when the pulse is lost after that.
    ride(control, 20, after);
    expect(control.state).toBe(state);
  },
);

it("keeps targets below the highest pulse, and can't be wound up for longer than its span", () => {
  const control = controller();
  expect(
    [250, 40, 139.5].map((bpm) => {
      control.setTarget(bpm);
      return control.cfg.targetBpm;
    }),
  ).toEqual([184, 60, 140]);
  ride(control, 20_000, 90);
  expect([control.watts, control.integral]).toEqual([220, 120 / 0.015]);
});

it("offers the middle of each zone", () => {
  expect([0, 1, 2, 3, 4].map((zone) => hrZoneMidBpm(zone, 185))).toEqual([102, 120, 139, 157, 176]);
});
