import { lerp, smoothUnit } from "../../core/easing";
import type { GameConfig, GameState } from "../records";
import { beatConstants, type BeatLevel } from "./beatLevels";

export const noteResults = { open: 0, perfect: 1, good: 2, missed: 3 } as const;

export interface BeatNote {
  /** Seconds into the song at which it reaches the hit line. */
  t: number;
  lane: number;
  /** One of `noteResults`. */
  res: number;
}

/** A stretch of the ride with a cadence and a climb of its own. */
export interface BeatSection {
  t0: number;
  center: number;
  grade: number;
}

export type BeatTag = "hit" | "miss" | "empty" | "stage" | "combo" | "feverReady" | "fever" | "feverEnd" | "end";

export interface BeatState extends GameState<BeatTag> {
  cfg: GameConfig;
  p: BeatLevel;
  /** Sorted by time, then by lane. */
  notes: BeatNote[];
  /** All notes before this one are judged. */
  first: number;
  sections: BeatSection[];
  /** Cadence in rpm, smoothed. */
  cad: number;
  /** Middle of the cadence band just now. */
  bandC: number;
  inBand: boolean;
  bandTime: number;
  combo: number;
  bestCombo: number;
  perfect: number;
  good: number;
  miss: number;
  /** How full the fever meter is, 0 to 1. */
  fever: number;
  /** Seconds of fever that are left. */
  feverT: number;
  feverUses: number;
  /** Seconds for which the meter was full without being used. */
  feverIdle: number;
  /** Seconds since the last press of each lane. */
  lanePress: number[];
  grade: number;
  /** Turns of the crank. */
  roll: number;
  hits: number;
  /** Sum of how late the hits were, in seconds. */
  offSum: number;
}

function sectionIndexAt(sections: readonly BeatSection[], t: number): number {
  let i = 0;
  while (i + 1 < sections.length && sections[i + 1].t0 <= t) i++;
  return i;
}

export const sectionAt = (sections: readonly BeatSection[], t: number): BeatSection =>
  sections[sectionIndexAt(sections, t)];

/** Middle of the cadence band at the time `t`, in rpm. It glides from section to section, so that legs can follow. */
export function bandCentreAt(sections: readonly BeatSection[], t: number): number {
  const i = sectionIndexAt(sections, t);
  const { t0, center } = sections[i];
  return i === 0 ? center : lerp(sections[i - 1].center, center, smoothUnit((t - t0) / beatConstants.bandGlideS));
}

export const comboMultiplier = (combo: number): number => 1 + Math.min(3, Math.floor(combo / 8));

/** Points for a hit. `combo` already includes it. */
export const hitPoints = (perfect: boolean, combo: number, inBand: boolean, inFever: boolean): number =>
  (perfect ? 100 : 50) * comboMultiplier(combo) * (inBand ? 2 : 1) * (inFever ? 2 : 1);
