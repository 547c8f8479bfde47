import { once } from "node:events";
import { createServer, request, type IncomingMessage, type Server } from "node:http";
import type { AddressInfo } from "node:net";
import { Duplex } from "node:stream";
import { afterAll, beforeAll, beforeEach, expect, it } from "vitest";
import { rawRequest } from "../../tests/tools/rawRequest";
import { answerCalls } from "./answerCalls";
import type { Call, Route } from "./route";
import { openTransit } from "./transit";

const lines: string[] = [];
const bodies: unknown[] = [];

const routes: Route[] = [
  {
    method: "PUT",
    path: "/data/:key",
    bodyLimit: 100,
    async handle({ params, query, body }: Call) {
      bodies.push(body);
      return {
        status: 201,
        body: { key: params.key, page: query.get("page"), body },
        headers: { "Set-Cookie": ["a=1", "b=2"] },
      };
    },
  },
  { method: "GET", path: "/status", handle: async () => ({ status: 200, body: { ok: true } }) },
  { method: "GET", path: "/broken", handle: () => Promise.reject(new TypeError("no secret\nin here")) },
  { method: "GET", path: "/unsendable", handle: async () => ({ status: 200, headers: { Location: "a\nb" } }) },
  { method: "PUT", path: "/years", bodyLimit: 8_000_000, handle: async () => ({ status: 204 }) },
  { method: "DELETE", path: "/data/:key", handle: async () => ({ status: 204 }) },
  {
    method: "PUT",
    path: "/guarded",
    refuse: ({ headers }) => (headers.authorization ? undefined : { status: 401, json: '{"error":"unauthorized"}' }),
    handle: async () => ({ status: 204 }),
  },
];

async function serve(these: Route[], transit?: ReturnType<typeof openTransit>) {
  const answer = answerCalls(these, (line) => lines.push(line), undefined, transit);
  const server = createServer((request, response) => void answer(request, response)).listen(0, "127.0.0.1");
  await once(server, "listening");
  const close = () => {
    server.close();
    server.closeAllConnections();
  };
  return { server, url: `http://127.0.0.1:${(server.address() as AddressInfo).port}`, close };
}

let server: Server;
let url: string;
let close: () => void;

beforeAll(async () => {
  ({ server, url, close } = await serve(routes));
});
beforeEach(() => {
  lines.length = bodies.length = 0;
});
afterAll(() => close());

const json = { "Content-Type": "application/json" };

it("hands a route its parameters, query and body, and sends what it replies", async () => {
  const reply = await fetch(`${url}/data/a%2Fb%20%C3%A4?page=2`, {
    method: "PUT",
    headers: json,
    body: '{"gear":"ü"}',
  });
  expect([reply.status, await reply.json()]).toEqual([201, { key: "a/b ä", page: "2", body: { gear: "ü" } }]);
  expect(reply.headers.getSetCookie()).toEqual(["a=1", "b=2"]);
  const empty = await fetch(`${url}/data/a`, { method: "DELETE" });
  expect([empty.status, await empty.text()]).toEqual([204, ""]);
});

it("tells monitors that only ask for the head what it tells others", async () => {
  const reply = await fetch(`${url}/status`, { method: "HEAD" });
  expect([reply.status, reply.headers.get("content-length"), await reply.text()]).toEqual([200, "11", ""]);
});

it.each([
  { fault: "an unknown path", path: "/nothing", status: 404, error: "not_found" },
  { fault: "a known path with another method", path: "/data/a", status: 404, error: "not_found" },
  { fault: "an empty parameter", path: "/data/", init: { method: "PUT" }, status: 404, error: "not_found" },
  { fault: "a broken encoding", path: "/data/%E4", init: { method: "PUT" }, status: 400, error: "bad_request" },
  {
    fault: "broken JSON",
    path: "/data/a",
    init: { method: "PUT", headers: json, body: "{" },
    status: 400,
    error: "bad_request",
  },
  {
    fault: "text that is no UTF-8",
    path: "/data/a",
    init: { method: "PUT", headers: json, body: Uint8Array.of(34, 228, 34) },
    status: 400,
    error: "bad_request",
  },
  {
    fault: "JSON sent as plain text",
    path: "/data/a",
    init: { method: "PUT", body: "{}" },
    status: 400,
    error: "bad_request",
  },
  {
    fault: "a body over the limit",
    path: "/data/a",
    init: { method: "PUT", headers: json, body: `"${"x".repeat(99)}"` },
    status: 413,
    error: "too_large",
  },
  { fault: "a route that throws", path: "/broken", status: 500, error: "server" },
  { fault: "a reply that can't be sent", path: "/unsendable", status: 500, error: "server" },
])("answers $fault with $status", async ({ path, init, status, error }) => {
  const reply = await fetch(url + path, init);
  expect([reply.status, await reply.json()]).toEqual([status, { error }]);
  expect(bodies).toEqual([]);
});

const listOf = (length: number, part: (i: number) => string) => `[${Array.from({ length }, (_, i) => part(i)).join()}]`;
const ride = (i: number) =>
  `{"ride ${i}":{"title":"Tal: hin, zurück","marks":[{"key":"a","timeS":9.5},{"key":"b","timeS":12}]}}`;

it.each([
  { what: "sixty thousand rides", body: listOf(60_000, ride), status: 204 },
  { what: "half a million lists", body: listOf(500_000, () => "[]"), status: 400 },
  { what: "a record for each of 390,000 names", body: listOf(390_000, (i) => `{"${i}":0}`), status: 400 },
  {
    what: "the same in signs that are escaped",
    body: listOf(390_000, (i) => `{"${i.toString(8).replace(/./g, (digit) => `\\${'"\\/bfnrt'[Number(digit)]}`)}":0}`),
    status: 400,
  },
  {
    what: "390,000 pairs of a thousand names",
    body: listOf(390_000, (i) => `{"${i % 1000}":0,"a${Math.floor(i / 1000)}":0}`),
    status: 400,
  },
])(
  "reads what riders have, and nothing that holds up others for seconds: $what get a $status",
  async ({ body, status }) => {
    expect((await fetch(`${url}/years`, { method: "PUT", headers: json, body })).status).toBe(status);
  },
);

it.each([
  { origin: "app://tarnwell", status: 204, allowed: "app://tarnwell" },
  { origin: "https://localhost", status: 204, allowed: "https://localhost" },
  { origin: "https://example.org", status: 404, allowed: null },
])("lets pages from $origin ask: $status", async ({ origin, status, allowed }) => {
  const asked = await fetch(`${url}/data/a`, {
    method: "OPTIONS",
    headers: { Origin: origin, "Access-Control-Request-Method": "PUT" },
  });
  expect([
    asked.status,
    asked.headers.get("Access-Control-Allow-Origin"),
    asked.headers.get("Access-Control-Allow-Credentials"),
  ]).toEqual([status, allowed, null]);
  const refused = await fetch(`${url}/nothing`, { headers: { Origin: origin } });
  expect([refused.headers.get("Access-Control-Allow-Origin"), refused.headers.get("Vary")]).toEqual([
    allowed,
    "Origin",
  ]);
});

it("answers before the body has come when a route refuses the caller", async () => {
  const reply = await fetch(`${url}/guarded`, { method: "PUT", headers: json, body: `"${"x".repeat(1_000_000)}"` });
  expect([reply.status, await reply.text()]).toEqual([401, '{"error":"unauthorized"}']);
});

it("logs a fault in one line that names the place and quotes nothing", async () => {
  await fetch(`${url}/broken?key=secret`);
  expect(lines).toEqual([expect.stringMatching(/^GET \/broken failed: TypeError at .*answerCalls\.test\.ts/)]);
  expect(lines[0]).not.toMatch(/secret|\n/);
});

it.each([
  { length: "announces too much", headers: { "Content-Length": 64_000_000 } },
  { length: "doesn't say how much will come", headers: {} },
])("doesn't wait for the whole body of a client that $length", async ({ headers }) => {
  const sending = request(`${url}/data/a`, { method: "PUT", headers: { ...json, ...headers } });
  sending.write("x".repeat(101));
  const [reply] = (await once(sending, "response")) as [IncomingMessage];
  expect(reply.statusCode).toBe(413);
  sending.on("error", () => {}).destroy();
});

it("lets a client that reads only when all is sent still see that it was too much", async () => {
  const head = "PUT /data/a HTTP/1.1\r\nHost: a\r\nContent-Type: application/json\r\nContent-Length: 20000000\r\n\r\n";
  expect(await rawRequest(url, head + "x".repeat(20_000_000))).toMatch(/^HTTP\/1\.1 413 [^]*"too_large"/);
});

it("doesn't act on the half of a body, and lives on", async () => {
  const sending = request(`${url}/data/a`, { method: "PUT", headers: { ...json, "Content-Length": 9 } }).on(
    "error",
    () => {},
  );
  sending.write("1234");
  const [received] = (await once(server, "request")) as [IncomingMessage];
  sending.destroy();
  await new Promise((resolve) => {
    received.once("close", resolve);
  });
  expect((await fetch(`${url}/data/a`, { method: "PUT" })).status).toBe(201);
  expect([bodies, lines]).toEqual([[undefined], []]);
});

const getYears = "GET /years HTTP/1.1\r\nHost: a\r\n\r\n";

it("counts each answer before it makes the next one of a turn, however many are asked for at once", async () => {
  let [made, counted, most] = [0, 0, 0];
  const make = async () => {
    most = Math.max(most, ++made - counted);
    return { status: 200, json: "{}" };
  };
  const own = await serve([{ method: "GET", path: "/years", turn: () => "ada", handle: make }], () => ++counted > 0);
  await rawRequest(own.url, `${getYears.repeat(20)}GET /years HTTP/1.1\r\nHost: a\r\nConnection: close\r\n\r\n`);
  own.close();
  expect([made, most]).toEqual([21, 1]);
});

it("keeps two long bodies that don't come to their end, and no third until one has left, but goes on answering", async () => {
  const own = await serve(
    [
      { method: "PUT", path: "/years", bodyLimit: 20_000, handle: async () => ({ status: 204 }) },
      { method: "GET", path: "/years", handle: async () => ({ status: 200, json: "{}" }) },
    ],
    openTransit(40_000),
  );
  const put = async (length: number) =>
    (await fetch(`${own.url}/years`, { method: "PUT", headers: json, body: `"${"x".repeat(length - 2)}"` })).status;
  const unended = [{ "Content-Length": 20_000 }, {}].map((length) =>
    request(`${own.url}/years`, { method: "PUT", headers: { ...json, ...length } }).on("error", () => {}),
  );
  for (const sending of unended) {
    sending.write("1");
    await once(own.server, "request");
  }
  expect([await put(20_000), await put(20_001), await put(10_000)]).toEqual([503, 413, 204]);
  expect((await fetch(`${own.url}/years`)).status).toBe(200);
  unended[0].destroy();
  await expect.poll(() => put(20_000)).toBe(204);
  own.close();
});

it("takes no more memory for a body that comes in half a million parts", async () => {
  let bytes = 0;
  const handle = async () => {
    bytes = process.memoryUsage().heapUsed;
    return { status: 204 };
  };
  const own = await serve([{ method: "PUT", path: "/years", bodyLimit: 500_000, handle }]);
  const head =
    "PUT /years HTTP/1.1\r\nHost: a\r\nConnection: close\r\nContent-Type: application/json\r\nTransfer-Encoding: chunked\r\n\r\n";
  const before = process.memoryUsage().heapUsed;
  expect(await rawRequest(own.url, `${head}${"1\r\n1\r\n".repeat(500_000)}0\r\n\r\n`)).toMatch(/^HTTP\/1\.1 204/);
  expect(bytes - before).toBeLessThan(60_000_000);
  own.close();
});

it.each([
  { who: "asks once", sent: getYears, others: 2 },
  { who: "asks three times without waiting", sent: getYears.repeat(3), others: 0 },
  {
    who: "still sends what is refused",
    sent: "PUT /years HTTP/1.1\r\nHost: a\r\nContent-Length: 9\r\n\r\n",
    others: 2,
  },
])(
  "keeps three long answers and no fourth for clients that don't read, and forgets one that $who and leaves",
  async ({ sent, others }) => {
    const years = { status: 200, json: `"${"x".repeat(98)}"` };
    const answer = answerCalls(
      [
        { method: "GET", path: "/years", handle: async () => years },
        { method: "PUT", path: "/years", refuse: () => years, handle: async () => years },
      ],
      (line) => lines.push(line),
      undefined,
      openTransit(300),
    );
    const host = createServer((request, response) => void answer(request, response));
    /**
     * Gives the connection and the first answer's status. Systems would keep megabytes for a client that doesn't read;
     * this one takes no byte.
     */
    const ask = (text = getYears, isReading = false) =>
      new Promise<{ client: Duplex; status: string }>((resolve) => {
        const client = new Duplex({
          read() {},
          write(start: Buffer, _, done) {
            resolve({ client, status: start.toString("latin1", 9, 12) });
            if (isReading) done();
          },
        });
        host.emit("connection", client);
        client.push(text);
      });
    for (let i = 0; i < 4; i++) await ask(getYears, true);
    for (let i = 0; i < others; i++) await ask();
    const { client, status } = await ask(sent);
    expect([status, (await ask()).status]).toEqual(["200", "503"]);
    await once(client.destroy(), "close");
    for (let i = others; i < 3; i++) expect((await ask()).status).toBe("200");
    expect((await ask()).status).toBe("503");
  },
);
