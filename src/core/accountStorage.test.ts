import { expect, it } from "vitest";
import { FakeStorage } from "../../tests/tools/fakeStorage";
import { AccountStorage, preAccountKeys } from "./accountStorage";
import { TextStore } from "./storage";

const open = (storage: Storage) => new AccountStorage(new TextStore(() => storage));
const oldTexts = Object.fromEntries(preAccountKeys.map((key) => [key, `old ${key}`]));

it("hands the data from before accounts to the first account, once", () => {
  const storage = new FakeStorage({ ...oldTexts, "konto:anna:tarnwell.progress": "newer", other: "stays" });
  const first = open(storage);
  expect(first.adopt("anna")).toEqual({ changed: false, migrated: true });
  expect(preAccountKeys.filter((key) => storage.texts.has(key))).toEqual([]);
  expect(storage.texts.get(first.scopedKey("quenmark.settings.v1"))).toBe("old quenmark.settings.v1");
  expect(storage.texts.get(first.scopedKey("tarnwell.progress"))).toBe("newer");
  expect(storage.texts.get("other")).toBe("stays");
  expect([first.dbName(), first.adopt("anna")]).toEqual(["quenmark", { changed: false, migrated: false }]);

  const later = open(storage);
  expect(later.adopt("ben")).toEqual({ changed: true, migrated: false });
  expect([later.scopedKey("tarnwell.progress"), later.dbName()]).toEqual([
    "konto:ben:tarnwell.progress",
    "quenmark.ben",
  ]);
  expect(storage.texts.has("konto:ben:tarnwell.progress")).toBe(false);
  expect(open(storage).currentId()).toBe("ben");
});

it("loses nothing when the storage is too full for the move, and tries again", () => {
  const storage = new FakeStorage(oldTexts);
  const before = new Map(storage.texts);
  const size = Object.values(oldTexts).join("").length;
  for (const room of [size, size + 30, 2 * size - 1, 2 * size + 3]) {
    storage.room = room;
    const accounts = open(storage);
    expect(accounts.adopt("anna")).toEqual({ changed: false, migrated: false });
    expect(storage.texts).toEqual(before);
    expect([accounts.scopedKey("tarnwell.progress"), accounts.dbName()]).toEqual(["tarnwell.progress", "quenmark"]);
  }
  storage.room = Infinity;
  expect(open(storage).adopt("anna").migrated).toBe(true);
});

it("wipes one account and leaves the others alone", () => {
  const storage = new FakeStorage({
    "konto:anna:a": "1",
    "konto:anna2:a": "1",
    "konto:ben:a": "1",
    free: "1",
    "tarnwell.konto.altbestand.v1": "anna",
  });
  const accounts = open(storage);
  accounts.adopt("anna");
  accounts.wipe("anna");
  expect([...storage.texts.keys()]).toEqual(["konto:anna2:a", "konto:ben:a", "free", "tarnwell.konto.altbestand.v1"]);
  expect(accounts.currentId()).toBeNull();
  expect(accounts.adopt("ben")).toEqual({ changed: false, migrated: false });
});

it.each(["a:b", "x".repeat(65), "", "ä"])("takes the malformed id %j for no account", (id) => {
  const accounts = open(new FakeStorage({ "tarnwell.konto.raum.v1": id }));
  expect(accounts.scopedKey("tarnwell.progress")).toBe("tarnwell.progress");
});
