/** Things that several figures use at the same time: made for the first, freed with the last. */
export class SharedParts<T extends { dispose(): void }> {
  readonly #parts = new Map<string, { part: T; users: number }>();

  use(key: string, make: () => T): { part: T; dispose: () => void } {
    const shared = this.#parts.get(key) ?? { part: make(), users: 0 };
    this.#parts.set(key, shared);
    shared.users++;
    return {
      part: shared.part,
      dispose: () => {
        if (--shared.users > 0) return;
        this.#parts.delete(key);
        shared.part.dispose();
      },
    };
  }
}
