import type { IncomingMessage, ServerResponse } from "node:http";
import { remoteAddress, splitAddress } from "./address";
import { findRoute, type FoundRoute } from "./findRoute";
import { networkOf } from "./limit";
import { describeFault, type Log } from "./log";
import { preflightReply } from "./origins";
import { readJson } from "./readJson";
import { serverFault, tooLarge, unavailable, type Reply, type Route } from "./route";
import { sendReply } from "./sendReply";
import { openTransit } from "./transit";
import { openTurns } from "./turns";

const usualBodyLimit = 16 * 1024;

type TakeRoom = (way: "from" | "to", bytes: number) => boolean;

/** Gives the function that answers requests by these routes. It never rejects, whatever a client or a route does. */
export function answerCalls(routes: readonly Route[], log: Log, addressOf = remoteAddress, transit = openTransit()) {
  const inTurn = openTurns();

  async function replyTo(
    request: IncomingMessage,
    found: ReturnType<typeof findRoute>,
    query: string,
    takeRoom: TakeRoom,
  ): Promise<Reply> {
    if ("refused" in found)
      return (request.method === "OPTIONS" && preflightReply(request.headers.origin)) || found.refused;
    const turn = found.route.turn?.({ params: found.params, headers: request.headers });
    const reply = () => routeReply(request, found, query, addressOf(request), takeRoom);
    return turn === undefined ? reply() : inTurn(turn, reply);
  }

  return async (request: IncomingMessage, response: ServerResponse): Promise<void> => {
    const { path, query } = splitAddress(request.url);
    const found = findRoute(routes, request.method, path);
    // Requests and replies are counted apart: a client that doesn't read its replies keeps nobody else in its network
    // from saving.
    const takeRoom: TakeRoom = (way, bytes) =>
      transit(`${way} ${networkOf(addressOf(request))}`, bytes, request, response);
    try {
      const reply = await replyTo(request, found, query, takeRoom);
      const fits = reply.json === undefined || takeRoom("to", Buffer.byteLength(reply.json));
      sendReply(request, response, fits ? reply : unavailable);
    } catch (fault) {
      // Logs the route's pattern and not the address, which may hold an invitation or a key.
      log(`${request.method} ${"route" in found ? found.route.path : "?"} failed: ${describeFault(fault)}`);
      sendReply(request, response, serverFault);
    }
  };
}

async function routeReply(
  request: IncomingMessage,
  { route, params }: FoundRoute,
  query: string,
  from: string,
  takeRoom: TakeRoom,
): Promise<Reply> {
  const head = { params, headers: request.headers };
  const refused = route.refuse?.(head);
  if (refused) return refused;
  const { bodyLimit = usualBodyLimit } = route;
  const limit = typeof bodyLimit === "number" ? bodyLimit : bodyLimit(request.headers);
  const size = Number(request.headers["content-length"] ?? limit);
  if (size > limit) return tooLarge;
  // Years of rides can take minutes to arrive, and stay in the memory until their last byte has.
  if (size > usualBodyLimit && !takeRoom("from", size)) return unavailable;
  const received = await readJson(request, size);
  if ("refused" in received) return received.refused;
  return route.handle({
    ...head,
    query: new URLSearchParams(query),
    remoteAddress: from,
    body: received.body,
  });
}
