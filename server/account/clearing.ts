import type { Database } from "../storage/database";
import { sessionMs } from "./sessions";

/** Returns a function that deletes expired sessions and mail links. */
export function openAccountClearing(database: Database) {
  const sessions = database.prepare("DELETE FROM sessions WHERE usedAt < ?");
  const mailLinks = database.prepare("DELETE FROM mailLinks WHERE endsAt <= ?");
  return (nowMs: number): void => {
    sessions.run(nowMs - sessionMs);
    mailLinks.run(nowMs);
  };
}
