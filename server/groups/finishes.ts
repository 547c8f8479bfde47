import type { GroupResultRow } from "../../src/core/groupResults";
import type { Database } from "../storage/database";

/** Keeps who has arrived in each room, also when all have left or the service restarts. */
export interface FinishStore {
  read(room: string): Promise<Map<string, GroupResultRow>>;
  /** `token` is the hash of a text that a rider's program sends with every attempt, so that a finish counts once. */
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
