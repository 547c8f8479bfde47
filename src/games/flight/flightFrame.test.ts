import { beforeEach, expect, it, vi } from "vitest";
import { bytesPerCall } from "../../../tests/tools/bytesPerCall";
import { countingCanvas } from "../../../tests/tools/countingCanvas";
import { whole } from "../../core/steps";
import { defaultGameConfig } from "../kit/defaultConfig";
import { ScriptedPlay } from "../preview/scriptedPlay";
import type { GameView } from "../records";
import { gameSound } from "../sound/gameSound";
import { flightBackdrop, paintFlightPictures } from "./art/flightBackdrop";
import script from "./scriptedRider";

const view = (fields: Partial<GameView> = {}): GameView =>
  ({ w: 1920, h: 1080, dpr: 1, dark: false, time: 1, dt: 1 / 60, aheadS: 0, phase: "play", preview: false, best: 1000, calm: false, ...fields });

const play = () => new ScriptedPlay(script, { ...defaultGameConfig, difficulty: "hard", seed: 7 });

/** The real backdrop, painted with a brush that only counts. */
function paintBackdrop(shown: GameView) {
  const { ctx } = countingCanvas();
  return whole(paintFlightPictures(shown, function* (w, h, _scale, paint) {
    const steps = paint(ctx, w, h);
    if (steps) yield* steps;
    return { image: { width: w, height: h } as HTMLCanvasElement, w, h };
  }));
}

beforeEach(() => () => {
  flightBackdrop.current = undefined;
  vi.restoreAllMocks();
});

it("draws a frame with few strokes, in no time and with hardly any garbage", () => {
  const { ctx, counts } = countingCanvas();
  const run = play();
  const shown = view();
  flightBackdrop.current = paintBackdrop(shown);
  let most = 0;
  for (let t = 0; t < 120; t += 1 / 30) {
    run.pass(1 / 30);
    shown.time = t;
    Object.assign(counts, { fills: 0, strokes: 0, images: 0, gradients: 0 });
    run.session.draw(ctx, shown);
    most = Math.max(most, counts.fills + counts.strokes + counts.images);
  }
  expect([most > 100 && most < 1500, counts.gradients]).toEqual([true, 0]);
  const startMs = performance.now();
  for (let i = 0; i < 1000; i++) run.session.draw(ctx, shown);
  expect(performance.now() - startMs).toBeLessThan(4000);
  expect(bytesPerCall(() => run.session.draw(ctx, shown))).toBeLessThan(1024);
});

it("shows no display and lets nothing sound on a tile", () => {
  const { ctx, counts } = countingCanvas();
  const loop = vi.spyOn(gameSound, "loop");
  const session = script.def.preview({ ...defaultGameConfig, seed: 7 });
  session.draw(ctx, view({ preview: true, phase: "intro" }));
  expect([counts.texts, loop.mock.calls.length]).toEqual([0, 0]);
  session.draw(ctx, view());
  expect([counts.texts > 5, loop.mock.calls.map(([name]) => name)]).toEqual([true, ["wind", "hum"]]);
});

it("lands after the end, with one thud", () => {
  const { ctx } = countingCanvas();
  const run = play();
  run.pass(600);
  const thud = vi.spyOn(gameSound, "thud");
  const draw = (seconds: number) => { for (let i = 0; i < 60 * seconds; i++) run.session.draw(ctx, view()); };
  draw(2.3);
  expect(thud).not.toHaveBeenCalled();
  draw(4);
  expect(thud).toHaveBeenCalledOnce();
});
