import { rmSync } from "node:fs";

/**
 * Removes the folder of a closed database. Windows can't remove open files, so there the folder stays behind among the
 * temporary ones: the driver only closes its file once all statements were garbage-collected.
 */
export function removeDatabase(folder: string): void {
  try {
    rmSync(folder, { recursive: true });
  } catch (error) {
    if (process.platform !== "win32") throw error;
  }
}
