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

/** Turns a reply into a result; a missing reply counts as offline. */
export function resultOf(reply: ServiceReply | null): ApiResult {
  if (!reply) return { ok: false, status: 0, error: "offline", data: null };
  const { status, data } = reply;
  if (status < 200 || status >= 300) return { ok: false, status, error: errorCodeOf(status, data), data };
  return isPage(reply) ? { ok: false, status, error: "bad_reply", data } : { ok: true, status, data };
}

/**
 * Whether something else has answered in the service's place, often as if all were well: a network's sign-in page or a
 * web filter. The service itself sends JSON or nothing.
 */
export const isPage = ({ data }: ServiceReply): boolean => typeof data === "string";

/** Puts what was read from the body into a successful result; null means that the body is unusable. */
export function withData<T>(result: ApiResult, data: T | null): ApiResult<T> {
  if (!result.ok) return result;
  return data === null ? { ...result, ok: false, error: "bad_reply" } : { ...result, data };
}
