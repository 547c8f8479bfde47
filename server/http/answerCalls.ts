import type { IncomingMessage, ServerResponse } from "node:http";
import { remoteAddress, splitAddress } from "./address";
import { findRoute, type FoundRoute } from "./findRoute";
import { networkOf } from "./limit";
import { describeFault, type Log } from "./log";
import { preflightReply } from "./origins";
import { readJson } from "./readJson";
import { serverFault, unavailable, type Reply, type Route } from "./route";
import { sendReply } from "./sendReply";
import { openTurns } from "./turns";
import { openUnread } from "./unread";

const usualBodyLimit = 16 * 1024;

/** Gives the function that answers requests by these routes. It never rejects, whatever a client or a route does. */
export function answerCalls(routes: readonly Route[], log: Log, addressOf = remoteAddress, takeRoom = openUnread()) {
  const inTurn = openTurns();

  async function replyTo(request: IncomingMessage, found: ReturnType<typeof findRoute>, query: string): Promise<Reply> {
    if ("refused" in found) return (request.method === "OPTIONS" && preflightReply(request.headers.origin)) || found.refused;
    const turn = found.route.turn?.({ params: found.params, headers: request.headers });
    const reply = () => routeReply(request, found, query, addressOf(request));
    return turn === undefined ? reply() : inTurn(turn, reply);
  }

  return async (request: IncomingMessage, response: ServerResponse): Promise<void> => {
    const { path, query } = splitAddress(request.url);
    const found = findRoute(routes, request.method, path);
    try {
      const reply = await replyTo(request, found, query);
      const fits = reply.json === undefined || takeRoom(networkOf(addressOf(request)), reply.json, request, response);
      sendReply(request, response, fits ? reply : unavailable);
    } catch (fault) {
      // The pattern and not the address, which may hold an invitation or a key.
      log(`${request.method} ${"route" in found ? found.route.path : "?"} failed: ${describeFault(fault)}`);
      sendReply(request, response, serverFault);
    }
  };
}

async function routeReply(request: IncomingMessage, { route, params }: FoundRoute, query: string, from: string): Promise<Reply> {
  const head = { params, headers: request.headers };
  const refused = route.refuse?.(head);
  if (refused) return refused;
  const { bodyLimit = usualBodyLimit } = route;
  const received = await readJson(request, typeof bodyLimit === "number" ? bodyLimit : bodyLimit(request.headers));
  if ("refused" in received) return received.refused;
  return route.handle({
    ...head,
    query: new URLSearchParams(query),
    remoteAddress: from,
    body: received.body,
  });
}
