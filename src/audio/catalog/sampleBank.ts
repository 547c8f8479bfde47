import { programUrl } from "../../core/platform";
import { soundEntry } from "./soundCatalog";

const retriesAfterMs = 30_000;

/** Where recordings come from. Tests and tools have their own. */
export type FetchSound = (file: string) => Promise<ArrayBuffer>;

async function fetchSound(file: string): Promise<ArrayBuffer> {
  const reply = await fetch(new URL(programUrl(`assets/audio/${file}`), document.baseURI));
  if (!reply.ok) throw new Error(`HTTP ${reply.status}`);
  return reply.arrayBuffer();
}

/**
 * Decoded recordings for one audio context. `get` returns null for one that isn't there yet, and loads it for the next
 * time.
 */
export class SampleBank {
  readonly #bufs = new Map<string, AudioBuffer>();
  readonly #pending = new Map<string, Promise<AudioBuffer | null>>();
  /** When each recording last failed to load. */
  readonly #bad = new Map<string, number>();

  constructor(
    readonly ctx: BaseAudioContext,
    private readonly fetchFile: FetchSound = fetchSound,
  ) {}

  get(id: string): AudioBuffer | null {
    const buffer = this.#bufs.get(id);
    if (buffer) return buffer;
    void this.load(id);
    return null;
  }

  has(id: string): boolean {
    return this.#bufs.has(id);
  }

  /** Never rejects: null means that there is none for now. */
  load(id: string): Promise<AudioBuffer | null> {
    const ready = this.#bufs.get(id);
    if (ready) return Promise.resolve(ready);
    const entry = soundEntry(id);
    if (!entry || Date.now() - (this.#bad.get(id) ?? -Infinity) < retriesAfterMs) return Promise.resolve(null);
    let loading = this.#pending.get(id);
    if (!loading) this.#pending.set(id, (loading = this.#fetch(id, entry.file)));
    return loading;
  }

  async preload(ids: readonly string[]): Promise<void> {
    await Promise.all(ids.map((id) => this.load(id)));
  }

  /** Older browsers answer by calling back, the others with a promise. */
  decode(bytes: ArrayBuffer): Promise<AudioBuffer> {
    return new Promise((done, fail) => {
      this.ctx.decodeAudioData(bytes, done, fail)?.then(done, fail);
    });
  }

  async #fetch(id: string, file: string): Promise<AudioBuffer | null> {
    try {
      const buffer = await this.decode(await this.fetchFile(file));
      this.#bufs.set(id, buffer);
      return buffer;
    } catch (error) {
      if (!this.#bad.has(id)) console.warn(`Klang: ${file} nicht geladen`, error);
      this.#bad.set(id, Date.now());
      return null;
    } finally {
      this.#pending.delete(id);
    }
  }
}
