import { expect, it } from "vitest";
import { TextStore } from "./storage";

class FakeStorage implements Storage {
  [name: string]: unknown;
  readonly texts = new Map<string, string>();
  constructor(readonly room = Infinity) {}
  get length() { return this.texts.size; }
  key(i: number) { return [...this.texts.keys()][i] ?? null; }
  getItem(key: string) { return this.texts.get(key) ?? null; }
  setItem(key: string, text: string) { if (text.length > this.room) throw new Error("full"); this.texts.set(key, text); }
  removeItem(key: string) { this.texts.delete(key); }
  clear() { this.texts.clear(); }
}

it("keeps, lists and removes texts", () => {
  const store = new TextStore(() => new FakeStorage());
  store.set("gear", "12");
  store.set("lang", "de");
  store.set("lang", null);
  expect([store.get("gear"), store.get("lang"), store.keys()]).toEqual(["12", null, ["gear"]]);
});

it("keeps the old text when the storage is full", () => {
  const store = new TextStore(() => new FakeStorage(3));
  store.set("gear", "12");
  store.set("gear", "far too long");
  expect(store.get("gear")).toBe("12");
});

it.each([
  { storage: "missing", find: () => undefined },
  { storage: "blocked", find: () => { throw new Error("SecurityError"); } },
])("reads as empty when the storage is $storage", ({ find }) => {
  const store = new TextStore(find);
  store.set("gear", "12");
  expect([store.get("gear"), store.keys()]).toEqual([null, []]);
});
