import { describe, expect, it } from "vitest";
import type { RiderSnapshot } from "../../world/records";
import { emptySnapshot } from "../riders/selfRider";
import { assistTarget, type AssistInput } from "./assistTarget";
import { LaneWatch } from "./laneWatch";
import { SteerControl } from "./steerControl";
import { paddleSteer, TapPicker } from "./steerInputs";

/** Steers for some seconds at 60 frames a second. */
function ride(steer: SteerControl, seconds: number, speedMs = 8, paddle = 0): void {
  for (let i = 0; i < seconds * 60; i++) steer.update(1 / 60, speedMs, paddle);
}

describe("steering", () => {
  it("moves for half a second after a tap, and the same at any frame rate", () => {
    const [smooth, rough] = [new SteerControl(0), new SteerControl(0)];
    for (const steer of [smooth, rough]) {
      steer.press("key", 1, true);
      steer.press("key", 1, false);
    }
    ride(smooth, 2);
    for (let i = 0; i < 8; i++) rough.update(0.25, 8);
    expect(smooth.lateralM).toBeGreaterThan(0.4);
    expect(rough.lateralM).toBeCloseTo(smooth.lateralM, 1);
  });

  it("never leaves the shoulder, and stands still with the bike", () => {
    const steer = new SteerControl(0);
    steer.press("key", 1, true);
    for (let i = 0; i < 600; i++) expect(steer.update(1 / 60, 15)).toBeLessThanOrEqual(5.1);
    expect(steer.lateralM).toBeGreaterThan(5);
    const { lateralM } = steer;
    steer.press("key", 1, false);
    steer.press("key", -1, true);
    ride(steer, 1, 0.05);
    expect(steer.lateralM).toBe(lateralM);
  });

  it("follows a chosen fork until the rider has let go and steers anew", () => {
    const steer = new SteerControl(0);
    steer.press("key", -1, true, false);
    ride(steer, 0.2);
    steer.guideTo(3);
    ride(steer, 1);
    expect([steer.guiding, steer.lateralM > 0]).toEqual([true, true]);
    steer.press("key", -1, false);
    ride(steer, 0.2);
    steer.press("key", -1, true, false);
    ride(steer, 0.3);
    expect(steer.guiding).toBe(false);
  });

  it("lets nobody help against the rider's hand", () => {
    const steer = new SteerControl(0);
    steer.press("key", 1, true, false);
    ride(steer, 0.5);
    steer.assist(-2);
    expect(steer.assisting).toBe(false);
    steer.release();
    steer.assist(-2);
    ride(steer, 6);
    expect([steer.assisting, Math.abs(steer.lateralM + 2) < 0.06]).toEqual([false, true]);
  });

  it("reads paddles gently, and a short tap at a fork as a choice", () => {
    const paddles = (pressed: ("paddleL" | "paddleR")[], analogLR: number) =>
      paddleSteer({ side: "left", pressed: new Set(pressed), analogLR, analogUD: 0 });
    expect([paddles(["paddleR"], 1), paddles(["paddleL"], -0.25), paddles(["paddleL", "paddleR"], 1)]).toEqual([
      1, -0.2, 0,
    ]);
    const taps = new TapPicker();
    const tap = (downS: number, fork: boolean) => {
      taps.press("a", -1, true, 0, fork);
      return taps.press("a", -1, false, downS, false);
    };
    expect([tap(0.3, true), tap(0.36, true), tap(0.1, false)]).toEqual([-1, null, null]);
  });
});

describe("the assist", () => {
  const rider = (more: Partial<RiderSnapshot>): RiderSnapshot => ({ ...emptySnapshot(), speedMs: 8, ...more });
  const alone: AssistInput = {
    idleS: 4,
    distM: 100,
    lateralM: 0,
    speedMs: 8,
    riders: [],
    oncoming: [],
    hold: false,
    comfort: true,
  };
  const coming = [rider({ distM: 120, lateralM: -2.5, reverse: true })];
  it.each<[string, Partial<AssistInput>, ReturnType<typeof assistTarget>]>([
    ["off the shoulder", { lateralM: -4.8, idleS: 0.6 }, { lat: -4.2, why: "edge" }],
    [
      "away from a side road that nobody chose",
      { lateralM: 2.5, idleS: 1, keepInside: 2.2, hold: true },
      { lat: 2.2, why: "fork" },
    ],
    [
      "out of somebody's way, also when switched off",
      { lateralM: -3, idleS: 1, oncoming: coming, comfort: false, hold: true },
      { lat: 1.9, why: "oncoming" },
    ],
    ["into a draft", { lateralM: 1, riders: [rider({ distM: 105, lateralM: 2 })] }, { lat: 2, why: "draft" }],
    ["nowhere when already in line", { lateralM: -1, riders: [rider({ distM: 105, lateralM: -1.1 })] }, null],
    [
      "not behind somebody who is being passed",
      { lateralM: 1, speedMs: 10, riders: [rider({ distM: 105, lateralM: 2 })] },
      null,
    ],
    ["back to the right", { lateralM: -1 }, { lat: 1.9, why: "keepRight" }],
    ["nowhere when the middle isn't crossed", { lateralM: -0.3 }, null],
    ["nowhere so soon", { lateralM: -1, idleS: 3.9 }, null],
  ])("leads %s", (_, input, target) => {
    expect(assistTarget({ ...alone, ...input })).toEqual(target);
  });
});

it("tells of lanes one by one, and of each bump once", () => {
  const watch = new LaneWatch();
  const seen = [-3, 3, 3, 3, 4.7, 5.09, 5.09, 5.05, 4.55, 4.4, 4.7].map((lateralM) =>
    watch.update(lateralM, 0, 5.1).map((event) => (event.kind === "edgeBump" ? event.strength : "lane")),
  );
  expect(seen).toEqual([[], ["lane"], ["lane"], [], [0.3], [1], [], [], [], [], [0.3]]);
});
