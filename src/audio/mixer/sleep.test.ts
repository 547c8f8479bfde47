import { afterEach, expect, it, vi } from "vitest";
import { SilentContext, silentGlobals } from "../../../tests/tools/silentAudio";
import { SoundMixer } from "./soundMixer";

/** An audio context that takes a moment to suspend, as real ones do. */
class SleepyContext extends SilentContext {
  state = "running";
  async suspend(): Promise<void> {
    await Promise.resolve();
    this.state = "suspended";
  }
  async resume(): Promise<void> {
    this.state = "running";
  }
}

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it("sleeps without riders, and not while one comes", async () => {
  vi.useFakeTimers();
  const page = Object.assign(new EventTarget(), { hidden: false });
  const window = new EventTarget();
  for (const [name, value] of Object.entries({
    ...silentGlobals,
    OfflineAudioContext: undefined,
    AudioContext: SleepyContext,
    document: page,
    addEventListener: window.addEventListener.bind(window),
  }))
    vi.stubGlobal(name, value);
  const context = new SleepyContext();
  const mix = new SoundMixer(context as unknown as BaseAudioContext);
  mix.acquire();
  mix.release();
  await vi.advanceTimersByTimeAsync(899);
  expect(context.state).toBe("running");
  await vi.advanceTimersByTimeAsync(2);
  expect(context.state).toBe("suspended");
  window.dispatchEvent(new Event("keydown"));
  expect(context.state).toBe("suspended");

  mix.acquire();
  expect(context.state).toBe("running");
  const look = (hidden: boolean) => {
    page.hidden = hidden;
    page.dispatchEvent(new Event("visibilitychange"));
  };
  look(true);
  await vi.advanceTimersByTimeAsync(1);
  expect(context.state).toBe("suspended");
  look(false);
  expect(context.state).toBe("running");
  // The page is shown again before the context has suspended.
  look(true);
  look(false);
  await vi.advanceTimersByTimeAsync(1);
  expect(context.state).toBe("running");
});
