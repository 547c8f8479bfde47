import { createServer, type RequestListener, type ServerResponse } from "node:http";
import type { AddressInfo } from "node:net";
import type { Service } from "./service";
import { refuseUpgrade } from "./http/acceptSockets";

const patienceMs = 1000;

export interface ListenOptions {
  service: Service;
  site: RequestListener;
  host: string;
  port: number;
  /** How long a client may neither send nor read, 2 minutes unless given. */
  silenceMs?: number;
}

/**
 * Opens a port to the service, with the site behind it. Port 0 lets the system choose one. Fails when the port is
 * taken.
 */
export async function listen({ service, site, host, port, silenceMs = 120_000 }: ListenOptions) {
  const answers = new Set<ServerResponse>();
  // `requestTimeout`: on a slow line, the 8 MB that riders may store take nine minutes. `keepAliveTimeout`: after
  // Node's usual 5 s, a busy service would also close connections on which the next request has already come.
  const server = createServer(
    { headersTimeout: 30_000, requestTimeout: 600_000, connectionsCheckingInterval: 5000, keepAliveTimeout: silenceMs },
    (request, response) => {
      answers.add(response);
      response.once("close", () => {
        answers.delete(response);
        // A client with the next request ready would otherwise keep the service from ending.
        if (!server.listening) request.socket.destroySoon();
      });
      if (!service.handle(request, response)) site(request, response);
    },
  );
  server.setTimeout(silenceMs);
  server.on("upgrade", (request, socket, head) => {
    if (!service.upgrade(request, socket, head)) refuseUpgrade(socket);
  });
  await new Promise<void>((resolve, reject) => {
    server.once("error", reject).listen(port, host, resolve);
  });
  return {
    port: (server.address() as AddressInfo).port,
    /** Resolves once all connections have ended. The service has to close its WebSockets itself. */
    close: () =>
      new Promise<void>((resolve) => {
        const timer = setInterval(() => {
          // Connections stay open while a request is being answered. Otherwise, on a slow disk, a rider would not learn
          // that the new account is there, and then find the address taken.
          const isAsked = ({ req, headersSent }: ServerResponse) => req.complete && !headersSent;
          if (![...answers].some(isAsked)) server.closeAllConnections();
        }, patienceMs);
        server.close(() => {
          clearInterval(timer);
          resolve();
        });
      }),
  };
}
