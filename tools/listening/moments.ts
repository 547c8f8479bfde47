import type { RideEvent } from "../../src/core/rideEvents";
import type { SoundFrameState } from "../../src/audio/ride/soundFrame";
import type { Happening } from "../../src/ride/effects/happenings";
import type { UnlockEvent } from "../../src/training/progress/progressStore";

/** Something that a ride answers with a sound: the bike does it, a cue, or both. */
export interface Moment {
  happened?: Happening;
  event?: RideEvent;
  unlocks?: UnlockEvent["type"];
  /** Seconds after which a rocket bursts that leaves the ground now. */
  burstInS?: number;
  /** The ride goes on in this phase. */
  phase?: SoundFrameState["phase"];
}

type Timed = Moment & { afterS?: number };

const kom = { kind: "kom", startM: 0, endM: 1000, gainM: 60, gradePct: 6 } as const;
const lap = { n: 2, timeS: 600, prevBestS: 610, short: false } as const;
const happened = (happening: Happening): Timed[] => [{ happened: happening }];
const told = (event: RideEvent): Timed[] => [{ event }];

/** Moments by the name that asks for them. */
export const moments: Readonly<Record<string, readonly Timed[]>> = {
  start: [
    { phase: "countdown", happened: { type: "count", n: 3 } },
    { afterS: 1, happened: { type: "count", n: 2 } },
    { afterS: 2, happened: { type: "count", n: 1 } },
    { afterS: 3, phase: "ride", happened: { type: "go" } },
  ],
  finish: [
    { phase: "finish", happened: { type: "finish", best: true, timeS: 1800, levelUp: false } },
    ...Array.from({ length: 11 }, (_, i) => ({ afterS: 0.5 + 0.35 * i, burstInS: 1.1 })),
    { afterS: 1.5, unlocks: "badge" },
  ],
  shift: happened({ type: "shift", up: true }),
  ring: happened({ type: "ring" }),
  boost: happened({ type: "boost" }),
  climb: happened({ type: "markStart", mark: kom }),
  summit: happened({ type: "markEnd", mark: kom, timeS: 200, gainS: -3 }),
  egg: happened({ type: "egg", egg: { id: "", x: 0, y: 0, z: 0 } as never, n: 1, of: 5, isSoonAfter: false }),
  lastLap: happened({ type: "lastLap" }),
  lapRecord: happened({ type: "lap", lap: { ...lap, record: "all" } }),
  lapFast: happened({ type: "lap", lap: { ...lap, record: "ride" } }),
  draft: happened({ type: "draft", isFirst: true }),
  points: [0, 0.4, 0.8, 1.2].map((afterS) => ({ afterS, happened: { type: "points", n: 5 } })),
  forkAhead: told({ kind: "forkAhead", distM: 120 }),
  forkChoice: told({ kind: "forkChoice", dir: -1 }),
  forkTaken: told({ kind: "forkTaken", dir: 1 }),
  laneChange: told({ kind: "laneChange", dir: 1 }),
  dodge: told({ kind: "dodge", strength: 0.7 }),
  edgeBump: told({ kind: "edgeBump", strength: 0.7 }),
  overtake: told({ kind: "overtake", byMe: true }),
  badge: [{ unlocks: "badge" }],
  level: [{ unlocks: "level" }],
};

const firstS = 0.5;
/** Time after each moment in which its sounds can fade. */
const restS = 4;

export interface Planned {
  name: string;
  atS: number;
  untilS: number;
  steps: readonly (Moment & { atS: number })[];
}

/** Plans moments one after the other, each with time to fade. */
export function planned(names: readonly string[]): Planned[] {
  let atS = firstS;
  return names.map((name) => {
    const steps = moments[name];
    if (!steps) throw new Error(`No moment is called "${name}". There are: ${Object.keys(moments).join(", ")}`);
    const startS = atS;
    const timed = steps.map(({ afterS = 0, ...moment }) => ({ ...moment, atS: startS + afterS }));
    atS = Math.max(...timed.map((step) => step.atS)) + restS;
    return { name, atS: startS, untilS: atS, steps: timed };
  });
}
