import { clamp, finiteOr } from "../../../core/numbers";
import type { RideEvent } from "../../../core/rideEvents";

interface CueRow {
  coolS: number;
  /** For `coolS`, cues of one group count as the same cue. */
  group?: string;
  /** After a big cue, small ones are left out for a moment. */
  size?: "big" | "small";
  trimDb: number;
  /** Seconds for which music, surroundings and the rider's own bike are lowered. */
  duckS?: number;
  /** How the names of fitting recordings begin, best first. */
  samples?: readonly string[];
}

/** Short sounds that tell the rider of an event. */
export const soundCues = {
  badge: {
    coolS: 3,
    group: "unlock",
    size: "big",
    trimDb: 8,
    duckS: 2.4,
    samples: ["so_jingle_badge", "so_jingle_win", "so_jingle_fanfare"],
  },
  level: {
    coolS: 3,
    group: "unlock",
    size: "big",
    trimDb: 8,
    duckS: 1.6,
    samples: ["so_jingle_level", "so_jingle_short", "so_jingle_up"],
  },
  markBest: {
    coolS: 1.5,
    size: "big",
    trimDb: 8,
    duckS: 1.4,
    samples: ["so_jingle_best", "so_jingle_gold", "so_jingle_up"],
  },
  lapRecord: {
    coolS: 2,
    group: "lap",
    size: "big",
    trimDb: 8,
    duckS: 1.6,
    samples: ["so_jingle_record", "so_jingle_win"],
  },
  lapFast: { coolS: 2, group: "lap", trimDb: 8, duckS: 0.9 },
  forkAhead: { coolS: 2.5, trimDb: 12, duckS: 0.9, samples: ["so_ui_notify", "so_ui_hint"] },
  forkChoice: { coolS: 0.12, trimDb: 18 },
  forkTaken: { coolS: 1.5, trimDb: 13, duckS: 0.7, samples: ["so_ui_confirm"] },
  // Only a rush of air, which the noise of the tyres would cover with less gain.
  laneChange: { coolS: 0.7, size: "small", trimDb: 24 },
  dodge: { coolS: 0.8, size: "small", trimDb: 14 },
  edgeBump: { coolS: 0.4, trimDb: 11 },
  overtake: { coolS: 1.5, size: "small", trimDb: 16, duckS: 0.35 },
  draftFound: { coolS: 5, size: "small", trimDb: 15, duckS: 0.5 },
  intervalOk: { coolS: 1.5, group: "interval", trimDb: 10, duckS: 0.8 },
  intervalDone: { coolS: 1.5, group: "interval", trimDb: 10, duckS: 0.5 },
  points: { coolS: 0.28, size: "small", trimDb: 14, duckS: 0.25, samples: ["so_ui_coin"] },
} as const satisfies Readonly<Record<string, CueRow>>;

export type CueId = keyof typeof soundCues;
export const cueRow = (id: CueId): CueRow => soundCues[id];

export interface SoundCue {
  id: CueId;
  /** From −1 (left) to 1 (right). */
  dir: number;
  /** From 0 to 1. */
  strength: number;
  n: number;
}

export const makeCue = (id: CueId, { dir = 0, strength = 1, n = 1 }: Partial<SoundCue> = {}): SoundCue => ({
  id,
  dir: clamp(finiteOr(dir, 0), -1, 1),
  strength: clamp(finiteOr(strength, 1), 0, 1),
  n: Math.max(0, finiteOr(n, 1)),
});

/** Returns null for events without a cue. Start, rings and finish have their sounds in `BikeSoundSynth`. */
export function cueForEvent(event: RideEvent): SoundCue | null {
  switch (event.kind) {
    case "markEnd":
      return event.best ? makeCue("markBest") : null;
    case "lap":
      return event.record === "all" ? makeCue("lapRecord") : event.record === "ride" ? makeCue("lapFast") : null;
    case "forkAhead":
      return makeCue("forkAhead");
    case "forkChoice":
    case "forkTaken":
    case "laneChange":
      return makeCue(event.kind, { dir: event.dir });
    case "dodge":
      return makeCue("dodge", { strength: event.strength });
    case "edgeBump":
      return event.strength > 0.02 ? makeCue("edgeBump", { strength: event.strength }) : null;
    case "overtake":
      return event.byMe ? makeCue("overtake") : null;
    case "draftFound":
      return makeCue("draftFound");
    case "interval":
      return makeCue(event.ok ? "intervalOk" : "intervalDone");
    case "points":
      return event.n > 0 ? makeCue("points", { n: event.n }) : null;
    case "countdown":
    case "go":
    case "pickup":
    case "boost":
    case "lastLap":
    case "finish":
    case "markStart":
    case "egg":
    case "aheadOfBest":
      return null;
    default:
      return event satisfies never;
  }
}

const holdOffS = 1.4;

/** Keeps cues from piling up. */
export class CueThrottle {
  readonly #lastS = new Map<string, number>();
  #holdUntilS = -Infinity;

  allow(id: CueId, timeS: number): boolean {
    const { coolS, group = id, size } = cueRow(id);
    if (timeS - (this.#lastS.get(group) ?? -Infinity) < coolS || (size === "small" && timeS < this.#holdUntilS))
      return false;
    this.#lastS.set(group, timeS);
    if (size === "big") this.#holdUntilS = timeS + holdOffS;
    return true;
  }

  reset(): void {
    this.#lastS.clear();
    this.#holdUntilS = -Infinity;
  }
}

/** One cue for everything that was unlocked at once. A badge counts more than a level. */
export const unlockCue = (levels: readonly boolean[]): CueId | null =>
  levels.length === 0 ? null : levels.every(Boolean) ? "level" : "badge";

/** Points in quick succession climb a scale. */
export const pointsStreak = (lastS: number, nowS: number, step: number): number =>
  nowS - lastS <= 1.6 ? Math.min(7, Math.max(0, Math.floor(step)) + 1) : 0;

export function pointsNote(step: number): number {
  const k = clamp(Math.floor(finiteOr(step, 0)), 0, 7);
  return 84 + 12 * Math.floor(k / 5) + [0, 2, 4, 7, 9][k % 5];
}

export function edgeBumpTone(strength: number): { gain: number; cutoffHz: number } {
  const s = clamp(finiteOr(strength, 0), 0, 1);
  return { gain: 0.25 + 0.75 * s, cutoffHz: 500 + 900 * s };
}

/** Picks one of the ids that begin with the first prefix that fits any. */
export function pickByPrefix(ids: readonly string[], prefixes: readonly string[], chance: number): string | null {
  for (const prefix of prefixes) {
    const fitting = ids.filter((id) => id.startsWith(prefix));
    if (fitting.length > 0)
      return fitting[Math.min(fitting.length - 1, Math.floor(clamp(finiteOr(chance, 0), 0, 1) * fitting.length))];
  }
  return null;
}
