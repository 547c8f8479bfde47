import { afterEach, expect, it, onTestFinished, vi } from "vitest";
import "../../account/screens/signIn.css";
import { trainerHub } from "../../core/trainerHub";
import { playIntro } from "./playIntro";
import { scheduleSting } from "./sting";

const overlay = () => document.querySelector(".tni");
afterEach(() => overlay()?.remove());

it("shows once per page, takes the press that skips it, and leaves nothing behind", async () => {
  const below = vi.fn(() => true);
  document.body.addEventListener("keydown", below);
  onTestFinished(trainerHub.takeActions(below));
  const first = playIntro({ sound: false });
  expect(playIntro()).toBe(first);
  expect(overlay()).toHaveAttribute("role", "img");
  document.body.dispatchEvent(new KeyboardEvent("keydown", { key: "a", bubbles: true }));
  await first;
  const byButton = playIntro({ sound: false, force: true });
  trainerHub.handleAction("confirm");
  expect(overlay()).toHaveClass("tni-leaving");
  await byButton;
  document.body.removeEventListener("keydown", below);
  expect([below.mock.calls.length, overlay()]).toEqual([0, null]);

  await playIntro();
  expect(overlay()).toBeNull();
  const again = playIntro({ sound: false, force: true });
  expect(overlay()).not.toBeNull();
  overlay()!.dispatchEvent(new PointerEvent("pointerdown", { bubbles: true }));
  // Unless the touch's default action is prevented, the touch goes on as a click on the screen below.
  expect(overlay()!.dispatchEvent(new Event("touchstart", { bubbles: true, cancelable: true }))).toBe(false);
  await again;
});

it("is painted by its own pictures alone, not by the road and sun of the screen below", async () => {
  const gone = playIntro({ sound: false, force: true });
  const layers = [...overlay()!.querySelectorAll("img")];
  expect(layers.map((layer) => getComputedStyle(layer).backgroundImage)).toEqual(layers.map(() => "none"));
  expect(new Set(layers.map((layer) => layer.offsetTop))).toEqual(new Set([0]));
  overlay()!.dispatchEvent(new PointerEvent("pointerdown", { bubbles: true }));
  await gone;
});

it("ends by itself after three seconds", async () => {
  vi.useFakeTimers();
  const gone = vi.fn();
  void playIntro({ sound: false, force: true }).then(gone);
  await vi.advanceTimersByTimeAsync(2900);
  expect(gone).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(700);
  expect(gone).toHaveBeenCalledOnce();
  vi.useRealTimers();
});

it("hits with the bass when the ring comes in, and is over soon after, without clipping", async () => {
  const context = new OfflineAudioContext(1, 44_100 * 3, 44_100);
  const master = new GainNode(context, { gain: 0.16 });
  master.connect(context.destination);
  scheduleSting(context, master, 1.12);
  const samples = (await context.startRendering()).getChannelData(0);
  const loudest = (fromS: number, toS: number) =>
    samples.slice(fromS * 44_100, toS * 44_100).reduce((most, sample) => Math.max(most, Math.abs(sample)), 0);
  expect(loudest(0, 0.5)).toBeLessThan(0.01);
  expect(loudest(1.12, 1.3)).toBeGreaterThan(0.1);
  expect(loudest(1.12, 1.3)).toBeLessThan(0.9);
  expect(loudest(2.3, 3)).toBe(0);
});
