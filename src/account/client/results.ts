import { errorCodeOf, type AccountErrorCode } from "./errors";
import type { ServiceReply } from "./exchange";

export type ApiResult<T = unknown> = { ok: true; status: number; data: T } | ApiFailure;

export interface ApiFailure {
  ok: false;
  /** 0 when no reply came. */
  status: number;
  error: AccountErrorCode;
  /** The reply's body, null without one. */
  data: unknown;
}

/** What a request came to; without a reply it counts as offline. */
export function resultOf(reply: ServiceReply | null): ApiResult {
  if (!reply) return { ok: false, status: 0, error: "offline", data: null };
  const { status, data } = reply;
  if (status < 200 || status >= 300) return { ok: false, status, error: errorCodeOf(status, data), data };
  return isPage(reply) ? { ok: false, status, error: "bad_reply", data } : { ok: true, status, data };
}

/** The service sends JSON or nothing. Pages where one signs in to a network, and filters, answer in its place, often as if all were well. */
export const isPage = ({ data }: ServiceReply): boolean => typeof data === "string";

/** A success with what was read from its body; null says that the body is unusable. */
export function withData<T>(result: ApiResult, data: T | null): ApiResult<T> {
  if (!result.ok) return result;
  return data === null ? { ...result, ok: false, error: "bad_reply" } : { ...result, data };
}
