import { rmSync } from "node:fs";

/** Removes the folder of a closed database. On Windows, which removes no open file, it stays among the temporary ones: the driver only lets go of the database once its statements were collected. */
export function removeDatabase(folder: string): void {
  try {
    rmSync(folder, { recursive: true });
  } catch (error) {
    if (process.platform !== "win32") throw error;
  }
}
