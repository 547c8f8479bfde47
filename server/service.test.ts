import { expect, it, onTestFinished } from "vitest";
import { version } from "../package.json";
import { startService } from "../tests/tools/service";

it("says that it is there, and answers for all of its addresses", async () => {
  const service = await startService();
  onTestFinished(service.close);
  const status = await fetch(`${service.url}/api/status`);
  expect([status.status, await status.json()]).toEqual([200, { ok: true, name: "Tarnwell", version }]);
  for (const path of ["/konto/v1/nothing", "/api/nothing", "/strava/nothing"]) {
    const reply = await fetch(service.url + path);
    expect([reply.status, await reply.json()]).toEqual([404, { error: "not_found" }]);
  }
  expect(await (await fetch(`${service.url}/impressum`)).text()).toBe("");
});
