import type { SampleBank } from "../catalog/sampleBank";

/** What the sounds around a ride pass on to those of the rider's own bike, which are made and driven elsewhere. */
export interface RideSoundState {
  wet: number;
  gradePct: number;
  brake: number;
  standing: boolean;
  ftpW: number;
  /** When this was last written, in seconds of `performance.now()`; −1 for never. */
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

/** Whether the state is less than a second old. An older one doesn't count. */
export function rideSoundStateFresh(): boolean {
  return rideSoundState.at >= 0 && performance.now() / 1000 - rideSoundState.at < 1;
}

export function resetRideSoundState(): void {
  Object.assign(rideSoundState, untold());
}
