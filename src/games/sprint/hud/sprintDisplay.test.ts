import { expect, it, test, vi } from "vitest";
import { bytesPerCall } from "../../../../tests/tools/bytesPerCall";
import { countingCanvas } from "../../../../tests/tools/countingCanvas";
import { gameView } from "../../../../tests/tools/gameFrames";
import { defaultGameConfig } from "../../kit/defaultConfig";
import { createSprint, stepSprint } from "../sprintRules";
import { createSprinter } from "../sprinter";
import type { SprintState } from "../sprintState";
import { drawHeatBar } from "./heatBar";
import { takePhoto } from "./photoFinish";
import { photoScale } from "./photoPicture";
import { createSprintDisplay, drawSprintDisplay } from "./sprintDisplay";

/** Rides on until `until` is true for the state. */
function ridden(until: (state: SprintState) => boolean): SprintState {
  const state = createSprint({ ...defaultGameConfig, seed: 7 });
  const input = { powerW: 0, cadenceRpm: 0, gear: 6, held: new Set<never>() };
  const legs = createSprinter({ power: 0.95, kick: 1.3, shifts: "keen", drafts: true, boostAtM: 80 });
  while (!until(state)) {
    legs(state, input);
    stepSprint(state, input, 1 / 120);
  }
  return state;
}

/** Returns all texts that the display writes. */
function textsOf(state: SprintState, shown = gameView()): string[] {
  const { ctx } = countingCanvas();
  const texts: string[] = [];
  ctx.fillText = (text) => {
    texts.push(text);
  };
  const display = createSprintDisplay();
  display.hidden.push(3);
  drawSprintDisplay(ctx, display, state, shown, 0, () => {});
  return texts;
}

test.each([
  {
    name: "at the lights",
    until: ({ phaseT }: SprintState) => phaseT > 3.1,
    texts: ["Lauf 1 von 3", "200 m", "Bei Grün antreten", "1."],
  },
  {
    name: "on a wheel",
    until: ({ raceT }: SprintState) => raceT > 17,
    texts: ["4.", "hinter Juno", "Windschatten", "Ausscheren", "Antritt", "Juno 1 m"],
  },
  {
    name: "behind the line",
    until: ({ phase, phaseT }: SprintState) => phase === "between" && phaseT > 5,
    texts: ["Platz 2", "Mats", "+60  ·  Nächster Lauf: 300 m"],
  },
])("tells the rider what matters $name", ({ until, texts }) => {
  const state = ridden(until);
  expect(textsOf(state)).toEqual(expect.arrayContaining(texts));
  expect(textsOf(state, gameView({ phase: "intro" }))).toEqual([]);
  expect(textsOf(state, gameView({ w: 200, h: 150 }))).toEqual([]);
});

test.each([
  { name: "both sides are free", laneY: 3, keys: ["←", "→"] },
  { name: "somebody rides on the left", laneY: 0, keys: ["→"] },
  { name: "somebody rides on the right", laneY: 2, keys: ["←"] },
])("shows only keys that lead out of the slipstream: $name", ({ laneY, keys }) => {
  const state = createSprint(defaultGameConfig);
  Object.assign(state, { phase: "race", raceT: 9, sling: 0.8 });
  const [player, ahead, beside, last] = state.racers;
  Object.assign(player, { x: 50, lane: 1, laneY: 1, draft: 0.3 });
  Object.assign(ahead, { x: 53, lane: 1, laneY: 1 });
  Object.assign(beside, { x: 50, lane: laneY, laneY });
  Object.assign(last, { x: 20 });
  expect(textsOf(state).filter((text) => text === "←" || text === "→")).toEqual(keys);
});

it("lets nobody lead before the start", () => {
  const dotsOf = (state: SprintState) => {
    const { ctx } = countingCanvas();
    const arc = vi.spyOn(ctx, "arc");
    drawHeatBar(ctx, createSprintDisplay(), state);
    return new Set(arc.mock.calls.map(([x]) => x)).size;
  };
  expect(dotsOf(ridden(({ phaseT }) => phaseT > 2))).toBe(1);
  expect(dotsOf(ridden(({ raceT }) => raceT > 17))).toBe(4);
});

it("costs little in a frame of the race", () => {
  const state = ridden(({ raceT }) => raceT > 17);
  const { ctx, counts } = countingCanvas();
  const [display, shown, noTexts] = [createSprintDisplay(), gameView(), () => {}];
  drawSprintDisplay(ctx, display, state, shown, 0, noTexts);
  expect([counts.fills + counts.strokes < 60, counts.gradients]).toEqual([true, 0]);
  const bytes = bytesPerCall(() => drawSprintDisplay(ctx, display, state, shown, 0, noTexts));
  expect(bytes).toBeLessThan(800);
});

it("notes at the line who is how far away", () => {
  const { photo } = createSprintDisplay();
  const state = ridden(({ racers }) => racers[0].finishT !== null);
  takePhoto(photo, state);
  expect([photo.place, photo.marginS.toFixed(2), photo.racers.map(({ dtS }) => Math.sign(dtS))]).toEqual([
    2,
    "-0.18",
    [0, 1, -1, 1],
  ]);
});

test.each([
  { offsetsS: [0, 0.08, -0.24, 0.45], pxPerS: 647, lineX: 471 },
  { offsetsS: [0, 0.01, 0.02, 0.03], pxPerS: 1100, lineX: 252 },
  { offsetsS: [0, 9, -0.1, 1], pxPerS: 406, lineX: 586 },
])("finds a scale that shows $offsetsS", ({ offsetsS, ...scale }) => {
  const found = photoScale(offsetsS);
  expect({ pxPerS: Math.round(found.pxPerS), lineX: Math.round(found.lineX) }).toEqual(scale);
});
