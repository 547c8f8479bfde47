import type { IncomingMessage, ServerResponse } from "node:http";
import { originHeaders } from "./origins";
import type { Reply } from "./route";

export function sendReply(request: IncomingMessage, response: ServerResponse, { status, body, json, headers }: Reply): void {
  const text = json ?? (body === undefined ? undefined : JSON.stringify(body));
  response.writeHead(status, {
    "Cache-Control": "no-store",
    ...originHeaders(request.headers.origin),
    ...text !== undefined && { "Content-Type": "application/json", "Content-Length": Buffer.byteLength(text) },
    ...!request.complete && { Connection: "close" },
    ...headers,
  });
  if (request.complete || response.destroyed) {
    response.end(text);
    return;
  }
  // The client is still sending. Closing now would reset the connection, and with it the answer that is on its way.
  response.write(text ?? "");
  request.once("close", () => { response.end(); });
  request.resume();
}
