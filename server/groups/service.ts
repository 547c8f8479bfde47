import type { IncomingMessage } from "node:http";
import type { RideCounts } from "../../src/account/client/adminStats";
import { parseEventId } from "../../src/online/groups/protocol/events";
import { mostRiders, normaliseInviteCode } from "../../src/online/groups/protocol/rides";
import type { SocketRoute } from "../http/acceptSockets";
import { describeFault, type Log } from "../http/log";
import type { Route } from "../http/route";
import type { Database } from "../storage/database";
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
  counts: () => RideCounts;
  close: () => void;
}

const freeRide: RoomPlan = { size: 50, startMs: null };
const eventSize = 300;
const clearEveryMs = 3_600_000;

/** Friends, planned rides, fixed events, and the rooms in which riders see each other. */
export function openGroupService({ database, now, steadyNow, log, addressOf }: GroupServiceOptions): GroupService {
  const members = openMembers(database);
  const rides = openPlannedRides(database);
  const finishes = openFinishes(database);

  async function withResults(room: string, size: number, startMs: number): Promise<RoomPlan> {
    return {
      size, startMs, finished: await finishes.read(room),
      keepFinish: (token, row) => void finishes.add(room, token, row, startMs).catch((fault: unknown) => log(`A finish wasn't kept: ${describeFault(fault)}`)),
    };
  }

  /** Whoever rides the same route freely meets; `gr-` begins the room of a planned ride and `ev-` that of an event. */
  async function planOf(room: string): Promise<RoomPlan | null> {
    const [, kind, name] = /^(gr|ev)-(.*)$/.exec(room) ?? [];
    if (kind === undefined) return freeRide;
    if (kind === "gr") {
      const code = normaliseInviteCode(name);
      const start = code === undefined ? undefined : rides.startOf(code);
      return start === undefined ? null : withResults(room, mostRiders, start);
    }
    const event = parseEventId(room);
    return event && now() - event.startAt <= keptForMs.finishes ? withResults(room, eventSize, event.startAt) : null;
  }

  const live = new LiveRides({ nowMs: now, steadyMs: steadyNow, planOf, lobby: openLobby({ database, now, steadyNow, addressOf }) });
  const clear = openClearing(database, (room) => live.present(room) > 0);
  clear(now());
  const clearing = setInterval(() => {
    try {
      clear(now());
    } catch (fault) {
      log(`Old rides weren't cleared up: ${describeFault(fault)}`);
    }
  }, clearEveryMs);
  return {
    routes: rideRoutes({ members, rides, now, steadyNow }),
    socketRoute: live.route,
    counts: () => ({
      clients: live.riders, rooms: live.roomIds.length, events: live.roomIds.filter((id) => id.startsWith("ev-")).length, groupRides: rides.countAhead(now()),
    }),
    close() {
      clearInterval(clearing);
      live.close();
    },
  };
}
