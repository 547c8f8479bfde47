import { mkdtempSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { onTestFinished } from "vitest";
import { openDatabase, type Database } from "../../server/storage/database";
import { removeDatabase } from "./removeDatabase";

/** A database with all tables and no rows, for as long as the test runs. */
export function emptyDatabase(): Database {
  const folder = mkdtempSync(join(tmpdir(), "tarnwell-"));
  const database = openDatabase(join(folder, "test.db"));
  onTestFinished(() => {
    database.close();
    removeDatabase(folder);
  });
  return database;
}
