import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, expect, it } from "vitest";
import { answerFile } from "./files";

const around = mkdtempSync(join(tmpdir(), "tarnwell-files-"));
const folder = join(around, "host");
mkdirSync(join(folder, "music"), { recursive: true });
mkdirSync(join(around, "hostile"));
writeFileSync(join(folder, "index.html"), "start");
writeFileSync(join(folder, "music/im Flow.ogg"), "0123456789");
for (const secret of ["main.cjs", "hostile/main.cjs"]) writeFileSync(join(around, secret), "secret");
afterAll(() => rmSync(around, { recursive: true }));

const ask = (path: string, headers = {}) =>
  answerFile(folder, new Request(`app://tarnwell${path}`, { headers }), "default-src 'none'");

it.each([
  { path: "/", status: 200, text: "start", type: "text/html; charset=utf-8", policy: "default-src 'none'" },
  {
    path: "/index.html?x#g=ABC234",
    status: 200,
    text: "start",
    type: "text/html; charset=utf-8",
    policy: "default-src 'none'",
  },
  { path: "/music/im%20Flow.ogg", status: 200, text: "0123456789", type: "audio/ogg", policy: null },
  ...[
    "/gone.js",
    "/music",
    "/music/",
    "/%00",
    "/..%2fmain.cjs",
    "/..%2fhostile%2fmain.cjs",
    "/music/..%2f..%2fmain.cjs",
  ].map((path) => ({ path, status: 404, text: "Nicht gefunden", type: "text/plain;charset=UTF-8", policy: null })),
])("answers $path with $status", async ({ path, status, text, type, policy }) => {
  const answer = await ask(path);
  expect([
    answer.status,
    await answer.text(),
    answer.headers.get("content-type"),
    answer.headers.get("content-security-policy"),
  ]).toEqual([status, text, type, policy]);
});

it.each([
  { range: "bytes=4-", status: 206, text: "456789", part: "bytes 4-9/10" },
  { range: "bytes=0-0", status: 206, text: "0", part: "bytes 0-0/10" },
  { range: "bytes=10-", status: 416, text: "", part: "bytes */10" },
])("lets music jump to $range", async ({ range, status, text, part }) => {
  const answer = await ask("/music/im%20Flow.ogg", { range });
  expect([answer.status, await answer.text(), answer.headers.get("content-range")]).toEqual([status, text, part]);
  if (status === 206) expect(answer.headers.get("content-length")).toBe(String(text.length));
});
