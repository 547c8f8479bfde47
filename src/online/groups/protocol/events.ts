import { groupSchedule } from "./rides";

export type WkgRange = readonly [low: number, high: number];

export interface EventTemplate {
  id: string;
  kind: "group" | "race";
  /** Weekdays in Germany, 0 is Sunday. */
  days: readonly number[];
  /** When it starts, on German clocks. */
  at: readonly [hour: number, minute: number];
  /** Ids of the routes, which take turns day by day. */
  routes: readonly string[];
  laps: number;
  /** Null for a race. */
  wkg: WkgRange | null;
}

export interface ScheduledEvent {
  id: string;
  tplId: string;
  kind: EventTemplate["kind"];
  startAt: number;
  routeId: string;
  laps: number;
  /** Null for a race. */
  wkg: WkgRange | null;
}

const everyDay = [0, 1, 2, 3, 4, 5, 6];

export const eventTemplates: readonly EventTemplate[] = [
  {
    id: "feierabend",
    kind: "group",
    days: everyDay,
    at: [18, 0],
    routes: ["spiegelsee", "rebenhang", "raureif"],
    laps: 1,
    wkg: [1.8, 2.3],
  },
  {
    id: "abendrennen",
    kind: "race",
    days: everyDay,
    at: [19, 30],
    routes: ["rebenhang", "raureif", "spiegelsee"],
    laps: 1,
    wkg: null,
  },
  {
    id: "wochenende",
    kind: "group",
    days: [0, 6],
    at: [10, 0],
    routes: ["buchenhoehen", "falkenjoch-runde", "klippenkueste"],
    laps: 1,
    wkg: [2, 2.6],
  },
];

/** Template of a test ride that starts every few minutes, for trying events out at any time of the day. */
export const probeTemplate = {
  id: "probe",
  kind: "group",
  everyMin: 10,
  routes: ["spiegelsee"],
  laps: 1,
  wkg: [1.5, 3],
} as const;
export const testRidesEnabled = false;

const minuteMs = 60_000;
const dayMs = 24 * 60 * minuteMs;
const probeMs = probeTemplate.everyMin * minuteMs;
const mostProbes = 2000;

function lastSundayAt1Utc(year: number, month: number): number {
  const lastDay = new Date(Date.UTC(year, month + 1, 0, 1));
  return lastDay.getTime() - lastDay.getUTCDay() * dayMs;
}

/** Minutes that German clocks are ahead of UTC. */
export function germanOffsetMin(timeMs: number): 60 | 120 {
  const year = new Date(timeMs).getUTCFullYear();
  return timeMs >= lastSundayAt1Utc(year, 2) && timeMs < lastSundayAt1Utc(year, 9) ? 120 : 60;
}

/** Converts a time on German clocks to UTC. `wallMs` is what the clocks show, written as if it were UTC. */
export function germanToUtc(wallMs: number): number {
  const guess = wallMs - germanOffsetMin(wallMs - 60 * minuteMs) * minuteMs;
  return wallMs - germanOffsetMin(guess) * minuteMs;
}

function utcToGerman(timeMs: number): { day: number; weekday: number; hour: number; minute: number } {
  const wallMs = timeMs + germanOffsetMin(timeMs) * minuteMs;
  const wall = new Date(wallMs);
  return {
    day: Math.floor(wallMs / dayMs),
    weekday: wall.getUTCDay(),
    hour: wall.getUTCHours(),
    minute: wall.getUTCMinutes(),
  };
}

const utcStamp = (timeMs: number) => new Date(timeMs).toISOString().slice(0, 16).replace(/\D/g, "");
export const eventId = (tplId: string, startAt: number): string => `ev-${tplId}-${utcStamp(startAt)}`;

type Rideable = Pick<EventTemplate, "id" | "kind" | "routes" | "laps" | "wkg">;

export function makeEvent(
  { id, kind, routes, laps, wkg }: Rideable,
  startAt: number,
  rotation: number,
): ScheduledEvent {
  return { id: eventId(id, startAt), tplId: id, kind, startAt, routeId: routes[rotation % routes.length], laps, wkg };
}

export function eventOccurrences(fromMs: number, toMs: number, testRides = testRidesEnabled): ScheduledEvent[] {
  const events: ScheduledEvent[] = [];
  for (let day = utcToGerman(fromMs).day - 1; germanToUtc(day * dayMs) <= toMs; day++) {
    const weekday = new Date(day * dayMs).getUTCDay();
    for (const template of eventTemplates) {
      const [hour, minute] = template.at;
      const startAt = germanToUtc(day * dayMs + (60 * hour + minute) * minuteMs);
      if (template.days.includes(weekday) && startAt >= fromMs && startAt <= toMs)
        events.push(makeEvent(template, startAt, day));
    }
  }
  if (testRides) {
    for (let count = Math.ceil(fromMs / probeMs); count * probeMs <= toMs && events.length < mostProbes; count++) {
      events.push(makeEvent(probeTemplate, count * probeMs, count));
    }
  }
  return events.sort((a, b) => a.startAt - b.startAt || (a.id < b.id ? -1 : 1));
}

/** Reads an event's id; undefined when no such event ever takes place. */
export function parseEventId(id: string, testRides = testRidesEnabled): ScheduledEvent | undefined {
  const [, tplId, stamp] = /^ev-([a-z]{1,16})-(\d{12})$/.exec(id) ?? [];
  if (!stamp) return undefined;
  const startAt = Date.parse(stamp.replace(/^(....)(..)(..)(..)(..)$/, "$1-$2-$3T$4:$5Z"));
  // Dates such as 30 February become others, and so their id isn't the same any more.
  if (!Number.isFinite(startAt) || eventId(tplId, startAt) !== id) return undefined;
  if (tplId === probeTemplate.id)
    return testRides && startAt % probeMs === 0 ? makeEvent(probeTemplate, startAt, startAt / probeMs) : undefined;
  const { day, weekday, hour, minute } = utcToGerman(startAt);
  const template = eventTemplates.find(
    ({ id: known, days, at }) => known === tplId && days.includes(weekday) && at[0] === hour && at[1] === minute,
  );
  return template && makeEvent(template, startAt, day);
}

/** The events of the coming week whose routes this program has, first those that have begun and can still be joined. */
export function upcomingEvents(
  nowMs: number,
  limit: number,
  hasRoute: (id: string) => boolean,
  testRides = testRidesEnabled,
): ScheduledEvent[] {
  const fromMs = nowMs - groupSchedule.lateMs;
  const probes = testRides
    ? eventOccurrences(fromMs, nowMs + 2 * probeMs, true)
        .filter(({ tplId }) => tplId === probeTemplate.id)
        .slice(0, 2)
    : [];
  const others = eventOccurrences(fromMs, nowMs + 7 * dayMs, false);
  return [...probes, ...others]
    .filter(({ routeId }) => hasRoute(routeId))
    .sort((a, b) => a.startAt - b.startAt)
    .slice(0, limit);
}
