import { cleanRiderName, type GroupResultRow } from "../../../core/groupResults";
import { parseJsonObject } from "../../../core/json";
import { roundTo } from "../../../core/numbers";

/**
 * One rider's live values: metres in the lap, metres from the middle, m/s, rpm, watts and the side road's code, −1 for
 * the main road.
 */
export interface GroupRow {
  d: number;
  l: number;
  v: number;
  c: number;
  p: number;
  j: number;
}
export type PeerRow = GroupRow & { id: string };

export interface LobbyCount {
  event: string;
  registered: number;
  present: number;
}

/**
 * What a program says to the service. Each side ignores messages that it doesn't know: a new kind leaves older pages
 * and apps in their rides, and needs no new `v`. The service's `f` tells what it hands on, greetings and phrases from 1
 * on: raise it where programs must know before they offer something.
 */
export type ClientMessage =
  | { t: "hi"; v: 1; room: string; name: string; b?: string; f: 1 }
  | { t: "tm"; c: number }
  | ({ t: "s" } & GroupRow)
  | { t: "fin"; s: number; k: string; late: boolean }
  | { t: "g"; k: 0 | 1; to: readonly string[] }
  | { t: "m"; m: number; to?: readonly string[] }
  | { t: "reg"; e: string; k: string; on: boolean }
  | { t: "q"; e: readonly string[] };

export type ServiceMessage =
  | { t: "hi"; id: string; now?: number; f?: number }
  | { t: "tm"; c: number; s: number }
  | { t: "in"; id: string; name: string; b?: string }
  | { t: "out"; id: string }
  /** `ages`: milliseconds since the service received each row. Left out unless all are known. */
  | { t: "r"; rows: PeerRow[]; ages?: number[] }
  | { t: "res"; rows: GroupResultRow[] }
  | { t: "g"; id: string; k: 0 | 1 }
  | { t: "m"; id: string; m: number }
  | { t: "full" }
  | { t: "end" }
  | { t: "n"; counts: LobbyCount[] };

export const protocolVersion = 1;
export const phraseCount = 12;
export const mostAddressees = 8;
const mostResults = 300;
const longestTimeMs = 1e14;

export const numberInRange = (value: unknown, low: number, high: number): number | undefined =>
  typeof value === "number" && Number.isFinite(value) && value >= low && value <= high ? value : undefined;

const matching =
  (pattern: RegExp) =>
  (value: unknown): string | undefined =>
    typeof value === "string" && pattern.test(value) ? value : undefined;
const cleanPeerId = matching(/^[a-z0-9]{1,16}$/);

export const isPeerId = (value: unknown): value is string => cleanPeerId(value) !== undefined;
export const cleanSlug = matching(/^[a-z0-9-]{1,40}$/);
export const cleanBikeType = matching(/^[a-z]{1,12}$/);
export const wholeNumber = (value: unknown, low: number, high: number): number | undefined =>
  Number.isInteger(value) ? numberInRange(value, low, high) : undefined;
export const smallCount = (value: unknown): number | undefined => wholeNumber(value, 1, 99);
export const greetingKind = (value: unknown): 0 | 1 | undefined => (value === 0 || value === 1 ? value : undefined);
export const phraseIndex = (value: unknown): number | undefined => wholeNumber(value, 0, phraseCount - 1);

/** Highest speed in m/s that is believed. */
export const fastestMs = 40;
const bounds = {
  d: [0, 1_000_000, 0.1],
  l: [-50, 50, 0.01],
  v: [0, fastestMs, 0.01],
  c: [0, 250, 1],
  p: [0, 3000, 1],
} as const;

/** Rounds a rider's live values; undefined if any of them is impossible. */
export function cleanRiderRow(values: Readonly<Record<keyof GroupRow, unknown>>): GroupRow | undefined {
  const j = wholeNumber(values.j, -1, 63);
  if (j === undefined) return undefined;
  const row: GroupRow = { d: 0, l: 0, v: 0, c: 0, p: 0, j };
  for (const field of ["d", "l", "v", "c", "p"] as const) {
    const [low, high, step] = bounds[field];
    const value = numberInRange(values[field], low, high);
    if (value === undefined) return undefined;
    row[field] = roundTo(value, step);
  }
  return row;
}

/** Reads a message from the service; undefined for anything that it can't have said. */
export function parseGroupMessage(text: string): ServiceMessage | undefined {
  const message = parseJsonObject(text);
  const read =
    message && typeof message.t === "string" && Object.hasOwn(readers, message.t)
      ? readers[message.t as ServiceMessage["t"]]
      : undefined;
  return read?.(message!);
}

type Fields = Readonly<Record<string, unknown>>;

const readers: { [T in ServiceMessage["t"]]: (message: Fields) => Extract<ServiceMessage, { t: T }> | undefined } = {
  hi({ id, now, f }) {
    const [clock, features] = [numberInRange(now, 0, longestTimeMs), smallCount(f)];
    return isPeerId(id)
      ? { t: "hi", id, ...(clock !== undefined && { now: clock }), ...(features !== undefined && { f: features }) }
      : undefined;
  },
  tm({ c, s }) {
    const [sent, server] = [c, s].map((time) => numberInRange(time, 0, longestTimeMs));
    return sent === undefined || server === undefined ? undefined : { t: "tm", c: sent, s: server };
  },
  in({ id, name, b }) {
    const bike = cleanBikeType(b);
    return isPeerId(id)
      ? { t: "in", id, name: cleanRiderName(name), ...(bike !== undefined && { b: bike }) }
      : undefined;
  },
  out: ({ id }) => (isPeerId(id) ? { t: "out", id } : undefined),
  r({ r, a }) {
    if (!Array.isArray(r)) return undefined;
    const ages = Array.isArray(a) && a.length === r.length ? (a as unknown[]) : undefined;
    const kept = (r as unknown[]).flatMap((row, i) => {
      const parsed = peerRow(row);
      return parsed ? [{ row: parsed, age: numberInRange(ages?.[i], 0, 10_000) }] : [];
    });
    const known = kept.flatMap(({ age }) => age ?? []);
    return { t: "r", rows: kept.map(({ row }) => row), ...(ages && known.length === kept.length && { ages: known }) };
  },
  res({ r }) {
    return Array.isArray(r)
      ? {
          t: "res",
          rows: (r as unknown[]).slice(0, mostResults).flatMap((row) => {
            const parsed = resultRow(row);
            return parsed ? [parsed] : [];
          }),
        }
      : undefined;
  },
  g({ id, k }) {
    const kind = greetingKind(k);
    return isPeerId(id) && kind !== undefined ? { t: "g", id, k: kind } : undefined;
  },
  m({ id, m }) {
    const phrase = phraseIndex(m);
    return isPeerId(id) && phrase !== undefined ? { t: "m", id, m: phrase } : undefined;
  },
  full: () => ({ t: "full" }),
  end: () => ({ t: "end" }),
  n: ({ e }) =>
    Array.isArray(e) ? { t: "n", counts: (e as unknown[]).flatMap((entry) => lobbyCount(entry) ?? []) } : undefined,
};

function peerRow(value: unknown): PeerRow | undefined {
  if (!Array.isArray(value) || value.length !== 7) return undefined;
  const [id, d, l, v, c, p, j] = value as unknown[];
  const row = cleanRiderRow({ d, l, v, c, p, j });
  return isPeerId(id) && row ? { id, ...row } : undefined;
}

function resultRow(value: unknown): GroupResultRow | undefined {
  if (!Array.isArray(value) || value.length !== 4) return undefined;
  const [id, name, seconds, late] = value as unknown[];
  const timeS = numberInRange(seconds, 0, 86_400);
  return isPeerId(id) && timeS !== undefined && (late === 0 || late === 1)
    ? [id, cleanRiderName(name), timeS, late]
    : undefined;
}

function lobbyCount(value: unknown): LobbyCount | undefined {
  if (!Array.isArray(value) || value.length !== 3) return undefined;
  const event = cleanSlug(value[0]);
  const [registered, present] = [value[1], value[2]].map((count) => numberInRange(count, 0, 1_000_000));
  return event === undefined || registered === undefined || present === undefined
    ? undefined
    : { event, registered: roundTo(registered), present: roundTo(present) };
}
