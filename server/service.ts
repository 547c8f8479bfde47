import type { IncomingMessage, ServerResponse } from "node:http";
import { join } from "node:path";
import type { Duplex } from "node:stream";
import { accountRoutes } from "./account/routes";
import { groupRoutes, groupSockets } from "./groups/routes";
import { acceptSockets } from "./http/acceptSockets";
import { answerCalls } from "./http/answerCalls";
import type { Log } from "./http/log";
import { statusRoutes } from "./status/routes";
import { openDatabase } from "./storage/database";

/** Both functions return false for an address that isn't the service's, and leave the request alone. */
export interface Service {
  handle(request: IncomingMessage, response: ServerResponse): boolean;
  upgrade(request: IncomingMessage, socket: Duplex, head: Buffer): boolean;
  /** Ends the sockets, lets running calls finish and closes the database. */
  close(): Promise<void>;
}

const isOurs = (url = "") => /^\/(konto|api|strava)\//.test(url);

export function openService({ dataFolder, log = console.error }: { dataFolder: string; log?: Log }): Service {
  const database = openDatabase(join(dataFolder, "tarnwell.db"));
  const answer = answerCalls([...statusRoutes(database), ...accountRoutes, ...groupRoutes], log);
  const sockets = acceptSockets(groupSockets, log);
  const running = new Set<Promise<void>>();
  return {
    handle(request, response) {
      if (!isOurs(request.url)) return false;
      const call = answer(request, response).finally(() => running.delete(call));
      running.add(call);
      return true;
    },
    upgrade(request, socket, head) {
      if (!isOurs(request.url)) return false;
      sockets.upgrade(request, socket, head);
      return true;
    },
    async close() {
      sockets.close();
      await Promise.all(running);
      database.close();
    },
  };
}
