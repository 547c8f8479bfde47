import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { largestJump } from "../../tests/tools/loudness";
import { MusicPlayer } from "./musicPlayer";

let player: MusicPlayer;
let contexts: AudioContext[];
const warn = vi.fn();

/** A WAV file with half a second of samples at one level. */
function steady(level: number): ArrayBuffer {
  const samples = 22_050;
  const bytes = new DataView(new ArrayBuffer(44 + samples * 2));
  const text = (at: number, word: string) =>
    word.split("").forEach((letter, i) => bytes.setUint8(at + i, letter.charCodeAt(0)));
  [
    [0, "RIFF"],
    [8, "WAVE"],
    [12, "fmt "],
    [36, "data"],
  ].forEach(([at, word]) => text(at as number, word as string));
  [
    [4, 36 + samples * 2],
    [16, 16],
    [24, 44_100],
    [28, 88_200],
    [40, samples * 2],
  ].forEach(([at, value]) => bytes.setUint32(at, value, true));
  [
    [20, 1],
    [22, 1],
    [32, 2],
    [34, 16],
  ].forEach(([at, value]) => bytes.setUint16(at, value, true));
  for (let at = 44; at < bytes.byteLength; at += 2) bytes.setInt16(at, level * 32_767, true);
  return bytes.buffer as ArrayBuffer;
}

function makePlayer(load = async () => steady(0)): MusicPlayer {
  return (player = new MusicPlayer({
    createContext: () => {
      const context = new AudioContext();
      contexts.push(context);
      return context;
    },
    load,
    setTimer: (run, ms) => window.setTimeout(run, ms),
    clearTimer: (timer) => window.clearTimeout(timer),
    warn,
  }));
}

beforeEach(() => {
  contexts = [];
  warn.mockClear();
});
afterEach(() => player.dispose());

const plays = () => expect.poll(() => [player.playing, player.sources]).toEqual([true, 1]);
const rests = () => expect.poll(() => contexts[0].state).toBe("suspended");

// Browsers let a page play once somebody has clicked into it.
beforeEach(() => userEvent.click(document.body));

it("stays silent until the first press, and for as long as anybody holds it", async () => {
  makePlayer();
  player.configure(true, 0.2);
  expect(contexts).toHaveLength(0);
  player.hold("intro", true);
  player.hold("fahrt", true);
  player.hold("fahrt", true);
  player.release();
  player.hold("intro", false);
  expect([contexts.length, player.state.holds]).toEqual([0, 1]);
  player.hold("fahrt", false);
  await plays();
  player.setHidden(true);
  await rests();
  player.setHidden(false);
  await plays();
  player.configure(true, 0);
  await rests();
  expect([player.sources, contexts.length, warn.mock.calls]).toEqual([1, 1, []]);
});

it("never starts what became unwanted while it was loading", async () => {
  let arrive = () => {};
  makePlayer(
    () =>
      new Promise((resolve) => {
        arrive = () => resolve(steady(0));
      }),
  );
  player.release();
  player.configure(false, 0.2);
  arrive();
  await new Promise((resolve) => {
    setTimeout(resolve, 100);
  });
  expect([player.playing, player.sources]).toEqual([false, 0]);
});

it("rests again when it became unwanted while it was waking up", async () => {
  makePlayer();
  player.release();
  await plays();
  player.setHidden(true);
  await rests();
  player.setHidden(false);
  player.setHidden(true);
  await expect.poll(() => contexts[0].state).toBe("running");
  await rests();
});

it("warns once about a missing file, and stays silent", async () => {
  makePlayer(async () => {
    throw new Error("HTTP 404");
  });
  player.release();
  await expect.poll(() => warn).toHaveBeenCalledWith("Musik: Datei ließ sich nicht laden", expect.any(Error));
  player.release();
  player.configure(true, 0.5);
  expect([warn.mock.calls.length, player.sources]).toEqual([1, 0]);
});

it.each<[string, (act: (atS: number, run: () => void) => void) => void, number]>([
  ["gets louder while it still rises", (act) => act(0.7, () => player.configure(true, 1)), 1],
  ["is turned off while it still rises", (act) => act(0.7, () => player.configure(false, 0.5)), 0],
  [
    "is turned on again while it still fades",
    (act) => {
      act(1.6, () => player.configure(false, 0.5));
      act(1.7, () => player.configure(true, 0.5));
    },
    0.5,
  ],
])("never clicks when it %s", async (_, plan, endsAt) => {
  const rate = 44_100;
  const context = new OfflineAudioContext(1, 4 * rate, rate);
  const goOn = () => OfflineAudioContext.prototype.resume.call(context);
  // Makes an offline context look like one that plays to people. A steady 1 in place of music shows the gain itself.
  Object.defineProperties(context, { state: { value: "running" }, close: { value: async () => {} } });
  player = new MusicPlayer({
    createContext: () => context as unknown as AudioContext,
    load: async () => steady(1),
    setTimer: () => 0,
    clearTimer() {},
    warn,
  });
  player.configure(true, 0.5);
  void context.suspend(0).then(async () => {
    player.release();
    await expect.poll(() => player.sources).toBe(1);
    await goOn();
  });
  plan(
    (atS, run) =>
      void context.suspend(atS).then(async () => {
        run();
        // Lets the player await its music before the context goes on.
        await new Promise((resolve) => {
          setTimeout(resolve);
        });
        await goOn();
      }),
  );
  const heard = (await context.startRendering()).getChannelData(0);
  expect(heard[Math.round(0.69 * rate)]).toBeGreaterThan(0.2);
  expect(heard[Math.round(3.9 * rate)]).toBeCloseTo(endsAt, 2);
  expect(largestJump(heard)).toBeLessThan(0.001);
});
