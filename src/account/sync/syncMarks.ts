import { scopedKey } from "../../core/accountStorage";
import { parseJson } from "../../core/json";
import type { TextStore } from "../../core/storage";
import { isPlainObject, membersOf } from "../client/values";

/** The server's document with which the local one was last reconciled. */
export interface SyncMark {
  /** Revision of the server's document, 0 before anything was stored. */
  rev: number;
  /** Hash of the server's value, empty when unknown. */
  hash: string;
  /** The server's value itself, for documents that are merged field by field. */
  base?: Fields;
  /** Values sent since then without a clear answer: the service may hold one of them. */
  sent?: Fields[];
}

export type Fields = Record<string, unknown>;

/**
 * Marks of all documents. They are read once and then held in memory: two tabs have settings of their own, and so each
 * needs marks of its own. A blocked storage costs no more than another reconciliation after the next start.
 */
export class SyncMarks {
  readonly #store: Pick<TextStore, "get" | "set">;
  readonly #key = scopedKey("tarnwell.konto.abgleich.v1");
  readonly #marks: Map<string, SyncMark>;

  constructor(store: Pick<TextStore, "get" | "set">) {
    this.#store = store;
    this.#marks = new Map(
      Object.entries(membersOf(parseJson(store.get(this.#key)))).flatMap(([key, value]) => {
        const mark = parseMark(value);
        return mark ? [[key, mark]] : [];
      }),
    );
  }

  get(documentKey: string): SyncMark | undefined {
    return this.#marks.get(documentKey);
  }

  set(documentKey: string, mark: SyncMark): void {
    this.#marks.set(documentKey, mark);
    this.save();
  }

  /** Stores the marks. Also due when this tab has stored documents, so that both come from the same tab. */
  save(): void {
    this.#store.set(this.#key, JSON.stringify(Object.fromEntries(this.#marks)));
  }
}

function parseMark(value: unknown): SyncMark | null {
  const { rev, hash, base, sent } = membersOf(value);
  if (typeof rev !== "number" || !Number.isFinite(rev) || rev < 0 || typeof hash !== "string" || hash.length > 40)
    return null;
  return {
    rev,
    hash,
    ...(isPlainObject(base) && { base }),
    ...(Array.isArray(sent) && { sent: sent.filter(isPlainObject) }),
  };
}
