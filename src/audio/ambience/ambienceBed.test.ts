import { afterEach, expect, it, vi } from "vitest";
import { SilentContext, silentGlobals } from "../../../tests/tools/silentAudio";
import type { SoundKit } from "../ride/soundKit";
import { AmbienceBed } from "./ambienceBed";
import type { NoiseBuffers } from "./noiseBuffers";

afterEach(() => {
  vi.unstubAllGlobals();
});

/**
 * Counts the playing audio sources: without the synthesised noise, in the step in which it is ready, and one step
 * later.
 */
function sources(recordedS: number): number[] {
  for (const [name, value] of Object.entries(silentGlobals)) vi.stubGlobal(name, value);
  const ctx = new SilentContext();
  const noise = { duration: 3 } as AudioBuffer;
  const kit = {
    mix: { ctx, now: 0, input: () => ctx.destination },
    bank: { get: () => ({ duration: recordedS }) },
    random: () => 0.5,
    later: () => () => {},
  } as unknown as SoundKit;
  const bed = new AmbienceBed("night", kit);
  bed.target = 1;
  return [null, { white: noise, pink: noise }, { white: noise, pink: noise }].map((noises: NoiseBuffers | null) => {
    bed.push({ stepS: 0.1, clockS: 1 }, noises);
    return ctx.sounding.size;
  });
}

it("hides that a short recording comes round, even one that is there before anything else", () => {
  const [alone, covered, later] = sources(10.5);
  expect(alone).toBe(1);
  expect(covered).toBeGreaterThan(1);
  expect(later).toBe(covered);
  expect(sources(30)).toEqual([1, 1, 1]);
});
