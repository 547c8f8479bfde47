import type { SocketRoute } from "../http/acceptSockets";
import type { Route } from "../http/route";

/** Nothing yet: friends and planned rides will answer below `/api/groups/`, the way back from Strava below `/strava/`. */
export const groupRoutes: readonly Route[] = [];

/** Nothing yet: the rooms in which riders see each other. */
export const groupSockets: readonly SocketRoute[] = [];
