import { expect, it, test } from "vitest";
import { defaultGameConfig } from "../kit/defaultConfig";
import { gameDifficulties, type GameDifficulty } from "../records";
import { createFlight, stepFlight } from "./flightRules";
import { ringPower, stormHit, type FlightState } from "./flightState";
import { findWay, noWay, wantedChange, type FlightWay } from "./way";

const stepS = 1 / 60;
const held = new Set<never>();

function fly(
  difficulty: GameDifficulty,
  seed: number,
  ride: (state: FlightState, way: FlightWay) => number,
  look?: (state: FlightState, way: FlightWay) => void,
): FlightState {
  const state = createFlight({ ...defaultGameConfig, difficulty, seed });
  const way = noWay();
  while (!state.over) {
    findWay(state, way);
    look?.(state, way);
    stepFlight(state, { powerW: ride(state, way), cadenceRpm: 85, gear: 9, held }, stepS);
  }
  return state;
}

test.each(gameDifficulties)(
  "who rides the watts shown, a little late, passes the storms and still meets the rings: %s",
  (difficulty) => {
    const sum = { hits: 0, rings: 0, crashes: 0 };
    for (let seed = 1; seed <= 12; seed++) {
      const shown: number[] = [];
      const { ringsHit, ringsPassed, crashes } = fly(difficulty, seed, (_, { powerW }) => {
        shown.push(powerW);
        return shown.at(-13) ?? powerW;
      });
      sum.hits += ringsHit;
      sum.rings += ringsPassed;
      sum.crashes += crashes;
    }
    expect(sum.hits / sum.rings).toBeGreaterThan(0.97);
    // Riders who ignore the warnings crash 17 times in each flight on hard courses.
    expect(sum.crashes).toBeLessThan(3);
  },
);

it("never agrees with a rider on the way into a storm", () => {
  let crashes = 0;
  for (let seed = 1; seed <= 12; seed++) {
    const last: number[] = [];
    let before = 0;
    fly(
      "hard",
      seed,
      (state, { ring }) => (ring ? ringPower(state, ring) : 0),
      (state, way) => {
        if (state.crashes > before) {
          crashes++;
          expect(last.slice(-30)).not.toContain(0);
        }
        before = state.crashes;
        last.push(wantedChange(state, way));
      },
    );
  }
  expect(crashes).toBeGreaterThan(50);
});

it.each([
  { shieldT: 0, goesRound: true },
  { shieldT: 1, goesRound: true },
  { shieldT: 4, goesRound: false },
])("goes round a storm unless the shield lasts until behind it: $shieldT s", ({ shieldT, goesRound }) => {
  const state: FlightState = {
    ...createFlight(defaultGameConfig),
    shieldT,
    rings: [{ x: 80, y: 40, r: 10, state: 0, perfect: false, series: false }],
    storms: [{ x: 40, y: 38, r: 9, hit: false }],
  };
  const way = noWay();
  findWay(state, way);
  expect([way.storm !== null, way.y > 40]).toEqual([goesRound, goesRound]);
});

it("asks past a storm for watts that may be a little off on either side, and agrees with who rides them", () => {
  for (const [stormY, side] of [
    [38, 1],
    [42, -1],
  ] as const) {
    const state: FlightState = {
      ...createFlight(defaultGameConfig),
      alt: 40,
      rings: [{ x: 80, y: 40, r: 10, state: 0, perfect: false, series: false }],
      storms: [{ x: 40, y: stormY, r: 9, hit: false }],
    };
    const way = noWay();
    findWay(state, way);
    for (const off of [-way.half, way.half]) expect(stormHit(state.storms[0], 40, way.y + 0.99 * off)).toBe(false);
    state.alt = way.y;
    state.pSmooth = 5 * Math.round(way.powerW / 5);
    expect([way.side, wantedChange(state, way)]).toEqual([side, 0]);
  }
});
