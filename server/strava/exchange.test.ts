import { once } from "node:events";
import { createServer, type Server } from "node:http";
import type { AddressInfo } from "node:net";
import { text } from "node:stream/consumers";
import { afterAll, beforeAll, expect, it } from "vitest";
import { stravaExchange, type ExchangeStrava } from "./exchange";

let server: Server;
let exchange: ExchangeStrava;
let reply: { status: number; body: string };
const received: string[] = [];
beforeAll(async () => {
  server = createServer((request, response) => {
    void text(request).then((body) => {
      received.push(`${request.method} ${request.url} ${body}`);
      response.writeHead(reply.status).end(reply.body);
    });
  }).listen(0, "127.0.0.1");
  await once(server, "listening");
  exchange = stravaExchange({
    id: "12",
    secret: "s&t",
    address: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
  });
});
afterAll(() => {
  server.close();
  server.closeAllConnections();
});

const tokens = {
  access_token: "new-access",
  refresh_token: "new-refresh",
  expires_at: 1_800_000_000,
  token_type: "Bearer",
};
const blame = (resource: string) =>
  JSON.stringify({ message: "Bad Request", errors: [{ resource, field: "", code: "invalid" }] });

it.each([
  {
    case: "new tokens",
    status: 200,
    body: JSON.stringify(tokens),
    outcome: {
      tokens: { accessToken: "new-access", refreshToken: "new-refresh", expiresAt: 1_800_000_000 },
      athlete: "",
    },
  },
  {
    case: "tokens without their end",
    status: 200,
    body: JSON.stringify({ ...tokens, expires_at: null }),
    outcome: "failed",
  },
  { case: "a refresh token that is gone", status: 400, body: blame("RefreshToken"), outcome: "refused" },
  { case: "an athlete who has left", status: 401, body: "{}", outcome: "refused" },
  { case: "a wrong secret of ours", status: 401, body: blame("Application"), outcome: "failed" },
  { case: "too many requests", status: 429, body: "{}", outcome: "failed" },
  { case: "a page in place of an answer", status: 503, body: "<html>", outcome: "failed" },
])("Strava answers with $case", async ({ status, body, outcome }) => {
  reply = { status, body };
  expect(await exchange({ refreshToken: "old-refresh" })).toEqual(outcome);
  expect(received.at(-1)).toBe(
    "POST /oauth/token client_id=12&client_secret=s%26t&grant_type=refresh_token&refresh_token=old-refresh",
  );
});
