import { membersOf } from "../../../account/client/values";
import { cleanRiderName } from "../../../core/groupResults";
import { groupServiceOrigin } from "../../../core/groupService";
import { httpRequest } from "../../../core/http";
import { normaliseInviteCode, parseGroupRide, type GroupRide, type RidePlan } from "../protocol/rides";

const serviceErrors = ["gone", "full", "forbidden", "limit", "input", "rate"] as const;
export type GroupError = (typeof serviceErrors)[number] | "server" | "offline";
export type GroupResult<T> = { ok: true; value: T } | { ok: false; error: GroupError };
export interface Friend {
  code: string;
  name: string;
}

type Body = Readonly<Record<string, unknown>>;

const timeoutMs = 10_000;
const slowestMs = 30_000;
/**
 * When `clocksApart()` changes by this much, the system has corrected its clock or slept: by themselves, the two clocks
 * drift apart less.
 */
const correctedMs = 5000;
let serverOffsetMs: number | undefined;
/** Value of `clocksApart()` when `serverOffsetMs` was measured. */
let apartMs = 0;
const clocksApart = () => Date.now() - performance.now();

/**
 * Whether the service's time is known: not before its first answer, and no more once the system has corrected its clock
 * or has slept.
 */
export const knowsServerTime = (): boolean =>
  serverOffsetMs !== undefined && Math.abs(clocksApart() - apartMs) < correctedMs;
/** Milliseconds that the service's clock was ahead of this one at its last answer; 0 when unknown. */
export const groupServerOffset = (): number => serverOffsetMs ?? 0;
export const groupServerNow = (): number => Date.now() + groupServerOffset();
export const groupRestBase = (): string => groupServiceOrigin();
export const groupServiceUsable = (): boolean => groupRestBase() !== "";

const failed = (error: GroupError) => ({ ok: false, error }) as const;

async function groupCall(path: string, json?: object): Promise<GroupResult<Body>> {
  const base = groupRestBase();
  if (!base) return failed("offline");
  const askedMs = Date.now();
  const reply = await httpRequest({
    url: `${base}/api/groups/${path}`,
    method: json ? "POST" : "GET",
    json,
    timeoutMs,
  }).catch(() => null);
  if (!reply) return failed("offline");
  const body = membersOf(reply.data);
  if (reply.status !== 200)
    return failed(serviceErrors.find((error) => error === body.error) ?? (reply.status === 429 ? "rate" : "server"));
  const heardMs = Date.now();
  const tookMs = heardMs - askedMs;
  if (typeof body.now === "number" && Number.isFinite(body.now) && tookMs >= 0 && tookMs <= slowestMs) {
    serverOffsetMs = Math.round(body.now - (askedMs + heardMs) / 2);
    apartMs = clocksApart();
  }
  return { ok: true, value: body };
}

async function call<T>(
  path: string,
  json: object | undefined,
  read: (body: Body) => T | undefined,
): Promise<GroupResult<T>> {
  const reply = await groupCall(path, json);
  if (!reply.ok) return reply;
  const value = read(reply.value);
  return value === undefined ? failed("server") : { ok: true, value };
}

export function readFriend(value: unknown): Friend | undefined {
  const { code, name } = membersOf(value);
  const read = normaliseInviteCode(code);
  return read === undefined ? undefined : { code: read, name: cleanRiderName(name) };
}

const readRide = ({ ride }: Body) => parseGroupRide(ride);

export const registerGroupMember = (key: string, name: string): Promise<GroupResult<Friend>> =>
  call("me", { key, name }, ({ me }) => readFriend(me));
export const fetchFriend = (code: string): Promise<GroupResult<Friend>> =>
  call(`friend/${code}`, undefined, ({ friend }) => readFriend(friend));
export const listRides = (key: string, friends: readonly string[]): Promise<GroupResult<GroupRide[]>> =>
  call("list", { key, friends }, ({ rides }) =>
    Array.isArray(rides) ? (rides as unknown[]).flatMap((ride) => parseGroupRide(ride) ?? []) : undefined,
  );
export const createRide = (key: string, name: string, ride: RidePlan): Promise<GroupResult<GroupRide>> =>
  call("create", { key, name, ride }, readRide);
export const fetchRide = (code: string, key: string): Promise<GroupResult<GroupRide>> =>
  call(`ride/${code}`, { key }, readRide);
export const joinRide = (code: string, key: string, name: string): Promise<GroupResult<GroupRide>> =>
  call(`ride/${code}/join`, { key, name }, readRide);
export const leaveRide = (code: string, key: string): Promise<GroupResult<GroupRide>> =>
  call(`ride/${code}/leave`, { key }, readRide);
export const cancelRide = (code: string, key: string): Promise<GroupResult<true>> =>
  call(`ride/${code}/cancel`, { key }, () => true);
export const sendRideChat = (code: string, key: string, phrase: number): Promise<GroupResult<GroupRide>> =>
  call(`ride/${code}/chat`, { key, m: phrase }, readRide);
