import type { BikeSoundInput } from "../../audio/bike/ridingNoise";
import type { MarkKind } from "../../core/rideEvents";

/** Sounds of the rider's own bike and of the moments of a ride. */
export interface BikeSound {
  /** Prepares sounds that take a while to load or make. */
  prepare: () => void;
  update: (stepS: number, input: BikeSoundInput) => void;
  beep: (isStart: boolean) => void;
  shift: (up: boolean) => void;
  chime: (isBig: boolean) => void;
  whoosh: () => void;
  bell: (isBig: boolean) => void;
  cheer: (strength: number) => void;
  sparkle: () => void;
  /** Whistles now, and bangs after the delay. */
  firework: (delayS: number) => void;
  fanfare: (isBest: boolean) => void;
  dispose: () => void;
}

/** For rides without sound. */
export const silentBike: BikeSound = {
  prepare() {},
  update() {},
  beep() {},
  shift() {},
  chime() {},
  whoosh() {},
  bell() {},
  cheer() {},
  sparkle() {},
  firework() {},
  fanfare() {},
  dispose() {},
};

const cheers: Readonly<Partial<Record<string, number>>> = { best: 1, finish: 0.9, kom: 0.75 };

/** Loudness of the crowd, 0 to 1. */
export const cheerStrength = (kind: MarkKind | "best" | "finish"): number => cheers[kind] ?? 0.7;
