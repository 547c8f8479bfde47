import { describe, expect, it, test } from "vitest";
import type { ControllerButton } from "../../core/records";
import { defaultGameConfig } from "../kit/defaultConfig";
import type { GameConfig, GameDifficulty } from "../records";
import { botPowerW, createRacers, steerBot } from "./opponents";
import { sprintGame } from "./sprintGame";
import { createSprint, sprintAction, sprintLogic, stepSprint } from "./sprintRules";
import {
  cadenceEfficiency,
  draftFraction,
  heatPointsFor,
  nearestRival,
  racerPlace,
  rivalGapS,
  startGearIndex,
  startLightCount,
  type SprintRacer,
  type SprintState,
} from "./sprintState";
import { createSprinter, type SprintStyle } from "./sprinter";
import { sprintStars, sprintTip, summarizeSprint } from "./sprintSummary";

const stepS = 1 / 120;
const input = (powerW = 200, gear = 6) => ({ powerW, cadenceRpm: 85, gear, held: new Set<ControllerButton>() });
const sprint = (fields: Partial<GameConfig> = {}) => createSprint({ ...defaultGameConfig, ...fields });
const seeds = Array.from({ length: 20 }, (_, i) => i + 1);

/**
 * A state in the middle of a heat. Everybody rides in a lane of their own and far apart, except for what `racers` says
 * of them by id.
 */
function racing(racers: readonly Partial<SprintRacer>[] = [], fields: Partial<SprintState> = {}): SprintState {
  const state = sprint({ difficulty: "hard" });
  Object.assign(state, { phase: "race", phaseT: 8, raceT: 8, place: 1 }, fields);
  state.racers.forEach((racer, id) =>
    Object.assign(racer, { lane: id, laneY: id, x: 100 - 30 * id, v: 8, laneCool: 60 }, racers[id]),
  );
  state.events.length = 0;
  return state;
}

/** Plays on and returns the tags of what happened. */
function pass(state: SprintState, seconds: number, ride = input()): string[] {
  for (let i = Math.round(seconds / stepS); i > 0; i--) stepSprint(state, ride, stepS);
  return state.events.splice(0).map(({ tag }) => tag);
}

describe("the start", () => {
  it("turns green after five lights and a wait, and nobody moves before", () => {
    const state = sprint();
    expect(state.events).toMatchObject([{ tag: "gear", value: 6 }]);
    state.events.length = 0;
    expect([pass(state, 1.9), startLightCount(state)]).toEqual([[], 3]);
    expect([pass(state, 1.3), startLightCount(state), state.racers.some(({ x }) => x > 0)]).toEqual([[], 5, false]);
    expect(pass(state, 0.8)).toEqual(["go"]);
    expect(state.phase).toBe("race");
  });

  it("draws each heat from the seed", () => {
    const heats = [0, 1, 2].map((heat) => JSON.stringify(createRacers({ ...sprint({ seed: 5 }), heat })));
    expect([new Set(heats).size, heats[0]]).toEqual([3, JSON.stringify(sprint({ seed: 5 }).racers)]);
    const lanes = seeds.map((seed) => sprint({ seed }).racers.map(({ lane }) => lane));
    for (const [, ...others] of lanes)
      expect([others.toSorted((a, b) => a - b), new Set(others).size]).toEqual([others, 3]);
    expect(new Set(lanes.map(([own]) => own)).size).toBe(4);
  });

  test.each([
    { ratios: defaultGameConfig.gearRatios, gear: 6 },
    { ratios: [0.8, 1], gear: 1 },
    { ratios: [], gear: 0 },
  ])("is ridden in gear $gear", ({ ratios, gear }) => {
    expect(startGearIndex(ratios)).toBe(gear);
    const state = sprint({ gearRatios: ratios });
    pass(state, 8, input(300, 40));
    expect(state.racers[0].v).toBeGreaterThan(3);
  });
});

test.each([
  { name: "alone", draft: 0, speed: 11.2 },
  { name: "on a wheel", draft: 0.35, speed: 12.8 },
])("300 W hold $speed m/s $name", ({ draft, speed }) => {
  const state = racing([{ x: 0 }, { lane: draft ? 0 : 1, laneY: draft ? 0 : 1 }], {
    p: { botPower: 1, spread: 0, distances: [1e6] },
  });
  const [player, leader] = state.racers;
  for (let i = 0; i < 120 * 90; i++) {
    Object.assign(leader, { x: player.x + 1.8 + 0.2, v: player.v + 1 });
    stepSprint(state, input(300 / state.eff, 13), stepS);
    state.raceT = 8;
    state.slingPow = 0;
  }
  expect(player.v).toBeCloseTo(speed, 0);
  expect(Math.abs(player.v - speed)).toBeLessThan(0.12);
});

it("takes 26.3 s over 200 m from a standstill at 300 W", () => {
  const state = sprint({ ftpW: 60 });
  while (state.racers[0].finishT === null) stepSprint(state, input(300 / state.eff, 12), stepS);
  expect(state.racers[0].finishT).toBeCloseTo(26.3, 0);
  expect(Math.abs(state.racers[0].finishT - 26.3)).toBeLessThan(0.15);
});

describe("opponents", () => {
  it("react before they push, and reach their full power 1.5 s later", () => {
    const state = racing();
    const [, kira] = state.racers;
    Object.assign(kira, { react: 0.45, form: 1, x: 0 });
    const at = (raceT: number) => botPowerW(Object.assign(state, { raceT }), kira, 400);
    expect([0.44, 0.45 + 0.75, 1.95, 5, 6.1].map(at)).toEqual([0, 125, 250, 250, 188]);
  });

  test.each([
    { id: 1, kick: 1.42, fadesS: 14 },
    { id: 2, kick: 1.2, fadesS: 30 },
    { id: 3, kick: 1.34, fadesS: 18 },
  ])("number $id kicks once and fades after $fadesS s", ({ id, kick, fadesS }) => {
    const state = racing();
    const bot = Object.assign(state.racers[id], { react: 0, form: 1, kickAt: 0.6, x: 241 });
    const at = (raceT: number) => botPowerW(Object.assign(state, { raceT }), bot, 400) / 200;
    const after = [at(20), at(20 + fadesS), at(22 + fadesS), at(30 + fadesS)];
    expect([after[0], after[1]]).toEqual([kick, kick].map((value) => expect.closeTo(value)));
    expect(after[2]).toBeCloseTo((after[1] + after[3]) / 2);
    expect(after[3]).toBeLessThan(1.03);
    expect(state.events).toMatchObject([{ tag: "botKick", value: id }]);
  });

  test.each([
    { name: "stays stuck early on", x: 100, others: { x: 103, lane: 1, laneY: 1 }, lane: 1 },
    { name: "pulls out when stuck later", x: 200, others: { x: 203, lane: 1, laneY: 1 }, lane: 0 },
    { name: "looks for a wheel", x: 100, others: { x: 105, lane: 2, laneY: 2 }, lane: 2 },
    { name: "rides for itself near its kick", x: 250, others: { x: 255, lane: 2, laneY: 2 }, lane: 1 },
  ])("one that $name", ({ x, others, lane }) => {
    // Opponent 3 looks for a wheel more often than all others: in nine of ten seconds.
    const state = racing([
      { x: 0, lane: 3, laneY: 3 },
      { x: 0, lane: 3, laneY: 3 },
      others,
      { x, lane: 1, laneY: 1, kickAt: 0.66 },
    ]);
    const juno = state.racers[3];
    for (let second = 8; second < 14 && juno.lane === 1; second++) {
      juno.laneCool = 0;
      steerBot(Object.assign(state, { raceT: second }), juno, 400);
    }
    expect(juno.lane).toBe(lane);
  });
});

describe("the slipstream", () => {
  it("thins out over nine metres", () => {
    expect([-0.5, 0, 4.5, 9, 9.1].map(draftFraction)).toEqual([0, 0.35, 0.175, 0, 0]);
  });

  it("charges a slingshot, eases the trainer, and flings the rider forward as they pull out", () => {
    const state = racing([
      { lane: 0, laneY: 0, x: 100 },
      { lane: 0, laneY: 0, x: 103, v: 8 },
      { lane: 1, laneY: 1, x: 101 },
    ]);
    pass(state, 0.5);
    expect(sprintLogic.target(state)).toEqual({ kind: "ride", gradePct: 0, windMs: -3 });
    expect(state.sling).toBeGreaterThan(0.1);
    state.sling = 0.8;
    sprintAction(state, "right");
    expect([pass(state, stepS), state.slingPow]).toEqual([["laneBlocked"], 0]);
    state.racers[2].x = 50;
    sprintAction(state, "down");
    expect(pass(state, stepS)).toEqual(["lane", "sling"]);
    expect([state.slingPow > 0.79, state.sling, state.slingT]).toEqual([
      true,
      expect.closeTo(0, 2),
      expect.closeTo(2.5, 1),
    ]);
    expect(state.racers[0].power).toBeGreaterThan(state.eff * 200 * 1.2);
  });

  test.each([
    { name: "little charge", sling: 0.15, gapM: 3 },
    { name: "nobody near", sling: 0.9, gapM: 30 },
  ])("flings nobody with $name", ({ sling, gapM }) => {
    const state = racing(
      [
        { lane: 1, laneY: 1, x: 100 },
        { lane: 1, laneY: 1, x: 101.8 + gapM },
      ],
      { sling },
    );
    pass(state, stepS);
    sprintAction(state, "left");
    expect(pass(state, stepS)).toEqual(["lane"]);
  });
});

describe("the rider", () => {
  it("can't leave the road, nor ride through others", () => {
    const state = racing([
      { x: 100, v: 14 },
      { lane: 0, laneY: 0, x: 103, v: 6, kickAt: 2 },
    ]);
    sprintAction(state, "left");
    expect(pass(state, 1, input(800, 12))).toContain("blocked");
    const [player, ahead] = state.racers;
    expect(ahead.x - player.x).toBeGreaterThanOrEqual(1.949);
    expect(player.v).toBeLessThan(ahead.v + 0.1);
  });

  it("boosts once in each heat, and not after the line", () => {
    const state = racing();
    sprintAction(state, "special");
    sprintAction(state, "special");
    expect([pass(state, stepS), state.boosts]).toEqual([["boost"], 1]);
    const done = racing([{ finishT: 7 }]);
    sprintAction(done, "special");
    sprintAction(done, "right");
    expect(pass(done, stepS)).toEqual([]);
  });

  it("is told to shift once it has been true for three seconds", () => {
    const state = racing([{ v: 12 }]);
    const fast = input(500, 15);
    pass(state, 2.9, fast);
    expect(state.shiftHint).toBe(0);
    pass(state, 0.2, fast);
    expect(state.shiftHint).toBe(1);
    pass(state, stepS, input(500, 18));
    expect(state.shiftHint).toBe(0);
  });

  it("hears of a place won or lost, but not in the turmoil of the start", () => {
    const rival = [
      { x: 100, v: 12 },
      { x: 101, v: 5 },
    ];
    expect([pass(racing(rival, { place: 2 }), 1), pass(racing(rival, { place: 2, raceT: 1 }), 1)]).toEqual([
      ["overtake"],
      [],
    ]);
    expect(
      pass(
        racing([
          { x: 101, v: 5 },
          { x: 100, v: 12 },
        ]),
        1,
      ),
    ).toEqual(["overtaken"]);
  });

  it("has one rival: the next ahead, or else the next behind", () => {
    const state = racing([{ x: 50, v: 10 }, { x: 70 }, { x: 55 }, { x: 40 }]);
    const gap = () => [nearestRival(state)?.id, rivalGapS(state.racers[0], nearestRival(state)!)];
    expect(gap()).toEqual([2, 0.5]);
    state.racers[0].x = 90;
    expect(gap()).toEqual([1, -2.5]);
    state.racers[0].x = 70;
    expect([racerPlace(state, state.racers[0]), nearestRival(state)?.id]).toEqual([1, 1]);
  });
});

test.each([
  [1, 18, 200, 140],
  [2, 41, 400, 60],
  [4, 440, 200, 15],
])("place %i in %f s over %i m: %i points", (place, seconds, distanceM, points) => {
  expect(heatPointsFor(place, seconds, distanceM)).toBe(points);
});

describe("the end of a heat", () => {
  it("comes after four minutes for somebody who doesn't pedal", () => {
    const state = sprint({ difficulty: "easy" });
    pass(state, 245, input(0));
    expect(state.results).toMatchObject([{ place: 4, points: 15, times: { 0: expect.closeTo(440, 0) } }]);
  });

  it("gives a dead heat to the rider", () => {
    const state = racing([{ finishT: 40 }, { finishT: 40 }, { finishT: 41 }, { finishT: 39.5 + 2 }], { raceT: 44.1 });
    expect(pass(state, stepS)).toEqual(["heatEnd"]);
    expect([state.results[0].order, state.wins, state.phase]).toEqual([[0, 1, 2, 3], 1, "between"]);
    expect(sprintLogic.target(state)).toEqual({ kind: "ride", gradePct: 0, windMs: 0 });
    expect(pass(state, 5.6)).toEqual(["gear"]);
    expect([state.heat, state.phase, state.boostUsed]).toEqual([1, "lights", false]);
  });
});

/** Mean number of wins in three heats, and mean place, over 20 games. */
function season(style: SprintStyle, difficulty: GameDifficulty) {
  const [all, ride] = [{ wins: 0, places: 0 }, input()];
  for (const seed of seeds) {
    const state = sprint({ difficulty, seed });
    const legs = createSprinter(style);
    while (!state.over) {
      legs(state, ride);
      stepSprint(state, ride, stepS);
      for (const { tag, value } of state.events) if (tag === "gear") ride.gear = value!;
      state.events.length = 0;
    }
    all.wins += state.wins;
    for (const { place } of state.results) all.places += place;
  }
  return { wins: all.wins / seeds.length, place: all.places / seeds.length / 3 };
}

test.each<{ difficulty: GameDifficulty; wins: number; place: number } & SprintStyle>([
  { difficulty: "easy", power: 1, shifts: "keen", wins: 2, place: 1.3 },
  { difficulty: "medium", power: 1, shifts: "keen", wins: 0.4, place: 2.4 },
  { difficulty: "medium", power: 1.1, shifts: "keen", wins: 2.9, place: 1 },
  { difficulty: "medium", power: 1.1, shifts: "told", wins: 1.2, place: 1.7 },
  { difficulty: "medium", power: 1.1, shifts: "never", wins: 0, place: 4 },
  { difficulty: "hard", power: 1, shifts: "keen", wins: 0, place: 3.8 },
  { difficulty: "hard", power: 1, shifts: "keen", drafts: true, boostAtM: 80, wins: 0, place: 3.1 },
])("$difficulty, riding $power of the FTP, shifting $shifts: $wins wins", ({ difficulty, wins, place, ...style }) => {
  const results = season(style, difficulty);
  expect(Math.abs(results.wins - wins)).toBeLessThan(0.25);
  expect(Math.abs(results.place - place)).toBeLessThan(0.2);
});

it("rides on without a number for the power", () => {
  const state = sprint();
  pass(state, 30, input(Number.NaN));
  expect([state.pSmooth, state.racers[0].x]).toEqual([0, 0]);
  expect([0, 30, 70, 95, 200].map(cadenceEfficiency)).toEqual([0.4, 0.55, 0.925, 1, 0.3]);
});

it("shows itself near the line, on the wheel of the second", () => {
  const session = sprintGame.preview({ ...defaultGameConfig, seed: 7 });
  expect([session.over, session.drainEvents()]).toEqual([false, []]);
  expect(sprintGame.diffHint("medium", 250)).toBe("Gegner mit 238 W, 200 / 300 / 400 m");
});

const heat = (place: number, ownS = 20, bestS = 18) => ({ order: [], times: [ownS, bestS, 30, 30], points: 0, place });
const good = { effSum: 98, effN: 100, boosts: 3, draftMeters: 200 };

test.each([
  { name: "nothing ridden", results: [], wins: 0, stars: 0, tip: "Tritt beim grünen Licht" },
  { name: "three wins", results: [heat(1), heat(1), heat(1)], wins: 3, stars: 3, tip: "Perfekt" },
  { name: "two wins", results: [heat(1), heat(1), heat(2, 20, 19.66)], wins: 2, stars: 2, tip: "Knapp! Nur 0,34 s" },
  { name: "one win", results: [heat(1), heat(3), heat(4)], wins: 1, stars: 1, tip: "Starke Sprints!" },
  {
    name: "second places",
    results: [heat(2), heat(2), heat(2)],
    wins: 0,
    stars: 1,
    tip: "Tipp: Bleib im Windschatten",
  },
  { name: "wrong gears", results: [heat(3), heat(3), heat(3)], wins: 0, effSum: 80, stars: 0, tip: "Tipp: Schalte" },
  {
    name: "no boosts",
    results: [heat(3), heat(3), heat(3)],
    wins: 0,
    boosts: 2,
    stars: 0,
    tip: "Tipp: Heb dir den Antritt",
  },
  {
    name: "always in the wind",
    results: [heat(3), heat(3), heat(3)],
    wins: 0,
    draftMeters: 80,
    stars: 0,
    tip: "Tipp: Fahr dicht",
  },
])("$name: $stars stars and one piece of advice", ({ stars, tip, ...fields }) => {
  const state = { ...sprint(), ...good, ...fields };
  expect([sprintStars(state), sprintTip(state).slice(0, tip.length)]).toEqual([stars, tip]);
  expect(summarizeSprint(state).stats[0].value).toBe(`${fields.wins}/${fields.results.length}`);
});
