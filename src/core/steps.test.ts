import { describe, expect, it } from "vitest";
import { StepRunner, type Steps, waiting, withPatience } from "./steps";

/** Work on a clock of its own. Each piece takes 2 ms; the log tells when the work is begun and when it is freed. */
function workshop() {
  const log: string[] = [];
  let nowMs = 0;
  function* build(pieces: number): Steps<string> {
    log.push("make");
    try {
      for (let i = 1; i <= pieces; i++) {
        nowMs += 2;
        if (i === 4) throw new Error("broken");
        yield;
      }
      return "wall";
    } finally {
      log.push("free");
    }
  }
  return { log, runner: (pieces: number) => new StepRunner(build(pieces), () => nowMs) };
}

describe("long work", () => {
  it("pauses at the deadline and goes on later", () => {
    const runner = workshop().runner(3);
    expect(runner.runUntil(0)).toBe(false);
    expect(runner.runUntil(3)).toBe(false);
    expect(runner.result).toBeUndefined();
    expect(runner.runUntil(100)).toBe(true);
    expect(runner.result).toBe("wall");
  });

  it("gives the time back while it has to wait", () => {
    let isReady = false;
    const running = new StepRunner(
      (function* (): Steps<string> {
        while (!isReady) yield waiting;
        return "dry";
      })(),
    );
    expect(running.runUntil(Infinity)).toBe(false);
    isReady = true;
    expect(running.runUntil(Infinity)).toBe(true);
  });

  it("is freed when it is given up, and never passes for done", () => {
    const { log, runner } = workshop();
    const running = runner(3);
    running.runUntil(1);
    running.dispose();
    expect(log).toEqual(["make", "free"]);
    expect(() => running.runUntil(100)).toThrow("given up");
  });

  it.each([
    { work: "never comes to its end", step: undefined, workMs: 100, pauseMs: 0, steps: 10 },
    { work: "waits for what never comes", step: waiting, workMs: 0, pauseMs: 100, steps: 10 },
    { work: "waits on a hidden page", step: waiting, workMs: 0, pauseMs: 60_000, steps: 10 },
    { work: "pauses for others", step: undefined, workMs: 10, pauseMs: 60_000, steps: 100 },
  ])("is given up and freed when it $work for too long", ({ step, workMs, pauseMs, steps }) => {
    let [nowMs, taken, freed] = [0, 0, 0];
    const endless = withPatience(
      (function* (): Steps {
        try {
          for (;;) {
            taken++;
            nowMs += workMs;
            yield step;
          }
        } finally {
          freed++;
        }
      })(),
      1000,
      () => nowMs,
    );
    expect(() => {
      for (;;) {
        endless.next();
        nowMs += pauseMs;
      }
    }).toThrow("too long");
    expect([taken, freed]).toEqual([steps, 1]);
  });

  it("that fails says so each time it is asked", () => {
    const runner = workshop().runner(5);
    expect(() => runner.runUntil(100)).toThrow("broken");
    expect(() => runner.runUntil(100)).toThrow("broken");
  });
});
