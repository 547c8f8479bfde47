import { expect, it } from "vitest";
import { SoundMixer } from "./soundMixer";

const rate = 8000;

/** Renders what `play` starts and returns its loudness in each half second. `steer` is called every 0.1 s. */
async function levels(
  seconds: number,
  play: (mixer: SoundMixer) => void,
  steer: (mixer: SoundMixer, atS: number) => void = () => {},
): Promise<number[]> {
  const context = new OfflineAudioContext(1, rate * seconds, rate);
  const mixer = new SoundMixer(context);
  mixer.acquire();
  play(mixer);
  for (let atS = 0.1; atS < seconds; atS += 0.1) {
    void context.suspend(atS).then(() => {
      steer(mixer, atS);
      mixer.tick();
      return context.resume();
    });
  }
  mixer.tick();
  const samples = (await context.startRendering()).getChannelData(0);
  return Array.from({ length: seconds * 2 }, (_, half) => {
    const part = samples.subarray((half * rate) / 2, ((half + 1) * rate) / 2);
    return Math.sqrt(part.reduce((sum, x) => sum + x * x, 0) / part.length);
  });
}

function hum(mixer: SoundMixer, group: "fx" | "ambient"): void {
  const tone = new OscillatorNode(mixer.ctx, { frequency: 300 });
  tone.connect(new GainNode(mixer.ctx, { gain: 0.02 })).connect(mixer.input(group));
  tone.start();
}

it("lowers the land while a message sounds, and brings it back", async () => {
  const heard = await levels(
    6,
    (mixer) => {
      mixer.setVolumes({ fx: 1, ambient: 1, music: 1 });
      hum(mixer, "ambient");
    },
    (mixer, atS) => {
      if (Math.abs(atS - 2) < 0.01) mixer.duck(1);
    },
  );
  expect(heard[5] / heard[3]).toBeCloseTo(0.562, 1);
  expect(heard[11] / heard[3]).toBeCloseTo(1, 1);
});

it("silences effects in a pause", async () => {
  const heard = await levels(
    4,
    (mixer) => {
      mixer.setVolumes({ fx: 1, ambient: 1, music: 1 });
      hum(mixer, "fx");
    },
    (mixer, atS) => mixer.setPaused(atS >= 2),
  );
  expect(heard[3]).toBeGreaterThan(0.005);
  expect(heard[7]).toBeLessThan(heard[3] / 100);
});
