import { mostRiders, type GroupPace, type GroupRide, type RidePlan } from "../../../src/online/groups/protocol/rides";
import type { Database } from "../../storage/database";
import { dayMs } from "../keptFor";
import { newCode, type Member } from "./members";

interface RideRow {
  code: string;
  organiser: string;
  org: string;
  title: number;
  route: string;
  start: number;
  laps: number;
  lowWkg: number | null;
  highWkg: number | null;
  bots: number | null;
}

const keptLines = 50;
/**
 * Milliseconds in which a phrase counts only once if nobody says anything after it: over a slow line, the first answer
 * may have come too late, and the program sends the phrase again.
 */
const repeatMs = 60_000;
/** How many rides that are still ahead one rider may have planned. */
const mostPlanned = 20;
const mostListed = 50;

const paceOf = ({ lowWkg, highWkg }: RideRow): GroupPace =>
  lowWkg === null || highWkg === null ? { m: "t" } : { m: "w", lo: lowWkg, hi: highWkg };

export type PlannedRides = ReturnType<typeof openPlannedRides>;

/**
 * All functions are asynchronous, although today's database answers at once: one that several machines share wouldn't.
 */
export function openPlannedRides(database: Database, isRidden: (code: string) => boolean) {
  const columns =
    "groupRides.code, organiser, groupMembers.name AS org, title, route, start, laps, lowWkg, highWkg, bots";
  const from = "FROM groupRides JOIN groupMembers ON groupMembers.key = organiser";
  const byCode = database.prepare<RideRow>(`SELECT ${columns} ${from} WHERE groupRides.code = ?`);
  // Rides that are over come last, the latest first: then it is time to say thank you.
  const listed = database.prepare<RideRow>(`SELECT ${columns} ${from}
    WHERE start > ?2 AND (groupRides.code IN (SELECT ride FROM groupRiders WHERE member = ?1) OR groupMembers.code IN (SELECT value FROM json_each(?4)))
    ORDER BY start <= ?3, CASE WHEN start <= ?3 THEN -start ELSE start END, groupRides.code LIMIT ${mostListed}`);
  const add =
    database.prepare(`INSERT INTO groupRides (code, organiser, title, route, start, laps, lowWkg, highWkg, bots)
    VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?) ON CONFLICT (code) DO NOTHING`);
  const same = database.prepare<{ code: string }>(`SELECT code FROM groupRides
    WHERE organiser = ? AND title = ? AND route = ? AND start = ? AND laps = ? AND lowWkg IS ? AND highWkg IS ? AND bots IS ?`);
  const remove = database.prepare("DELETE FROM groupRides WHERE code = ?");
  const ahead = database.prepare<{ count: number }>(
    "SELECT count(*) AS count FROM groupRides WHERE organiser = ? AND start > ?",
  );
  const riders = database.prepare<{
    member: string;
    name: string;
  }>(`SELECT member, name FROM groupRiders JOIN groupMembers ON key = member
    WHERE ride = ? ORDER BY joinedAt, groupRiders.rowid`);
  const join = database.prepare(
    "INSERT INTO groupRiders (ride, member, joinedAt) VALUES (?, ?, ?) ON CONFLICT DO NOTHING",
  );
  const leave = database.prepare("DELETE FROM groupRiders WHERE ride = ? AND member = ?");
  const lines = database.prepare<{
    member: string;
    name: string;
    phrase: number;
    saidAt: number;
  }>(`SELECT member, name, phrase, saidAt
    FROM groupLines JOIN groupMembers ON key = member WHERE ride = ? ORDER BY id`);
  const say =
    database.prepare(`INSERT INTO groupLines (ride, member, phrase, saidAt) SELECT ?1, ?2, ?3, ?4 WHERE (?2, ?3) IS NOT
    (SELECT member, phrase FROM groupLines WHERE ride = ?1 AND saidAt BETWEEN ?4 - ${repeatMs} AND ?4 ORDER BY id DESC LIMIT 1)`);
  const dropOldLines = database.prepare(`DELETE FROM groupLines WHERE id IN
    (SELECT id FROM groupLines WHERE ride = ? ORDER BY id DESC LIMIT -1 OFFSET ${keptLines})`);

  /** A ride as one rider sees it. */
  function seenBy(row: RideRow, key: string | undefined): GroupRide {
    const present = riders
      .all(row.code)
      .map(({ member, name }) => ({ n: name, me: member === key, org: member === row.organiser }));
    return {
      code: row.code,
      title: row.title,
      route: row.route,
      start: row.start,
      laps: row.laps,
      pace: paceOf(row),
      org: row.org,
      mine: row.organiser === key,
      joined: present.some(({ me }) => me),
      riders: present,
      chat: lines
        .all(row.code)
        .map(({ member, name, phrase, saidAt }) => ({ n: name, m: phrase, at: saidAt, me: member === key })),
      ...(row.bots !== null && { bots: row.bots }),
      ridden: isRidden(row.code),
    };
  }

  const find = (code: string, key: string | undefined) => {
    const row = byCode.get(code);
    return row && seenBy(row, key);
  };

  return {
    find: async (code: string, key: string | undefined) => find(code, key),
    courseOf: async (code: string): Promise<Pick<RidePlan, "start" | "route" | "laps"> | undefined> => byCode.get(code),

    /**
     * The rides that the rider has planned or joined and those that friends have planned, except those that began more
     * than a day ago.
     */
    list: async (
      key: string,
      friendCodes: readonly string[],
      overBefore: number,
      nowMs: number,
    ): Promise<GroupRide[]> =>
      listed.all(key, nowMs - dayMs, overBefore, JSON.stringify(friendCodes)).map((row) => seenBy(row, key)),

    /** Returns undefined if the rider has planned enough rides. */
    async plan(
      { key }: Member,
      { title, route, start, laps, pace, bots }: RidePlan,
      nowMs: number,
    ): Promise<GroupRide | undefined> {
      return database.transaction(() => {
        const fields = [
          key,
          title,
          route,
          start,
          laps,
          ...(pace.m === "w" ? [pace.lo, pace.hi] : [null, null]),
          bots ?? null,
        ] as const;
        // Over a slow line, the first answer may have come too late: whoever asks once more wants no second ride.
        const planned = same.get(...fields);
        if (planned) return find(planned.code, key);
        if ((ahead.get(key, nowMs)?.count ?? 0) >= mostPlanned) return undefined;
        let code = newCode();
        while (add.run(code, ...fields).changes === 0) code = newCode();
        join.run(code, key, nowMs);
        return find(code, key);
      });
    },

    /** False when the ride is full. */
    join: async (code: string, { key }: Member, nowMs: number): Promise<boolean> =>
      database.transaction(() => {
        const present = riders.all(code);
        if (present.some(({ member }) => member === key)) return true;
        if (present.length >= mostRiders) return false;
        join.run(code, key, nowMs);
        return true;
      }),

    async leave(code: string, key: string): Promise<void> {
      leave.run(code, key);
    },
    async cancel(code: string): Promise<void> {
      remove.run(code);
    },

    async say(code: string, key: string, phrase: number, nowMs: number): Promise<void> {
      database.transaction(() => {
        say.run(code, key, phrase, nowMs);
        dropOldLines.run(code);
      });
    },
  };
}
