import { SampleBank } from "../catalog/sampleBank";
import type { SoundMixer } from "../mixer/soundMixer";
import { currentSoundSettings, type SoundSettings } from "../soundSettings";
import type { SoundFrameState } from "./soundFrame";

/** How many may sound at once, by quality tier: each costs the audio thread. */
export interface SoundBudget {
  /** Beds of the land. */
  beds: number;
  /** Calls of animals and the like. */
  shots: number;
  /** Other riders in earshot. */
  riders: number;
  cityPlaces: number;
  /** Of these, with a bed of their own. */
  cityBeds: number;
}

const richest: SoundBudget = { beds: 12, shots: 4, riders: 3, cityPlaces: 5, cityBeds: 3 };
const soundBudgets: Readonly<Record<string, SoundBudget>> = {
  low: { beds: 2, shots: 2, riders: 1, cityPlaces: 2, cityBeds: 1 },
  medium: { beds: 4, shots: 3, riders: 2, cityPlaces: 3, cityBeds: 2 },
  high: richest,
  ultra: richest,
};

export const soundBudget = (tier: string): SoundBudget =>
  Object.hasOwn(soundBudgets, tier) ? soundBudgets[tier] : richest;

/** What all sounds of one ride share. */
export interface SoundKit {
  readonly mix: SoundMixer;
  readonly bank: SampleBank;
  /** As they are now: the rider may change them in mid-ride. */
  readonly settings: () => Readonly<SoundSettings>;
  readonly budget: SoundBudget;
  /** From 0 to 1. */
  readonly random: () => number;
  /** Runs something later by the mixer's clock, which a recording runs faster than any timer. Returns what takes it back. */
  readonly later: (run: () => void, seconds: number) => () => void;
}

export function openSoundKit(mix: SoundMixer, tier = "high"): SoundKit {
  return {
    mix,
    bank: new SampleBank(mix.ctx),
    settings: currentSoundSettings,
    budget: soundBudget(tier),
    random: Math.random,
    later(run, seconds) {
      const timer = setTimeout(run, seconds * 1000);
      return () => clearTimeout(timer);
    },
  };
}

/** One of the voices around a ride. */
export interface SoundPart {
  frame: (state: SoundFrameState) => void;
  dispose: () => void;
}
