import type Libsql from "libsql";
import { runTransaction } from "./transaction";

export function versionOf(driver: Libsql.Database): number {
  return (driver.prepare("PRAGMA user_version").get() as { user_version: number }).user_version;
}

/** Runs what the database hasn't seen yet. A fault leaves it at the last version that worked. */
export function migrate(driver: Libsql.Database, migrations: readonly string[]): void {
  // The version is read inside of the transaction, because another process may be doing the same.
  const step = () => {
    const version = versionOf(driver);
    if (version >= migrations.length) return false;
    driver.exec(migrations[version]);
    driver.exec(`PRAGMA user_version = ${version + 1}`);
    return true;
  };
  while (runTransaction(driver, step));
}
