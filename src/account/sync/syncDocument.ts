import type { Unsubscribe } from "../../core/emitter";
import type { AccountClient } from "../client/accountClient";
import type { DocumentKey, StoredDocument } from "../client/protocol";
import type { ApiFailure } from "../client/results";
import { isPlainObject, membersOf } from "../client/values";
import { canonicalHash, canonicalJson } from "./canonicalJson";
import type { Fields, SyncMark, SyncMarks } from "./syncMarks";

/** Connects one document with what holds it on this device. */
export interface SyncSource<T> {
  key: DocumentKey;
  read: () => T;
  write: (value: T) => void;
  /** A received value in local form, null when it is unusable. */
  parse: (value: unknown) => T | null;
  /** `base` is the last value that device and service had in common, null when unknown. */
  merge: (local: T, remote: T, localChanged: boolean, base: T | null) => T;
  /** Leaves out what doesn't count as a change. */
  norm?: (value: T) => unknown;
  canPush?: () => boolean;
  /** Calls `listener` when the local value may have changed. */
  onChange: (listener: () => void) => Unsubscribe;
  /** Whether to remember the server's value, for merging field by field. */
  keepBase?: boolean;
}

/** `auth`: the session is gone. `offline`: no reply. */
export type SyncOutcome = "ok" | "auth" | "offline" | "error";

/** One document, kept alike here and on the service. */
export class SyncDocument<T = unknown> {
  readonly #source: SyncSource<T>;
  readonly #client: Pick<AccountClient, "getData" | "putData">;
  readonly #marks: SyncMarks;
  /**
   * The last hashed value with its hash: every change of any document asks for it, and hashing years of rides takes a
   * moment.
   */
  #hashed = { value: {}, hash: canonicalHash({}) };
  /** Hash of what the service found too large. */
  #tooLarge = "";
  /** Whether the last attempt to fetch the document has failed. */
  #isMissed = false;

  constructor(source: SyncSource<T>, client: Pick<AccountClient, "getData" | "putData">, marks: SyncMarks) {
    this.#source = source;
    this.#client = client;
    this.#marks = marks;
    // Remembers the value before the first pull, which can then tell what the rider has changed here meanwhile.
    if (source.keepBase && !marks.get(source.key)) this.#mark = { rev: 0, hash: "", ...this.#asBase(source.read()) };
  }

  get #mark(): SyncMark {
    return this.#marks.get(this.#source.key) ?? { rev: 0, hash: "" };
  }
  set #mark(mark: SyncMark) {
    this.#marks.set(this.#source.key, mark);
  }

  /** Whether the service may hold something else than this device, and would take what is here. */
  dirty(): boolean {
    return this.#isDue(this.#hash(this.#source.read()));
  }

  #isDue(local: string): boolean {
    const { hash, sent } = this.#mark;
    return local !== this.#tooLarge && (sent !== undefined || local !== hash);
  }

  /** Forgets that a value was too large, because the service has more room now. */
  forgetRefusal(): void {
    this.#tooLarge = "";
  }

  async pull(): Promise<SyncOutcome> {
    this.#isMissed = true;
    const result = await this.#client.getData(this.#source.key);
    if (result.ok) {
      const stored = parseStored(result.data);
      if (!stored) return "error";
      this.#reconcile(stored);
    } else if (result.status === 404) {
      this.#mark = { ...this.#mark, rev: 0, hash: "" };
    } else {
      return outcomeOf(result);
    }
    this.#isMissed = false;
    return this.push();
  }

  /**
   * Sends nothing when nothing has changed. After a failed fetch it fetches first: a newer program may have stored what
   * this one mustn't replace.
   */
  async push(): Promise<SyncOutcome> {
    if (this.#isMissed) return this.pull();
    const { key, read, canPush = () => true } = this.#source;
    for (let attempt = 0; attempt < 3; attempt++) {
      const local = read();
      const hash = this.#hash(local);
      if (!canPush() || !this.#isDue(hash)) return "ok";
      const { rev } = this.#mark;
      this.#expect(local);
      const result = await this.#client.putData(key, rev, local);
      if (result.ok) {
        // A web filter has answered in the service's place, and nothing is stored.
        if (!isPlainObject(result.data)) return "error";
        const { rev: newRev } = result.data;
        this.#settle(typeof newRev === "number" ? newRev : rev + 1, local, hash);
        return "ok";
      }
      if (result.status === 413) this.#tooLarge = hash;
      if (result.status !== 409) return outcomeOf(result);
      const stored = parseStored(result.data);
      if (!stored) return "error";
      this.#reconcile(stored);
    }
    return "error";
  }

  /** Merges what the service holds into what is here now, which may have changed during the request. */
  #reconcile({ rev, value }: StoredDocument): void {
    const { parse, read, merge, write } = this.#source;
    const mark = this.#mark;
    const remote = parse(value);
    if (remote === null) {
      // Unusable: the local value will replace it.
      this.#mark = { ...mark, rev, hash: "" };
      return;
    }
    const local = read();
    const hash = this.#hash(local);
    const base = this.#base(remote);
    const known = mark.hash || (base === null ? hash : this.#hash(base));
    const merged = merge(local, remote, mark.sent !== undefined || hash !== known, base);
    if (this.#hash(merged) !== hash) write(merged);
    this.#settle(rev, remote, this.#hash(remote));
  }

  /** Remembers the value that device and service have agreed on. */
  #settle(rev: number, value: T, hash: string): void {
    const { rev: oldRev, sent } = this.#mark;
    // What was sent for an older revision can't be stored any more.
    this.#mark = { rev, hash, ...this.#asBase(value), ...(rev === oldRev && sent && { sent }) };
  }

  /** Remembers a value before it is sent: when its answer gets lost, the service may have stored it all the same. */
  #expect(value: T): void {
    const { base } = this.#asBase(value);
    const { sent = [], ...mark } = this.#mark;
    if (!base) return;
    const others = sent.filter((each) => canonicalJson(each) !== canonicalJson(base));
    this.#mark = { ...mark, sent: [...others, base] };
  }

  #base(remote: T): T | null {
    const { base, sent = [] } = this.#mark;
    if (!base) return null;
    // Where the service holds a value that was sent from here, that is the last one in common.
    const fromHere = Object.entries(membersOf(remote)).filter(([name, value]) =>
      sent.some((each) => canonicalJson(each[name]) === canonicalJson(value)),
    );
    return this.#source.parse({ ...base, ...Object.fromEntries(fromHere) });
  }

  #asBase(value: T): Pick<SyncMark, "base"> {
    return this.#source.keepBase && isPlainObject(value) ? { base: value } : {};
  }

  #hash(value: T): string {
    const counted = this.#source.norm ? this.#source.norm(value) : value;
    if (!isPlainObject(counted)) return canonicalHash(counted);
    if (!hasSameMembers(counted, this.#hashed.value))
      this.#hashed = { value: { ...counted }, hash: canonicalHash(counted) };
    return this.#hashed.hash;
  }
}

function hasSameMembers(one: Fields, other: Fields): boolean {
  const names = Object.keys(one);
  return (
    names.length === Object.keys(other).length &&
    names.every((name) => Object.hasOwn(other, name) && one[name] === other[name])
  );
}

function parseStored(data: unknown): StoredDocument | null {
  const { rev, value } = membersOf(data);
  return typeof rev === "number" && Number.isFinite(rev) ? { rev, value } : null;
}

function outcomeOf({ status }: ApiFailure): SyncOutcome {
  return status === 0 ? "offline" : status === 401 ? "auth" : "error";
}
