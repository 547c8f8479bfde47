import type { BikeSoundInput } from "../../audio/bike/ridingNoise";
import type { MarkKind } from "../../core/rideEvents";

/** What the own bike and the moments of a ride sound like. */
export interface BikeSound {
  /** Makes ready what takes a while. */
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

/** How loud the crowd is. */
export const cheerStrength = (kind: MarkKind | "best" | "finish"): number => cheers[kind] ?? 0.7;
