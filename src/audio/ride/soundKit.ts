import { SampleBank } from "../catalog/sampleBank";
import type { SoundMixer } from "../mixer/soundMixer";
import { currentSoundSettings, type SoundSettings } from "../soundSettings";
import type { SoundFrameState } from "./soundFrame";

/** How many sounds may play at once on a quality tier. Each takes time on the audio thread. */
export interface SoundBudget {
  /** Continuous background sounds. */
  beds: number;
  /** Calls of animals and the like. */
  shots: number;
  /** Other riders in earshot. */
  riders: number;
  cityPlaces: number;
  /** How many of the city's places may have a continuous sound. */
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
  /** Returns the present settings: the rider may change them in mid-ride. */
  readonly settings: () => Readonly<SoundSettings>;
  readonly budget: SoundBudget;
  /** From 0 to 1. */
  readonly random: () => number;
  /**
   * Runs something after so many seconds, which an offline recording counts by the mixer's clock, since it runs faster
   * than any timer. Returns a function that cancels it.
   */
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

/** A part of a ride's sound, such as its music or its cues. */
export interface SoundPart {
  frame: (state: SoundFrameState) => void;
  dispose: () => void;
}
