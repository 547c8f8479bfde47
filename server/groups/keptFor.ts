import type { Database } from "../storage/database";

const hourMs = 3_600_000;
export const dayMs = 24 * hourMs;

/** How long the service remembers what riders do together. The program and the privacy page promise the same. */
export const keptForMs = {
  /** Planned rides, from their start on. */
  rides: 30 * dayMs,
  /** From a rider's last call on. */
  members: 180 * dayMs,
  /** From the start on, and then until the last rider has left the room. */
  finishes: 4 * hourMs,
  registrations: 4 * hourMs,
} as const;

/** Returns a function that deletes what has been kept long enough. */
export function openClearing(database: Database, isRidden: (room: string) => boolean) {
  const rides = database.prepare("DELETE FROM groupRides WHERE start <= ?");
  const members = database.prepare("DELETE FROM groupMembers WHERE usedAt <= ?");
  const registrations = database.prepare("DELETE FROM eventRegistrations WHERE start <= ?");
  const finishedRooms = database.prepare<{ room: string }>("SELECT DISTINCT room FROM groupFinishes WHERE start <= ?");
  const finishes = database.prepare("DELETE FROM groupFinishes WHERE room = ?");
  return (nowMs: number): void => {
    rides.run(nowMs - keptForMs.rides);
    members.run(nowMs - keptForMs.members);
    registrations.run(nowMs - keptForMs.registrations);
    for (const { room } of finishedRooms.all(nowMs - keptForMs.finishes)) if (!isRidden(room)) finishes.run(room);
  };
}
