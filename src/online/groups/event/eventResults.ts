import type { GroupResultRow } from "../../../core/groupResults";

/** A computer rider's finish, as this program has seen it. */
export interface BotResult {
  id: string;
  name: string;
  timeS: number;
  late: boolean;
}

export interface EventResultLine extends BotResult {
  /** Null for computer riders. */
  place: number | null;
  me: boolean;
  bot: boolean;
  /** Seconds behind the first who started on time; null for that rider and for late starters. */
  gapS: number | null;
}

const ranksAfter = (one: BotResult, other: BotResult) => (one.late === other.late ? one.timeS > other.timeS : one.late);

/**
 * Makes the list of results: the service's places, with the computer riders in between. Riders see their own line even
 * when it is far down.
 */
export function eventResultLines(
  rows: readonly GroupResultRow[],
  ownIds: ReadonlySet<string>,
  most = 10,
  bots: readonly BotResult[] = [],
): { lines: EventResultLine[]; place: number | null; total: number } {
  const lines: EventResultLine[] = rows.map(([id, name, timeS, late], i) => ({
    id,
    name,
    timeS,
    late: late === 1,
    place: i + 1,
    me: ownIds.has(id),
    bot: false,
    gapS: null,
  }));
  for (const bot of bots.toSorted((a, b) => Number(ranksAfter(a, b)) - Number(ranksAfter(b, a)))) {
    const line = { ...bot, place: null, me: false, bot: true, gapS: null };
    const after = lines.findIndex((other) => ranksAfter(other, line));
    lines.splice(after < 0 ? lines.length : after, 0, line);
  }
  const leader = lines.find(({ late }) => !late);
  for (const line of lines) if (leader && line !== leader && !line.late) line.gapS = line.timeS - leader.timeS;
  const own = lines.find(({ me }) => me);
  const shown = lines.slice(0, most);
  return {
    lines: own && !shown.includes(own) ? [...shown, own] : shown,
    place: own?.place ?? null,
    total: rows.length,
  };
}
