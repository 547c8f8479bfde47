import { chmodSync, closeSync, mkdirSync, openSync, statSync } from "node:fs";
import { dirname } from "node:path";
import Libsql from "libsql";
import { bindable, type Bound } from "./bind";
import { migrate, versionOf } from "./migrate";
import { migrations as allMigrations } from "./migrations";
import { runTransaction } from "./transaction";

export interface Database {
  /**
   * Prepare once, when the program starts, and use often. Values take the places of the question marks, in their order.
   */
  prepare<Row>(sql: string): Statement<Row>;
  /**
   * Everything that `work` writes is kept, or nothing when it throws. It can't wait for anything, and not hold another
   * transaction.
   */
  transaction<T>(work: () => T extends PromiseLike<unknown> ? never : T): T;
  /**
   * Empties the log beside the file, in which deleted data still stands. While another process is reading, only a later
   * call can do so.
   */
  emptyLog(): void;
  close(): void;
}

/** Bytes come back as an `ArrayBuffer`. */
export interface Statement<Row> {
  get(...values: Bound[]): Row | undefined;
  all(...values: Bound[]): Row[];
  run(...values: Bound[]): { changes: number; lastInsertRowid: number | bigint };
}

const patienceMs = 5000;
/** How long a start waits for the database. Nobody is served yet, so this holds up no rider. */
const startPatienceMs = 120_000;

/** Opens the database in this file, or makes it, and brings its tables up to date. */
export function openDatabase(file: string, migrations = allMigrations): Database {
  makePrivate(file);
  const driver = whenFree(() => openDriver(file, migrations));
  return {
    prepare: (sql) => prepare(driver, sql),
    transaction: (work) => runTransaction(driver, work),
    emptyLog() {
      // Doesn't wait for a lock: otherwise, somebody who copies the database would hold up all riders.
      driver.exec("PRAGMA busy_timeout = 0");
      try {
        driver.exec("PRAGMA wal_checkpoint(TRUNCATE)");
      } finally {
        driver.exec(`PRAGMA busy_timeout = ${patienceMs}`);
      }
    },
    close: () => {
      driver.close();
    },
  };
}

/**
 * Opens the file and updates its tables. After a fault, such as a lock, the connection is closed, or its unfinished
 * statement would block whatever follows.
 */
function openDriver(file: string, migrations: readonly string[]): Libsql.Database {
  // Names the system's usual file layer. Without that, the driver reads through one for encryption, which takes failed
  // reads for good ones: whatever the memory held before would count as the file's content, and be written into it.
  const layer = process.platform === "win32" ? "win32" : "unix";
  const driver = new Libsql(`file:${file.replace(/[%?#]/g, encodeURIComponent)}?vfs=${layer}`, { timeout: patienceMs });
  try {
    const version = versionOf(driver);
    if (version > migrations.length) {
      throw new Error(
        `${file} comes from a newer Tarnwell (version ${version}, this one knows ${migrations.length}). It was left as it is.`,
      );
    }
    // Foreign keys are off until the end, so that a migration can replace a table that others point to. What is deleted
    // is overwritten, also by migrations: otherwise it could be read in the file until something else takes its place.
    driver.exec("PRAGMA journal_mode = WAL; PRAGMA secure_delete = ON; PRAGMA foreign_keys = OFF");
    migrate(driver, migrations);
    driver.exec("PRAGMA foreign_keys = ON");
    return driver;
  } catch (error) {
    driver.close();
    throw error;
  }
}

/**
 * Repeats a start's own work until the database is free. Another start may be making the same tables, on a disk that
 * needs a minute for them. The driver gives up earlier, and in some steps at once.
 */
export function whenFree<T>(work: () => T): T {
  const clock = new Int32Array(new SharedArrayBuffer(4));
  const endsAt = performance.now() + startPatienceMs;
  for (let isTold = false; ; isTold = true) {
    try {
      return work();
    } catch (error) {
      const { code } = error as { code?: unknown };
      if (!String(code).startsWith("SQLITE_BUSY") || performance.now() > endsAt) throw error;
      if (!isTold) console.log("Waiting for another program that uses the database ...");
      Atomics.wait(clock, 0, 0, 100);
    }
  }
}

/**
 * Makes the database readable only for the user who runs the service. A folder that was there before may hold other
 * things, and keeps its rights.
 */
function makePrivate(file: string): void {
  mkdirSync(dirname(file), { recursive: true, mode: 0o700 });
  // SQLite gives the files that it puts beside this one the same rights.
  closeSync(openSync(file, "a", 0o600));
  // Windows knows neither such rights nor a user's number.
  const user = process.getuid?.();
  if (user === undefined) return;
  const isOwn = (path: string) => statSync(path, { throwIfNoEntry: false })?.uid === user;
  for (const path of [file, `${file}-wal`, `${file}-shm`].filter(isOwn)) chmodSync(path, 0o600);
}

function prepare<Row>(driver: Libsql.Database, sql: string): Statement<Row> {
  const statement = driver.prepare(sql);
  const bound = (values: Bound[]) => {
    // The driver itself would go on answering after it was closed.
    if (!driver.open) throw new Error("The database is closed.");
    return bindable(values);
  };
  return {
    // After a call that failed, the driver's own `get` would return that call's row to the next one.
    get: (...values) => statement.all(bound(values))[0] as Row | undefined,
    all: (...values) => statement.all(bound(values)) as Row[],
    run: (...values) => statement.run(bound(values)),
  };
}
