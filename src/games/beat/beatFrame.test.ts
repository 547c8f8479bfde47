import { beforeEach, expect, it, test } from "vitest";
import { countingCanvas } from "../../../tests/tools/countingCanvas";
import { defaultGameConfig } from "../kit/defaultConfig";
import { ScriptedPlay } from "../preview/scriptedPlay";
import type { GameView } from "../records";
import { beatBackdrop, buildBeatBackdrop } from "./art/beatBackdrop";
import { whole } from "../../core/steps";
import { beatDepthScale, beatLayout, beatBottomBar } from "./beatLayout";
import script from "./scriptedRider";

const view = (fields: Partial<GameView> = {}): GameView =>
  ({ w: 1920, h: 1080, dpr: 1, dark: true, time: 1, dt: 1 / 60, aheadS: 0, phase: "play", preview: false, best: 1000, calm: false, ...fields });

/** The real backdrop, painted with a brush that only counts. */
function paintBackdrop({ w, h, dpr, dark }: GameView) {
  const { ctx } = countingCanvas();
  return whole(buildBeatBackdrop({ w, h, dpr, dark }, function* (width, height, _scale, paint) {
    const steps = paint(ctx, width, height);
    if (steps) yield* steps;
    return { image: { width, height } as HTMLCanvasElement, w: width, h: height };
  }));
}

beforeEach(() => () => { beatBackdrop.current = undefined; });

test.each([
  { w: 1920, h: 1080, hy: 367.2, hitY: 885.6, half: 518.4, bar: 76 }, { w: 800, h: 1200, hy: 432, hitY: 960, half: 368, bar: 62 },
])("a picture of $w × $h has its road in place", ({ w, h, bar, ...places }) => {
  const { hy, hitY, half } = beatLayout(w, h);
  expect([hy, hitY, half].map((value) => Number(value.toFixed(3)))).toEqual(Object.values(places));
  expect([beatBottomBar(w, h), beatDepthScale(0), beatDepthScale(1), beatDepthScale(-0.3)]).toEqual([bar, 1, 0.25, 7.5]);
});

it("draws a frame with few strokes and in no time", () => {
  const { ctx, counts } = countingCanvas();
  const play = new ScriptedPlay(script, { ...defaultGameConfig, difficulty: "hard", seed: 7 });
  const shown = view();
  beatBackdrop.current = paintBackdrop(shown);
  let most = 0;
  for (let t = 0; t < 120; t += 1 / 30) {
    play.pass(1 / 30);
    shown.time = t;
    Object.assign(counts, { fills: 0, strokes: 0, images: 0, gradients: 0 });
    play.session.draw(ctx, shown);
    most = Math.max(most, counts.fills + counts.strokes + counts.images);
  }
  expect([most > 200 && most < 1500, counts.gradients]).toEqual([true, 0]);
  const startMs = performance.now();
  for (let i = 0; i < 1000; i++) play.session.draw(ctx, shown);
  expect(performance.now() - startMs).toBeLessThan(4000);
});
