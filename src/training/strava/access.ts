import { isStravaToken, type StravaTokens } from "../../account/client/stravaTokens";
import type { ApiResult } from "../../account/client/results";
import { membersOf } from "../../account/client/values";
import type { HttpReply, HttpRequest } from "../../core/http";
import type { StravaParts } from "./parts";
import type { StravaStore } from "./stravaStore";

type AccessToken = Pick<StravaTokens, "accessToken" | "expiresAt">;

/** Why there is no reply. `auth`: the rider has to link anew. */
export type Refusal = "offline" | "retry" | "auth";

/** Milliseconds for which a token must still be valid: otherwise it could expire on the way. */
const spareMs = 300_000;

/** Tells what the account service's answer means for the link with Strava. */
export function classifyAccessReply(result: ApiResult): AccessToken | "unlinked" | "expired" | "offline" | "retry" {
  if (result.ok) {
    const { accessToken, expiresAt } = membersOf(result.data);
    if (!isStravaToken(accessToken) || !Number.isFinite(expiresAt) || !(Number(expiresAt) > 0)) return "retry";
    return { accessToken, expiresAt: Math.floor(Number(expiresAt) / (Number(expiresAt) > 1e12 ? 1000 : 1)) };
  }
  const { status, error } = result;
  if (status === 0 || error === "unauthorized" || error === "token_expired") return "offline";
  if (status === 404) return "unlinked";
  return [400, 401, 403, 409].includes(status) ? "expired" : "retry";
}

/** Sends requests to Strava in the rider's name. */
export class StravaAccess {
  readonly #store: StravaStore;
  readonly #parts: Pick<StravaParts, "client" | "http" | "clock">;
  #kept: (AccessToken & { link: number }) | undefined;

  constructor(store: StravaStore, parts: Pick<StravaParts, "client" | "http" | "clock">) {
    this.#store = store;
    this.#parts = parts;
  }

  /** Keeps a token for as long as the current link lasts. */
  keep({ accessToken, expiresAt }: AccessToken): void {
    this.#kept = { accessToken, expiresAt, link: this.#store.link };
  }

  /** Sends a request with the rider's token. If Strava rejects it, one more try is made with a fresh token. */
  async send(request: (token: string) => HttpRequest): Promise<HttpReply | Refusal> {
    const { link } = this.#store;
    for (let token = await this.#token(), isRetry = false; ; token = await this.#fresh(), isRetry = true) {
      // The rider has unlinked or linked anew. Callers check that themselves, so this answer does no harm.
      if (this.#store.link !== link) return "auth";
      if (typeof token !== "object") return token;
      const reply = await this.#parts.http(request(token.accessToken)).catch(() => "offline" as const);
      if (this.#store.link !== link) return "auth";
      if (reply === "offline" || reply.status !== 401) return reply;
      if (isRetry) return this.#expire();
    }
  }

  async #token(): Promise<AccessToken | Refusal> {
    if (!this.#store.isLinked) return "auth";
    const isGood =
      this.#kept?.link === this.#store.link && this.#kept.expiresAt * 1000 - this.#parts.clock.now() > spareMs;
    return isGood && this.#kept ? this.#kept : this.#fresh();
  }

  async #fresh(): Promise<AccessToken | Refusal> {
    const { link } = this.#store;
    this.#kept = undefined;
    const access = classifyAccessReply(await this.#parts.client.stravaAccess());
    if (this.#store.link !== link) return "auth";
    if (access === "expired") return this.#expire();
    if (access === "unlinked") {
      this.#store.change({ account: null });
      return "auth";
    }
    if (typeof access === "object") this.keep(access);
    return access;
  }

  #expire(): "auth" {
    const { account } = this.#store.state;
    if (account) this.#store.change({ account: { ...account, expired: true } });
    return "auth";
  }
}
