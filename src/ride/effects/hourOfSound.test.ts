import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { blindView } from "../../../tests/tools/blindView";
import { FastRide } from "../../../tests/tools/fastRide";
import { SilentContext, silentGlobals } from "../../../tests/tools/silentAudio";
import { BikeSoundSynth } from "../../audio/bike/bikeSoundSynth";
import { SoundMixer } from "../../audio/mixer/soundMixer";
import { RideSoundDirector } from "../../audio/ride/rideSoundDirector";
import { rideSoundState } from "../../audio/ride/rideSoundState";
import { rideEvents } from "../../core/rideEvents";
import { weatherEvents } from "../../world/nature/weather/weatherEvents";
import { routeEntryById } from "../../world/routes/catalog";
import { RideSession } from "../session/rideSession";
import { EffectsDirector } from "./effectsDirector";

beforeEach(() => {
  for (const [name, value] of Object.entries(silentGlobals)) vi.stubGlobal(name, value);
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"], shouldAdvanceTime: true });
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it("sounds through an hour in five worlds, and leaves no source, timer, listener or recording behind", async () => {
  const context = new SilentContext();
  const mix = new SoundMixer(context as unknown as BaseAudioContext);
  const listening = () => [weatherEvents.onLightning.size, rideEvents.size];
  const before = listening();
  for (const id of ["domrunde", "klippenkueste", "falkenjoch-runde", "raureif", "rebenhang"]) {
    const fast = new FastRide({ frameMs: 100 });
    const { hub } = fast.parts;
    const bikes: BikeSoundSynth[] = [];
    const session = new RideSession(
      {} as HTMLElement,
      { def: routeEntryById(id)!, laps: 3, bots: 8, ghost: false, collect: true, quality: 2 },
      {
        ...fast.parts,
        ports: {
          ...fast.parts.ports,
          createView: () => ({
            ...blindView(),
            weatherFx: () => ({ wet: 0.8, precip: "rain", time: "evening", kind: "rain" }),
          }),
          createEffects: (parts) => new EffectsDirector(parts, () => bikes[bikes.push(new BikeSoundSynth(mix)) - 1]),
          createSound: (layout) => RideSoundDirector.steps(layout, { hub, tier: "high", mix }),
        },
      },
    );
    await session.load(() => {});
    await bikes[0].built;
    for (let i = 0; i < 720; i++) {
      fast.pass(1);
      context.currentTime++;
      vi.advanceTimersByTime(1000);
      if (i % 40 === 0)
        weatherEvents.onLightning.forEach((tell) => {
          tell((50 * i) % 3000);
        });
    }
    expect(session.phase).toBe("ride");
    expect(context.sounding.size).toBeGreaterThan(10);
    session.dispose();
    vi.advanceTimersByTime(10_000);
    expect([...context.sounding], id).toEqual([]);
    expect(vi.getTimerCount(), id).toBe(0);
    expect(listening(), id).toEqual(before);
    expect(rideSoundState.bank).toBeNull();
  }
});
