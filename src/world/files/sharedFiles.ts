/**
 * Files that many ask for. Each is loaded once; one that failed stays missing, and isn't tried again while it is known.
 */
export class SharedFiles<T> {
  readonly #loads = new Map<string, Promise<T | undefined>>();
  readonly #load: (name: string) => Promise<T | undefined>;
  readonly #free: (file: T) => void;

  constructor(load: (name: string) => Promise<T | undefined>, free: (file: T) => void = () => {}) {
    this.#load = load;
    this.#free = free;
  }

  get(name: string): Promise<T | undefined> {
    const known = this.#loads.get(name);
    if (known) return known;
    const load = this.#load(name).catch(() => undefined);
    this.#loads.set(name, load);
    return load;
  }

  keepOnly(names: ReadonlySet<string>): void {
    for (const [name, load] of this.#loads) {
      if (names.has(name)) continue;
      this.#loads.delete(name);
      void load.then((file) => {
        if (file) this.#free(file);
      });
    }
  }
}
