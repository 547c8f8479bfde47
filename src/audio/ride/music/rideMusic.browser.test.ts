import { afterEach, expect, it, vi } from "vitest";
import { SampleBank } from "../../catalog/sampleBank";
import { SoundMixer } from "../../mixer/soundMixer";
import type { SoundFrameState } from "../soundFrame";
import { soundBudget, type SoundKit } from "../soundKit";
import { RideMusic } from "./rideMusic";

afterEach(() => {
  vi.restoreAllMocks();
});

/** An audio element that plays nothing. Tests set what it reports. */
class FakeElement {
  src = "";
  preload = "";
  currentTime = 0;
  duration = 97.22;
  ended = false;
  error: object | null = null;
  readyState = 4;
  paused = true;
  refuses = false;
  load(): void {}
  pause(): void {
    this.paused = true;
  }
  removeAttribute(): void {
    this.src = "";
  }
  async play(): Promise<void> {
    if (this.refuses) throw new Error("not allowed");
    this.paused = false;
  }
}

function setUp(volume = 0.7) {
  const ctx = new AudioContext();
  const mix = new SoundMixer(ctx);
  vi.spyOn(mix, "running", "get").mockReturnValue(true);
  const elements: FakeElement[] = [];
  // A real audio element from outside, with the properties and methods of the fake.
  const real = () => {
    const fake = new FakeElement();
    elements.push(fake);
    return new Proxy(new Audio(), {
      get: (_, name) => {
        const value = Reflect.get(fake, name) as unknown;
        return typeof value === "function" ? (value.bind(fake) as unknown) : value;
      },
      set: (_, name, value) => Reflect.set(fake, name, value),
    });
  };
  vi.stubGlobal(
    "MediaElementAudioSourceNode",
    class {
      constructor(context: AudioContext) {
        return new GainNode(context);
      }
    },
  );
  const settings = { ambient: 0, rideMusic: volume, cues: false, breath: false };
  const jobs: (() => void)[] = [];
  const kit: SoundKit = {
    mix,
    bank: new SampleBank(ctx),
    settings: () => settings,
    budget: soundBudget("high"),
    random: () => 0.3,
    later: (run) => {
      jobs.push(run);
      return () => {
        jobs.splice(jobs.indexOf(run), 1);
      };
    },
  };
  const music = new RideMusic(kit, real);
  const frame = (phase: SoundFrameState["phase"] = "ride") => music.frame({ phase } as SoundFrameState);
  return { music, frame, elements, settings, jobs, ctx };
}

it("lets the next piece begin as the last one ends, and stops when the rider turns it off", async () => {
  const { music, frame, elements, settings, jobs, ctx } = setUp();
  for (let i = 0; i < 4; i++) frame();
  const [first, second] = elements;
  expect(first.paused).toBe(false);
  const piece = first.src;
  first.currentTime = 63;
  frame();
  expect(second.src).toBe("");
  first.currentTime = 63.3;
  for (let i = 0; i < 2; i++) frame();
  expect(second.src).not.toBe("");
  expect(second.src).not.toBe(piece);
  expect(second.paused).toBe(true);
  first.currentTime = 94;
  frame();
  expect(second.paused).toBe(false);
  for (const job of jobs.splice(0)) job();
  expect(first.src).toBe("");

  settings.rideMusic = 0;
  frame();
  for (const job of jobs.splice(0)) job();
  expect(second.paused).toBe(true);
  music.dispose();
  vi.unstubAllGlobals();
  await ctx.close();
});

it("leaves out pieces that can't be played, and tries again when a start was refused", async () => {
  const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
  const { music, frame, elements, ctx } = setUp();
  frame();
  const [first] = elements;
  const broken = first.src;
  first.error = {};
  frame();
  first.error = null;
  first.refuses = true;
  for (let i = 0; i < 3; i++) frame();
  expect(first.src).not.toBe(broken);
  await Promise.resolve();
  await Promise.resolve();
  expect(warn).toHaveBeenCalledWith("Klang: Musik startet nicht", expect.anything());
  first.refuses = false;
  vi.spyOn(ctx, "currentTime", "get").mockReturnValue(ctx.currentTime + 3);
  for (let i = 0; i < 2; i++) frame();
  expect(first.paused).toBe(false);
  music.dispose();
  vi.unstubAllGlobals();
  await ctx.close();
});
