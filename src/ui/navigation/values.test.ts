import { describe, expect, it } from "vitest";
import { dateStep, stepDateInput, type DateKind, type Step } from "./dateInput";
import { pickInDirection, pickOnPage, type Box } from "./geometry";
import { bigStep, stepNumber } from "./stepNumber";

const box = (left: number, top: number, width = 100, height = 40): Box => ({ left, top, width, height });

describe("arrows", () => {
  it.each([
    {
      it: "go to the nearer row, also when what they find there stands askew",
      to: [box(0, 300), box(110, 60)],
      go: "down",
      pick: 1,
    },
    { it: "take the earlier of two that are equally good", to: [box(-60, 100), box(60, 100)], go: "down", pick: 0 },
    {
      it: "stay in their row when a nearer button stands in the next one",
      to: [box(130, 60), box(300, 0)],
      go: "right",
      pick: 1,
    },
    { it: "go to the next row when it is hardly further down", to: [box(200, 45)], go: "right", pick: 0 },
    { it: "find what overlaps when nothing else lies ahead", to: [box(5, 20)], go: "down", pick: 0 },
    { it: "find nothing behind them", to: [box(0, 100)], go: "up", pick: -1 },
  ] as const)("$it", ({ to, go, pick }) => {
    expect(pickInDirection(box(0, 0), to, go)).toBe(pick);
  });

  it("page to what lies closest to a page further on, in the same column", () => {
    const rows = [box(0, 200), box(0, 480), box(400, 500), box(0, 700)];
    expect(pickOnPage(box(0, 0), rows, 1, 500)).toBe(1);
    expect(pickOnPage(box(0, 800), rows, -1, 400)).toBe(1);
    expect(pickOnPage(box(0, 900), rows, 1, 500)).toBe(-1);
  });
});

describe("a number", () => {
  it.each([
    { from: 7, step: 5, by: 1, to: 10 },
    { from: 7, step: 5, by: -1, to: 5 },
    { from: NaN, min: 2, step: 0.5, by: 1, to: 2.5 },
    { from: 0.3, step: 0.1, by: 1, to: 0.4 },
    { from: 99, max: 100, step: 5, by: 3, to: 100 },
    { from: 1, min: 0, step: 1e-7, by: 1, to: 1.0000001 },
  ])("steps from $from by $by to $to", ({ from, min = -Infinity, max = Infinity, step, by, to }) => {
    expect(stepNumber(from, { min, max, step }, by)).toBe(to);
  });

  it.each([
    [0, 100, 10],
    [0, 20, 5],
    [0, 3, 1],
    [0, Infinity, 10],
  ])("from %d to %d takes big steps of %d", (min, max, steps) => {
    expect(bigStep({ min, max, step: 1 })).toBe(steps);
  });
});

describe("a date field", () => {
  const noon = new Date(2026, 4, 20, 12, 0);
  it.each([
    { kind: "time", value: "23:50", step: "up", to: "00:00" },
    { kind: "time", value: "23:50", step: "up", max: "23:55", to: "23:55" },
    { kind: "time", value: "10:07", step: "down", to: "10:00" },
    { kind: "time", value: "10:07", step: "up", to: "10:15" },
    { kind: "time", value: "10:07", step: "more", to: "11:00" },
    { kind: "time", value: "", step: "up", to: "12:15" },
    { kind: "date", value: "2026-12-28", step: "up", to: "2027-01-04" },
    { kind: "date", value: "2026-12-31", step: "right", to: "2027-01-01" },
    { kind: "date", value: "2026-12-31", step: "up", max: "2027-01-02", to: "2027-01-02" },
    { kind: "date", value: "", step: "down", min: "2026-06-01", to: "2026-06-01" },
    { kind: "datetime-local", value: "2026-12-31T23:50", step: "up", to: "2027-01-01T00:00" },
    { kind: "datetime-local", value: "2026-12-31T23:50", step: "left", to: "2026-12-30T23:50" },
  ] as { kind: DateKind; value: string; step: Step; min?: string; max?: string; to: string }[])(
    "$kind $value goes $step to $to",
    ({ kind, value, step, min = "", max = "", to }) => {
      const { unit, amount } = dateStep(kind, step);
      expect(stepDateInput(kind, value, unit, amount, min, max, noon)).toBe(to);
    },
  );
});
