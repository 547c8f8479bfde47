import { parseEventId } from "../../src/online/groups/protocol/events";
import { ridePhase } from "../../src/online/groups/protocol/rides";
import { Limit, networkOf } from "../http/limit";
import type { Database } from "../storage/database";
import { hashText } from "../storage/tokens";
import type { Lobby } from "./live/liveRides";

/**
 * Registrations from one network within 15 minutes: enough for a home with many riders who change their minds now and
 * then.
 */
const mostRegistrations = 300;

export interface LobbyOptions {
  database: Database;
  now: () => number;
  steadyNow: () => number;
}

export function openLobby({ database, now, steadyNow }: LobbyOptions): Lobby {
  const add = database.prepare(
    "INSERT INTO eventRegistrations (event, token, start) VALUES (?, ?, ?) ON CONFLICT DO NOTHING",
  );
  const remove = database.prepare("DELETE FROM eventRegistrations WHERE event = ? AND token = ?");
  const count = database.prepare<{ count: number }>("SELECT count(*) AS count FROM eventRegistrations WHERE event = ?");
  const limit = new Limit(mostRegistrations, steadyNow);
  return {
    register(id, token, isOn, address) {
      const event = parseEventId(id);
      if (!event || ridePhase(event.startAt, now()) === "over" || !limit.take(networkOf(address))) return;
      if (isOn) add.run(id, hashText(token), event.startAt);
      else remove.run(id, hashText(token));
    },
    registered: (event) => count.get(event)?.count ?? 0,
  };
}
