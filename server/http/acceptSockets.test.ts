import { once } from "node:events";
import { createServer, type Server } from "node:http";
import type { AddressInfo } from "node:net";
import { afterAll, beforeAll, expect, it } from "vitest";
import { WebSocket } from "ws";
import { acceptSockets } from "./acceptSockets";

const lines: string[] = [];
const sockets = acceptSockets(
  [
    {
      path: "/echo",
      payloadLimit: 10,
      open: (socket, request) => {
        socket.on("message", (text) => socket.send(`${request.url} ${(text as Buffer).toString()}`));
      },
    },
    {
      path: "/broken",
      open: () => {
        throw new Error("secret");
      },
    },
    {
      path: "/broken-later",
      open: (socket) => {
        socket.on("message", () => {
          throw new Error("secret");
        });
      },
    },
    {
      path: "/broken-promise",
      open: (socket) => {
        socket.once("message", () => Promise.reject(new Error("secret")));
      },
    },
  ],
  (line) => lines.push(line),
  () => "https://ride.example",
);

let server: Server;
let url: string;

beforeAll(async () => {
  server = createServer()
    .on("upgrade", (...request) => sockets.upgrade(...request))
    .listen(0, "127.0.0.1");
  await once(server, "listening");
  url = `ws://127.0.0.1:${(server.address() as AddressInfo).port}`;
});
afterAll(() => {
  sockets.close();
  server.close();
});

async function connect(path: string, origin?: string): Promise<WebSocket> {
  const socket = new WebSocket(url + path, { origin });
  await once(socket, "open");
  return socket;
}

it("gives a route its socket and the request", async () => {
  const socket = await connect("/echo?v=1");
  socket.send("hi");
  expect(String((await once(socket, "message"))[0])).toBe("/echo?v=1 hi");
  socket.terminate();
});

it("refuses an unknown path", async () => {
  await expect(connect("/nothing")).rejects.toThrow("404");
});

it.each([
  { page: "the address asked for", origin: () => url.replace("ws", "http"), isLetIn: true },
  { page: "the site, behind a proxy", origin: () => "https://ride.example", isLetIn: true },
  { page: "the desktop program", origin: () => "app://tarnwell", isLetIn: true },
  { page: "another site", origin: () => "https://elsewhere.example", isLetIn: false },
  { page: "a frame that hides where it is from", origin: () => "null", isLetIn: false },
])("lets in a page from $page: $isLetIn", async ({ origin, isLetIn }) => {
  const answer = await connect("/echo", origin()).then(
    (socket) => {
      socket.terminate();
      return true;
    },
    (error: Error) => error.message,
  );
  expect(answer).toEqual(isLetIn || expect.stringContaining("403"));
});

it.each([
  { client: "sends too much", path: "/echo", text: "x".repeat(11), code: 1009 },
  { client: "meets a fault in the route", path: "/broken", text: "", code: 1011 },
  { client: "sends what a listener breaks on", path: "/broken-later", text: "", code: 1011 },
  { client: "sends what breaks a listener that waits", path: "/broken-promise", text: "", code: 1011 },
])("cuts off a client that $client, and lives on", async ({ path, text, code }) => {
  const socket = await connect(path);
  socket.send(text);
  expect((await once(socket, "close"))[0]).toBe(code);
  (await connect("/echo")).terminate();
});

it("logs a route's fault without its message", () => {
  expect(lines).toEqual(
    ["broken", "broken-later", "broken-promise"].map((path) =>
      expect.stringMatching(new RegExp(`^WebSocket /${path} failed: Error at `)),
    ),
  );
  expect(lines.join()).not.toContain("secret");
});
