import { once } from "node:events";
import { mkdir, mkdtemp, rm, utimes, writeFile } from "node:fs/promises";
import { createServer, type Server } from "node:http";
import type { AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import { dirname, join } from "node:path";
import { afterAll, beforeAll, expect, it } from "vitest";
import { rawRequest } from "../../tests/tools/rawRequest";
import { fillPage } from "./fillPage";
import { pageFacts } from "./pageFacts";
import { serveSite } from "./serveSite";

const files = {
  "secret.txt": "outside",
  "site/index.html": "landing",
  "site/404.html": "lost",
  "site/impressum.html": "imprint",
  "site/en/password.html": "secret in the address",
  "site/passwort.html": "secret in the address of {{site}}",
  "site/en/index.html": "english",
  "site/.env": "hidden",
  "site/empty.txt": "",
  "site/app/index.html": "program",
  "site/app/bundle/main-3f.js": "code",
  "site/app/horn.ogg": "0123456789",
  "site/app/world.json": "much text",
  "site/app/world.json.br": "small",
  "site/app/world.json.gz": "smaller",
  "site/app/sky.hdr": "as bright as day",
  "site/app/sky.hdr.gz": "bright",
};

let folder: string;
let server: Server;
let url: string;

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), "tarnwell-"));
  for (const [name, text] of Object.entries(files)) {
    await mkdir(dirname(join(folder, name)), { recursive: true });
    await writeFile(join(folder, name), text);
  }
  server = createServer(serveSite(join(folder, "site"))).listen(0, "127.0.0.1");
  await once(server, "listening");
  url = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
});
afterAll(async () => {
  server.close();
  server.closeAllConnections();
  await rm(folder, { recursive: true });
});

/** Sends the address as it is: `fetch` would tidy it up first. */
async function ask(path: string, { method = "GET", headers = "" } = {}) {
  const answer = await rawRequest(url, `${method} ${path} HTTP/1.1\r\nHost: a\r\nConnection: close\r\n${headers}\r\n`);
  const [head, body] = answer.split("\r\n\r\n");
  const header = (name: string) => new RegExp(`^${name}: (.*)$`, "im").exec(head)?.[1];
  return { status: Number(head.split(" ")[1]), body, header };
}

it.each([
  { path: "/", status: 200, body: "landing" },
  { path: "/?from=mail", status: 200, body: "landing" },
  { path: "/app/", status: 200, body: "program" },
  { path: "/en/", status: 200, body: "english" },
  { path: "/impressum", status: 200, body: "imprint" },
  { path: "/g/ABC-DEF", status: 200, body: "program" },
  { path: "/f/abcdef/", status: 200, body: "program" },
  { path: "/f/abc", status: 404, body: "lost" },
  { path: "/empty.txt", status: 200, body: "" },
  { path: "/app/nowhere", status: 404, body: "lost" },
  { path: "/app/bundle/gone-1a.js", status: 404, body: "Not found\n" },
  { path: "/../secret.txt", status: 404, body: "Not found\n" },
  { path: "/app/%2e%2e/%2e%2e/secret.txt", status: 404, body: "Not found\n" },
  { path: "/..%2fsecret.txt", status: 404, body: "Not found\n" },
  { path: "/..%5csecret.txt", status: 404, body: "Not found\n" },
  { path: "/.env", status: 404, body: "lost" },
  { path: "/%00", status: 404, body: "lost" },
  { path: "/%E4", status: 404, body: "lost" },
])("answers $path with $status $body", async ({ path, status, body }) => {
  expect(await ask(path)).toMatchObject({ status, body });
});

it("shows a page of the site to whoever opens an address that doesn't exist, whatever it ends in", async () => {
  const answer = await ask("/strecken.php", { headers: "Accept: text/html,*/*;q=0.8\r\n" });
  expect(answer).toMatchObject({ status: 404, body: "lost" });
  expect(answer.header("content-security-policy")).toMatch(/^default-src 'none'/);
});

it.each([
  { path: "/app", status: 301, location: "/app/" },
  { path: "/app?lang=en", status: 301, location: "/app/?lang=en" },
  // A browser would take the first name of such an address for another host.
  { path: "//app", status: 404, location: undefined },
])("leads $path to $location", async ({ path, status, location }) => {
  const answer = await ask(path);
  expect([answer.status, answer.header("location")]).toEqual([status, location]);
});

it.each([
  { range: "bytes=2-4", status: 206, body: "234", part: "bytes 2-4/10" },
  { range: "bytes=7-", status: 206, body: "789", part: "bytes 7-9/10" },
  { range: "bytes=7-99", status: 206, body: "789", part: "bytes 7-9/10" },
  { range: "bytes=-2", status: 206, body: "89", part: "bytes 8-9/10" },
  { range: "bytes=-99", status: 206, body: "0123456789", part: "bytes 0-9/10" },
  { range: "bytes=10-", status: 416, body: "", part: "bytes */10" },
  { range: "bytes=-0", status: 416, body: "", part: "bytes */10" },
  { range: "bytes=4-2", status: 200, body: "0123456789", part: undefined },
  { range: "bytes=0-1,4-5", status: 200, body: "0123456789", part: undefined },
  { range: 'bytes=2-4\r\nIf-Range: "older"', status: 200, body: "0123456789", part: undefined },
])("answers the range $range with $status $body", async ({ range, status, body, part }) => {
  const answer = await ask("/app/horn.ogg", { headers: `Range: ${range}\r\n` });
  expect([answer.status, answer.body, answer.header("content-range")]).toEqual([status, body, part]);
});

it.each([
  { reads: "gzip, deflate, br, zstd", path: "world.json", body: "small", encoding: "br" },
  { reads: "GZIP;q=1.0", path: "world.json", body: "smaller", encoding: "gzip" },
  { reads: "br, gzip", path: "sky.hdr", body: "bright", encoding: "gzip" },
  { reads: "br;q=0, gzip; q=0.0", path: "world.json", body: "much text", encoding: undefined },
  { reads: "identity", path: "world.json", body: "much text", encoding: undefined },
  { reads: "br\r\nRange: bytes=0-1", path: "world.json", body: "small", encoding: "br" },
])("sends $path in the smallest form to a client that reads $reads", async ({ reads, path, body, encoding }) => {
  const answer = await ask(`/app/${path}`, { headers: `Accept-Encoding: ${reads}\r\n` });
  expect([answer.status, answer.body, answer.header("content-encoding"), answer.header("content-length")]).toEqual([
    200,
    body,
    encoding,
    String(body.length),
  ]);
  expect([answer.header("vary"), answer.header("content-type")]).toEqual([
    "Accept-Encoding",
    path.endsWith("json") ? "application/json" : "image/vnd.radiance",
  ]);
});

it("doesn't send what was compressed before a file changed", async () => {
  const headers = "Accept-Encoding: gzip\r\n";
  const tags = [(await ask("/app/sky.hdr", { headers })).header("etag"), (await ask("/app/sky.hdr")).header("etag")];
  expect(new Set(tags).size).toBe(2);
  const later = new Date(Date.now() + 5000);
  await utimes(join(folder, "site/app/sky.hdr"), later, later);
  expect((await ask("/app/sky.hdr", { headers })).body).toBe("as bright as day");
});

it("says what a file is and how long it may be kept", async () => {
  const [page, code, missing] = await Promise.all(
    ["/", "/app/bundle/main-3f.js", "/app/bundle/gone-1a.js"].map((path) => ask(path)),
  );
  expect([page.header("content-type"), page.header("cache-control")]).toEqual(["text/html; charset=utf-8", "no-cache"]);
  expect([code.header("content-type"), code.header("cache-control")]).toEqual([
    "text/javascript; charset=utf-8",
    "public, max-age=31536000, immutable",
  ]);
  expect([missing.header("cache-control"), missing.header("x-content-type-options")]).toEqual(["no-cache", "nosniff"]);
});

it("lets nothing foreign near any page, and tells nobody of one whose address holds a secret", async () => {
  const pages = await Promise.all(
    ["/en/password", "/passwort", "/impressum", "/g/ABC-DEF", "/nowhere"].map((path) => ask(path)),
  );
  expect(pages.map(({ header }) => header("content-security-policy"))).toEqual(
    pages.map(() => expect.stringMatching(/^default-src 'none'; .*frame-ancestors 'none'$/)),
  );
  expect(pages.map(({ header }) => header("referrer-policy"))).toEqual([
    "no-referrer",
    "no-referrer",
    undefined,
    undefined,
    undefined,
  ]);
});

it("sends a file again only after it has changed", async () => {
  const tag = (await ask("/")).header("etag");
  const known = { headers: `If-None-Match: "other", W/${tag}\r\n` };
  expect(await ask("/", known)).toMatchObject({ status: 304, body: "" });
  await writeFile(join(folder, "site/index.html"), "new landing");
  expect(await ask("/", known)).toMatchObject({ status: 200, body: "new landing" });
  await writeFile(join(folder, "site/index.html"), files["site/index.html"]);
});

it("only reads", async () => {
  const head = await ask("/", { method: "HEAD" });
  expect([head.status, head.body, head.header("content-length")]).toEqual([200, "", "7"]);
  expect((await ask("/", { method: "POST" })).status).toBe(405);
});

it("names who runs this installation, as text and only where somebody is named", async () => {
  const page =
    "<!--# if operator -->{{operator}}<!--# if phone -->, {{phone}}<!--# end phone --><!--# end operator --><!--# unless operator -->nobody<!--# end operator -->, {{rideDays}} days";
  await writeFile(join(folder, "site/impressum.html"), page);
  expect((await ask("/impressum")).body).toBe("nobody, 30 days");
  expect(fillPage(page, pageFacts({ operator: { operator: "Rad & <b>Tat</b>" } }))).toBe(
    "Rad &amp; &lt;b&gt;Tat&lt;/b&gt;, 30 days",
  );
  await writeFile(join(folder, "site/impressum.html"), files["site/impressum.html"]);
});
