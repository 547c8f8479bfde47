import type { StravaAccess } from "./access";
import type { StravaParts } from "./parts";
import { pendingJobIds, type StravaJob } from "./records";
import type { StravaStore } from "./stravaStore";
import { applyUploadStatus, countTry, parseUploadStatus, readsTooLong, uploadErrorText } from "./uploadReplies";
import { buildUploadRequest } from "./uploadRequest";

/** How an attempt at one ride ended. `later`: Strava is still reading the file. */
type Outcome = "ok" | "later" | "retry" | "offline" | "auth";

/** Milliseconds to wait before each question whether Strava has read a file. */
export const pollDelays: readonly number[] = [2, 2, 3, 3, 5, 5, 8, 10, 15].map((seconds) => seconds * 1000);
const nextPassMs = { later: 60_000, retry: 120_000, offline: 300_000 };

const isSame = (a: StravaJob | undefined, b: StravaJob) =>
  a?.state === b.state && a.uploadId === b.uploadId && a.tries === b.tries && a.at === b.at;

/** Brings the waiting rides to Strava, one after the other. Never rejects. */
export class UploadQueue {
  readonly #store: StravaStore;
  readonly #access: StravaAccess;
  readonly #parts: StravaParts;
  readonly #api: string;
  #running = false;
  #again = false;
  #callOff: (() => void) | undefined;

  constructor(store: StravaStore, access: StravaAccess, parts: StravaParts) {
    this.#store = store;
    this.#access = access;
    this.#parts = parts;
    this.#api = `${parts.config.address}/api/v3`;
  }

  /** Works through all waiting rides. However often this is called during a pass, only one more pass follows. */
  async kick(): Promise<void> {
    this.#again = true;
    if (this.#running) return;
    this.#running = true;
    while (this.#again) {
      this.#again = false;
      await this.#pass();
    }
    this.#running = false;
  }

  schedule(ms: number): void {
    this.#callOff?.();
    this.#callOff = this.#parts.clock.later(ms, () => void this.kick());
  }

  scheduleIfPending(ms: number): void {
    if (this.#store.state.account && pendingJobIds(this.#store.state.jobs).length > 0) this.schedule(ms);
  }

  add(id: string): void {
    this.#store.setJob(id, { state: "queued", tries: 0, at: this.#parts.clock.now() });
    void this.kick();
  }

  async #pass(): Promise<void> {
    for (const id of pendingJobIds(this.#store.state.jobs)) {
      if (!this.#store.isLinked) return;
      const outcome = await this.#run(id).catch((error: unknown): Outcome => {
        // A ride that can't be written must not hold up those after it.
        console.error("Strava", error);
        this.#store.setJob(id, {
          state: "error",
          error: String(error).slice(0, 200),
          tries: 0,
          at: this.#parts.clock.now(),
        });
        return "ok";
      });
      if (outcome === "auth") return;
      if (outcome !== "ok") this.schedule(nextPassMs[outcome]);
      if (outcome === "offline" || outcome === "retry") return;
    }
  }

  async #run(id: string): Promise<Outcome> {
    const { clock, loadRide, ftpW } = this.#parts;
    const { link } = this.#store;
    let job = this.#store.state.jobs.get(id);
    if (!job) return "ok";
    const put = (next: StravaJob) => {
      this.#store.setJob(id, (job = next));
    };
    const failTry = (now: StravaJob): Outcome => {
      put(countTry(now, clock.now()));
      return "retry";
    };
    /**
     * Whether the upload has to be given up. Asked after every wait, since the rider may have unlinked or deleted the
     * ride, or another tab may have taken it over.
     */
    const isDropped = (now: StravaJob) => this.#store.link !== link || !isSame(this.#store.state.jobs.get(id), now);

    if (job.state === "queued") {
      const ride = await loadRide(id);
      if (isDropped(job)) return "ok";
      if (!ride) {
        this.#store.setJob(id, null);
        return "ok";
      }
      const upload = buildUploadRequest(ride, this.#api, ftpW());
      const reply = await this.#access.send((token) => ({ ...upload, headers: bearer(token) }));
      if (isDropped(job)) return "ok";
      if (typeof reply === "string") return reply;
      const { status, data } = reply;
      if (status === 429 || status >= 500) return failTry(job);
      if (status !== 200 && status !== 201) {
        put({ state: "error", error: uploadErrorText(status, data), tries: job.tries, at: clock.now() });
        return "ok";
      }
      const read = parseUploadStatus(data);
      if (!read) return failTry(job);
      put(applyUploadStatus(job, read, clock.now()));
    }

    for (const delayMs of pollDelays) {
      const { state, uploadId } = job;
      if (state !== "processing" || !uploadId) return "ok";
      await clock.wait(delayMs);
      if (isDropped(job)) return "ok";
      const reply = await this.#access.send((token) => ({
        url: `${this.#api}/uploads/${uploadId}`,
        method: "GET",
        headers: bearer(token),
      }));
      if (isDropped(job)) return "ok";
      if (typeof reply === "string") return reply;
      if (reply.status === 404) return failTry({ state: "queued", tries: job.tries, at: clock.now() });
      const read = reply.status === 200 ? parseUploadStatus(reply.data) : null;
      if (!read) return failTry(job);
      put(applyUploadStatus(job, read, clock.now()));
    }
    if (readsTooLong(job, clock.now())) put(countTry(job, clock.now()));
    return job.state === "processing" ? "later" : "ok";
  }
}

const bearer = (token: string) => ({ Authorization: `Bearer ${token}` });
