import { expect, it } from "vitest";
import { IntervalCheck } from "./intervalCheck";
import { restStep, workStep } from "./makeSteps";
import { WorkoutPlayer } from "./workoutPlayer";

const told = (events: ReturnType<WorkoutPlayer["advance"]>) =>
  events.map((event) =>
    event.kind === "countdown" ? event.n : event.kind === "interval" ? `step ${event.index}` : event.kind,
  );

it("counts each step down, also when the screen was late, and ends once", () => {
  const player = new WorkoutPlayer([workStep(60, 1), restStep(30)]);
  expect(told(player.advance(55))).toEqual([]);
  expect(told(player.advance(10))).toEqual([3, 2, 1, "step 1"]);
  expect([player.segElapsedS, player.segRemainingS, player.remainingS]).toEqual([5, 25, 25]);
  expect(told(player.advance(500))).toEqual([3, 2, 1, "done"]);
  expect([...player.advance(1), ...player.skip()]).toEqual([]);
});

it("skips to the next step, and from the last one to the end", () => {
  const player = new WorkoutPlayer([workStep(60, 1), restStep(30)]);
  expect([told(player.skip()), player.posS]).toEqual([["step 1"], 60]);
  expect([told(player.skip()), player.remainingS]).toEqual([["done"], 0]);
  expect(new WorkoutPlayer([]).done).toBe(true);
});

it("asks for more or less as the rider wishes, within bounds", () => {
  const player = new WorkoutPlayer([workStep(60, 0.9)]);
  player.adjust(0.05);
  player.adjust(0.05);
  expect([player.scale, player.targetW(250)]).toEqual([1.1, 248]);
  for (let i = 0; i < 20; i++) player.adjust(0.05);
  expect(player.scale).toBe(1.5);
  for (let i = 0; i < 13; i++) player.adjust(-0.05);
  expect(player.scale).toBe(0.85);
});

it.each([
  { name: "held", powerW: 180, targetW: 200, seconds: 10, result: { ok: true, avgW: 180 } },
  { name: "missed", powerW: 179, targetW: 200, seconds: 10, result: { ok: false, avgW: 179 } },
  { name: "ridden freely", powerW: 225, targetW: null, seconds: 15, result: { ok: true, avgW: 225 } },
  { name: "too short to judge", powerW: 200, targetW: 200, seconds: 4, result: null },
])("judges a section $name", ({ powerW, targetW, seconds, result }) => {
  const check = new IntervalCheck();
  for (let i = 0; i < seconds; i++) check.feed(1, powerW, targetW);
  check.feed(3, 9999, targetW);
  check.feed(1, Number.NaN, targetW);
  expect(check.close(250)).toEqual(result);
  expect(check.close(250)).toBeNull();
});
