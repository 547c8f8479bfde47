import { beforeEach, expect, it, test, vi } from "vitest";
import { bytesPerCall } from "../../../tests/tools/bytesPerCall";
import { countingCanvas } from "../../../tests/tools/countingCanvas";
import { gameView, paintedBackdrop, mostFrameBytes } from "../../../tests/tools/gameFrames";
import { defaultGameConfig } from "../kit/defaultConfig";
import { ScriptedPlay } from "../preview/scriptedPlay";
import { gameSound } from "../sound/gameSound";
import { flightBackdrop, paintFlightPictures } from "./art/flightBackdrop";
import { flightLayout } from "./flightLayout";
import { createFlightRenderer } from "./flightRenderer";
import { createFlight } from "./flightRules";
import { playFlightEvent } from "./scene/flightEvents";
import { createFlightScene } from "./scene/flightScene";
import { hudMargin } from "./scene/hudPlaces";
import script from "./scriptedRider";

const play = () => new ScriptedPlay(script, { ...defaultGameConfig, difficulty: "hard", seed: 7 });

beforeEach(() => () => {
  flightBackdrop.current = undefined;
  vi.restoreAllMocks();
});

it("draws a frame with few strokes and hardly any garbage", () => {
  const { ctx, counts } = countingCanvas();
  const run = play();
  const shown = gameView();
  flightBackdrop.current = paintedBackdrop(paintFlightPictures, shown);
  let most = 0;
  for (let t = 0; t < 120; t += 1 / 30) {
    run.pass(1 / 30);
    shown.time = t;
    Object.assign(counts, { fills: 0, strokes: 0, images: 0, gradients: 0 });
    run.session.draw(ctx, shown);
    most = Math.max(most, counts.fills + counts.strokes + counts.images);
  }
  expect([most > 100 && most < 1500, counts.gradients]).toEqual([true, 0]);
  expect(bytesPerCall(() => run.session.draw(ctx, shown))).toBeLessThan(mostFrameBytes);
});

it("shows no display and lets nothing sound on a tile", () => {
  const { ctx, counts } = countingCanvas();
  const loop = vi.spyOn(gameSound, "loop");
  const session = script.def.preview({ ...defaultGameConfig, seed: 7 });
  session.draw(ctx, gameView({ preview: true, phase: "intro" }));
  expect([counts.texts, loop.mock.calls.length]).toEqual([0, 0]);
  session.draw(ctx, gameView());
  expect([counts.texts > 5, loop.mock.calls.map(([name]) => name)]).toEqual([true, ["wind", "hum"]]);
});

test.each([
  { calm: false, expected: { shakeS: 0.5, redS: 0.3, whiteS: 0.1, pulse: 1 } },
  { calm: true, expected: { shakeS: 0, redS: 0.12, whiteS: 0, pulse: 0 } },
])("flashes and shakes less for those who asked for calm: $calm", ({ calm, expected }) => {
  const scene = { ...createFlightScene(), calm };
  const event = { x: 0, y: 40, vibrateMs: 0, value: 2 };
  for (const [kind, tag] of [
    ["great", "ring"],
    ["info", "level"],
    ["bad", "crash"],
  ] as const)
    playFlightEvent(scene, { ...event, kind, tag }, createFlight(defaultGameConfig));
  expect(scene).toMatchObject(expected);
});

test.each([
  { calm: false, blinks: true },
  { calm: true, blinks: false },
])("lets the glider blink after a crash, except for those who asked for calm: $calm", ({ calm, blinks }) => {
  const { ctx, counts } = countingCanvas();
  const renderer = createFlightRenderer();
  const state = { ...createFlight(defaultGameConfig), invulnT: 1 };
  const strokesAt = (time: number) => {
    counts.strokes = 0;
    renderer.draw(ctx, state, gameView({ time, dt: 0, calm }));
    return counts.strokes;
  };
  expect(strokesAt(1.04) > strokesAt(1.12)).toBe(blinks);
});

it("praises a record only once the storm is passed", () => {
  const { ctx } = countingCanvas();
  const cheer = vi.spyOn(gameSound, "arp");
  const state = {
    ...createFlight(defaultGameConfig),
    score: 500,
    rings: [{ x: 80, y: 40, r: 10, state: 0 as const, perfect: false, series: false }],
    storms: [{ x: 40, y: 38, r: 9, hit: false }],
  };
  const renderer = createFlightRenderer();
  const cheers = [0, 60].map((x) => {
    state.x = x;
    renderer.draw(ctx, state, gameView({ best: 400 }));
    return cheer.mock.calls.length;
  });
  expect(cheers).toEqual([0, 1]);
});

it.each([
  { w: 320, h: 480 },
  { w: 390, h: 844 },
  { w: 1280, h: 720 },
])("writes the watts to ride clear of the storm warning at $w × $h", (size) => {
  const { ctx } = countingCanvas();
  const written = new Map<string, number>();
  ctx.fillText = (text, _, y) => {
    if (ctx.textAlign === "center") written.set(text.replace(/^\d+ W$/, "watts").slice(0, 8), y);
  };
  const state = {
    ...createFlight(defaultGameConfig),
    alt: 62,
    rings: [{ x: 80, y: 60, r: 10, state: 0 as const, perfect: false, series: false }],
    storms: [{ x: 40, y: 58, r: 9, hit: false }],
  };
  const renderer = createFlightRenderer();
  for (let i = 0; i < 3; i++) renderer.draw(ctx, state, gameView(size));
  expect(written.get("watts")! - written.get("Gewitter")!).toBeGreaterThan(25);
});

it.each([985, 1234])("keeps %i W within their panel", (watts) => {
  const { ctx } = countingCanvas();
  let left = NaN;
  // The digits of a bold system typeface are up to 0.7 em wide.
  ctx.fillText = (text, right) => {
    if (text === String(watts)) left = right - text.length * 0.7 * parseFloat(ctx.font.split(" ")[1]);
  };
  createFlightRenderer().draw(
    ctx,
    { ...createFlight(defaultGameConfig), pSmooth: watts },
    gameView({ w: 1280, h: 720 }),
  );
  const { hu } = flightLayout(1280, 720, true);
  expect(left).toBeGreaterThan(1280 - hudMargin(hu) - 9 * hu);
});

it("lands after the end, with one thud", () => {
  const { ctx } = countingCanvas();
  const run = play();
  run.pass(600);
  const thud = vi.spyOn(gameSound, "thud");
  const draw = (seconds: number) => {
    for (let i = 0; i < 60 * seconds; i++) run.session.draw(ctx, gameView());
  };
  draw(2.3);
  expect(thud).not.toHaveBeenCalled();
  draw(4);
  expect(thud).toHaveBeenCalledOnce();
});
