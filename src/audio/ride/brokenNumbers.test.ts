import { afterEach, expect, it, vi } from "vitest";
import { SilentContext, silentGlobals } from "../../../tests/tools/silentAudio";
import { normaliseSettings } from "../../core/settings";
import { whole } from "../../core/steps";
import { buildWorldLayout } from "../../world/landscape/worldLayout";
import type { RiderSnapshot, RideSoundInput } from "../../world/records";
import { routeEntryById } from "../../world/routes/catalog";
import { BikeSoundSynth } from "../bike/bikeSoundSynth";
import { SoundMixer } from "../mixer/soundMixer";
import { RideSoundDirector } from "./rideSoundDirector";

afterEach(() => {
  vi.unstubAllGlobals();
});

const snapshot = {
  distM: 1400,
  lateralM: 1,
  speedMs: 9,
  cadenceRpm: 88,
  powerW: 230,
  finished: false,
  visible: true,
} satisfies RiderSnapshot;
const broken = ["distM", "lateralM", "speedMs", "cadenceRpm", "powerW"] as const;

it.each(["klippenkueste", "domrunde"])("rides on through %s when any number is broken", async (route) => {
  for (const [name, value] of Object.entries(silentGlobals)) vi.stubGlobal(name, value);
  const context = new SilentContext();
  const mix = new SoundMixer(context as unknown as BaseAudioContext);
  const live = { speedMs: 9, cadenceRpm: 88, powerW: 230, heartRateBpm: 180 };
  const hub = { live, settings: normaliseSettings() } as unknown as Parameters<
    typeof RideSoundDirector.steps
  >[1]["hub"];
  const director = whole(RideSoundDirector.steps(buildWorldLayout(routeEntryById(route)!), { hub, tier: "high", mix }));
  const bike = new BikeSoundSynth(mix);
  await bike.built;
  const ride = (self: RiderSnapshot, more: Partial<RideSoundInput> = {}, other: RiderSnapshot = snapshot) => {
    for (let i = 0; i < 40; i++) {
      context.currentTime += 0.1;
      const riders = new Map([
        ["self", self],
        ["bot0", { ...other, distM: other.distM + (i % 2 ? 1 : -1) }],
      ]);
      director.frame({
        dt: 0.1,
        phase: "ride",
        selfId: "self",
        riders,
        mainM: self.distM,
        standing: false,
        brake: 0.2,
        weather: { wet: 0.4, precip: "rain", time: "noon", kind: "rain" },
        ...more,
      });
      bike.update(0.1, {
        speedMs: self.speedMs,
        cadenceRpm: self.cadenceRpm,
        powerW: self.powerW,
        draft: 0,
        volume: 0.7,
        rolling: true,
        surface: "gravel",
        deck: i % 2 > 0,
        tunnel: false,
      });
    }
  };
  for (const field of broken) {
    for (const value of [NaN, Infinity]) {
      expect(() => {
        ride({ ...snapshot, [field]: value });
      }, `own ${field} ${value}`).not.toThrow();
      expect(() => {
        ride(snapshot, {}, { ...snapshot, [field]: value });
      }, `other's ${field} ${value}`).not.toThrow();
    }
  }
  for (const more of [
    { dt: NaN },
    { brake: NaN },
    { mainM: NaN },
    { weather: { wet: NaN, precip: "none", time: "", kind: "" } as const },
  ]) {
    expect(() => {
      ride(snapshot, more);
    }, JSON.stringify(more)).not.toThrow();
  }
  Object.assign(live, { cadenceRpm: NaN, powerW: NaN, heartRateBpm: NaN });
  expect(() => {
    ride(snapshot);
  }, "sensors").not.toThrow();
  director.dispose();
  bike.dispose();
});
