import type { SocketRoute } from "../http/acceptSockets";
import type { Route } from "../http/route";

/** Nothing yet: friends and planned rides will answer below `/api/groups/`. */
export const groupRoutes: readonly Route[] = [];

/** Nothing yet: the rooms in which riders see each other. */
export const groupSockets: readonly SocketRoute[] = [];
