import { beforeEach, expect, it, test, vi } from "vitest";
import { bytesPerCall } from "../../../../tests/tools/bytesPerCall";
import { countingCanvas } from "../../../../tests/tools/countingCanvas";
import { gameView, mostFrameBytes, paintedBackdrop } from "../../../../tests/tools/gameFrames";
import { defaultGameConfig } from "../../kit/defaultConfig";
import { ScriptedPlay } from "../../preview/scriptedPlay";
import type { GameEvent } from "../../records";
import { gameSound } from "../../sound/gameSound";
import script from "../scriptedRider";
import { createSprint } from "../sprintRules";
import type { SprintTag } from "../sprintState";
import { paintSprintPictures, sprintBackdrop } from "./art/sprintBackdrop";
import { drawRacers } from "./scene/drawRacers";
import { drawDistanceBoards } from "./scene/drawTrackside";
import { playSprintEvent } from "./scene/sprintEvents";
import { advanceScene, createSprintScene } from "./scene/sprintScene";

const play = () => new ScriptedPlay(script, { ...defaultGameConfig, seed: 7 });

beforeEach(() => () => {
  sprintBackdrop.current = undefined;
  vi.restoreAllMocks();
});

test.each([
  { w: 1920, h: 1080 },
  { w: 390, h: 844 },
])("each frame of a game takes few strokes at $w × $h", (size) => {
  const { ctx, counts } = countingCanvas();
  const run = play();
  const view = gameView(size);
  sprintBackdrop.current = paintedBackdrop(paintSprintPictures, view);
  let most = 0;
  while (!run.session.over) {
    run.pass(1 / 4);
    view.time += 1 / 4;
    Object.assign(counts, { fills: 0, strokes: 0, images: 0 });
    run.session.draw(ctx, view);
    most = Math.max(most, counts.fills + counts.strokes + counts.images);
  }
  expect([most > 200 && most < 1500, counts.gradients]).toEqual([true, 0]);
});

it("leaves hardly any garbage while the race goes on", () => {
  const { ctx } = countingCanvas();
  const run = play();
  const view = gameView();
  sprintBackdrop.current = paintedBackdrop(paintSprintPictures, view);
  run.pass(15);
  expect(bytesPerCall(() => run.session.draw(ctx, view))).toBeLessThan(mostFrameBytes);
});

it("shows no display and lets nothing sound on a tile", () => {
  const { ctx } = countingCanvas();
  const loop = vi.spyOn(gameSound, "loop");
  const session = script.def.preview({ ...defaultGameConfig, seed: 7 });
  const written = vi.spyOn(ctx, "fillText");
  session.draw(ctx, gameView({ preview: true, phase: "intro", best: null }));
  // Numbers on backs and boards, and names: nothing else.
  expect(written.mock.calls.filter(([text]) => !/^(\d+|Kira|Mats|Juno)$/.test(text))).toEqual([]);
  expect(loop).not.toHaveBeenCalled();
  session.draw(ctx, gameView());
  expect(loop.mock.calls.map(([name]) => name)).toEqual(["wind"]);
});

it("writes no places beside the numbers on the backs", () => {
  const { ctx } = countingCanvas();
  const state = createSprint(defaultGameConfig);
  Object.assign(state, { phase: "race", raceT: 9 });
  state.racers.forEach((racer, id) => {
    racer.x = 50 + id;
  });
  const scene = createSprintScene();
  advanceScene(scene, state, gameView());
  const written = vi.spyOn(ctx, "fillText");
  drawRacers(ctx, scene, state);
  expect(written.mock.calls.map(([text]) => text).sort()).toEqual(["1", "2", "3", "4", "Juno", "Kira", "Mats"]);
});

test.each([
  { difficulty: "easy", heat: 1, left: ["200", "150", "100", "50"], right: ["200", "150", "100", "50"] },
  {
    difficulty: "medium",
    heat: 2,
    left: ["350", "300", "250", "200", "150", "100", "50"],
    right: ["200", "150", "100", "50"],
  },
] as const)("boards tell how far it still is: $difficulty, heat $heat", ({ difficulty, heat, left, right }) => {
  const state = { ...createSprint({ ...defaultGameConfig, difficulty }), heat };
  const scene = createSprintScene();
  // The view is huge, because the last boards are too far away to be read from the start otherwise.
  advanceScene(scene, state, gameView({ w: 19_200, h: 10_800 }));
  const { ctx } = countingCanvas();
  const written = vi.spyOn(ctx, "fillText");
  drawDistanceBoards(ctx, scene, state);
  const numbers = (isLeft: boolean) =>
    written.mock.calls
      .filter(([, x]) => x < scene.camera.cx === isLeft)
      .map(([text]) => text)
      .sort((a, b) => Number(b) - Number(a));
  expect([numbers(true), numbers(false)]).toEqual([left, right]);
});

test.each([
  { tag: "botKick", aheadM: 34, texts: ["Kira greift an!"] },
  { tag: "botKick", aheadM: 36, texts: [] },
  { tag: "overtake", aheadM: 0, texts: ["Führung!"] },
  { tag: "gear", aheadM: 0, texts: [] },
] as const)("$tag with $aheadM m to the opponent calls out $texts", ({ tag, aheadM, texts }) => {
  const state = createSprint(defaultGameConfig);
  state.racers[1].x = aheadM;
  const scene = createSprintScene();
  const event: GameEvent<SprintTag> = { kind: "info", tag, x: 0, y: 0, vibrateMs: 0, value: 1 };
  playSprintEvent(scene, event, state);
  playSprintEvent(scene, event, state);
  expect(scene.texts.list.map(({ text }) => text)).toEqual(texts);
});

it("has racers stand up within the first second of a race", () => {
  const state = createSprint(defaultGameConfig);
  state.phase = "race";
  for (const racer of state.racers) racer.v = 1;
  const scene = createSprintScene();
  advanceScene(scene, state, gameView({ dt: 0.07 }));
  expect(Array.from(scene.standing)).toEqual([0.2, 0.2, 0.2, 0.2].map((share) => expect.closeTo(share)));
});

it("tells the display who is behind the camera, and lets nobody jump between two steps", () => {
  const state = createSprint(defaultGameConfig);
  state.phase = "race";
  Object.assign(state.racers[0], { x: 50, v: 12 });
  [
    [1, 46],
    [2, 53],
    [3, 30],
  ].forEach(([id, x]) => {
    state.racers[id].x = x;
  });
  const scene = createSprintScene();
  advanceScene(scene, state, gameView({ w: 3840, h: 1080, aheadS: 1 / 240 }));
  drawRacers(countingCanvas().ctx, scene, state);
  expect([...scene.display.hidden].sort((a, b) => a - b)).toEqual([1, 3]);
  expect([scene.order, scene.at[0]]).toEqual([[2, 0, 1, 3], 50.05]);
});
