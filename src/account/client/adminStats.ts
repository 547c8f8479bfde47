import { cutText, isPlainObject, membersOf } from "./values";

/** What administrators see. All figures are numbers from 0 up. */
export interface AdminStats {
  /** ms since 1970 */
  at: number;
  konten: AccountCounts;
  /** Null where no group rides are served. */
  fahrten: RideCounts | null;
  server: ServerFigures;
}

export interface AccountCounts {
  total: number;
  verified: number;
  new: DayCounts;
  active: DayCounts;
  /** Accounts with a Strava link. */
  strava: number;
  /** Signed-in devices. */
  sessions: { web: number; android: number; windows: number };
}

/** Counts for the last 24 hours, 7 days and 30 days. */
export interface DayCounts {
  d1: number;
  d7: number;
  d30: number;
}

export interface RideCounts {
  clients: number;
  rooms: number;
  events: number;
  groupRides: number | null;
}

export interface ServerFigures {
  /** Averages over 1, 5 and 15 minutes. */
  load: [number, number, number];
  cpus: number;
  /** Memory in bytes, like all sizes here. */
  mem: Space;
  process: { rss: number; heapUsed: number; uptimeS: number };
  uptimeS: number;
  disk: Space | null;
  /** Version of Node.js, may be empty. */
  node: string;
}

export interface Space {
  total: number;
  free: number;
}

export function parseAdminStats(value: unknown): AdminStats | null {
  const { konten, fahrten, server } = membersOf(value);
  const own = counts(value, "at");
  const accounts = parseAccounts(konten);
  const figures = parseServer(server);
  return own && accounts && figures && { ...own, konten: accounts, fahrten: parseRides(fahrten), server: figures };
}

function parseAccounts(value: unknown): AccountCounts | null {
  const members = membersOf(value);
  const own = counts(value, "total", "verified", "strava");
  const created = counts(members.new, "d1", "d7", "d30");
  const active = counts(members.active, "d1", "d7", "d30");
  const sessions = isPlainObject(members.sessions)
    ? counts({ web: 0, android: 0, windows: 0, ...members.sessions }, "web", "android", "windows")
    : null;
  return own && created && active && sessions && { ...own, new: created, active, sessions };
}

function parseRides(value: unknown): RideCounts | null {
  const own = counts(value, "clients", "rooms", "events");
  const { groupRides } = membersOf(value);
  return own && { ...own, groupRides: isCount(groupRides) ? groupRides : null };
}

function parseServer(value: unknown): ServerFigures | null {
  const { load, mem, process, disk, node } = membersOf(value);
  const own = counts(value, "cpus", "uptimeS");
  const memory = parseSpace(mem);
  const program = counts(process, "rss", "heapUsed", "uptimeS");
  if (
    !own ||
    own.cpus === 0 ||
    !memory ||
    !program ||
    !Array.isArray(load) ||
    load.length !== 3 ||
    !load.every(isCount)
  )
    return null;
  const [m1, m5, m15] = load;
  return {
    ...own,
    load: [m1, m5, m15],
    mem: memory,
    process: program,
    disk: parseSpace(disk),
    node: typeof node === "string" ? cutText(node, 32) : "",
  };
}

function parseSpace(value: unknown): Space | null {
  const space = counts(value, "total", "free");
  return space && space.total > 0 ? { total: space.total, free: Math.min(space.free, space.total) } : null;
}

/** Picks these members of an object; null unless all of them are numbers from 0 up. */
function counts<Name extends string>(value: unknown, ...names: Name[]): Record<Name, number> | null {
  const members = membersOf(value);
  const found = names.map((name) => [name, members[name]] as const);
  return found.every(([, count]) => isCount(count)) ? (Object.fromEntries(found) as Record<Name, number>) : null;
}

function isCount(value: unknown): value is number {
  return typeof value === "number" && Number.isFinite(value) && value >= 0;
}
