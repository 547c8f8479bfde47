import type { GroupResultRow } from "../../src/core/groupResults";
import type { Database } from "../storage/database";

/** What rooms remember of those who have arrived, also when all have left or the service starts anew. */
export interface FinishStore {
  read(room: string): Promise<Map<string, GroupResultRow>>;
  /** `token` is the hash of what the same rider gives each time, however often the finish is sent. */
  add(room: string, token: string, row: GroupResultRow, startMs: number): Promise<void>;
}

export function openFinishes(database: Database): FinishStore {
  const read = database.prepare<{ token: string; peer: string; name: string; timeS: number; late: 0 | 1 }>(
    "SELECT token, peer, name, timeS, late FROM groupFinishes WHERE room = ?",
  );
  const add =
    database.prepare(`INSERT INTO groupFinishes (room, token, peer, name, timeS, late, start) VALUES (?, ?, ?, ?, ?, ?, ?)
    ON CONFLICT DO NOTHING`);
  return {
    read: (room) =>
      Promise.resolve(
        new Map(read.all(room).map(({ token, peer, name, timeS, late }) => [token, [peer, name, timeS, late]])),
      ),
    add(room, token, [peer, rider, timeS, late], startMs) {
      add.run(room, token, peer, rider, timeS, late, startMs);
      return Promise.resolve();
    },
  };
}
