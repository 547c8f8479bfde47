import type { SampleBank } from "../catalog/sampleBank";

/** What the sounds around a ride tell those of the own bike, which others make and drive. */
export interface RideSoundState {
  wet: number;
  gradePct: number;
  brake: number;
  standing: boolean;
  ftpW: number;
  /** Written last, in seconds; −1 for never. */
  at: number;
  bank: SampleBank | null;
}

const untold = (): RideSoundState => ({
  wet: 0,
  gradePct: 0,
  brake: 0,
  standing: false,
  ftpW: 200,
  at: -1,
  bank: null,
});

export const rideSoundState = untold();

/** Older than a second, nobody goes by it. */
export function rideSoundStateFresh(): boolean {
  return rideSoundState.at >= 0 && performance.now() / 1000 - rideSoundState.at < 1;
}

export function resetRideSoundState(): void {
  Object.assign(rideSoundState, untold());
}
