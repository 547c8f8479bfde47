import { expect, it } from "vitest";
import { userEvent } from "vitest/browser";
import { rideEvents } from "../../../core/rideEvents";
import { getSoundMixer, SoundMixer } from "../../mixer/soundMixer";
import { playCuesAlone } from "./cuesAlone";

const loudest = (samples: Float32Array) => samples.reduce((most, sample) => Math.max(most, Math.abs(sample)), 0);

it("is as loud as the rider wants effects to be", async () => {
  const heard: number[] = [];
  for (const volume of [0, 0.5, 1]) {
    const context = new OfflineAudioContext(1, 24_000, 24_000);
    const stop = playCuesAlone(volume, new SoundMixer(context));
    rideEvents.emit({ kind: "interval", ok: true });
    heard.push(loudest((await context.startRendering()).getChannelData(0)));
    stop();
  }
  const [silent, half, full] = heard;
  expect(silent).toBe(0);
  expect(half / full).toBeCloseTo(0.25, 1);
  expect(full).toBeGreaterThan(0.05);
});

it("sounds in a ride without a world, and lets the device's sound sleep afterwards", async () => {
  const stop = playCuesAlone(1);
  // Browsers play nothing before a key is pressed.
  await userEvent.keyboard("a");
  const mix = getSoundMixer()!;
  await expect.poll(() => mix.running).toBe(true);
  const analyser = new AnalyserNode(mix.ctx, { fftSize: 32_768 });
  mix.master.connect(analyser);
  const samples = new Float32Array(analyser.fftSize);
  await expect
    .poll(() => {
      // On a busy machine, the last cue may be over before anybody listens.
      rideEvents.emit({ kind: "interval", ok: true });
      analyser.getFloatTimeDomainData(samples);
      return loudest(samples);
    })
    .toBeGreaterThan(0.01);
  stop();
  await expect.poll(() => mix.running).toBe(false);
});
