import { statfs } from "node:fs/promises";
import type { Space } from "../../src/account/client/adminStats";

/** Bytes of the disk that a folder is on. Null where the system doesn't tell. */
export async function diskSpace(folder: string): Promise<Space | null> {
  const disk = await statfs(folder).catch(() => undefined);
  // Some kinds of disk answer with zeros.
  return disk && disk.blocks > 0 ? { total: disk.blocks * disk.bsize, free: disk.bavail * disk.bsize } : null;
}
