import type { IncomingMessage } from "node:http";
import type { Duplex } from "node:stream";
import { WebSocketServer, type WebSocket } from "ws";
import { splitAddress } from "./address";
import { describeFault, type Log } from "./log";
import { isOurPage } from "./origins";

export interface SocketRoute {
  path: string;
  /** Bytes of the largest message, 16 KB unless given. A client that sends more is cut off. */
  payloadLimit?: number;
  /** Gets each new connection. A fault here or later in one of its listeners ends this connection only. */
  open(socket: WebSocket, request: IncomingMessage): void;
}

const usualPayloadLimit = 16 * 1024;

/** `siteAddress` is where riders reach the site. Pages from elsewhere are refused, except those of our apps. */
export function acceptSockets(routes: readonly SocketRoute[], log: Log, siteAddress: () => string) {
  const doors = new Map(
    routes.map((route) => [
      route.path,
      { route, server: new WebSocketServer({ noServer: true, maxPayload: route.payloadLimit ?? usualPayloadLimit }) },
    ]),
  );
  return {
    upgrade(request: IncomingMessage, socket: Duplex, head: Buffer): void {
      const door = doors.get(splitAddress(request.url).path);
      if (!door) {
        refuseUpgrade(socket);
        return;
      }
      if (!isOurPage(request.headers, siteAddress())) {
        refuseUpgrade(socket, "403 Forbidden");
        return;
      }
      door.server.handleUpgrade(request, socket, head, (client) => {
        // The connection is closed anyway when a client breaks the rules, but an error without a listener would end the
        // process.
        client.on("error", () => {});
        const fail = (fault: unknown) => {
          log(`WebSocket ${door.route.path} failed: ${describeFault(fault)}`);
          client.close(1011);
        };
        catchFaults(client, fail);
        try {
          door.route.open(client, request);
        } catch (fault) {
          fail(fault);
        }
      });
    },
    close(): void {
      for (const { server } of doors.values()) {
        server.clients.forEach((client) => client.terminate());
        server.close();
      }
    },
  };
}

/** Passes to `fail` what a listener throws, at once or as a promise. Otherwise it would end the process. */
function catchFaults(client: WebSocket, fail: (fault: unknown) => void): void {
  client.emit = (event: string, ...values: unknown[]) => {
    const listeners = client.rawListeners(event) as ((...values: unknown[]) => unknown)[];
    for (const listener of listeners) {
      try {
        const result = listener.apply(client, values);
        if (result instanceof Promise) result.catch(fail);
      } catch (fault) {
        fail(fault);
      }
    }
    return listeners.length > 0;
  };
}

/** Refuses a request to change to another protocol, by default because nothing is at its address. */
export function refuseUpgrade(socket: Duplex, reason = "404 Not Found"): void {
  socket.on("error", () => {});
  socket.once("finish", () => socket.destroy());
  socket.end(`HTTP/1.1 ${reason}\r\nConnection: close\r\nContent-Length: 0\r\n\r\n`);
}
