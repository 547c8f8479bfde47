import { expect, it, vi } from "vitest";
import { SilentContext, silentGlobals } from "../../../tests/tools/silentAudio";
import type { RiderSnapshot } from "../../world/records";
import { BikeSoundSynth } from "../bike/bikeSoundSynth";
import { SampleBank } from "../catalog/sampleBank";
import { SoundMixer } from "../mixer/soundMixer";
import { breathEffort, breathRate } from "./breathing";
import { CompanionSounds } from "./companionSounds";
import { assignSlots } from "./companionVoice";
import { behindCutoff, nearbyForSound, passedBy } from "./neighbours";
import { soundBudget, type SoundKit } from "./soundKit";

const rider = (distM: number, more: Partial<RiderSnapshot> = {}): RiderSnapshot => ({
  distM,
  lateralM: 0,
  speedMs: 8,
  cadenceRpm: 88,
  powerW: 200,
  finished: false,
  visible: true,
  ...more,
});

it("hears the nearest riders on the same road, and no ghosts", () => {
  const riders = new Map([
    ["self", rider(100)],
    ["far", rider(141)],
    ["c", rider(139)],
    ["a", rider(103)],
    ["b", rider(95, { lateralM: 2 })],
    ["ghost", rider(101, { ghost: true })],
    ["hidden", rider(101, { visible: false })],
    ["side", rider(101, { path: {} as RiderSnapshot["path"] })],
    ["d", rider(120)],
  ]);
  const near = nearbyForSound("self", riders);
  expect(near.map(({ id }) => id)).toEqual(["a", "b", "d"]);
  expect(near[0].gain).toBe(1);
  expect(near[1].pan).toBeGreaterThan(0);
  riders.delete("a");
  const again = nearbyForSound("self", riders, 3, 40, near);
  expect(again).toBe(near);
  expect(again.map(({ id }) => id)).toEqual(["b", "d", "c"]);
  expect(nearbyForSound("nobody", riders)).toEqual([]);
  expect([behindCutoff(5), behindCutoff(-5), behindCutoff(-40)]).toEqual([9000, 5800, 2600]);
});

it("swishes when somebody passes close by, not after a jump", () => {
  expect([
    passedBy(-1, 0.5, 2),
    passedBy(1, -0.5, 2),
    passedBy(undefined, 0.5, 2),
    passedBy(-1, 0.5, 5),
    passedBy(-9, 9, 1),
  ]).toEqual([true, true, false, false, false]);
});

it("keeps a voice with its rider until it has faded", () => {
  const voices = [
    { id: "a", isFree: false },
    { id: "b", isFree: true },
  ].map((voice) => ({
    ...voice,
    lendTo(id: string) {
      this.id = id;
    },
  }));
  assignSlots(voices, [{ id: "c" }, { id: "d" }]);
  expect(voices.map(({ id }) => id)).toEqual(["a", "c"]);
});

it("breathes as hard as legs and heart work", () => {
  expect(breathEffort({ powerW: 180, ftpW: 200, heartRateBpm: 162 })).toBeCloseTo(0);
  expect(breathRate(breathEffort({ powerW: 220, ftpW: 200, heartRateBpm: null }))).toBeCloseTo(36);
  expect(breathRate(breathEffort({ powerW: 0, ftpW: 0, heartRateBpm: 184 }))).toBe(48);
});

it("lends the ride's recordings to the bike, which asks for them while the world still loads", () => {
  for (const [name, value] of Object.entries(silentGlobals)) vi.stubGlobal(name, value);
  const mix = new SoundMixer(new SilentContext() as unknown as BaseAudioContext);
  const bank = new SampleBank(mix.ctx);
  const preload = vi.spyOn(bank, "preload").mockResolvedValue();
  const companions = new CompanionSounds({
    mix,
    bank,
    budget: soundBudget("low"),
    random: () => 0.5,
    later: () => () => {},
  } as unknown as SoundKit);
  const bike = new BikeSoundSynth(mix);
  bike.prepare();
  expect(preload).toHaveBeenCalledOnce();
  bike.dispose();
  companions.dispose();
  vi.unstubAllGlobals();
});
