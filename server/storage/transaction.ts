import type Libsql from "libsql";

/** Keeps all that `work` writes, or nothing of it when it throws. */
export function runTransaction<T>(driver: Libsql.Database, work: () => T): T {
  driver.exec("BEGIN IMMEDIATE");
  try {
    const result = work();
    driver.exec("COMMIT");
    return result;
  } catch (error) {
    // After some faults, such as a full disk, the database has already rolled back.
    if (driver.inTransaction) driver.exec("ROLLBACK");
    throw error;
  }
}
