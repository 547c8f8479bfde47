import { beforeEach, expect, it, test, vi } from "vitest";
import { bytesPerCall } from "../../../tests/tools/bytesPerCall";
import { countingCanvas } from "../../../tests/tools/countingCanvas";
import { gameView, paintedBackdrop, mostFrameBytes } from "../../../tests/tools/gameFrames";
import { defaultGameConfig } from "../kit/defaultConfig";
import { ScriptedPlay } from "../preview/scriptedPlay";
import type { GameEvent, GameView } from "../records";
import { gameSound } from "../sound/gameSound";
import { beatBackdrop, buildBeatBackdrop } from "./art/beatBackdrop";
import { beatColours } from "./art/beatThemes";
import { onBeatEvent } from "./beatEvents";
import { beatBottomBar, beatDepthScale, beatLayout } from "./beatLayout";
import { createBeatRenderer } from "./beatRenderer";
import { createBeat } from "./beatRules";
import { createScene } from "./beatScene";
import type { BeatTag } from "./beatState";
import script from "./scriptedRider";

beforeEach(() => () => {
  beatBackdrop.current = undefined;
  vi.restoreAllMocks();
});

test.each([
  { w: 1920, h: 1080, hy: 367.2, hitY: 885.6, half: 518.4, bar: 76 },
  { w: 800, h: 1200, hy: 432, hitY: 960, half: 368, bar: 62 },
])("a picture of $w × $h has its road in place", ({ w, h, bar, ...places }) => {
  const { hy, hitY, half } = beatLayout(w, h);
  expect([hy, hitY, half].map((value) => Number(value.toFixed(3)))).toEqual(Object.values(places));
  expect([beatBottomBar(w, h), beatDepthScale(0), beatDepthScale(1), beatDepthScale(-0.3)]).toEqual([
    bar,
    1,
    0.25,
    7.5,
  ]);
});

test.each([
  { w: 1920, h: 1080 },
  { w: 390, h: 844 },
])("draws a frame of $w × $h with few strokes and hardly any garbage", (size) => {
  const { ctx, counts } = countingCanvas();
  const start = () => new ScriptedPlay(script, { ...defaultGameConfig, difficulty: "hard", seed: 7 });
  const play = start();
  const shown = gameView(size);
  beatBackdrop.current = paintedBackdrop(buildBeatBackdrop, shown);
  let most = 0;
  for (let t = 0; t < 120; t += 1 / 30) {
    play.pass(1 / 30);
    shown.time = t;
    Object.assign(counts, { fills: 0, strokes: 0, images: 0, gradients: 0 });
    play.session.draw(ctx, shown);
    most = Math.max(most, counts.fills + counts.strokes + counts.images);
  }
  expect([most > 200 && most < 1500, counts.gradients]).toEqual([true, 0]);
  const calmPlay = start();
  calmPlay.pass(20);
  expect(bytesPerCall(() => calmPlay.session.draw(ctx, shown))).toBeLessThan(mostFrameBytes);
});

it("shows no display and lets nothing sound on a tile, nor where there is no room", () => {
  const { ctx, counts } = countingCanvas();
  const kick = vi.spyOn(gameSound, "kick");
  const session = script.def.preview({ ...defaultGameConfig, seed: 7 });
  const texts = (fields: Partial<GameView>) => {
    counts.texts = 0;
    session.draw(ctx, gameView(fields));
    return counts.texts;
  };
  const lanes = texts({ preview: true, phase: "intro" });
  expect([lanes, texts({ w: 260, h: 130 }), texts({}) > 10, kick.mock.calls]).toEqual([2, 2, true, []]);
});

test.each([
  { combo: 8, shards: 8, tones: 1 },
  { combo: 7, shards: 0, tones: 0 },
])("a miss after $combo in a row: $shards shards, $tones falling tones", ({ combo, shards, tones }) => {
  const { ctx } = countingCanvas();
  const tone = vi.spyOn(gameSound, "tone").mockReturnValue();
  const state = { ...createBeat(defaultGameConfig), combo };
  const renderer = createBeatRenderer();
  renderer.draw(ctx, state, gameView());
  const miss: GameEvent<BeatTag> = { kind: "bad", tag: "miss", x: 2, y: 0, vibrateMs: 60, value: combo, lane: 2 };
  state.combo = 0;
  renderer.event(miss, state);
  renderer.draw(ctx, state, gameView());
  renderer.draw(ctx, state, gameView());
  expect(tone).toHaveBeenCalledTimes(tones);
  const [moving, calm] = [createScene(), { ...createScene(), calm: true }];
  for (const scene of [moving, calm]) onBeatEvent(scene, gameSound, miss, state);
  expect([moving.particles.list.length, moving.shake > 0, moving.jitter]).toEqual([shards, shards > 0, 1]);
  expect([calm.laneMiss[2], calm.verdicts[2].text, calm.shake, calm.jitter, calm.desaturation]).toEqual([
    1,
    "Daneben",
    0,
    0,
    0,
  ]);
  expect(calm.texts.list.map(({ text }) => text)).toEqual(shards > 0 ? ["8 verloren"] : []);
});

it("shows one message at a time in the sky, the newest", () => {
  const state = createBeat(defaultGameConfig);
  const scene = createScene();
  const shownAfter = (tag: BeatTag, value: number) => {
    onBeatEvent(scene, gameSound, { kind: "info", tag, x: 0, y: 0, vibrateMs: 0, value, lane: 0 }, state);
    return [scene.banner > 0, ...scene.texts.list.map(({ text }) => text)];
  };
  expect([shownAfter("stage", 3), shownAfter("fever", 0), shownAfter("miss", 17)]).toEqual([
    [false, "×3"],
    [true],
    [false, "17 verloren"],
  ]);
});

test.each([
  { w: 1280, h: 720 },
  { w: 390, h: 844 },
])("says which cadence it wants, and which comes next, at $w × $h", (size) => {
  const { ctx } = countingCanvas();
  const written = vi.spyOn(ctx, "fillText");
  const textsAt = (cad: number, inBand: boolean) => {
    written.mockClear();
    const state = {
      ...createBeat(defaultGameConfig),
      t: 10,
      cad,
      bandC: 105,
      inBand,
      sections: [
        { t0: 0, center: 105, grade: 1 },
        { t0: 12, center: 75, grade: 1 },
      ],
    };
    createBeatRenderer().draw(ctx, state, gameView(size));
    return written.mock.calls.map(([text]) => text).filter((text) => text === "105" || text === "75");
  };
  expect([textsAt(89, false), textsAt(104, true)]).toEqual([["105", "75"], ["75"]]);
});

test.each([
  { w: 900, h: 506 },
  { w: 1920, h: 1080 },
])("keeps the arrow to a faster cadence off the words below it at $w × $h", (size) => {
  const { ctx } = countingCanvas();
  const written = vi.spyOn(ctx, "fillText");
  let shaftEnd = NaN;
  ctx.fillRect = (_, y, __, h) => {
    if (ctx.fillStyle === beatColours.salmon) shaftEnd = y + h;
  };
  createBeatRenderer().draw(
    ctx,
    { ...createBeat(defaultGameConfig), cad: 0, inBand: false },
    gameView({ ...size, calm: true }),
  );
  const advice = written.mock.calls.find(([text]) => text === "Schneller treten")!;
  expect(shaftEnd).toBeLessThan(advice[2] - 5);
});

test.each([
  { best: 1000, times: 1 },
  { best: 0, times: 0 },
  { best: null, times: 0 },
])("with a best of $best, the record is celebrated $times times", ({ best, times }) => {
  const { ctx } = countingCanvas();
  const arp = vi.spyOn(gameSound, "arp").mockReturnValue();
  const renderer = createBeatRenderer();
  for (const score of [900, 1001, 2000])
    renderer.draw(ctx, { ...createBeat(defaultGameConfig), score }, gameView({ best }));
  expect(arp).toHaveBeenCalledTimes(times);
});
