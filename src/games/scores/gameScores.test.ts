import { expect, it, test } from "vitest";
import { FakeStorage } from "../../../tests/tools/fakeStorage";
import { TextStore } from "../../core/storage";
import type { GameScoreEntry } from "../records";
import { hasSeenGame, markGameSeen, readSeenGames } from "./gameChoices";
import { compareWithBest, loadGameScores, recordGameScore } from "./gameScores";

const key = "quenmark.games.scores.v1";
const entry = (score: number, at = 1, more = {}): GameScoreEntry => ({ score, at, diff: "easy", ...more });
const storeOf = (value: unknown, size?: number) =>
  new TextStore(() => new FakeStorage({ [key]: typeof value === "string" ? value : JSON.stringify(value) }, size));

test.each([
  { stored: "a broken text", value: "{", flight: undefined },
  { stored: "a list", value: [entry(1)], flight: undefined },
  {
    stored: "unknown difficulties and missing dates",
    value: { flight: [entry(1, 1, { diff: "Mittel" }), { score: 2, diff: "easy" }, null, entry(3)] },
    flight: [entry(3)],
  },
  {
    stored: "odd numbers",
    value: { flight: [entry(12.6, 1, { stars: 4.4 }), entry(2, 1, { stars: "2" }), entry(1, 1, { stars: -1 })] },
    flight: [entry(13, 1, { stars: 3 }), entry(2), entry(1, 1, { stars: 0 })],
  },
  {
    stored: "too many",
    value: { flight: Array.from({ length: 14 }, (_, i) => entry(i)) },
    flight: Array.from({ length: 10 }, (_, i) => entry(13 - i)),
  },
])("reads $stored", ({ value, flight }) => {
  expect(loadGameScores(storeOf(value)).flight).toEqual(flight);
});

it("puts a run behind older ones of the same score, and leaves out what isn't among the best ten", () => {
  const store = storeOf({ flight: Array.from({ length: 10 }, (_, i) => entry(100 - i)) });
  expect(recordGameScore("flight", entry(100, 2), store).rank).toBe(2);
  expect(recordGameScore("flight", entry(91, 3), store)).toMatchObject({ rank: null, list: { length: 10 } });
  expect(loadGameScores(store).flight.map(({ score }) => score)).toEqual([100, 100, 99, 98, 97, 96, 95, 94, 93, 92]);
});

it("gives the list also where nothing can be stored", () => {
  const store = new TextStore(() => new FakeStorage({}, 5));
  expect(recordGameScore("flight", entry(0), store)).toEqual({ list: [entry(0)], rank: 1 });
  expect([loadGameScores(store), markGameSeen("flight", store)]).toEqual([{}, false]);
});

test.each([
  [null, 0, { record: false, delta: null }],
  [null, 5, { record: true, delta: null }],
  [3800, 4001, { record: true, delta: 201 }],
  [3800, 3800, { record: false, delta: 0 }],
  [3800, 3700, { record: false, delta: -100 }],
])("with a best of %s, %s is %j", (best, score, expected) => {
  expect(compareWithBest(best, score)).toEqual(expected);
});

it("remembers which games were explained", () => {
  const store = new TextStore(() => new FakeStorage({ "quenmark.games.seen.v1": '[1,"beat"]' }));
  expect([markGameSeen("flight", store), hasSeenGame("flight", store), readSeenGames(store)]).toEqual([
    true,
    true,
    ["beat", "flight"],
  ]);
});
