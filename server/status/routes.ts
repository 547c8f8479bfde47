import { version } from "../../package.json";
import { unavailable, type Route } from "../http/route";
import type { Database } from "../storage/database";

export function statusRoutes(database: Database): readonly Route[] {
  // Unlike a plain "SELECT 1", this has to look into the file.
  const tables = database.prepare("SELECT count(*) FROM sqlite_schema");
  return [{
    method: "GET",
    path: "/api/status",
    async handle() {
      try {
        tables.get();
      } catch {
        return unavailable;
      }
      return { status: 200, body: { ok: true, name: "Tarnwell", version } };
    },
  }];
}
