import { expect, it } from "vitest";
import url from "/assets/music/tarnwell-horizon-loop.ogg?url";

it("goes round without a step, a gap or a fade", async () => {
  const bytes = await (await fetch(url)).arrayBuffer();
  const music = await new OfflineAudioContext(2, 1, 44_100).decodeAudioData(bytes);
  expect(music.duration).toBeGreaterThan(60);
  expect(music.duration).toBeLessThan(100);
  for (const side of [0, 1]) {
    const samples = music.getChannelData(side);
    const stepAt = (i: number) => Math.abs(samples[i] - samples[(i || samples.length) - 1]);
    const largest = samples.reduce((most, _, i) => (i === 0 ? most : Math.max(most, stepAt(i))), 0);
    expect(stepAt(0)).toBeLessThan(largest);
    // No fade at the seam, where the end meets the start: both are at least a quarter as loud as the middle.
    const loudness = (from: number) =>
      Math.sqrt(samples.slice(from, from + 4410).reduce((sum, value) => sum + value * value, 0) / 4410);
    expect(Math.min(loudness(0), loudness(samples.length - 4410))).toBeGreaterThan(0.25 * loudness(samples.length / 2));
  }
});
