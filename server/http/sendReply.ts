import type { IncomingMessage, ServerResponse } from "node:http";
import { originHeaders } from "./origins";
import type { Reply } from "./route";

export function sendReply(
  request: IncomingMessage,
  response: ServerResponse,
  { status, body, json, headers }: Reply,
): void {
  const text = json ?? (body === undefined ? undefined : JSON.stringify(body));
  // Kept as bytes until the client has read it: a string with a single emoji would take twice the memory.
  const bytes = text === undefined ? undefined : Buffer.from(text);
  response.writeHead(status, {
    "Cache-Control": "no-store",
    ...originHeaders(request.headers.origin),
    ...(bytes && { "Content-Type": "application/json", "Content-Length": bytes.length }),
    ...(!request.complete && { Connection: "close" }),
    ...headers,
  });
  if (request.complete || response.destroyed) {
    response.end(bytes);
    return;
  }
  // The client is still sending. Closing now would reset the connection, and with it the answer that is on its way.
  response.write(bytes ?? "");
  request.once("close", () => {
    response.end();
  });
  request.resume();
}
