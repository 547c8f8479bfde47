import { beforeEach, expect, it, vi } from "vitest";
import { tinyGame } from "../../../tests/tools/tinyGame";
import { TrainerHub } from "../../core/trainerHub";
import type { GameCanvas, GameDefinition, GameSession } from "../records";
import { GameFrameLoop } from "./gameFrameLoop";
import { StageRun } from "./stageRun";

let nowMs: number;
const waiting = new Map<number, FrameRequestCallback>();

/** Frames come when the test wants them. Others may wait for them too. */
function frame(ms: number): void {
  nowMs += ms;
  const due = [...waiting.values()];
  waiting.clear();
  for (const draw of due) draw(nowMs);
}

beforeEach(() => {
  nowMs = 1000;
  let id = 0;
  vi.spyOn(window, "requestAnimationFrame").mockImplementation((draw) => {
    waiting.set(++id, draw);
    return id;
  });
  vi.spyOn(window, "cancelAnimationFrame").mockImplementation((one) => {
    waiting.delete(one);
  });
  return () => {
    frame(0);
    vi.restoreAllMocks();
    vi.unstubAllGlobals();
  };
});

/** A run without a countdown. */
function open(def: GameDefinition): { run: StageRun; close: () => void } {
  const stage = document.createElement("div");
  const run = new StageRun(
    { ...def, ownCountdown: true },
    { hub: new TrainerHub({ saveSettings() {}, onNextFrame() {} }), steadyMs: () => nowMs },
  );
  const leave = run.open();
  const loop = new GameFrameLoop(stage, stage.appendChild(document.createElement("canvas")), run);
  run.start();
  return {
    run,
    close() {
      loop.dispose();
      leave();
    },
  };
}

it.each([
  { pace: "quick", framesMs: [16, 17] },
  { pace: "slow", framesMs: [190, 210, 200] },
  { pace: "uneven", framesMs: [120, 230, 170, 300, 180] },
])("keeps time with the rider on a $pace machine, and hardly moves after a standstill", ({ framesMs }) => {
  const { run, close } = open(tinyGame);
  const passes = (playedMs: number) => {
    const before = [run.session!.time, nowMs];
    for (let i = 0; nowMs < before[1] + playedMs; i++) frame(framesMs[i % framesMs.length]);
    return run.session!.time - before[0] - (nowMs - before[1]) / 1000;
  };
  passes(1000);
  expect(passes(9000)).toBeCloseTo(0, 1);
  for (let i = 0; i < 5; i++) frame(16);
  const { time } = run.session!;
  frame(5000);
  expect(run.session!.time - time).toBeCloseTo(0.1, 1);
  // Nor does the game jump when the next picture is late, too.
  frame(5000);
  expect(run.session!.time - time).toBeCloseTo(0.2, 1);
  close();
});

it("paints a backdrop for half of each long frame, so that slow phones start soon", () => {
  const budgets: number[] = [];
  const { close } = open({
    ...tinyGame,
    create: (cfg) =>
      Object.defineProperty(Object.create(tinyGame.create(cfg)) as GameSession, "prepare", {
        value: (_: GameCanvas, budgetMs: number) => budgets.push(budgetMs) < 0,
      }),
  });
  for (const ms of [16, 16, 150, 300, 400, 9000]) frame(ms);
  expect(budgets.slice(1).map(Math.round)).toEqual([40, 50, 100, 200, 50]);
  close();
});

it("shows how a game ended before it paints anew with fewer pixels", () => {
  vi.stubGlobal("devicePixelRatio", 3);
  // Machines with few cores begin with fewer pixels.
  vi.spyOn(navigator, "hardwareConcurrency", "get").mockReturnValue(8);
  const painted: number[] = [];
  const { run, close } = open({
    ...tinyGame,
    create(cfg) {
      const session = tinyGame.create(cfg);
      return Object.defineProperties(Object.create(session) as GameSession, {
        over: { get: () => session.time > 5 },
        prepare: { value: ({ dpr }: GameCanvas) => painted.push(dpr) > 0 },
      });
    },
  });
  while (run.phase === "play" && nowMs < 20_000) frame(30);
  frame(30);
  expect([run.phase, painted.at(-1)]).toEqual(["result", 2]);
  frame(2000);
  expect(painted.at(-1)).toBe(1.5);
  close();
});
