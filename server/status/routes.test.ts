import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, it, onTestFinished } from "vitest";
import { openDatabase } from "../storage/database";
import { statusRoutes } from "./routes";

it("doesn't claim to be well without its database", async () => {
  const folder = await mkdtemp(join(tmpdir(), "tarnwell-"));
  onTestFinished(() => rm(folder, { recursive: true }));
  const database = openDatabase(join(folder, "tarnwell.db"));
  const [status] = statusRoutes(database);
  database.close();
  expect(await status.handle({ params: {}, query: new URLSearchParams(), headers: {}, remoteAddress: "", body: undefined }))
    .toEqual({ status: 503, body: { error: "server" } });
});
