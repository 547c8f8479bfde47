import { expect, it } from "vitest";
import { emptyDatabase } from "../../tests/tools/emptyDatabase";
import { statusRoutes } from "./routes";

const megabyte = 1024 * 1024;

it.each([
  { state: "all is well", free: 101 * megabyte, status: 200 },
  { state: "the disk is nearly full", free: 99 * megabyte, status: 503 },
  { state: "nobody knows how full the disk is", status: 200 },
  { state: "the database is gone", free: 101 * megabyte, isClosed: true, status: 503 },
])("answers $status when $state", async ({ free, isClosed, status }) => {
  const database = emptyDatabase();
  const [route] = statusRoutes(database, async () => (free === undefined ? null : { total: 1000 * megabyte, free }));
  if (isClosed) database.close();
  const reply = await route.handle({
    params: {},
    query: new URLSearchParams(),
    headers: {},
    remoteAddress: "",
    body: undefined,
  });
  expect(reply).toMatchObject({ status, body: status === 200 ? { ok: true } : { error: "server" } });
});
