import { SampleBank } from "../../src/audio/catalog/sampleBank";
import { soundIdsWithPrefix } from "../../src/audio/catalog/soundCatalog";
import { SoundMixer } from "../../src/audio/mixer/soundMixer";
import { MadeUpRide, type RideWish } from "./madeUpRide";
import { planned } from "./moments";
import { rideSoundState } from "../../src/audio/ride/rideSoundState";
import { soundBudget, type SoundKit } from "../../src/audio/ride/soundKit";
import { seededRandom } from "../../src/core/random";
import type { WorldLayout } from "../../src/world/records";
import { sources } from "./sources";

export const rate = 48_000;
const framesPerS = 60;
/** Recordings for moments, which rides have loaded long before they are needed. */
const ofMoments = ["so_bike_bell_", "so_bell_big_", "so_crowd_cheer_", "so_jingle_", "so_ui_"].flatMap(
  soundIdsWithPrefix,
);

export interface Recorded {
  sides: [Float32Array, Float32Array];
  /** How many seconds of sound each second of rendering gave. */
  fasterThanLife: number;
}

/** Rides through a piece of world faster than time passes, and gives what would have been heard on both sides. */
export async function record(
  layout: WorldLayout,
  wish: RideWish,
  names: readonly string[],
  recordings: (file: string) => Promise<ArrayBuffer>,
): Promise<Recorded> {
  const { seconds = 60, moments = [], music = 0 } = wish;
  const context = new OfflineAudioContext(2, seconds * rate, rate);
  const mix = new SoundMixer(context);
  const waiting = new Set<{ atS: number; run: () => void }>();
  const kit: SoundKit = {
    mix,
    bank: new SampleBank(context, recordings),
    settings: () => ({ ambient: 0.7, rideMusic: music, cues: true, breath: true }),
    budget: soundBudget("high"),
    random: seededRandom(5),
    later(run, afterS) {
      const job = { atS: mix.now + afterS, run };
      waiting.add(job);
      return () => {
        waiting.delete(job);
      };
    },
  };
  // The bike finds its recordings through `rideSoundState`, also when it is recorded alone.
  rideSoundState.bank = kit.bank;
  const ride = new MadeUpRide(layout, wish);
  const parts = names.map((name) => sources[name](kit, layout));
  for (const { built } of parts) await built;
  if (moments.length > 0) await kit.bank.preload(ofMoments);
  const steps = planned(moments)
    .flatMap((moment) => moment.steps)
    .sort((a, b) => a.atS - b.atS);
  const frame = (dt: number) => {
    for (const job of waiting) {
      if (job.atS > mix.now) continue;
      waiting.delete(job);
      job.run();
    }
    while (steps.length > 0 && steps[0].atS <= mix.now) {
      const moment = steps.shift()!;
      if (moment.phase) ride.state.phase = moment.phase;
      for (const part of parts) part.tell?.(moment);
    }
    const state = ride.step(dt);
    mix.setVolumes({ fx: state.fxVolume, ambient: 0.7, music });
    mix.tick();
    for (const part of parts) part.frame(state);
  };
  const goOn = (number: number) => {
    const atS = number / framesPerS;
    if (atS >= seconds) return;
    // Files are fetched in real time: the ride waits for them.
    void context.suspend(atS).then(async () => {
      frame(1 / framesPerS);
      if (number % framesPerS === 0)
        await new Promise((done) => {
          setTimeout(done);
        });
      goOn(number + 1);
      await context.resume();
    });
  };
  mix.acquire();
  // Timed from here on, when loops and recordings are there: the rest is what the machine does during a ride.
  const startMs = performance.now();
  frame(0);
  goOn(1);
  const heard = await context.startRendering();
  const fasterThanLife = seconds / ((performance.now() - startMs) / 1000);
  for (const part of parts) part.dispose();
  return { sides: [heard.getChannelData(0), heard.getChannelData(1)], fasterThanLife };
}
