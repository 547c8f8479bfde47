import { athleteName, type StravaTokens } from "../../account/client/stravaTokens";
import type { ApiFailure } from "../../account/client/results";
import { isPlainObject, membersOf } from "../../account/client/values";
import { scopedKey } from "../../core/accountStorage";
import { parseJson } from "../../core/json";
import type { StravaAccess } from "./access";
import { parseStravaReturn, verifierFor, type ConnectLink } from "./connect";
import type { StravaParts } from "./parts";
import { parseLegacyStravaLink, parseTokens } from "./stored";
import type { StravaStore } from "./stravaStore";
import type { UploadQueue } from "./uploadQueue";

const pendingKey = "tarnwell.strava.auth.v1";
/** Where older versions kept the tokens. */
const legacyKey = "tarnwell.strava.v1";
const afterCheckMs = 4000;

/** Makes, checks and ends the link between the rider's account and Strava. */
export class StravaLinking {
  readonly #store: StravaStore;
  readonly #access: StravaAccess;
  readonly #queue: UploadQueue;
  readonly #parts: StravaParts;

  constructor(store: StravaStore, access: StravaAccess, queue: UploadQueue, parts: StravaParts) {
    this.#store = store;
    this.#access = access;
    this.#queue = queue;
    this.#parts = parts;
  }

  /** Keeps the verifier while the rider is on Strava's page. */
  remember({ state, verifier }: ConnectLink): void {
    this.#parts.texts.set(scopedKey(pendingKey), JSON.stringify({ state, verifier, at: this.#parts.clock.now() }));
    this.#store.change({ authError: null, notice: null });
  }

  /** Takes the text with which the rider comes back. Returns false when it says nothing of Strava. */
  takeReturn(text: string): boolean {
    const answer = parseStravaReturn(text);
    if (!answer) return false;
    const { clock, texts } = this.#parts;
    const returnSeq = this.#store.state.returnSeq + 1;
    const verifier = verifierFor(answer.state, parseJson(texts.get(scopedKey(pendingKey))), clock.now());
    if (verifier) texts.set(scopedKey(pendingKey), null);
    if (!verifier || "error" in answer) {
      this.#store.change({
        authError: verifier && "error" in answer ? answer.error : "state",
        notice: null,
        returnSeq,
      });
    } else {
      this.#store.change({ authError: null, notice: null, connecting: true, returnSeq });
      void this.#claim(answer.key, verifier);
    }
    return true;
  }

  async #claim(key: string, verifier: string): Promise<void> {
    const { http, config } = this.#parts;
    const reply = await http({
      url: `${config.serviceOrigin}/strava/claim`,
      method: "POST",
      json: { key, verifier },
    }).catch(() => null);
    const { access_token, refresh_token, expires_at, athlete } = membersOf(reply?.data);
    const tokens = reply?.status === 200 ? parseTokens(access_token, refresh_token, expires_at) : null;
    const registered = tokens && (await this.#register(tokens, athleteName(athlete)));
    if (!tokens || !registered?.ok) return this.#store.change({ connecting: false, authError: "exchange" });
    const { account } = this.#store.state;
    this.#adopt(registered.athlete, account?.auto ?? true, tokens);
    this.#store.change({ connecting: false, authError: null, notice: "connected" });
    void this.#queue.kick();
  }

  /** Hands the tokens to the account service, which then knows them on all of the rider's devices. */
  async #register(tokens: StravaTokens, athlete: string): Promise<{ ok: true; athlete: string } | ApiFailure> {
    const result = await this.#parts.client.stravaLink({ ...tokens, athlete, scope: "activity:write" });
    if (!result.ok) return result;
    const status = statusOf(result.data);
    return { ok: true, athlete: status?.athlete || athlete };
  }

  #adopt(athlete: string, auto: boolean, tokens: StravaTokens): void {
    this.#store.change({ account: { athlete, auto, expired: false } });
    // Counts as a new link, even when the athlete's name is the same.
    this.#store.link++;
    this.#access.keep(tokens);
  }

  async check(): Promise<void> {
    const { client, texts } = this.#parts;
    const { link } = this.#store;
    const isOutdated = () => this.#store.link !== link;
    const stored = texts.get(scopedKey(legacyKey));
    const legacy = parseLegacyStravaLink(parseJson(stored));
    const dropLegacy = () => {
      if (stored !== null) texts.set(scopedKey(legacyKey), null);
    };
    if (!legacy) dropLegacy();

    const result = await client.stravaStatus();
    const status = result.ok ? statusOf(result.data) : null;
    if (!status || isOutdated()) return;
    if (!status.linked && legacy) {
      const registered = await this.#register(legacy.tokens, legacy.athlete);
      if (!registered.ok && mayWorkLater(registered)) return;
      dropLegacy();
      if (!registered.ok || isOutdated()) return;
      this.#adopt(registered.athlete, legacy.auto, legacy.tokens);
      return this.#queue.scheduleIfPending(afterCheckMs);
    }
    dropLegacy();
    const { account } = this.#store.state;
    if (!status.linked) {
      if (account) this.#store.change({ account: null });
      return;
    }
    const { athlete } = status;
    this.#store.change({
      account: {
        athlete,
        auto: account?.auto ?? legacy?.auto ?? true,
        expired: account?.expired === true && account.athlete === athlete,
      },
    });
    this.#queue.scheduleIfPending(afterCheckMs);
  }

  /** Ends the link. Returns false when the service couldn't be told; then nothing has changed. */
  async unlink(): Promise<boolean> {
    const result = await this.#parts.client.stravaUnlink();
    if (!result.ok && result.status !== 404) return false;
    // Rides that are at Strava already keep their link to it.
    const jobs = new Map([...this.#store.state.jobs].filter(([, { state }]) => state === "done"));
    this.#store.change({ account: null, jobs, authError: null, notice: null });
    return true;
  }
}

function statusOf(reply: unknown): { linked: boolean; athlete: string } | null {
  return isPlainObject(reply) && typeof reply.linked === "boolean"
    ? { linked: reply.linked, athlete: athleteName(reply.athlete) }
    : null;
}

/**
 * Whether linking may work later. No connection, a faulty service or a rider who has to sign in again: none of it
 * speaks against the tokens.
 */
const mayWorkLater = ({ status, error }: ApiFailure): boolean =>
  status === 0 || status >= 500 || error === "unauthorized" || error === "token_expired";
