import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, it, onTestFinished } from "vitest";
import { openDatabase } from "../storage/database";
import { statusRoutes } from "./routes";

const megabyte = 1024 * 1024;

it.each([
  { state: "all is well", free: 101 * megabyte, status: 200 },
  { state: "the disk is nearly full", free: 99 * megabyte, status: 503 },
  { state: "nobody knows how full the disk is", status: 200 },
  { state: "the database is gone", free: 101 * megabyte, isClosed: true, status: 503 },
])("answers $status when $state", async ({ free, isClosed, status }) => {
  const folder = await mkdtemp(join(tmpdir(), "tarnwell-"));
  onTestFinished(() => rm(folder, { recursive: true }));
  const database = openDatabase(join(folder, "tarnwell.db"));
  const [route] = statusRoutes(database, async () => free === undefined ? null : { total: 1000 * megabyte, free });
  if (isClosed) database.close();
  else onTestFinished(() => database.close());
  const reply = await route.handle({ params: {}, query: new URLSearchParams(), headers: {}, remoteAddress: "", body: undefined });
  expect(reply).toMatchObject({ status, body: status === 200 ? { ok: true } : { error: "server" } });
});
