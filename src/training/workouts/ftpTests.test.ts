import { expect, it } from "vitest";
import { Ftp20Test, ftp20GuideW } from "./ftp20Test";
import { RampTest } from "./rampTest";

/** Lets time pass in steps as uneven as those of a busy page. */
function pass(seconds: number, feed: (dtS: number) => void): void {
  for (let leftS = seconds, i = 0; leftS > 0; i++) {
    const dtS = Math.min(leftS, 0.25 + 0.013 * (i % 7));
    feed(dtS);
    leftS -= dtS;
  }
}

it("needs a whole minute for a result", () => {
  const test = new RampTest();
  pass(59.9, (dtS) => test.feed(dtS, 301, 90));
  expect([test.bestMinuteW, test.ftpW]).toEqual([null, null]);
  pass(0.2, (dtS) => test.feed(dtS, 301, 90));
  expect([test.bestMinuteW, test.ftpW, test.targetW]).toEqual([301, 226, 120]);
});

it("doesn't let one broken value spoil the best minute", () => {
  const test = new RampTest();
  test.feed(1, Number.NaN, 90);
  pass(60, (dtS) => test.feed(dtS, 200, 90));
  expect(test.bestMinuteW).toBe(200);
});

it("ends when the legs do, but not before they have begun", () => {
  const test = new RampTest();
  pass(100, (dtS) => test.feed(dtS, 100, 50));
  expect(test.over).toBe(false);
  test.feed(0.25, 100, 60);
  pass(4.9, (dtS) => test.feed(dtS, 100, 59));
  expect(test.over).toBe(false);
  test.feed(0.25, 100, 59);
  test.end("manual");
  expect([test.over, test.reason]).toEqual([true, "cadence"]);
});

it("measures twenty minutes between warming up and cooling down", () => {
  const test = new Ftp20Test();
  const phases: string[] = [];
  const ride = (seconds: number, powerW: number) =>
    pass(seconds, (dtS) => {
      if (test.feed(dtS, powerW)) phases.push(test.phase);
    });
  expect(test.targetW(250)).toBe(125);
  ride(600, 150);
  expect([test.targetW(250), test.ftpW, test.pace(250)]).toEqual([null, null, null]);
  ride(1199, 250);
  expect([test.ftpW, test.projectedFtpW]).toEqual([null, 238]);
  expect([265, 266, 235, 234].map((powerW) => test.pace(powerW))).toEqual(["even", "high", "even", "low"]);
  ride(1, 250);
  expect([test.complete, test.ftpW, test.evenness, test.targetW(250)]).toEqual([true, 238, 100, 115]);
  ride(300, 100);
  expect([phases, test.avgW]).toEqual([["test", "cool", "done"], 250]);
});

it("lets the rider start early, and counts what is no power as none", () => {
  const test = new Ftp20Test();
  test.skipWarmup();
  test.skipWarmup();
  pass(60, (dtS) => test.feed(dtS, 200));
  expect([test.phase, test.avgW, test.evenness]).toEqual(["test", 200, null]);
  pass(60, (dtS) => test.feed(dtS, Number.NaN));
  expect([test.avgW, test.evenness]).toEqual([100, 0]);
  expect(ftp20GuideW(250)).toBe(265);
});
