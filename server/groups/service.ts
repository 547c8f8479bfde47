import { EventEmitter } from "node:events";
import type { IncomingMessage } from "node:http";
import type { RideCounts } from "../../src/account/client/adminStats";
import { parseEventId } from "../../src/online/groups/protocol/events";
import { groupRoomId, mostRiders } from "../../src/online/groups/protocol/rides";
import { shortestTimeS } from "../../src/online/groups/protocol/routeLengths";
import type { SocketRoute } from "../http/acceptSockets";
import { describeFault, type Log } from "../http/log";
import type { Route } from "../http/route";
import type { Database } from "../storage/database";
import { openCodes } from "./codes";
import { openLobby } from "./events";
import { openFinishes } from "./finishes";
import { keptForMs, openClearing } from "./keptFor";
import { LiveRides } from "./live/liveRides";
import type { RoomPlan } from "./live/room";
import { openMembers } from "./rides/members";
import { openPlannedRides } from "./rides/plannedRides";
import { rideRoutes } from "./rides/routes";

export interface GroupServiceOptions {
  database: Database;
  now: () => number;
  steadyNow: () => number;
  log: Log;
  addressOf: (request: IncomingMessage) => string;
}

export interface GroupService {
  routes: readonly Route[];
  socketRoute: SocketRoute;
  counts: () => Promise<RideCounts>;
  /** Forgets what has been kept long enough. */
  clear: (nowMs: number) => void;
  close: () => void;
}

const freeRide: RoomPlan = { size: 50, startMs: null };
const eventSize = 300;

/** Friends, planned rides, fixed events, and the rooms in which riders see each other. */
export function openGroupService({ database, now, steadyNow, log, addressOf }: GroupServiceOptions): GroupService {
  const members = openMembers(database);
  const rides = openPlannedRides(database, (code) => live.present(groupRoomId(code)) > 0);
  const finishes = openFinishes(database);
  const codes = openCodes(steadyNow);

  async function withResults(room: string, size: number, startMs: number, shortestS: number): Promise<RoomPlan> {
    return {
      size,
      startMs,
      shortestS,
      finished: await finishes.read(room),
      keepFinish: (token, row) =>
        void finishes
          .add(room, token, row, startMs)
          .catch((fault: unknown) => log(`A finish wasn't kept: ${describeFault(fault)}`)),
    };
  }

  /**
   * Returns the plan for a room, unless it can't be joined. `gr-` begins the room of a planned ride and `ev-` that of
   * an event; in all others, riders of the same route meet freely.
   */
  async function planOf(room: string, address: string): Promise<RoomPlan | "end" | "full"> {
    const [, kind, name] = /^(gr|ev)-(.*)$/.exec(room) ?? [];
    if (kind === undefined) return freeRide;
    if (kind === "gr") {
      const ride = await codes.find(name, address, rides.courseOf);
      if (ride === "rate") return "full";
      return ride === "gone" ? "end" : withResults(room, mostRiders, ride.start, shortestTimeS(ride.route, ride.laps));
    }
    const event = parseEventId(room);
    if (!event || now() - event.startAt > keptForMs.finishes) return "end";
    return withResults(room, eventSize, event.startAt, shortestTimeS(event.routeId, event.laps));
  }

  const live = new LiveRides({
    exchange: new EventEmitter(),
    nowMs: now,
    steadyMs: steadyNow,
    addressOf,
    planOf,
    lobby: openLobby({ database, now, steadyNow }),
  });
  const countRooms = (start: string) => live.roomIds.filter((id) => id.startsWith(start)).length;
  return {
    routes: rideRoutes({ members, rides, codes, onCancel: (code) => live.cancel(groupRoomId(code)), now, steadyNow }),
    socketRoute: live.route,
    counts: async () => ({
      clients: live.riders,
      rooms: live.roomIds.length,
      events: countRooms("ev-"),
      groupRides: countRooms("gr-"),
    }),
    clear: openClearing(database, (room) => live.present(room) > 0),
    close: () => live.close(),
  };
}
