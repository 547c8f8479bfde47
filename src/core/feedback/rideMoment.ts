import type { MarkKind } from "../rideEvents";

/** How large a moment is shown: 0 is a hint, 1 a band across the picture, 2 a big card. */
export type MomentTier = 0 | 1 | 2;

interface KindRow {
  tier: MomentTier;
  vibMs: number;
  coolS: number;
}

const row = (tier: MomentTier, vibMs: number, coolS = 0): KindRow => ({ tier, vibMs, coolS });

/**
 * For each kind of moment: its usual size, its vibration in ms, and the shortest gap to the next one of its kind in
 * seconds.
 */
export const feedbackKinds = {
  sprint: row(2, 500),
  kom: row(2, 500),
  segBest: row(2, 750),
  best: row(2, 750),
  lapRecord: row(2, 500),
  lap: row(0, 0),
  lastLap: row(1, 250),
  ahead: row(1, 250, 30),
  egg: row(1, 250),
  fork: row(1, 120, 5),
  draft: row(0, 120, 25),
  overtake: row(0, 0, 4),
  points: row(0, 0),
  level: row(2, 750),
  badge: row(1, 500),
  interval: row(1, 500),
  checkpoint: row(0, 0),
} as const satisfies Readonly<Record<string, KindRow>>;

export type FeedbackKind = keyof typeof feedbackKinds;

/** Something that the program celebrates, such as a best time. */
export interface RideMoment {
  /** Rises by one with each moment of a ride. */
  id: number;
  kind: FeedbackKind;
  title: string;
  /** A second line below the title; may be empty. */
  sub: string;
  /** Size of this moment, where it differs from the usual one of its kind. */
  tier?: MomentTier;
  /** For the result of a sprint or climb: which of the two it was. */
  mark?: MarkKind;
  pts?: number;
}
