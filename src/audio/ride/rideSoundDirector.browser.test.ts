import { expect, it } from "vitest";
import { rideEvents } from "../../core/rideEvents";
import { normaliseSettings } from "../../core/settings";
import { seededRandom } from "../../core/random";
import { whole } from "../../core/steps";
import { buildWorldLayout } from "../../world/landscape/worldLayout";
import { weatherEvents } from "../../world/nature/weather/weatherEvents";
import type { RiderSnapshot, RideSoundInput } from "../../world/records";
import { routeCatalog } from "../../world/routes/catalog";
import { BikeSoundSynth } from "../bike/bikeSoundSynth";
import { SoundMixer } from "../mixer/soundMixer";
import { whiteNoise } from "../synth/noise";
import { bufferOf } from "../synth/voice";
import { CompanionVoice } from "./companionVoice";
import { RideSoundDirector } from "./rideSoundDirector";
import { rideSoundStateFresh } from "./rideSoundState";

const rate = 8000;
const layout = buildWorldLayout(routeCatalog.find(({ id }) => id === "domrunde")!);
const hub = {
  live: { speedMs: 8, cadenceRpm: 88, powerW: 260, heartRateBpm: 172 },
  settings: normaliseSettings(),
} as unknown as Parameters<typeof RideSoundDirector.steps>[1]["hub"];

/** Renders 45 seconds of a ride with everything that may happen in an hour, and returns its loudest sample. */
async function ride(seed: number): Promise<number> {
  const seconds = 45;
  const random = seededRandom(seed);
  const context = new OfflineAudioContext(2, seconds * rate, rate);
  const mix = new SoundMixer(context);
  const director = whole(RideSoundDirector.steps(layout, { hub, tier: "low", mix }));
  const bike = new BikeSoundSynth(mix, random);
  await bike.built;
  const rider = (): RiderSnapshot => ({
    distM: 0,
    lateralM: 1,
    speedMs: 8,
    cadenceRpm: 88,
    powerW: 200,
    finished: false,
    visible: true,
  });
  const riders = new Map([
    ["self", rider()],
    ["bot0", rider()],
    ["bot1", { ...rider(), speedMs: NaN }],
  ]);
  const input = {
    dt: 0.1,
    phase: "countdown",
    selfId: "self",
    riders,
    mainM: 0,
    standing: true,
    brake: 0,
    weather: { wet: 1, precip: "rain", time: "dusk", kind: "rain" },
  } as RideSoundInput;
  const frame = (atS: number) => {
    input.phase = atS < 3 ? "countdown" : atS > 20 && atS < 22 ? "paused" : atS > 40 ? "finish" : "ride";
    input.mainM = input.phase === "ride" ? atS * 170 : null;
    for (const [id, snap] of riders) snap.distM = atS * 170 + (id === "self" ? 0 : 6 * Math.sin(atS));
    if (random() < 0.05) weatherEvents.onLightning.forEach((tell) => tell(random() * 3000));
    if (random() < 0.1) rideEvents.emit({ kind: "points", n: 3 });
    if (random() < 0.05) rideEvents.emit({ kind: "forkTaken", dir: 1 });
    if (random() < 0.05) bike.shift(random() < 0.5);
    director.frame(input);
    bike.update(0.1, {
      speedMs: 8,
      cadenceRpm: 0,
      powerW: 0,
      draft: 0,
      volume: 0.7,
      rolling: true,
      surface: "metal",
      deck: random() < 0.5,
      tunnel: random() < 0.2,
    });
  };
  frame(0);
  for (let i = 1; i < seconds * 10; i++)
    void context.suspend(i / 10).then(() => {
      frame(i / 10);
      return context.resume();
    });
  const heard = (await context.startRendering()).getChannelData(0);
  director.dispose();
  bike.dispose();
  expect(heard.every(Number.isFinite)).toBe(true);
  return heard.reduce((most, x) => Math.max(most, Math.abs(x)), 0);
}

it("sounds through whole rides, one after the other, and leaves nobody listening", async () => {
  const listeners = [weatherEvents.onLightning.size, rideEvents.size];
  for (const seed of [1, 2]) {
    const loudest = await ride(seed);
    expect(loudest).toBeGreaterThan(0.02);
    expect(loudest).toBeLessThan(1);
    expect([weatherEvents.onLightning.size, rideEvents.size]).toEqual(listeners);
    expect(rideSoundStateFresh()).toBe(false);
  }
});

it.each([
  { who: "waits at the start with turning cranks", speedMs: 0, isHeard: false },
  { who: "rides along", speedMs: 8, isHeard: true },
])("hears a neighbour who $who: $isHeard", async ({ speedMs, isHeard }) => {
  const context = new OfflineAudioContext(1, rate, rate);
  const noise = bufferOf(context, whiteNoise(rate, 1, 31), rate);
  const voice = new CompanionVoice(context.destination, { noise, freewheel: noise }, () => 0.5);
  voice.update(
    { id: "bot0", along: 2, lateral: 1, dist: 2, pan: 0, gain: 1, speedMs, cadenceRpm: 88, powerW: 200 },
    0.13,
    0,
  );
  expect((await context.startRendering()).getChannelData(0).some((x) => Math.abs(x) > 1e-4)).toBe(isHeard);
});

it("rides on where no sound can be made", () => {
  const director = whole(RideSoundDirector.steps(layout, { hub, tier: "low", mix: null }));
  director.frame({ phase: "ride", riders: new Map() } as unknown as RideSoundInput);
  director.dispose();
});
