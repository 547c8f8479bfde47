import { scopedKey } from "../../core/accountStorage";
import { Emitter } from "../../core/emitter";
import { parseJson } from "../../core/json";
import type { TextStore } from "../../core/storage";
import { isLinked, type StravaJob, type StravaState } from "./records";
import { parseAccount, parseJobs } from "./stored";

const accountKey = "tarnwell.strava.konto.v1";
const jobsKey = "tarnwell.strava.jobs.v1";

/** What the program knows of Strava, kept on the device as far as it has to last. */
export class StravaStore {
  readonly onChange = new Emitter<StravaState>();
  state: StravaState = {
    server: "checking",
    account: null,
    jobs: new Map(),
    authError: null,
    connecting: false,
    notice: null,
    returnSeq: 0,
  };
  /** Rises whenever the link changes: replies to requests of an earlier link must not be used any more. */
  link = 0;
  readonly #texts: Pick<TextStore, "get" | "set">;

  constructor(texts: Pick<TextStore, "get" | "set">) {
    this.#texts = texts;
  }

  get isLinked(): boolean {
    return isLinked(this.state);
  }

  /**
   * Reads the link or the uploads, whichever is stored under `key`; both if it is left out. Other tabs write there too.
   */
  load(key?: string | null): void {
    const read = (name: string) => parseJson(this.#texts.get(scopedKey(name)));
    const isMeant = (name: string) => key === undefined || key === scopedKey(name);
    if (isMeant(accountKey)) this.#adopt({ account: parseAccount(read(accountKey)) });
    if (isMeant(jobsKey)) this.#adopt({ jobs: parseJobs(read(jobsKey)) });
  }

  change(fields: Partial<StravaState>): void {
    if (fields.account !== undefined)
      this.#texts.set(scopedKey(accountKey), fields.account && JSON.stringify(fields.account));
    if (fields.jobs) this.#texts.set(scopedKey(jobsKey), JSON.stringify(Object.fromEntries(fields.jobs)));
    this.#adopt(fields);
  }

  setJob(id: string, job: StravaJob | null): void {
    const jobs = new Map(this.state.jobs);
    if (job) jobs.set(id, job);
    else jobs.delete(id);
    this.change({ jobs });
  }

  #adopt(fields: Partial<StravaState>): void {
    if (fields.account !== undefined && fields.account?.athlete !== this.state.account?.athlete) this.link++;
    this.state = { ...this.state, ...fields };
    this.onChange.emit(this.state);
  }
}
