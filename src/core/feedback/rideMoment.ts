import type { MarkKind } from "../rideEvents";

/** How much is made of a moment: a hint, a band across the picture, or a big card. */
export type MomentTier = 0 | 1 | 2;

interface KindRow {
  tier: MomentTier;
  vibMs: number;
  coolS: number;
}

const row = (tier: MomentTier, vibMs: number, coolS = 0): KindRow => ({ tier, vibMs, coolS });

/** What each kind of moment is worth, and the seconds until the next of its kind. */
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

/** Something to celebrate for a moment. */
export interface RideMoment {
  /** Rises by one with each moment of a ride. */
  id: number;
  kind: FeedbackKind;
  title: string;
  /** A second line below the title; may be empty. */
  sub: string;
  /** Larger than usual for its kind, or smaller. */
  tier?: MomentTier;
  /** Whose best time it is. */
  mark?: MarkKind;
  pts?: number;
}
