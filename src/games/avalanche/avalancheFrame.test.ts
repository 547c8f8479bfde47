import { beforeEach, expect, it, test, vi } from "vitest";
import { bytesPerCall } from "../../../tests/tools/bytesPerCall";
import { countingCanvas } from "../../../tests/tools/countingCanvas";
import { gameView, paintedBackdrop, mostFrameBytes } from "../../../tests/tools/gameFrames";
import { defaultGameConfig } from "../kit/defaultConfig";
import { hudPalette } from "../kit/palette";
import { ScriptedPlay } from "../preview/scriptedPlay";
import { gameSound } from "../sound/gameSound";
import { avalancheBackdrop, paintAvalanchePictures } from "./art/avalancheBackdrop";
import { mountainRange } from "./art/mountains";
import { avalancheTheme } from "./art/avalancheThemes";
import { avalancheSolveJoint } from "./art/riderFigure";
import { createAvalancheRenderer } from "./avalancheRenderer";
import { createAvalanche } from "./avalancheRules";
import { avalanchePower } from "./avalancheState";
import { avalancheDanger, avalancheThreat, avalancheView } from "./avalancheView";
import { advanceScene, createAvalancheScene } from "./scene/avalancheScene";
import { chaseColour } from "./scene/chaseDisplay";
import { playAvalancheEvent } from "./scene/effects";
import { avalancheFrontX } from "./scene/frontPlace";
import { isTimeToHop } from "./scene/prompts";
import { drawRider } from "./scene/riderOnRoad";
import script from "./scriptedRider";

const { good, gold, bad, hudText } = hudPalette;
const openRide = () => new ScriptedPlay(script, { ...defaultGameConfig, seed: 7 });

beforeEach(() => () => {
  avalancheBackdrop.current = undefined;
  vi.restoreAllMocks();
});

test.each([
  { w: 1920, h: 1080 },
  { w: 390, h: 844 },
])("draws a frame of $w × $h with few strokes and hardly any garbage", (size) => {
  const { ctx, counts } = countingCanvas();
  const run = openRide();
  const shown = gameView(size);
  avalancheBackdrop.current = paintedBackdrop(paintAvalanchePictures, shown);
  let most = 0;
  for (let t = 0; t < 170; t += 1 / 30) {
    run.pass(1 / 30);
    shown.time = t;
    Object.assign(counts, { fills: 0, strokes: 0, images: 0 });
    run.session.draw(ctx, shown);
    most = Math.max(most, counts.fills + counts.strokes + counts.images);
  }
  expect(most > 400 && most < 1500, `${most} strokes`).toBe(true);
  const start = openRide();
  start.pass(2);
  shown.dt = 0;
  expect(bytesPerCall(() => start.session.draw(ctx, shown))).toBeLessThan(mostFrameBytes);
});

it("shows no display and lets nothing sound on a tile", () => {
  const { ctx, counts } = countingCanvas();
  const loop = vi.spyOn(gameSound, "loop");
  const session = script.def.preview({ ...defaultGameConfig, seed: 7 });
  session.draw(ctx, gameView({ preview: true, phase: "intro" }));
  expect([counts.texts, loop.mock.calls.length]).toEqual([0, 0]);
  session.draw(ctx, gameView());
  expect([counts.texts > 5, loop.mock.calls.map(([name]) => name)]).toEqual([true, ["rumble", "wind"]]);
});

it("lets the heart beat faster the nearer the snow comes, and not at all from afar", () => {
  const { ctx } = countingCanvas();
  const tone = vi.spyOn(gameSound, "tone");
  const beats = (gap: number) => {
    const state = { ...createAvalanche(defaultGameConfig), avStarted: true, x: 200, avX: 200 - gap };
    const renderer = createAvalancheRenderer();
    for (let i = 0; i < 600; i++) renderer.draw(ctx, state, gameView());
    return tone.mock.calls.splice(0).filter(([hz]) => hz === 62).length;
  };
  const [far, near, closest] = [beats(24), beats(14), beats(6)];
  expect([far, near > 14 && near < closest, closest]).toEqual([0, true, 26]);
});

it("draws the avalanche at the edge from afar, and never nearer than it is", () => {
  for (const [w, h] of [
    [1280, 720],
    [390, 844],
  ]) {
    const place = { u: 0, ppm: 0, riderX: 0, anchorY: 0 };
    avalancheView(w, h, 1, 0.4, place);
    for (let gap = 120; gap > 0; gap--) {
      const state = { ...createAvalanche(defaultGameConfig), avStarted: true, x: 200, avX: 200 - gap };
      const trueX = place.riderX - gap * place.ppm;
      const behindM = (place.riderX - avalancheFrontX(state, place, w, avalancheThreat(state), trueX)) / place.ppm;
      expect(behindM).toBeGreaterThanOrEqual(Math.min(gap, 2.6) - 1e-9);
      expect(behindM * place.ppm).toBeLessThan(place.riderX);
    }
  }
  expect([30, 28, 17, 6, 2].map(avalancheDanger)).toEqual([0, 0, 0.5, 1, 1]);
});

test.each([
  { gain: -0.5, share: 1.02, colour: gold },
  { gain: -0.5, share: 0.8, colour: bad },
  { gain: 0, share: 1, colour: hudText },
  { gain: 0.5, share: 1.02, colour: good },
  { gain: 0.5, share: 0.8, colour: gold },
])("judges watts and gap as one: $gain m/s, $share of the watts needed", ({ gain, share, colour }) => {
  const state = createAvalanche(defaultGameConfig);
  state.effort = (share * avalanchePower(state)) / defaultGameConfig.ftpW;
  expect(chaseColour(gain, state)).toBe(colour);
});

it("shows a difference that is the one between both numbers beside it", () => {
  const { ctx } = countingCanvas();
  const texts = vi.spyOn(ctx, "fillText");
  const state = { ...createAvalanche(defaultGameConfig), avStarted: true, t: 9 };
  for (let effort = 0.7; effort < 1.2; effort += 0.0137) {
    texts.mockClear();
    createAvalancheRenderer().draw(ctx, { ...state, effort }, gameView());
    const [ridden, needed, spare] = texts.mock.calls
      .map(([text]) => text)
      .filter((text) => text.endsWith(" W"))
      .map((text) => Number(text.replace("−", "-").replace(/[^-\d]/g, "")));
    expect(spare).toBe(ridden - needed);
  }
});

test.each([
  { w: 1280, h: 720, zoom: 1 },
  { w: 1280, h: 720, zoom: 0.7 },
  { w: 390, h: 844, zoom: 1 },
])("keeps words off the rider in the air and below the panels: $w × $h, $zoom", ({ w, h, zoom }) => {
  const state = createAvalanche(defaultGameConfig);
  const scene = createAvalancheScene();
  advanceScene(scene, state, gameView({ w, h }));
  scene.ppm *= zoom;
  for (const [tag, value] of [
    ["perfect", 75],
    ["streak", 3],
  ] as const)
    playAvalancheEvent(scene, { kind: "great", tag, x: state.x, y: 0, vibrateMs: 0, value }, state);
  const headM = 3.3;
  const [panels, line] = [(w > h ? 8 : 13) * Math.max(scene.u, 13), 0.9 * scene.u];
  for (const { text, x, y, size } of scene.texts.list) {
    const leftM = x - (0.45 * text.length * size * scene.u) / scene.ppm;
    expect(leftM > 0.8 || y - line / scene.ppm > headM, text).toBe(true);
    expect(scene.anchorY - y * scene.ppm - 3 * scene.u - line).toBeGreaterThan(panels);
  }
  expect(scene.texts.list).toHaveLength(2);
});

it.each([320, 390])("shows the whole of a crash's words on a screen %i wide", (w) => {
  const state = createAvalanche(defaultGameConfig);
  const scene = createAvalancheScene();
  advanceScene(scene, state, gameView({ w, h: 1.5 * w }));
  playAvalancheEvent(scene, { kind: "bad", tag: "crash", x: state.x, y: 0, vibrateMs: 0 }, { ...state, v: 6 });
  const ends = scene.texts.list.map(
    ({ text, x, size }) => scene.riderX + x * scene.ppm + 0.4 * text.length * size * scene.u,
  );
  expect([ends.length, Math.max(...ends) < w]).toEqual([2, true]);
});

it("takes the rider away once the snow is over them", () => {
  const { ctx, counts } = countingCanvas();
  const strokes = (endT: number) => {
    const scene = createAvalancheScene();
    const state = { ...createAvalanche(defaultGameConfig), result: "caught" as const, endT };
    advanceScene(scene, state, gameView());
    counts.strokes = 0;
    drawRider(ctx, scene, state);
    return counts.strokes;
  };
  expect([strokes(0.34) > 20, strokes(0.36)]).toEqual([true, 0]);
});

test.each([
  { leftS: 0.5, now: false },
  { leftS: 0.48, now: true },
  { leftS: 0.22, now: true },
  { leftS: 0.2, now: false },
])("says jump $leftS s before an obstacle: $now", ({ leftS, now }) => {
  expect([isTimeToHop(leftS, 0.7), isTimeToHop(leftS, 0.69)]).toEqual([now, false]);
});

it("paints mountains that go on beside themselves, and knees that never bend back", () => {
  for (const seed of [8, 12, 27, 41]) {
    const { ridgeY } = mountainRange(
      1200,
      300,
      {
        seed,
        peaks: 5,
        peakH: 0.8,
        minH: 0.3,
        baseY: 1,
        cols: 30,
        rows: 4,
        snowLine: 0.5,
        hazeAmt: 0,
        fade: 0,
        rimW: 1,
        rimShade: 0,
      },
      avalancheTheme(false).far,
    );
    expect(Math.abs(ridgeY(1199.99) - ridgeY(0.01))).toBeLessThan(0.2);
  }
  const [hip, knee] = [
    { x: -0.2, y: 1 },
    { x: 0, y: 0 },
  ];
  for (let crank = 0; crank < 6.3; crank += 0.1) {
    const foot = { x: -0.06 + 0.17 * Math.cos(crank), y: 0.3 + 0.17 * Math.sin(crank) };
    avalancheSolveJoint(hip, foot, 0.48, 0.48, "forward", knee);
    const straightX = hip.x + ((foot.x - hip.x) * (knee.y - hip.y)) / (foot.y - hip.y);
    expect(knee.x).toBeGreaterThan(straightX);
    expect(Math.hypot(knee.x - hip.x, knee.y - hip.y)).toBeCloseTo(0.48);
  }
});

test.each([
  ["wind", "Rückenwind"],
  ["freeze", "Eiskristall"],
] as const)("names the %s that the rider now holds", (item, name) => {
  const state = { ...createAvalanche(defaultGameConfig), item };
  const scene = createAvalancheScene();
  advanceScene(scene, state, gameView());
  playAvalancheEvent(scene, { kind: "good", tag: "item", x: state.x, y: 0, vibrateMs: 0 }, state);
  expect(scene.texts.list.map(({ text }) => text)).toEqual([`${name}: Y`]);
});
