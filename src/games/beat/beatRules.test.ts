import { describe, expect, it, test } from "vitest";
import { bytesPerCall } from "../../../tests/tools/bytesPerCall";
import type { ControllerButton } from "../../core/records";
import { defaultGameConfig } from "../kit/defaultConfig";
import { gameDifficulties, type GameConfig, type GameDifficulty } from "../records";
import { beatGame } from "./beatGame";
import { beatLevels } from "./beatLevels";
import { beatButton, beatLogic, createBeat, stepBeat } from "./beatRules";
import { bandCentreAt, hitPoints, type BeatState } from "./beatState";
import { beatCoachKey, beatMeanOffset, beatStars, summarizeBeat } from "./beatSummary";
import { keenPlayer, playBeat, type PlayingStyle } from "./player";

const input = (cadenceRpm = 85) => ({ powerW: 150, cadenceRpm, gear: 9, held: new Set<ControllerButton>() });
const game = (fields: Partial<GameConfig> = {}) => createBeat({ ...defaultGameConfig, ...fields });
const seeds = Array.from({ length: 20 }, (_, i) => i + 1);
const tags = ({ events }: BeatState) => events.map(({ tag }) => tag);

/** A game with one note on the Y lane at 10 s, and a press that is judged `lateS` after it. */
function pressed(lateS: number, fields: Partial<BeatState> = {}): BeatState {
  const state = { ...game(), notes: [{ t: 10, lane: 2, res: 0 }], t: 10 + lateS + 0.04, ...fields };
  beatButton(state, "y", true);
  return state;
}

describe("the chart", () => {
  it("is the same for a seed everywhere", () => {
    const { notes } = game({ difficulty: "easy", seed: 7 });
    expect([notes.length, ...notes.slice(0, 2).map(({ t, lane }) => `${t.toFixed(3)} on ${lane}`)]).toEqual([
      115,
      "5.727 on 0",
      "7.773 on 1",
    ]);
  });

  test.each(gameDifficulties)("keeps the warm-up simple and leaves time to breathe: %s", (difficulty) => {
    const { bpm, duration, centers, grades } = beatLevels[difficulty];
    for (const seed of seeds) {
      const { notes, sections } = game({ difficulty, seed });
      const beats = notes.map(({ t }) => ((t - 3) * bpm) / 60);
      expect(beats.filter((beat) => Math.round(beat) % 16 >= 14 && Math.abs(beat - Math.round(beat)) < 1e-6)).toEqual(
        [],
      );
      expect(
        beats.filter((beat, i) => beat < 15.9 && (beat === beats[i + 1] || Math.abs(beat - Math.round(beat)) > 1e-6)),
      ).toEqual([]);
      expect([Math.max(...notes.map(({ t }) => t)) < duration, sections[0].center]).toEqual([
        true,
        centers[Math.floor(centers.length / 2)],
      ]);
      sections.forEach(({ center, grade }, i) => {
        expect(
          center !== sections[i - 1]?.center && grade >= grades[0] && grade <= grades[1] && Number.isInteger(2 * grade),
        ).toBe(true);
      });
      expect(sections.at(-1)!.t0 + (33 * 60) / bpm).toBeGreaterThan(duration + 30);
    }
  });
});

test.each([
  { lateS: 0.05, tag: "hit", res: 1 },
  { lateS: -0.05, tag: "hit", res: 1 },
  { lateS: 0.1, tag: "hit", res: 2 },
  { lateS: -0.1, tag: "hit", res: 2 },
  { lateS: 0.14, tag: "empty", res: 0 },
  { lateS: -0.14, tag: "empty", res: 0 },
])("a press $lateS s after the note: $tag", ({ lateS, tag, res }) => {
  const state = pressed(lateS, { combo: 3 });
  expect([tags(state), state.notes[0].res, state.combo]).toEqual([[tag], res, tag === "hit" ? 4 : 3]);
});

test.each([
  { combo: 6, fields: {}, points: 200, events: ["hit"] },
  { combo: 7, fields: {}, points: 400, events: ["hit", "stage"] },
  { combo: 24, fields: { feverT: 4 }, points: 1600, events: ["hit", "combo"] },
  { combo: 0, fields: { inBand: false }, points: 100, events: ["hit"] },
  { combo: 0, fields: { fever: 0.96 }, points: 200, events: ["feverReady", "hit"] },
])("a perfect hit after $combo in a row gives $points points", ({ combo, fields, points, events }) => {
  const state = pressed(0, { combo, ...fields });
  expect([state.score, tags(state)]).toEqual([points, events]);
});

it("judges a press by its own moment, not by that of the last step", () => {
  const state = { ...game(), notes: [{ t: 10, lane: 2, res: 0 }], t: 10.09 };
  beatButton(state, "y", true, 0.016);
  expect([state.good, beatMeanOffset(state).toFixed(3)]).toEqual([1, "0.066"]);
});

it("takes the nearer of two notes, and none of another lane", () => {
  const notes = [
    { t: 9.9, lane: 2, res: 0 },
    { t: 9.99, lane: 3, res: 0 },
    { t: 10.05, lane: 2, res: 0 },
  ];
  expect(pressed(0, { notes }).notes.map(({ res }) => res)).toEqual([0, 0, 1]);
  expect(hitPoints(false, 7, false, false)).toBe(50);
});

test.each([
  { combo: 10, vibrateMs: 160 },
  { combo: 7, vibrateMs: 60 },
])("a note that nobody pressed breaks a combo of $combo", ({ combo, vibrateMs }) => {
  const state = { ...game(), notes: [{ t: 10, lane: 2, res: 0 }], t: 10.165, combo };
  stepBeat(state, input(), 0.001);
  expect(state.combo).toBe(combo);
  stepBeat(state, input(), 0.01);
  expect([state.combo, state.events]).toEqual([
    0,
    [{ kind: "bad", tag: "miss", x: 2, y: 0, vibrateMs, value: combo, lane: 2 }],
  ]);
});

it("lights the fever only when its meter is full, and for eight seconds", () => {
  const state = { ...game(), notes: [], fever: 0.99 };
  beatButton(state, "z", true);
  expect(tags(state)).toEqual([]);
  state.fever = 1;
  beatButton(state, "z", false);
  expect(tags(state)).toEqual([]);
  beatButton(state, "powerUpL", true);
  state.fever = 1;
  beatButton(state, "z", true);
  for (let i = 0; i < 8.01 * 120; i++) stepBeat(state, input(), 1 / 120);
  expect([tags(state), state.feverUses]).toEqual([["fever", "feverEnd"], 1]);
});

it("glides from one cadence to the next", () => {
  const sections = [
    { t0: 0, center: 85, grade: 1 },
    { t0: 20, center: 95, grade: 2 },
  ];
  expect([0, 20, 21.5, 23, 40].map((t) => bandCentreAt(sections, t))).toEqual([85, 85, 90, 95, 95]);
});

it("keeps the climb within the rider's limits and changes it gently", () => {
  const state = {
    ...game({ difficulty: "hard", maxGradePct: 2 }),
    sections: [{ t0: 0, center: 90, grade: 4.5 }],
    grade: 0,
  };
  for (let i = 0; i < 120; i++) stepBeat(state, input(), 1 / 120);
  expect(beatLogic.target(state)).toEqual({ kind: "ride", gradePct: 0.8 });
  for (let i = 0; i < 240; i++) stepBeat(state, input(), 1 / 120);
  expect(beatLogic.target(state)).toEqual({ kind: "ride", gradePct: 2 });
});

/** Plays a whole run in the given style. */
function played(difficulty: GameDifficulty, seed: number, style: Partial<PlayingStyle>): BeatState {
  const state = game({ difficulty, seed });
  const rider = input();
  while (!state.over) {
    playBeat(state, rider, (id, down) => beatButton(state, id, down), { ...keenPlayer, ...style });
    stepBeat(state, rider, 1 / 120);
    state.events.length = 0;
  }
  return state;
}

test.each([
  { name: "hits everything in the band", style: {}, stars: 3, tip: "praise" },
  { name: "always presses late", style: { lateS: 0.09, looseS: 0.02 }, stars: 1, tip: "late" },
  { name: "always presses early", style: { lateS: -0.09, looseS: 0.02 }, stars: 1, tip: "early" },
  { name: "pedals beside the band", style: { offRpm: 14 }, stars: 1, tip: "band" },
  {
    name: "misses every eighth and leaves the fever",
    style: { skips: 0.125, lightsFever: false, looseS: 0.08 },
    stars: 2,
    tip: "fever",
  },
  { name: "only pedals", style: { skips: 1 }, stars: 0, tip: "fever" },
])("who $name gets $stars stars and a fitting tip, on every course", ({ style, stars, tip }) => {
  for (const difficulty of gameDifficulties) {
    const runs = seeds.map((seed) => played(difficulty, seed, style));
    expect([...new Set(runs.map(beatStars))]).toEqual([stars]);
    expect([...new Set(runs.map(beatCoachKey))]).toEqual([tip]);
  }
});

it("says how it went in whole numbers", () => {
  const state = { ...game(), perfect: 8, good: 2, bestCombo: 9, bandTime: 80, t: 100, offSum: -0.1, hits: 10 };
  expect(summarizeBeat(state).stats.map(({ value }) => value)).toEqual(["90 %", "8", "2", "0", "9", "80 %"]);
  expect([beatStars(state), beatMeanOffset(state)]).toEqual([2, -0.01]);
});

it("goes on without a number for the cadence, and leaves no garbage behind", () => {
  const state = { ...game(), notes: [] };
  const rider = input(Number.NaN);
  expect(
    bytesPerCall(() => {
      state.t = 20;
      stepBeat(state, rider, 1 / 120);
    }),
  ).toBeLessThan(64);
  expect([Number.isFinite(state.cad), state.inBand]).toEqual([true, false]);
});

it("shows a faultless player on its tile", () => {
  const preview = beatGame.preview({ ...defaultGameConfig, seed: 7 });
  expect([preview.score, preview.drainEvents(), preview.time.toFixed(2)]).toEqual([0, [], "8.00"]);
  expect(
    preview
      .summary()
      .stats.slice(0, 4)
      .map(({ value }) => value),
  ).toEqual(["100 %", expect.stringMatching(/[1-9]/), "0", "0"]);
});
