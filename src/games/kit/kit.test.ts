import { expect, it, test } from "vitest";
import { createGameSession } from "../stage/gameSession";
import type { GameEvent, GameState } from "../records";
import { defaultGameConfig } from "./defaultConfig";
import { FloatingTexts } from "./floatingTexts";
import { FixedStepper, isWeakDevice, layoutGrowth, PixelRatioGovernor } from "./frames";
import { GameRandom } from "./gameRandom";
import { keyToGameInput } from "./keys";
import { clampCentre, interpolateTable, moveToward } from "./numbers";
import { hexToRgba, mixHex } from "./palette";
import { ParticlePool } from "./particles";
import { solveKnee } from "./riderFigure";
import { SeenTwiceGate, WeightedLru } from "./weightedLru";

it("draws the same numbers from a seed everywhere", () => {
  const random = new GameRandom(0);
  expect([random.next(), random.next(), random.next()].map((x) => x.toFixed(7))).toEqual([
    "0.3588900",
    "0.1059033",
    "0.6752905",
  ]);
  expect(new GameRandom(2_654_435_769).next()).toBe(new GameRandom(0).next());
  const drawn = new Set(Array.from({ length: 100 }, () => random.int(1, 3)));
  expect([...drawn].sort((a, b) => a - b)).toEqual([1, 2, 3]);
});

it("keeps what was used last, and always what was just put in", () => {
  const kept = new WeightedLru<number>(2, 10);
  kept.set("a", 1, 3);
  kept.set("b", 2, 3);
  kept.get("a");
  kept.set("c", 3, 3);
  expect(["a", "b", "c"].map((key) => kept.has(key))).toEqual([true, false, true]);
  kept.set("heavy", 4, 50);
  expect([kept.size, kept.weight]).toEqual([1, 50]);
  const gate = new SeenTwiceGate(2);
  expect([gate.again("x"), gate.again("x")]).toEqual([false, true]);
});

test.each([
  [clampCentre(5, 300, 200, 10), 100],
  [clampCentre(5, 40, 200, 10), 30],
  [moveToward(1, 5, 2, 1), 3],
  [moveToward(1, 2, 2, 1), 2],
  [
    interpolateTable(
      [
        [0, 1],
        [10, 3],
      ],
      5,
    ),
    2,
  ],
  [
    interpolateTable(
      [
        [0, 1],
        [10, 3],
      ],
      12,
    ),
    3,
  ],
  [hexToRgba("#0f0", 0.5), hexToRgba("#00ff00", 0.5)],
  [mixHex("#000000", "#ffffff", 0.5), "#808080"],
  [isWeakDevice(4, 8), true],
  [isWeakDevice(8, 0), false],
  [layoutGrowth(1080, 1920), 1],
  [layoutGrowth(3840, 1080), 1],
  [layoutGrowth(2160, 3840), 2],
  [layoutGrowth(3440, 1440), 4 / 3],
])("%s is %s", (value, expected) => {
  expect(value).toBe(expected);
});

it("knows what keys do in a game", () => {
  expect(["Y", "i", "P", "Escape", " ", "+"].map(keyToGameInput)).toMatchObject([
    { id: "y" },
    { id: "y" },
    { kind: "pause" },
    { kind: "pause" },
    { id: "a" },
    { kind: "gear", dir: 1 },
  ]);
  expect(keyToGameInput("Tab")).toBeUndefined();
});

it("cuts time into equal steps and drops what a stall leaves", () => {
  const stepper = new FixedStepper();
  expect([stepper.advance(0.5, () => {}), stepper.aheadS]).toEqual([12, 0]);
  expect([stepper.advance(1 / 240, () => {}), stepper.advance(1 / 240, () => {})]).toEqual([0, 1]);
});

it("takes pixels away after three slow seconds, and gives them back twice at most", () => {
  const governor = new PixelRatioGovernor();
  // Frames as long as these are standstills, which tell nothing about the machine's pace.
  for (const ms of [300, 5000, 5000, 600]) expect(governor.frame(ms, 0)).toBe(false);
  const changesAfter = (frameMs: number, workMs: number) => {
    for (let s = 0; s < 40; s += frameMs / 1000) if (governor.frame(frameMs, workMs)) return s;
    return null;
  };
  expect(changesAfter(25, 20)).toBeGreaterThan(2.9);
  expect(governor.dpr(3)).toBe(1.5);
  expect(changesAfter(16, 2)).toBeGreaterThan(19);
  expect(changesAfter(25, 20)).toBeLessThan(5);
  expect(changesAfter(16, 2)).toBeNull();
});

it("forgets the oldest of too many particles and texts", () => {
  const pool = new ParticlePool(3);
  pool.burst(0, 0, { n: 5, speed: 1, life: 1, size: 1, colors: ["a"] }, () => 0.5);
  expect(pool.list).toHaveLength(3);
  pool.update(2);
  expect(pool.list).toHaveLength(0);
  const texts = new FloatingTexts();
  for (let i = 0; i < 14; i++) texts.add(String(i), 0, 0, "#fff");
  expect([texts.list.length, texts.list[0].text]).toEqual([13, "1"]);
});

it("bends knees forward", () => {
  const [x] = solveKnee([0, 1], [0, 0.2], 0.47, 0.47);
  expect(x).toBeGreaterThan(0.2);
});

it("tells the picture of each event in its own step, and everybody else once", () => {
  interface Counted extends GameState {
    told: number;
  }
  const told: string[] = [];
  const event: GameEvent = { kind: "good", tag: "hit", x: 0, y: 0, vibrateMs: 0 };
  const session = createGameSession<Counted>(
    {
      create: () => ({ t: 0, over: false, score: 0, events: [], told: 0 }),
      step(state, _, dt) {
        state.t += dt;
        state.events.push(event);
      },
      action() {},
      target: () => ({ kind: "free" }),
    },
    { draw() {}, event: ({ tag }, { t }) => told.push(`${tag} ${t}`) },
    defaultGameConfig,
    () => ({ title: "", stats: [], stars: 0, note: "" }),
  );
  const input = { powerW: 0, cadenceRpm: 0, gear: 0, held: new Set<never>() };
  session.step(input, 1);
  session.step(input, 1);
  expect(told).toEqual(["hit 1", "hit 2"]);
  expect([session.drainEvents().length, session.drainEvents().length]).toEqual([2, 0]);
});
