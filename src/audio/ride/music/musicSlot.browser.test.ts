import { afterEach, expect, it, vi } from "vitest";
import { largestJump } from "../../../../tests/tools/loudness";
import type { SoundKit } from "../soundKit";
import { MusicSlot } from "./musicSlot";

afterEach(() => {
  vi.unstubAllGlobals();
});

it("fades away without a click while it is still rising", async () => {
  const rate = 8000;
  const ctx = new OfflineAudioContext(1, 2 * rate, rate);
  // A steady 1 in place of music shows the gain itself.
  vi.stubGlobal(
    "MediaElementAudioSourceNode",
    class {
      constructor() {
        const level = new ConstantSourceNode(ctx);
        level.start();
        return level;
      }
    },
  );
  const kit = {
    mix: {
      input: () => ctx.destination,
      get now() {
        return ctx.currentTime;
      },
    },
    later: () => () => {},
  } as unknown as SoundKit;
  const slot = new MusicSlot(new Audio(), kit, ctx as unknown as AudioContext);
  slot.ramp(0, 4, true);
  void ctx.suspend(0.7).then(() => {
    slot.fadeOut(ctx.currentTime + 0.02, 1);
    return ctx.resume();
  });
  const heard = (await ctx.startRendering()).getChannelData(0);
  expect(heard[0.69 * rate]).toBeGreaterThan(0.2);
  expect(heard[1.8 * rate]).toBeCloseTo(0);
  expect(largestJump(heard)).toBeLessThan(0.002);
});
