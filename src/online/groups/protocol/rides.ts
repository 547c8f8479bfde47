import { isPlainObject } from "../../../account/client/values";
import { cleanRiderName } from "../../../core/groupResults";
import { roundTo } from "../../../core/numbers";
import { cleanSlug, numberInRange, phraseIndex, wholeNumber } from "./messages";

/** Characters of an invitation code, without letters and digits that look alike. */
export const codeLetters = "ABCDEFGHJKMNPQRSTUVWXYZ23456789";
const code = new RegExp(`^[${codeLetters}]{6}$`);
const longestTyped = 32;
export const mostRiders = 50;
const mostLines = 50;
export const titleCount = 8;

/**
 * How a group rides: `t` keeps it together, however strong its riders are; `w` suggests a range in watts per kilogram.
 */
export type GroupPace = { m: "t" } | { m: "w"; lo: number; hi: number };

export interface GroupRideRider {
  n: string;
  me: boolean;
  org: boolean;
}
export interface GroupRideLine {
  n: string;
  m: number;
  at: number;
  me: boolean;
}

/** A ride that somebody has planned, as the service reports it to one of its riders. */
export interface GroupRide {
  code: string;
  title: number;
  route: string;
  start: number;
  laps: number;
  pace: GroupPace;
  org: string;
  mine: boolean;
  joined: boolean;
  riders: GroupRideRider[];
  chat: GroupRideLine[];
  bots?: number;
  /** Whether somebody is on the road, or waits at the line. */
  ridden: boolean;
}

/** Reads a code as people type it: in any case, with blanks and dashes. */
export function normaliseInviteCode(value: unknown): string | undefined {
  if (typeof value !== "string" || value.length > longestTyped) return undefined;
  const typed = value.replace(/[\s\p{Pd}]/gu, "").toUpperCase();
  return code.test(typed) ? typed : undefined;
}

export const groupRoomId = (rideCode: string): string => `gr-${rideCode.toLowerCase()}`;

export function parsePace(value: unknown): GroupPace | undefined {
  if (!isPlainObject(value)) return undefined;
  if (value.m === "t") return { m: "t" };
  const [lo, hi] = [value.lo, value.hi].map((wkg) => numberInRange(wkg, 0.5, 6.5));
  if (value.m !== "w" || lo === undefined || hi === undefined) return undefined;
  const pace = { m: "w", lo: roundTo(lo, 0.1), hi: roundTo(hi, 0.1) } as const;
  return pace.lo < pace.hi ? pace : undefined;
}

/** What the organiser decides about a ride. */
export type RidePlan = Pick<GroupRide, "title" | "route" | "start" | "laps" | "pace" | "bots">;

export function parseRidePlan(value: unknown): RidePlan | undefined {
  if (!isPlainObject(value)) return undefined;
  const [title, route, start, laps, pace, bots] = [
    wholeNumber(value.title, 0, titleCount - 1),
    cleanSlug(value.route),
    numberInRange(value.start, 1, 1e14),
    wholeNumber(value.laps, 1, 20),
    parsePace(value.pace),
    wholeNumber(value.bots, 0, 8),
  ];
  if (title === undefined || route === undefined || start === undefined || laps === undefined || !pace)
    return undefined;
  return { title, route, start, laps, pace, ...(bots !== undefined && { bots }) };
}

export function parseGroupRide(value: unknown): GroupRide | undefined {
  const plan = parseRidePlan(value);
  if (!plan || !isPlainObject(value) || !Array.isArray(value.riders) || !Array.isArray(value.chat)) return undefined;
  const rideCode = normaliseInviteCode(value.code);
  if (rideCode === undefined) return undefined;
  const riders = (value.riders as unknown[]).slice(0, mostRiders).filter(isPlainObject);
  const chat = (value.chat as unknown[])
    .slice(-mostLines)
    .filter(isPlainObject)
    .flatMap(({ n, m, at, me }): GroupRideLine[] => {
      const phrase = phraseIndex(m);
      return phrase === undefined || typeof at !== "number" || !Number.isFinite(at)
        ? []
        : [{ n: cleanRiderName(n), m: phrase, at, me: me === true }];
    });
  return {
    code: rideCode,
    ...plan,
    org: cleanRiderName(value.org),
    mine: value.mine === true,
    joined: value.joined === true,
    riders: riders.map(({ n, me, org }) => ({ n: cleanRiderName(n), me: me === true, org: org === true })),
    chat,
    ridden: value.ridden === true,
  };
}

const minuteMs = 60_000;
export const groupSchedule = { opensMs: 15 * minuteMs, lateMs: 10 * minuteMs } as const;
const earliestMs = -minuteMs;
const latestMs = 30 * 24 * 60 * minuteMs;

/** Whether a ride may be planned for this time. */
export const startInWindow = (startMs: number, nowMs: number): boolean =>
  startMs - nowMs >= earliestMs && startMs - nowMs <= latestMs;

/** The waiting room opens a quarter of an hour before the start; for ten minutes after it, others may still join. */
export function ridePhase(startMs: number, nowMs: number): "soon" | "open" | "running" | "over" {
  if (nowMs < startMs - groupSchedule.opensMs) return "soon";
  if (nowMs < startMs) return "open";
  return nowMs <= startMs + groupSchedule.lateMs ? "running" : "over";
}

/**
 * Whether the rider may cancel a ride: only as its organiser, and not after the start while anybody is riding it. In a
 * cancelled ride, whoever loses the connection couldn't come back to finish.
 */
export const rideCancellable = ({ mine, start, ridden }: GroupRide, nowMs: number): boolean =>
  mine && !(ridden && start <= nowMs);

export const rideJoinable = (startMs: number, nowMs: number): boolean =>
  ["open", "running"].includes(ridePhase(startMs, nowMs));
