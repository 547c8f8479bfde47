import { closeSync, existsSync, openSync, readdirSync, statSync } from "node:fs";
import { chmod, mkdtemp, readdir, readFile, stat } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import Libsql from "libsql";
import { afterEach, beforeEach, expect, it, onTestFinished } from "vitest";
import { removeDatabase } from "../../tests/tools/removeDatabase";
import { openDatabase, type Database } from "./database";
import { migrations } from "./migrations";
import { hashText } from "./tokens";

let folder: string;
const opened: Database[] = [];

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), "tarnwell-"));
});
afterEach(() => {
  opened.splice(0).forEach((database) => database.close());
  removeDatabase(folder);
});

function open(migrations: string[]): Database {
  const database = openDatabase(join(folder, "new", "rides.db"), migrations);
  opened.push(database);
  return database;
}

const riders = "CREATE TABLE riders (id INTEGER PRIMARY KEY, name TEXT UNIQUE, weight REAL, photo BLOB)";
const bikes =
  "CREATE TABLE bikes (rider INTEGER NOT NULL REFERENCES riders ON DELETE CASCADE); INSERT INTO bikes SELECT id FROM riders";

it("gives back what was kept, also after a new start", () => {
  open([riders]).prepare("INSERT INTO riders VALUES (?, ?, ?, ?)").run(7, "Jörg", 71.5, Uint8Array.of(0, 255));
  opened.pop()?.close();
  const one = open([riders]).prepare("SELECT * FROM riders WHERE id = ?");
  expect(one.get(7n)).toEqual({ id: 7, name: "Jörg", weight: 71.5, photo: Uint8Array.of(0, 255).buffer });
  expect(one.get(8)).toBeUndefined();
  expect(one.all(7)).toHaveLength(1);
});

it("keeps a whole number whole, also as text", () => {
  expect(open([]).prepare("SELECT ? || '' AS text").get(42)).toEqual({ text: "42" });
});

it.each([
  { value: true },
  { value: {} },
  { value: [1] },
  { value: new Date(0) },
  { value: undefined },
  { value: NaN },
  { value: "cut\0off" },
])("throws instead of binding $value", ({ value }) => {
  const echo = open([]).prepare("SELECT ? AS value");
  expect(() => echo.get(value as string)).toThrow(TypeError);
});

it("answers nobody with the row of a call that failed before", () => {
  const database = open([riders]);
  database.prepare("INSERT INTO riders (id, name) VALUES (?, 'Ada'), (1, 'Ben')").run(-(2n ** 63n));
  const read = database.prepare("SELECT name, abs(id) AS id FROM riders WHERE name = ?");
  expect(() => read.get("Ada")).toThrow(/overflow/);
  expect(read.get("Ben")).toEqual({ name: "Ben", id: 1 });
});

it.runIf(existsSync("/proc/self/fd"))("says so when the disk can't be read, and reads right when it can again", () => {
  const database = open([riders]);
  const [photo, other] = [1, 2].map((byte) => new Uint8Array(3_000_000).fill(byte));
  // More than the database keeps in memory, so that it has to read the file.
  database.prepare("INSERT INTO riders (name, photo) VALUES ('Ada', ?), ('Ben', ?)").run(photo, other);
  database.emptyLog();
  const compare = database.prepare("SELECT photo = ? AS isRight FROM riders WHERE name = 'Ada'");
  const file = join(folder, "new", "rides.db");
  const isFile = (fd: string) => statSync(`/proc/self/fd/${fd}`, { throwIfNoEntry: false })?.ino === statSync(file).ino;
  const fd = Number(readdirSync("/proc/self/fd").find(isFile));
  closeSync(fd);
  expect(() => compare.get(photo)).toThrow("I/O");
  while (openSync(file, "r+") !== fd);
  expect(compare.get(photo)).toEqual({ isRight: 1 });
});

it("waits while another start is making the database", () => {
  const file = join(folder, "rides.db");
  const other = new Libsql(file);
  other.exec("BEGIN EXCLUSIVE");
  const { wait } = Atomics;
  onTestFinished(() => {
    Atomics.wait = wait;
    other.close();
  });
  Atomics.wait = () => {
    other.exec("COMMIT");
    return "timed-out";
  };
  const database = openDatabase(file, [riders]);
  opened.push(database);
  expect(database.prepare("SELECT * FROM riders").all()).toEqual([]);
});

it("keeps all of a transaction or nothing", () => {
  const database = open([riders]);
  const add = database.prepare("INSERT INTO riders (name) VALUES (?)");
  const names = database.prepare<{ name: string }>("SELECT name FROM riders");
  expect(database.transaction(() => add.run("Ada").changes)).toBe(1);
  expect(() =>
    database.transaction(() => {
      add.run("Ben");
      add.run("Ada");
    }),
  ).toThrow(/UNIQUE/);
  expect(names.all()).toEqual([{ name: "Ada" }]);
});

it("brings an older database up to date once, and then minds its foreign keys", () => {
  open([riders]).prepare("INSERT INTO riders (name) VALUES ('Ada')").run();
  for (const _ of ["first start", "second start"]) {
    opened.pop()?.close();
    expect(open([riders, bikes]).prepare("SELECT count(*) AS bikes FROM bikes").get()).toEqual({ bikes: 1 });
  }
  expect(() => opened[0].prepare("INSERT INTO bikes VALUES (99)").run()).toThrow(/FOREIGN KEY/);
});

it("takes back a migration that fails, and can try again", () => {
  expect(() => open([riders, `${bikes}; INSERT INTO nothing VALUES (1)`])).toThrow(/nothing/);
  expect(open([riders, bikes]).prepare("SELECT * FROM bikes").all()).toEqual([]);
});

it.runIf(process.getuid)("lets no other user of the machine read it, also one that an older program made", async () => {
  const rights = async (path: string) => ((await stat(path)).mode & 0o777).toString(8);
  const data = join(folder, "new");
  const files = async () => Promise.all((await readdir(data)).map((name) => rights(join(data, name))));
  open([riders]);
  expect([await rights(data), ...(await files())]).toEqual(["700", "600", "600", "600"]);
  opened.pop()?.close();
  await chmod(join(data, "rides.db"), 0o644);
  open([riders]).prepare("INSERT INTO riders (name) VALUES ('Ada')").run();
  expect(await files()).toEqual(["600", "600", "600"]);
});

it("leaves migrations as they were released", () => {
  expect(
    migrations.map((sql) => hashText(sql).slice(0, 8)),
    "Databases have run these, and won't again: a change goes into a new migration at the end, and its hash to the end here",
  ).toEqual(["i4MOGqF-", "VgyycYRs"]);
});

it("opens on Windows, where files have no owner", () => {
  const { getuid } = process;
  onTestFinished(() => {
    process.getuid = getuid;
  });
  process.getuid = undefined;
  expect(open([riders]).prepare("SELECT * FROM riders").all()).toEqual([]);
});

it("refuses a database of a newer program and leaves it as it is", () => {
  open([riders, bikes]).prepare("INSERT INTO riders (name) VALUES ('Ada')").run();
  opened.pop()?.close();
  expect(() => open([riders])).toThrow(/newer Tarnwell/);
  expect(open([riders, bikes]).prepare("SELECT name FROM riders").all()).toEqual([{ name: "Ada" }]);
});

it("leaves nothing deleted in its files, and waits for nobody who is reading them", async () => {
  open([riders]).prepare("INSERT INTO riders (name) VALUES ('Ada of Tarnwell')").run();
  const renewed = "ALTER TABLE riders RENAME TO old; CREATE TABLE riders AS SELECT * FROM old; DROP TABLE old";
  const [database, other] = [open([riders, renewed]), open([riders, renewed])];
  const readable = async () => {
    const names = await readdir(join(folder, "new"));
    return (await Promise.all(names.map((name) => readFile(join(folder, "new", name))))).some((file) =>
      file.includes("Ada of Tarnwell"),
    );
  };
  database.prepare("DELETE FROM riders").run();
  const beganAt = performance.now();
  other.transaction(() => database.emptyLog());
  expect([performance.now() - beganAt < 4500, await readable()]).toEqual([true, true]);
  database.emptyLog();
  expect(await readable()).toBe(false);
});
