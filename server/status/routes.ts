import { version } from "../../package.json";
import type { Space } from "../../src/account/client/adminStats";
import { unavailable, type Route } from "../http/route";
import type { Database } from "../storage/database";

/** Least free space on the disk, in bytes. With less, accounts and rides can soon no longer be stored. */
const leastFree = 100 * 1024 * 1024;

export function statusRoutes(database: Database, diskSpace: () => Promise<Space | null>): readonly Route[] {
  // Unlike a plain "SELECT 1", this has to look into the file.
  const tables = database.prepare("SELECT count(*) FROM sqlite_schema");
  return [
    {
      method: "GET",
      path: "/api/status",
      async handle() {
        try {
          tables.get();
        } catch {
          return unavailable;
        }
        const disk = await diskSpace();
        if (disk && disk.free < leastFree) return unavailable;
        return { status: 200, body: { ok: true, name: "Tarnwell", version } };
      },
    },
  ];
}
