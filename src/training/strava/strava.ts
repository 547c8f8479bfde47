import { onConnected } from "../../account/session/connection";
import { accountClient } from "../../account/session/programClient";
import { httpRequest } from "../../core/http";
import { onProgramLink } from "../../core/programLinks";
import { sleep } from "../../core/sleep";
import { pageStore } from "../../core/storage";
import { trainerHub } from "../../core/trainerHub";
import type { Unsubscribe } from "../../core/emitter";
import { loadSavedRide, rideSaved } from "../record/rideHistory";
import { shortestRideS, type RideMeta } from "../records";
import { StravaAccess } from "./access";
import { programStravaConfig } from "./config";
import { createConnectLink, type ConnectLink } from "./connect";
import { StravaLinking } from "./linking";
import type { StravaParts } from "./parts";
import { isId } from "./stored";
import { StravaStore } from "./stravaStore";
import { UploadQueue } from "./uploadQueue";

const afterStartMs = 8000;
const returnMark = "#strava=1";

/** Links the rider's account with Strava and uploads rides to it. Screens read `store.state`. */
export class Strava {
  readonly store: StravaStore;
  readonly #parts: StravaParts;
  readonly #queue: UploadQueue;
  readonly #linking: StravaLinking;
  readonly #onReturn = new Set<() => void>();
  #started = false;
  #hasReturned = false;

  constructor(parts: StravaParts) {
    this.#parts = parts;
    this.store = new StravaStore(parts.texts);
    const access = new StravaAccess(this.store, parts);
    this.#queue = new UploadQueue(this.store, access, parts);
    this.#linking = new StravaLinking(this.store, access, this.#queue, parts);
  }

  /** Whether the program was built with a client id for Strava and the address of the service that trades tokens. */
  get isAvailable(): boolean {
    const { clientId, serviceOrigin } = this.#parts.config;
    return clientId !== "" && serviceOrigin !== "";
  }

  get opensOutside(): boolean {
    return this.#parts.config.platform !== "w";
  }

  /** The first call starts the uploads. `onReturn` is called whenever the rider comes back from Strava's page. */
  start(onReturn?: () => void): Unsubscribe {
    if (onReturn) this.#onReturn.add(onReturn);
    if (!this.#started && typeof window !== "undefined") this.#begin();
    return () => {
      if (onReturn) this.#onReturn.delete(onReturn);
    };
  }

  /**
   * Listens for returns from Strava's page, stored rides and the return of the connection, for as long as the page
   * lives.
   */
  #begin(): void {
    this.#started = true;
    this.store.load();
    void this.checkLink();
    if (location.hash.startsWith(returnMark)) {
      this.takeReturn(location.hash.slice(1));
      history.replaceState(history.state, "", location.pathname + location.search);
    }
    onProgramLink((link) => this.takeReturn(link.replace(/^tarnwell:\/\/strava[^?]*\?/, "")));
    addEventListener("storage", ({ key }) => this.store.load(key));
    rideSaved.on((ride) => this.takeRide(ride));
    onConnected(() => void this.#queue.kick());
    this.#queue.scheduleIfPending(afterStartMs);
  }

  refreshLink(): void {
    if (this.#started) void this.checkLink();
  }

  /** Asks for the state of the link, which another device may have changed. */
  checkLink(): Promise<void> {
    return this.#linking.check();
  }

  /** Takes the query with which the service sent the rider back. Returns false when the text says nothing of Strava. */
  takeReturn(query: string): boolean {
    if (!this.#linking.takeReturn(query)) return false;
    this.#hasReturned = true;
    for (const onReturn of this.#onReturn) onReturn();
    return true;
  }

  /** Whether the rider has come back since the last call. */
  takeReturnFlag(): boolean {
    const hasReturned = this.#hasReturned;
    this.#hasReturned = false;
    return hasReturned;
  }

  /** Uploads a ride that was just stored, unless the rider has switched that off. */
  takeRide({ id, durationS }: Pick<RideMeta, "id" | "durationS">): void {
    const { account, jobs } = this.store.state;
    if (this.store.isLinked && account?.auto && durationS >= shortestRideS && !jobs.has(id)) this.#queue.add(id);
  }

  /** Uploads a ride because the rider wants it, also after a failure. */
  requestUpload(id: string): void {
    const job = this.store.state.jobs.get(id);
    if (this.store.isLinked && isId(id) && (!job || job.state === "error")) this.#queue.add(id);
  }

  setAutoUpload(auto: boolean): void {
    const { account } = this.store.state;
    if (account) this.store.change({ account: { ...account, auto } });
  }

  /** Ends the link. Returns false when the service couldn't be told; then the link stays. */
  unlink(): Promise<boolean> {
    return this.#linking.unlink();
  }

  async checkServer(): Promise<void> {
    const { http, config } = this.#parts;
    const reply = this.isAvailable
      ? await http({ url: `${config.serviceOrigin}/strava/status`, method: "GET", timeoutMs: 6000 }).catch(() => null)
      : null;
    const isThere = reply?.status === 200 && (reply.data as { ok?: unknown } | null)?.ok === true;
    this.store.change({ server: isThere ? "ok" : "off" });
  }

  /** Creates the link to Strava's page; null where riders can't connect. */
  async prepareConnect(): Promise<ConnectLink | null> {
    return this.isAvailable ? createConnectLink(this.#parts.config).catch(() => null) : null;
  }

  rememberAuth(link: ConnectLink): void {
    this.#linking.remember(link);
  }
  clearNotice(): void {
    if (this.store.state.notice) this.store.change({ notice: null });
  }
  activityLink(activityId: string): string {
    return `${this.#parts.config.address}/activities/${activityId}`;
  }
}

export const programStrava = new Strava({
  config: programStravaConfig(),
  texts: pageStore,
  client: accountClient,
  http: httpRequest,
  loadRide: loadSavedRide,
  ftpW: () => trainerHub.settings.ftpW,
  clock: {
    now: () => Date.now(),
    wait: sleep,
    later(ms, run) {
      const timer = setTimeout(run, ms);
      return () => clearTimeout(timer);
    },
  },
});

export const startStrava = (onReturn?: () => void): Unsubscribe => programStrava.start(onReturn);
export const refreshStravaLink = (): void => programStrava.refreshLink();
