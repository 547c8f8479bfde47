import type { Route } from "../http/route";
import { LiveRides } from "./live/liveRides";
import type { RoomPlan } from "./live/room";

/** Nothing yet: friends and planned rides will answer below `/api/groups/`. */
export const groupRoutes: readonly Route[] = [];

const freeRide: RoomPlan = { size: 50, startMs: null };
/** How the ids of rides begin that somebody has planned. There are none yet. */
const planned = /^(gr|ev)-/;

/** The rooms in which riders see each other: everybody on the same route meets. */
export const openLiveRides = (nowMs: () => number): LiveRides =>
  new LiveRides({ nowMs, planOf: (room) => Promise.resolve(planned.test(room) ? null : freeRide) });
