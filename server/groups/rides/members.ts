import { codeLetters } from "../../../src/online/groups/protocol/rides";
import type { Database } from "../../storage/database";
import { hashText, randomLetters } from "../../storage/tokens";
import { dayMs } from "../keptFor";

export interface Member {
  key: string;
  code: string;
  name: string;
}

export const newCode = (): string => randomLetters(codeLetters, 6);

export type Members = ReturnType<typeof openMembers>;

/** Riders as their friends know them. Only the hash of the key that stands for them is kept. */
export function openMembers(database: Database) {
  const byKey = database.prepare<{ code: string; name: string; usedAt: number }>(
    "SELECT code, name, usedAt FROM groupMembers WHERE key = ?",
  );
  const byCode = database.prepare<{ code: string; name: string }>("SELECT code, name FROM groupMembers WHERE code = ?");
  const add = database.prepare(
    "INSERT INTO groupMembers (key, code, name, usedAt) VALUES (?, ?, ?, ?) ON CONFLICT (code) DO NOTHING",
  );
  const use = database.prepare("UPDATE groupMembers SET name = ?, usedAt = max(usedAt, ?) WHERE key = ?");
  return {
    /** Finds a rider by their device's key, and notes that they are still active. */
    find(deviceKey: string, nowMs: number): Member | undefined {
      const key = hashText(deviceKey);
      const known = byKey.get(key);
      if (!known) return undefined;
      const { code, name, usedAt } = known;
      // Noted once a day at most, since programs ask for their lists again and again.
      if (nowMs - usedAt >= dayMs) use.run(name, nowMs, key);
      return { key, code, name };
    },

    /** Returns the rider, renamed if their name has changed. New riders get a code of their own. */
    greet(deviceKey: string, name: string, nowMs: number): Member {
      const key = hashText(deviceKey);
      const known = byKey.get(key);
      if (known) {
        use.run(name, nowMs, key);
        return { key, code: known.code, name };
      }
      let code = newCode();
      while (add.run(key, code, name, nowMs).changes === 0) code = newCode();
      return { key, code, name };
    },

    byCode: (code: string) => byCode.get(code),
  };
}
