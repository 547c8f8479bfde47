import { clamp } from "../../../core/numbers";
import type { CourseMark, FxFrameState, RiderSnapshot, WorldLayout } from "../../../world/records";
import { selfRollsOutMs2 } from "../../riders/rollingOut";
import type { RideEffects } from "../../session/ridePorts";
import { eggSpots } from "../eggSpots";

/** A piece of a ride in which something is celebrated. */
export interface StagedMoment {
  /** Metres along the main road at which its strip of pictures begins. */
  atM: (layout: WorldLayout, marks: readonly CourseMark[], speedMs: number) => number;
  /** Metres before `atM` that are ridden without a picture, for moments at the end of a timed stretch. */
  runUpM?: (marks: readonly CourseMark[]) => number;
  /** What differs from a plain ride, by the seconds since the strip began. */
  state?: (sinceS: number) => Partial<FxFrameState>;
  self?: (sinceS: number, snapshot: RiderSnapshot, layout: WorldLayout) => RiderSnapshot;
  /** Speed in m/s by the seconds since the strip began; without it, the speed stays. */
  speedMs?: (sinceS: number, fromMs: number) => number;
  /** Called as the strip begins. */
  act?: (effects: RideEffects) => void;
}

/**
 * Seconds before a line at which its strip begins. The line's arch fires right after that, and the line itself lies in
 * the strip's middle.
 */
const beforeLineS = 2.1;

const ended = (newBest: boolean, levelUp = false): StagedMoment => ({
  atM: ({ route }, _, speedMs) => route.length - beforeLineS * speedMs,
  speedMs: (sinceS, fromMs) => Math.max(0, fromMs - selfRollsOutMs2 * Math.max(0, sinceS - beforeLineS)),
  state: (sinceS) =>
    sinceS > beforeLineS
      ? { phase: "finish", finish: { newBest, levelUp, early: false, timeS: 3723, badges: 0, points: 0 } }
      : {},
});
const markEnd = (kind: CourseMark["kind"]): StagedMoment => {
  const find = (marks: readonly CourseMark[]) => marks.find((one) => one.kind === kind) ?? marks[0];
  return {
    atM: (_, marks, speedMs) => find(marks).endM - beforeLineS * speedMs,
    runUpM: (marks) => find(marks).endM - find(marks).startM + 60,
  };
};
const rolling = (state: Partial<FxFrameState> = {}): StagedMoment => ({ atM: () => 600, state: () => state });

export const stagedMoments: Record<string, StagedMoment> = {
  sprint: markEnd("sprint"),
  kom: markEnd("kom"),
  "mark-start": { atM: (_, marks, speedMs) => marks[0].startM - beforeLineS * speedMs },
  finish: ended(false),
  best: ended(true),
  level: ended(false, true),
  draft: { atM: () => 600, state: (sinceS) => ({ draft: clamp(0.5 + 0.2 * sinceS, 0, 0.5) }) },
  overtake: {
    atM: () => 600,
    act: (effects) => {
      for (const name of ["Lena", "Mara"]) effects.overtake(name);
    },
  },
  ahead: { atM: () => 600, state: (sinceS) => ({ ghostS: sinceS > 0 ? -1.2 : 1 }) },
  egg: { atM: (layout, _, speedMs) => (eggSpots(layout)[0]?.seenM ?? 600) - 0.3 * speedMs },
  fork: {
    atM: ({ forks }) => (forks.find(({ kind }) => kind === "exit")?.a ?? 600) - 2,
    self: (sinceS, snapshot, { links }) =>
      sinceS > 0 ? { ...snapshot, path: links[0].route, distM: snapshot.speedMs * sinceS } : snapshot,
  },
  lap: { atM: () => 5, state: (sinceS) => ({ laps: 3, lap: sinceS > 0 ? 2 : 1 }) },
  dust: rolling(),
  /** Wheels run beside the asphalt. */
  verge: { atM: () => 600, self: (_, snapshot) => ({ ...snapshot, lateralM: 5 }) },
  spray: rolling({ wet: 0.6 }),
};
