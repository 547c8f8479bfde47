import { describe, expect, it, test } from "vitest";
import type { ControllerButton } from "../../core/records";
import { defaultGameConfig } from "../kit/defaultConfig";
import { gameDifficulties, type GameConfig, type GameDifficulty } from "../records";
import { avalancheGame } from "./avalancheGame";
import { avalancheLevels } from "./avalancheLevels";
import { avalancheAction, avalancheLogic, createAvalanche, stepAvalanche } from "./avalancheRules";
import {
  avalancheAltitudeAt,
  avalancheGradeAt,
  avalanchePower,
  avalancheSpeed,
  clearBonus,
  riddenPower,
  type AvalancheState,
} from "./avalancheState";
import { avalancheResultNote, avalancheStars, summarizeAvalanche } from "./avalancheSummary";
import { climb } from "./climber";

const rider = (powerW = 200) => ({ powerW, cadenceRpm: 85, gear: 9, held: new Set<ControllerButton>() });
const pass = (fields: Partial<GameConfig> = {}) => createAvalanche({ ...defaultGameConfig, ...fields });
const seeds = Array.from({ length: 20 }, (_, i) => i + 1);
const tags = ({ events }: AvalancheState) => events.map(({ tag }) => tag);

function ride(state: AvalancheState, seconds: number, powerW?: number): AvalancheState {
  for (let i = Math.round(120 * seconds); i > 0; i--) stepAvalanche(state, rider(powerW), 1 / 120);
  return state;
}

/** Returns a run just after the rider met what `fields` puts on the otherwise empty road. */
const meeting = (fields: Partial<AvalancheState>) =>
  ride({ ...pass(), x: 100, v: 5, avX: 60, obstacles: [], pickups: [], ...fields }, 1 / 120);

describe("the course", () => {
  it("is the same for a seed everywhere", () => {
    const { length, obstacles } = pass({ difficulty: "easy", ftpW: 120, massKg: 95, seed: 1 });
    expect([length, ...obstacles.map(({ x }) => x.toFixed(3))]).toEqual([
      442,
      "80.000",
      "178.702",
      "265.766",
      "338.511",
    ]);
  });

  test.each(gameDifficulties)("leaves room to jump, and keeps to the trainer's limits: %s", (difficulty) => {
    for (const seed of seeds) {
      const { length, grades, obstacles, pickups } = pass({ difficulty, seed, maxGradePct: 4 });
      const lowest = avalancheLevels[difficulty].grades[0];
      expect(grades.every((grade) => grade >= lowest - 1e-5 && grade <= 4 + 1e-5)).toBe(true);
      expect(grades.slice(0, 70).every((grade) => grade === lowest)).toBe(true);
      obstacles
        .slice(1)
        .forEach(({ x }, i) => expect(x - obstacles[i].x).toBeGreaterThan(difficulty === "easy" ? 69 : 9.9));
      expect(obstacles[0].x >= 80 && obstacles.at(-1)!.x < length).toBe(true);
      for (const { x, kind } of pickups) {
        const nearest = Math.min(...obstacles.map((obstacle) => Math.abs(obstacle.x - x)));
        if (kind === "gem") expect(nearest).toBeGreaterThanOrEqual(6);
      }
      expect(pickups.some(({ kind }) => kind !== "gem")).toBe(true);
    }
  });

  test.each([
    { ftpW: 0, length: 300 },
    { ftpW: 40, length: 300 },
    { ftpW: 20_000, length: 4000 },
  ])("is $length m long for $ftpW W", ({ ftpW, length }) => {
    const state = pass({ ftpW, difficulty: "easy" });
    expect(state.length).toBe(length);
    expect(avalancheGradeAt(state, length)).toBe(1);
    expect(avalancheAltitudeAt(state, length + 100) - avalancheAltitudeAt(state, length)).toBeCloseTo(1);
  });
});

test.each([
  { share: 0.75, result: "caught" },
  { share: 1, result: "summit" },
])("who always rides $share of the watts that are needed ends like this: $result", ({ share, result }) => {
  for (const difficulty of gameDifficulties)
    for (const seed of seeds.slice(0, 6)) {
      const state = { ...pass({ difficulty, seed }), obstacles: [], pickups: [] };
      while (!state.result) stepAvalanche(state, rider(share * avalanchePower(state)), 1 / 60);
      expect(state.result, `${difficulty}, seed ${seed}`).toBe(result);
    }
});

/** How many of 20 riders reach the summit. They jump cleanly, and use their extras once the avalanche is close. */
function summits(difficulty: GameDifficulty, power: number): number {
  return seeds.filter((seed) => {
    const state = pass({ difficulty, seed });
    const input = rider();
    while (!state.over) {
      climb(state, input, { power, jumpS: 0.35, itemGapM: 10 });
      stepAvalanche(state, input, 1 / 60);
    }
    expect(state.crashes).toBe(0);
    return state.result === "summit";
  }).length;
}

test.each([
  { difficulty: "easy", atFtp: [20, 20], below: [20, 20] },
  { difficulty: "medium", atFtp: [20, 20], below: [4, 14] },
  { difficulty: "hard", atFtp: [11, 16], below: [0, 0] },
] as const)(
  "who holds their FTP gets up more often than who holds 90 % of it: $difficulty",
  ({ difficulty, atFtp, below }) => {
    const [strong, weak] = [summits(difficulty, 1), summits(difficulty, 0.9)];
    expect(strong >= atFtp[0] && strong <= atFtp[1], `${strong} of 20`).toBe(true);
    expect(weak >= below[0] && weak <= below[1], `${weak} of 20`).toBe(true);
  },
);

describe("the avalanche", () => {
  test.each([
    { gap: 100, factor: 1.32 },
    { gap: 200, factor: 1.35 },
    { gap: 70, factor: 1.08 },
    { gap: 60, factor: 1 },
    { gap: 12, factor: 1 },
    { gap: 10, factor: 0.96 },
  ])("runs at $factor of its speed with a gap of $gap m", ({ gap, factor }) => {
    const state = { ...pass(), avStarted: true, t: 60, avX: 300 };
    const usual = avalancheSpeed({ ...state, x: 340 });
    expect(avalancheSpeed({ ...state, x: 300 + gap }) / usual).toBeCloseTo(factor, 6);
  });

  it("waits three seconds, and stands while it is frozen", () => {
    const state = ride(pass(), 3);
    expect([state.avX, tags(state)]).toEqual([-48, []]);
    ride(state, 6);
    expect([state.avV > 2, tags(state)]).toEqual([true, ["rumble"]]);
    state.item = "freeze";
    avalancheAction(state, "special");
    avalancheAction(state, "special");
    expect([state.freezeT, state.item, tags(state)]).toEqual([5, null, ["rumble", "freeze"]]);
    ride(state, 4.5);
    expect(state.avV).toBe(0);
    ride(state, 1.5);
    expect(state.avV).toBeGreaterThan(1);
  });

  it("pays for getting away, each time that it was close", () => {
    const state = ride({ ...pass(), x: 100, avX: 92, avStarted: true, pickups: [] }, 1 / 120);
    ride(Object.assign(state, { avX: 85 }), 1 / 120);
    expect(tags(state)).toEqual([]);
    ride(Object.assign(state, { avX: 70 }), 2 / 120);
    expect([tags(state), state.bonus]).toEqual([["escape"], 100]);
  });

  it("ends the run where it catches the rider", () => {
    const state = ride({ ...pass(), x: 100, avX: 101, avStarted: true, v: 5, streak: 4, pickups: [] }, 1 / 120);
    expect([state.result, state.v, state.streak, state.avX, tags(state)]).toEqual([
      "caught",
      0,
      0,
      state.x,
      ["caught"],
    ]);
    avalancheAction(state, "confirm");
    ride(state, 1.4);
    expect([state.over, tags(state)]).toEqual([false, ["caught"]]);
    expect(ride(state, 0.2).over).toBe(true);
  });
});

const rock = { x: 100.02, kind: "rock" as const, state: 0 };

describe("jumps", () => {
  test.each([
    { hopT: 0.04, streak: 0, events: ["crash"], bonus: 0 },
    { hopT: 0.1, streak: 0, events: ["clear"], bonus: 50 },
    { hopT: 0.34, streak: 0, events: ["perfect"], bonus: 75 },
    { hopT: 0.34, streak: 2, events: ["perfect", "streak"], bonus: 100 },
    { hopT: 0.55, streak: 11, events: ["clear", "streak"], bonus: 150 },
    { hopT: 0.66, streak: 5, events: ["crash"], bonus: 0 },
  ])("$hopT s old after $streak others: $events", ({ hopT, streak, events, bonus }) => {
    const state = meeting({ obstacles: [{ ...rock }], hopT, streak });
    const fell = events[0] === "crash";
    expect([tags(state), state.bonus, state.streak, state.v < 2]).toEqual([events, bonus, fell ? 0 : streak + 1, fell]);
    ride(state, 0.1);
    expect(state.clears + state.crashes).toBe(1);
  });

  it("begin on the ground only", () => {
    const state = pass();
    avalancheAction(state, "confirm");
    ride(state, 0.5);
    avalancheAction(state, "up");
    ride(state, 0.3);
    avalancheAction(state, "up");
    expect(tags(state)).toEqual(["hop", "land", "hop"]);
    expect([2, 3, 5, 8, 12].map(clearBonus)).toEqual([50, 75, 100, 125, 150]);
  });
});

describe("what lies on the road", () => {
  test.each([
    { kind: "gem", high: false, events: ["gem"], score: 120 },
    { kind: "gem", high: true, events: [], score: 100 },
    { kind: "gem", high: true, hopT: 0.3, events: ["gem"], score: 120 },
    { kind: "wind", high: false, events: ["item"], score: 100 },
    { kind: "wind", high: false, item: "freeze", events: ["itemBonus"], score: 200 },
  ] as const)("$kind, high: $high, with $item in hand: $events", ({ kind, high, events, score, ...fields }) => {
    const state = meeting({ pickups: [{ x: 100.02, kind, high, taken: false }], ...fields });
    expect([tags(state), state.score, state.item]).toEqual([
      events,
      score,
      "item" in fields ? fields.item : kind === "wind" ? kind : null,
    ]);
    expect(ride(state, 0.5).pickups[0].taken).toBe(true);
  });
});

it("makes the trainer lighter in a tail wind, gently and within its limits", () => {
  const state = { ...pass({ difficulty: "hard", minGradePct: 1 }), item: "wind" as const };
  expect(avalancheLogic.target(state)).toEqual({ kind: "ride", gradePct: 3 });
  avalancheAction(state, "special");
  expect(avalancheLogic.target(ride(state, 0.4))).toEqual({ kind: "ride", gradePct: 2.4 });
  expect(avalancheLogic.target(ride(state, 2))).toEqual({ kind: "ride", gradePct: 1 });
});

it("knows the rider's watts before the start, and stands still", () => {
  const state = pass();
  for (let i = 0; i < 180; i++) avalancheLogic.wait!(state, rider(180), 1 / 60);
  expect([riddenPower(state), state.x, state.t]).toEqual([expect.closeTo(180, -1), 0, 0]);
});

it("goes on without a number for the power", () => {
  const state = ride(pass(), 5, Number.NaN);
  expect(Object.values(state).filter(Number.isNaN)).toEqual([]);
  expect(ride(state, 30, Number.NaN)).toMatchObject({ result: "caught", over: true, score: 0 });
});

it("rolls out on the summit with the lead counted once", () => {
  const start = pass();
  const state = ride(
    { ...start, x: start.length - 0.01, avX: start.length - 30.4, avStarted: true, v: 5, obstacles: [], pickups: [] },
    1 / 120,
  );
  const { score } = state;
  expect([state.result, score]).toEqual(["summit", start.length + 1000 + 152]);
  ride(state, 3);
  expect([state.over, state.score, tags(state)]).toEqual([true, score, ["summit"]]);
  expect(summarizeAvalanche(state)).toMatchObject({
    title: "Gipfel erreicht!",
    stars: 3,
    stats: [{ value: `${start.length} m` }, { value: "0" }, {}, {}, { label: "Vorsprung", value: "30 m" }],
  });
});

test.each([
  { result: "summit", crashes: 0, finishGap: 25, stars: 3, note: "Saubere Flucht" },
  { result: "summit", crashes: 0, finishGap: 20, stars: 2, note: "Gipfel erreicht." },
  { result: "summit", crashes: 1, finishGap: 14, stars: 2, note: "Knapp geschafft!" },
  { result: "summit", crashes: 2, finishGap: 60, stars: 1, note: "Gipfel! Spring" },
  { result: "caught", x: 900, crashes: 3, stars: 1, note: "So knapp: nur noch 100 m" },
  { result: "caught", x: 600, crashes: 3, stars: 1, note: "Die Stürze" },
  { result: "caught", x: 599, item: "wind", stars: 0, note: "Du hattest noch" },
  { result: "caught", x: 100, t: 39, stars: 0, note: "Tritt gleich" },
  { result: "caught", x: 100, t: 40, stars: 0, note: "Halte die Leistung" },
] as const)(
  "$result with $crashes crashes, $finishGap m ahead: $stars stars and one piece of advice",
  ({ stars, note, ...fields }) => {
    const state = { ...pass(), length: 1000, ...fields };
    expect([avalancheStars(state), avalancheResultNote(state).startsWith(note)]).toEqual([stars, true]);
  },
);

it("shows itself on the way, and says how steep it gets", () => {
  const preview = avalancheGame.preview({ ...defaultGameConfig, seed: 7 });
  expect([preview.time > 6.6, preview.score, preview.drainEvents()]).toEqual([true, 0, []]);
  expect(avalancheGame.diffHint("hard", 250)).toBe("Steigung 3 bis 10 %");
});
