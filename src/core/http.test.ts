import { createServer, type IncomingMessage, type Server } from "node:http";
import type { AddressInfo } from "node:net";
import { text } from "node:stream/consumers";
import type { HttpOptions } from "@capacitor/core";
import { afterAll, beforeAll, expect, it } from "vitest";
import { httpRequest, nativeRequest, type HttpRequest } from "./http";

let server: Server;
let url: string;
/** Answers with what it got; `/silent` never ends its answer, `/page` is no JSON. */
beforeAll(async () => {
  server = createServer((request, response) => {
    void answer(request).then((body) => (body === undefined ? response.write("{") : response.end(body)));
  });
  await new Promise<void>((resolve) => {
    server.listen(0, "127.0.0.1", resolve);
  });
  url = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
});
afterAll(() => {
  server.closeAllConnections();
  server.close();
});

async function answer(request: IncomingMessage): Promise<string | undefined> {
  if (request.url === "/silent") return undefined;
  if (request.url === "/page") return "<h1>Busy</h1>";
  const { accept, "content-type": type } = request.headers;
  return JSON.stringify({ method: request.method, accept, type, body: await text(request) });
}

const file = { key: "file", name: "ride.fit", mime: "application/vnd.ant.fit", bytes: Uint8Array.of(0x2e, 0x46) };

it.each([
  { sent: "JSON", body: { json: { gear: 7 } }, type: /^application\/json$/, got: /^{"gear":7}$/ },
  { sent: "a JSON null", body: { json: null }, type: /^application\/json$/, got: /^null$/ },
  {
    sent: "fields",
    body: { form: { code: "a b&c" } },
    type: /^application\/x-www-form-urlencoded/,
    got: /^code=a\+b%26c$/,
  },
  {
    sent: "a file",
    body: { multipart: { fields: { name: "Fahrt" }, file } },
    type: /^multipart\/form-data; boundary=/,
    got: /name="name"\r\n\r\nFahrt\r\n[^]*filename="ride.fit"\r\nContent-Type: application\/vnd.ant.fit\r\n\r\n\.F\r\n/,
  },
])("sends $sent", async ({ body, type, got }) => {
  const reply = await httpRequest({ url, method: "POST", ...body });
  expect(reply).toMatchObject({
    status: 200,
    data: {
      method: "POST",
      accept: "application/json",
      type: expect.stringMatching(type),
      body: expect.stringMatching(got),
    },
  });
});

it("hands out a reply that is no JSON as text", async () => {
  expect(await httpRequest({ url: `${url}/page`, method: "GET" })).toEqual({ status: 200, data: "<h1>Busy</h1>" });
});

it("fails when the reply doesn't end in time, or nobody is there", async () => {
  await expect(httpRequest({ url: `${url}/silent`, method: "GET", timeoutMs: 50 })).rejects.toThrow(/timeout/i);
  await expect(httpRequest({ url: "http://127.0.0.1:1", method: "GET" })).rejects.toThrow();
});

it.each<{ sent: string; body: Partial<HttpRequest>; type: string | undefined; data: unknown }>([
  { sent: "a lone text", body: { json: "Los" }, type: "application/json", data: '"Los"' },
  { sent: "fields", body: { form: { code: "a b" } }, type: "application/x-www-form-urlencoded", data: { code: "a b" } },
  {
    sent: "a file",
    body: { multipart: { fields: { name: "Fahrt" }, file } },
    type: "multipart/form-data",
    data: [
      { type: "string", key: "name", value: "Fahrt" },
      { type: "base64File", key: "file", value: "LkY=", fileName: "ride.fit", contentType: "application/vnd.ant.fit" },
    ],
  },
])("gives the Android client $sent in its own form", async ({ body, type, data }) => {
  const asked: HttpOptions[] = [];
  const client = {
    request: async (options: HttpOptions) => {
      asked.push(options);
      return { status: 201, data: '{"id":5}', headers: {}, url };
    },
  };
  expect(await nativeRequest({ url, method: "POST", timeoutMs: 900, ...body }, client)).toEqual({
    status: 201,
    data: { id: 5 },
  });
  expect(asked).toMatchObject([
    { url, method: "POST", data, connectTimeout: 900, readTimeout: 900, responseType: "json" },
  ]);
  expect(asked[0].headers?.["Content-Type"]).toBe(type);
});
