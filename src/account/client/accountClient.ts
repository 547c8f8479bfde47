import { Emitter } from "../../core/emitter";
import { parseAccountUser, type AccountUser } from "./accountUser";
import { parseAdminStats, type AdminStats } from "./adminStats";
import type { ServiceErrorCode } from "./errors";
import { exchange, type Fetch, type Method, type ServiceReply } from "./exchange";
import { paths, type ClientKind } from "./protocol";
import { isPage, resultOf, withData, type ApiResult } from "./results";
import { parseSessionReply, type SessionReply } from "./sessionReply";
import { membersOf } from "./values";

/** Keeps the token with which an app signs in again after a restart. Never rejects. */
export interface AccountVault {
  /** The stored token, null without one. Undefined when the device was too busy to answer in time. */
  load(): Promise<string | null | undefined>;
  save(token: string): Promise<void>;
  clear(): Promise<void>;
}

export interface AccountClientOptions {
  /** Address of the service, without a slash at its end. */
  base: string;
  client: ClientKind;
  fetch: Fetch;
  vault: AccountVault;
  /** Lets one tab at a time change the session, which all of them share. */
  lock?: <T>(change: () => Promise<T>) => Promise<T>;
  now?: () => number;
  timeoutMs?: number;
}

/**
 * `auth`: the session is gone. `offline`: no reply, or the device hasn't found its token yet. `server`: no usable
 * reply.
 */
export type RefreshOutcome = "ok" | "auth" | "offline" | "server";

/** Talks to the account service. Nothing here rejects: a failure is part of the result. */
export class AccountClient {
  me: AccountUser | null = null;
  /**
   * Whether a refresh may continue with this user's session: all tabs share one cookie, and another tab may have signed
   * in somebody else.
   */
  accepts: (user: AccountUser) => boolean = () => true;
  /** Fires when a session was adopted or the profile has changed. */
  readonly session = new Emitter<AccountUser>();
  /** Fires when a call finds that the session has ended. */
  readonly lost = new Emitter();
  readonly now: () => number;
  readonly #options: AccountClientOptions;
  #access: { token: string; exp: number } | null = null;
  #refreshing: Promise<RefreshOutcome> | null = null;
  /** Paths of requests that the service may have carried out although no answer arrived. */
  readonly #unheard = new Set<string>();

  constructor(options: AccountClientOptions) {
    this.#options = options;
    this.now = options.now ?? Date.now;
  }

  get isApp(): boolean {
    return this.#options.client !== "web";
  }
  get hasAccess(): boolean {
    return this.#access !== null;
  }

  /** Sends one request, without a refresh or a second attempt; null when no reply came. */
  async send(
    method: Method,
    path: string,
    body?: unknown,
    token?: string,
    baseRev?: number,
  ): Promise<ServiceReply | null> {
    const { base, client, fetch, timeoutMs = 15_000 } = this.#options;
    const reply = await exchange(fetch, { url: base + path, method, client, body, token, baseRev, timeoutMs });
    // The service may still have carried out the request: on a slow line, its answer comes after this client or a proxy
    // has given up.
    if (!reply || reply.status >= 500) this.#unheard.add(path);
    return reply;
  }

  /** Takes over a session that the service opened; null when the reply is unusable. */
  async adopt(reply: unknown): Promise<SessionReply | null> {
    const session = parseSessionReply(reply, this.now());
    if (!session) return null;
    this.#access = { token: session.accessToken, exp: session.expiresAt };
    this.me = session.me;
    if (this.isApp && session.refreshToken) await this.#options.vault.save(session.refreshToken);
    this.session.emit(session.me);
    return session;
  }

  async forget(): Promise<void> {
    this.#access = null;
    this.me = null;
    if (this.isApp) await this.#options.vault.clear();
  }

  login(email: string, password: string): Promise<ApiResult<AccountUser>> {
    return this.#enter(paths.login, { email, password });
  }

  async register(email: string, password: string, name: string, lang?: "de" | "en"): Promise<ApiResult<AccountUser>> {
    const result = await this.#enter(paths.register, { email, password, name, lang });
    if (!this.#mayBeDone(paths.register, result, "email_taken")) return result;
    const own = await this.login(email, password);
    return own.ok || own.error !== "bad_credentials" ? own : result;
  }

  /** Tells the service, which may not hear it, and forgets the session here. */
  async logout(): Promise<void> {
    const refreshToken = this.isApp ? await this.#options.vault.load() : null;
    await this.#alone(() => this.send("POST", paths.logout, refreshToken ? { refreshToken } : {}, this.#access?.token));
    await this.forget();
  }

  /** Refreshes the session. Calls made while a refresh runs share its outcome. */
  refresh(): Promise<RefreshOutcome> {
    this.#refreshing ??= this.#alone(() => this.#refreshNow()).finally(() => {
      this.#refreshing = null;
    });
    return this.#refreshing;
  }

  async #refreshNow(): Promise<RefreshOutcome> {
    const refreshToken = this.isApp ? await this.#options.vault.load() : null;
    if (refreshToken === undefined) return "offline";
    if (this.isApp && !refreshToken) return "auth";
    const reply = await this.send("POST", paths.refresh, refreshToken ? { refreshToken } : {});
    if (!reply) return "offline";
    const session = reply.status === 200 ? parseSessionReply(reply.data, this.now()) : null;
    if (!session && !isRefusal(reply)) return "server";
    if (session && this.accepts(session.me)) {
      await this.adopt(reply.data);
      return "ok";
    }
    await this.forget();
    return "auth";
  }

  /** An access token that lasts for another minute, or what prevented it. */
  async token(): Promise<{ token: string } | Exclude<RefreshOutcome, "ok">> {
    if (this.#access && this.#access.exp - this.now() > 60_000) return this.#access;
    const outcome = await this.refresh();
    return outcome === "ok" ? (this.#access ?? "server") : outcome;
  }

  /** Sends a request in the rider's name. When the token is rejected, it refreshes the session and tries once more. */
  async call(method: Method, path: string, body?: unknown, baseRev?: number): Promise<ApiResult> {
    for (let isRetry = false; ; isRetry = true) {
      const access = await this.token();
      if (access === "offline") return resultOf(null);
      if (access === "server") return resultOf({ status: 503, data: null });
      if (access === "auth") {
        this.lost.emit();
        return resultOf({ status: 401, data: null });
      }
      const result = resultOf(await this.send(method, path, body, access.token, baseRev));
      // A wrong password says nothing about the session.
      if (result.ok || result.status !== 401 || result.error === "bad_credentials") return result;
      if (isRetry) {
        await this.forget();
        this.lost.emit();
        return result;
      }
      // Another call may have fetched a new token meanwhile.
      if (this.#access === access) this.#access = null;
    }
  }

  /**
   * Asks for a mail that resets the password. The data is null if the service sends mails, also for an unknown address.
   */
  async forgotPassword(email: string): Promise<ApiResult<{ mails: false } | null>> {
    const result = resultOf(await this.send("POST", paths.passwordForgot, { email }));
    return result.ok ? { ...result, data: membersOf(result.data).mails === false ? { mails: false } : null } : result;
  }

  async changePassword(oldPassword: string, newPassword: string): Promise<ApiResult<AccountUser>> {
    const result = await this.call("POST", paths.password, { oldPassword, newPassword });
    const isRepeated = this.#mayBeDone(paths.password, result, "bad_credentials");
    return this.#entered(
      isRepeated ? await this.call("POST", paths.password, { oldPassword: newPassword, newPassword }) : result,
    );
  }

  async deleteAccount(password: string): Promise<ApiResult<null>> {
    const result = await this.call("DELETE", paths.me, { password });
    if (!result.ok || !(await this.#isForgotten())) return withData(result, null);
    await this.forget();
    return { ...result, data: null };
  }

  sendVerifyMail(): Promise<ApiResult> {
    return this.call("POST", paths.verifySend);
  }

  async fetchMe(): Promise<ApiResult<AccountUser>> {
    return this.#changed(await this.call("GET", paths.me));
  }
  async rename(name: string): Promise<ApiResult<AccountUser>> {
    return this.#changed(await this.call("PATCH", paths.me, { name }));
  }

  getData(key: string): Promise<ApiResult> {
    return this.call("GET", `${paths.data}/${encodeURIComponent(key)}`);
  }
  putData(key: string, baseRev: number, value: unknown): Promise<ApiResult> {
    return this.call("PUT", `${paths.data}/${encodeURIComponent(key)}`, { baseRev, value }, baseRev);
  }

  stravaStatus(): Promise<ApiResult> {
    return this.call("GET", paths.strava);
  }
  stravaLink(body: unknown): Promise<ApiResult> {
    return this.call("PUT", paths.strava, body);
  }
  stravaAccess(): Promise<ApiResult> {
    return this.call("POST", paths.stravaAccess);
  }
  stravaUnlink(): Promise<ApiResult> {
    return this.call("DELETE", paths.strava);
  }

  async adminStats(): Promise<ApiResult<AdminStats>> {
    const result = await this.call("GET", paths.adminStats);
    return withData(result, parseAdminStats(result.data));
  }

  /**
   * Runs `change` in turn with other tabs. Otherwise, a late answer to their sign-out could delete the new session's
   * cookie.
   */
  #alone<T>(change: () => Promise<T>): Promise<T> {
    const { lock } = this.#options;
    return lock ? lock(change) : change();
  }

  #enter(path: string, body: unknown): Promise<ApiResult<AccountUser>> {
    return this.#alone(async () => this.#entered(resultOf(await this.send("POST", path, body))));
  }

  /** Whether the service may refuse this only because it has carried out an earlier attempt whose answer got lost. */
  #mayBeDone(path: string, result: ApiResult, refusal: ServiceErrorCode): boolean {
    return !result.ok && result.error === refusal && this.#unheard.has(path);
  }

  /**
   * Checks after a deletion that the account is really gone. A web filter may have confirmed it in the service's place:
   * then the account is still there, or the filter answers again.
   */
  async #isForgotten(): Promise<boolean> {
    const left = resultOf(await this.send("GET", paths.me, undefined, this.#access?.token));
    return !left.ok && left.error !== "bad_reply";
  }

  async #entered(result: ApiResult): Promise<ApiResult<AccountUser>> {
    return result.ok ? withData(result, (await this.adopt(result.data))?.me ?? null) : result;
  }

  #changed(result: ApiResult): ApiResult<AccountUser> {
    const me = result.ok ? parseAccountUser(result.data) : null;
    if (me) {
      this.me = me;
      this.session.emit(me);
    }
    return withData(result, me);
  }
}

/**
 * Whether the service itself has refused the request. A busy service (429), a proxy that finds the request too slow
 * (408) and a filter that answers with a web page don't count.
 */
const isRefusal = (reply: ServiceReply) =>
  reply.status >= 400 && reply.status < 500 && ![408, 429].includes(reply.status) && !isPage(reply);

/** Keeps nothing: on the web, the service keeps the session in a cookie. */
export const noVault: AccountVault = {
  load: async () => null,
  save: async () => {},
  clear: async () => {},
};
