import { vi } from "vitest";
import { bench } from "../../../tests/tools/bench";
import { bytesPerCall } from "../../../tests/tools/bytesPerCall";
import { SilentContext, silentGlobals } from "../../../tests/tools/silentAudio";
import { normaliseSettings } from "../../core/settings";
import { whole } from "../../core/steps";
import { buildWorldLayout } from "../../world/landscape/worldLayout";
import type { RiderSnapshot, RideSoundInput } from "../../world/records";
import { routeEntryById } from "../../world/routes/catalog";
import { BikeSoundSynth } from "../bike/bikeSoundSynth";
import { SoundMixer } from "../mixer/soundMixer";
import { RideSoundDirector } from "./rideSoundDirector";

bench("sound of a ride by the sea", async ({ count, time }) => {
  for (const [name, value] of Object.entries(silentGlobals)) vi.stubGlobal(name, value);
  const layout = buildWorldLayout(routeEntryById("klippenkueste")!);
  const context = new SilentContext();
  const mix = new SoundMixer(context as unknown as BaseAudioContext);
  const hub = {
    live: { speedMs: 9, cadenceRpm: 88, powerW: 170, heartRateBpm: 150 },
    settings: normaliseSettings(),
  } as unknown as Parameters<typeof RideSoundDirector.steps>[1]["hub"];
  const director = whole(RideSoundDirector.steps(layout, { hub, tier: "high", mix }));
  const bike = new BikeSoundSynth(mix);
  await bike.built;
  const rider = (): RiderSnapshot => ({
    distM: 1400,
    lateralM: 1,
    speedMs: 9,
    cadenceRpm: 88,
    powerW: 170,
    finished: false,
    visible: true,
  });
  const [self, other, last] = [rider(), rider(), rider()];
  const input = {
    dt: 1 / 60,
    phase: "ride",
    selfId: "self",
    riders: new Map([
      ["self", self],
      ["bot0", other],
      ["bot1", last],
    ]),
    mainM: 1400,
    standing: false,
    brake: 0,
    weather: { wet: 0.4, precip: "none", time: "noon", kind: "sun" },
  } as RideSoundInput;
  const rolling = {
    speedMs: 9,
    cadenceRpm: 88,
    powerW: 170,
    draft: 0,
    volume: 0.7,
    rolling: true,
    surface: "asphalt",
    deck: false,
    tunnel: false,
  } as const;
  const frame = () => {
    context.currentTime += input.dt;
    self.distM = input.mainM = (self.distM + 9 * input.dt) % layout.route.length;
    other.distM = self.distM + 6;
    last.distM = self.distM - 9;
    director.frame(input);
    bike.update(input.dt, rolling);
  };
  for (let i = 0; i < 20_000; i++) frame();
  count("bytes per frame", Math.round(bytesPerCall(frame)), 450);
  time("a frame", frame);
  director.dispose();
  bike.dispose();
  vi.unstubAllGlobals();
});
