/** A browser storage in memory, with space for `room` characters of text. */
export class FakeStorage implements Storage {
  [name: string]: unknown;
  readonly texts = new Map<string, string>();
  room: number;

  constructor(texts: Record<string, string> = {}, room = Infinity) {
    for (const [key, text] of Object.entries(texts)) this.texts.set(key, text);
    this.room = room;
  }

  get length(): number {
    return this.texts.size;
  }
  key(i: number): string | null {
    return [...this.texts.keys()][i] ?? null;
  }
  getItem(key: string): string | null {
    return this.texts.get(key) ?? null;
  }
  removeItem(key: string): void {
    this.texts.delete(key);
  }
  clear(): void {
    this.texts.clear();
  }

  setItem(key: string, text: string): void {
    const others = [...this.texts].reduce((sum, [other, { length }]) => (other === key ? sum : sum + length), 0);
    if (others + text.length > this.room) throw new DOMException("full", "QuotaExceededError");
    this.texts.set(key, text);
  }
}
