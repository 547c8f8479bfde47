import { describe, expect, it, test } from "vitest";
import type { ControllerButton } from "../../core/records";
import { defaultGameConfig } from "../kit/defaultConfig";
import { gameDifficulties, type GameConfig, type GameDifficulty } from "../records";
import { extendCourse } from "./course";
import { flightGame } from "./flightGame";
import { flightLevels } from "./flightLevels";
import { createFlight, flightAction, flightLogic, stepFlight } from "./flightRules";
import {
  altitudeForPower,
  fractionForAltitude,
  ringPoints,
  ringStates,
  zoneShift,
  type FlightState,
} from "./flightState";
import { flightStars, flightTip, summarizeFlight } from "./flightSummary";
import { pilot } from "./pilot";

const input = (powerW = 120) => ({ powerW, cadenceRpm: 85, gear: 9, held: new Set<ControllerButton>() });
const flight = (fields: Partial<GameConfig> = {}) => createFlight({ ...defaultGameConfig, ...fields });
const seeds = Array.from({ length: 20 }, (_, i) => i + 1);

/** An open sky with one ring or storm close ahead. */
function meeting(fields: Partial<FlightState>): FlightState {
  const state = { ...flight(), rings: [], storms: [], zones: [], genX: 1e9, ...fields };
  stepFlight(state, input(), 1 / 120);
  return state;
}

const ring = { x: 0.1, y: 40, r: 10.5, state: ringStates.ahead, perfect: false, series: false };
const storm = { x: 5, y: 45, r: 9.5, hit: false };
const tags = ({ events }: FlightState) => events.map(({ tag }) => tag);

describe("the course", () => {
  it("is the same for a seed everywhere, however it is asked for", () => {
    const { rings } = flight({ difficulty: "easy", seed: 42 });
    expect(rings.slice(0, 3).map(({ x, y }) => [x.toFixed(3), y.toFixed(3)])).toEqual([
      ["138.132", "16.923"],
      ["217.232", "40.000"],
      ["302.317", "16.923"],
    ]);
    const [atOnce, bitByBit] = [flight(), flight()];
    extendCourse(atOnce, 3000);
    for (let x = 600; x <= 3000; x += 7) extendCourse(bitByBit, x);
    expect(bitByBit).toEqual(atOnce);
  });

  test.each(gameDifficulties)("asks for no more than legs can follow: %s", (difficulty) => {
    const { jumpCap, gapS, speed } = flightLevels[difficulty];
    let series = 0;
    for (const seed of seeds) {
      const state = flight({ difficulty, seed });
      extendCourse(state, 4000);
      const power = state.rings.map(({ x, y }) => fractionForAltitude(state.p, y, zoneShift(state, x)));
      state.rings.forEach(({ x, y }, i) => {
        expect(y >= 10 && y <= 90).toBe(true);
        if (i === 0) return;
        const gapM = x - state.rings[i - 1].x;
        // At the lowest and highest places for rings the wind may ask for more.
        if (y > 10 && y < 90) expect(Math.abs(power[i] - power[i - 1])).toBeLessThanOrEqual(jumpCap + 1e-9);
        if (gapM > gapS[0] * speed - 1e-6) return;
        series++;
        expect(gapM).toBeCloseTo(1.5 * speed);
        expect(state.storms.filter((one) => one.x > x - gapM && one.x < x)).toEqual([]);
      });
      state.zones.slice(1).forEach(({ x0 }, i) => expect(x0 - state.zones[i].x1).toBeGreaterThan(140));
    }
    expect(series).toBeGreaterThan(20);
  });
});

/** Share of rings that riders hit, and how often they crash, averaged over 20 courses. */
function average(difficulty: GameDifficulty, dodges: boolean) {
  const sum = { hits: 0, rings: 0, crashes: 0 };
  for (const seed of seeds) {
    const state = flight({ difficulty, seed });
    const rider = input();
    while (!state.over) {
      pilot(state, rider, dodges);
      stepFlight(state, rider, 1 / 120);
    }
    sum.hits += state.ringsHit;
    sum.rings += state.ringsPassed;
    sum.crashes += state.crashes;
  }
  return { hitShare: sum.hits / sum.rings, crashes: sum.crashes / seeds.length };
}

test.each([
  { difficulty: "easy", never: 5, dodging: 0 },
  { difficulty: "medium", never: 10, dodging: 1 },
  { difficulty: "hard", never: 17, dodging: 2 },
] as const)(
  "who rides the ring's watts gets through it and meets storms on the way: $difficulty",
  ({ difficulty, never, dodging }) => {
    const [straight, keen] = [average(difficulty, false), average(difficulty, true)];
    expect(Math.min(straight.hitShare, keen.hitShare)).toBeGreaterThan(0.985);
    expect(Math.abs(straight.crashes - never)).toBeLessThan(1.5);
    expect(Math.abs(keen.crashes - dodging)).toBeLessThan(1);
  },
);

describe("rings", () => {
  test.each([
    { combo: 0, alt: 40, score: 150, events: ["ring"] },
    { combo: 2, alt: 45, score: 200, events: ["ring", "level"] },
    { combo: 4, alt: 40, score: 250, events: ["ring", "shield"] },
    { combo: 29, alt: 50, score: 500, events: ["ring", "shield"] },
    { combo: 4, alt: 51, score: 0, events: ["miss"] },
  ])("after $combo in a row, met at $alt: $events", ({ combo, alt, score, events }) => {
    const state = meeting({ rings: [{ ...ring }], combo, alt });
    expect([state.score, tags(state), state.combo]).toEqual([score, events, score ? combo + 1 : 0]);
  });

  it("gives no third shield", () => {
    expect(tags(meeting({ rings: [{ ...ring }], combo: 4, shields: 2 }))).toEqual(["ring"]);
    expect(ringPoints(3, true)).toBe(250);
  });
});

describe("storms", () => {
  test.each([
    { name: "costs points, never more than there are", fields: { score: 30 }, score: 0, events: ["crash"], combo: 0 },
    { name: "does nothing right after another", fields: { score: 300, invulnT: 1 }, score: 300, events: [], combo: 4 },
    { name: "bursts at a shield", fields: { score: 300, shieldT: 1 }, score: 350, events: ["zap"], combo: 4 },
  ])("one $name", ({ fields, score, events, combo }) => {
    const state = meeting({ storms: [{ ...storm }], combo: 4, ...fields });
    expect([state.score, tags(state), state.combo]).toEqual([score, events, combo]);
    stepFlight(state, input(), 1 / 120);
    expect(state.events).toHaveLength(events.length);
  });

  it("raises one shield at a time, of those that were earned", () => {
    const state = flight();
    flightAction(state, "special");
    expect(state.shieldT).toBe(0);
    state.shields = 2;
    flightAction(state, "special");
    flightAction(state, "special");
    expect([state.shields, state.shieldT, tags(state)]).toEqual([1, 5, ["shieldOn"]]);
  });
});

it("makes the trainer heavier in a head wind, gently and within its limits", () => {
  const state = {
    ...flight({ difficulty: "hard", maxGradePct: 4 }),
    zones: [{ x0: 0, x1: 1e6, kind: "head" as const }],
  };
  for (let i = 0; i < 120; i++) stepFlight(state, input(), 1 / 120);
  expect(flightLogic.target(state)).toEqual({ kind: "ride", gradePct: 0.8 });
  for (let i = 0; i < 1200; i++) stepFlight(state, input(), 1 / 120);
  expect(flightLogic.target(state)).toEqual({ kind: "ride", gradePct: 4 });
});

it("flies on without a number for the power, and ends in time", () => {
  const state = flight();
  for (let i = 0; i < 130 * 180; i++) stepFlight(state, input(Number.NaN), 1 / 120);
  expect([state.over, state.ringsPassed > 30, Number.isFinite(state.alt), tags(state).at(-1)]).toEqual([
    true,
    true,
    true,
    "end",
  ]);
});

it("knows how high a share of the rider's power carries", () => {
  const { medium } = flightLevels;
  expect([0.4, 0.4 - 0.12, 0.4 + 0.1].map((fraction) => Math.round(altitudeForPower(fraction, medium)))).toEqual([
    0, 0, 14,
  ]);
  expect(flightGame.diffHint("medium", 250)).toBe("Flughöhe von 100 bis 275 W");
});

test.each([
  { ringsHit: 0, ringsPassed: 0, crashes: 0, stars: 0, tip: "Tritt an" },
  { ringsHit: 10, ringsPassed: 10, crashes: 0, stars: 3, tip: "Makelloser" },
  { ringsHit: 10, ringsPassed: 10, crashes: 3, stars: 2, tip: "Gewittern" },
  { ringsHit: 7, ringsPassed: 10, missLow: 3, stars: 1, tip: "Früher Leistung" },
  { ringsHit: 7, ringsPassed: 10, missHigh: 3, stars: 1, tip: "Früher nachlassen" },
  { ringsHit: 7, ringsPassed: 10, missLow: 2, missHigh: 2, stars: 1, tip: "Auf die Wattzahl" },
  { ringsHit: 9, ringsPassed: 10, perfects: 2, stars: 2, tip: "Für den Perfekt-Bonus" },
  { ringsHit: 9, ringsPassed: 10, perfects: 8, stars: 2, tip: "Starker Flug!" },
])(
  "$ringsHit of $ringsPassed rings, $crashes crashes: $stars stars and one piece of advice",
  ({ stars, tip, ...counts }) => {
    const state = { ...flight(), ...counts };
    expect([flightStars(state), flightTip(state, stars).startsWith(tip)]).toEqual([stars, true]);
    expect(summarizeFlight(state).stats[0].value).toBe(`${counts.ringsHit}/${counts.ringsPassed}`);
  },
);
