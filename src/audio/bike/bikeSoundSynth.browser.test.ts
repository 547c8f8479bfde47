import { expect, it } from "vitest";
import { SoundMixer } from "../mixer/soundMixer";
import { BikeSoundSynth } from "./bikeSoundSynth";
import type { BikeSoundInput } from "./ridingNoise";

const rate = 24_000;
const riding: BikeSoundInput = {
  speedMs: 8,
  cadenceRpm: 88,
  powerW: 200,
  draft: 0,
  volume: 0.7,
  rolling: true,
  surface: "asphalt",
  deck: false,
  tunnel: false,
  wet: 0,
  brake: 0,
};

/** Renders a ride and returns the sound's power in each half second. `steer` is called before each frame. */
async function heard(
  seconds: number,
  input: (atS: number) => Partial<BikeSoundInput>,
  steer: (synth: BikeSoundSynth, atS: number) => void = () => {},
): Promise<number[]> {
  const context = new OfflineAudioContext(1, rate * seconds, rate);
  const synth = new BikeSoundSynth(new SoundMixer(context), () => 0.5);
  await synth.built;
  for (let frame = 0; frame < seconds * 20; frame++) {
    const atS = frame / 20;
    const run = () => {
      steer(synth, atS);
      synth.update(0.05, { ...riding, ...input(atS) });
    };
    if (frame === 0) run();
    else {
      void context.suspend(atS).then(() => {
        run();
        return context.resume();
      });
    }
  }
  const samples = (await context.startRendering()).getChannelData(0);
  synth.dispose();
  return Array.from(
    { length: seconds * 2 },
    (_, half) =>
      samples.subarray((half * rate) / 2, ((half + 1) * rate) / 2).reduce((sum, x) => sum + x * x, 0) / (rate / 2),
  );
}

it("grows with speed, is louder on cobbles, and stops with the ride", async () => {
  const powers = await heard(8, (atS) =>
    atS < 2 ? { speedMs: 3 } : atS < 4 ? {} : atS < 6 ? { surface: "cobble" } : { rolling: false },
  );
  const [slow, fast, cobbles, after] = [3, 7, 11, 15].map((half) => powers[half]);
  expect(fast).toBeGreaterThan(1.5 * slow);
  expect(cobbles).toBeGreaterThan(1.5 * fast);
  expect(after).toBeLessThan(slow / 100);
});

it("plays events over silence, and none while effects are off", async () => {
  const beeps = (synth: BikeSoundSynth, atS: number) => {
    if (atS === 1 || atS === 3) synth.beep(true);
    if (atS === 3) synth.fanfare(true);
  };
  const powers = await heard(4, (atS) => ({ rolling: false, volume: atS < 2 ? 0.7 : 0 }), beeps);
  expect(powers[2]).toBeGreaterThan(1e-5);
  expect(powers[6]).toBeLessThan(powers[2] / 1000);
});

it("echoes in each tunnel, and not between them", async () => {
  const through = await heard(12, (atS) => ({ tunnel: (atS >= 2 && atS < 4) || atS >= 9 }));
  const inTheOpen = await heard(12, () => ({}));
  // Adds up two half seconds: the noise of the road swells and fades too much for a single one.
  const second = (powers: number[], half: number) => powers[half - 1] + powers[half];
  const [before, inFirst, between, inSecond] = [3, 7, 17, 23].map(
    (half) => second(through, half) / second(inTheOpen, half),
  );
  for (const inside of [inFirst, inSecond]) expect(inside).toBeGreaterThan(1.15);
  for (const outside of [before, between]) expect(outside).toBeCloseTo(1, 1);
});
