import { once } from "node:events";
import type { RequestListener, ServerResponse } from "node:http";
import { connect } from "node:net";
import { expect, it, onTestFinished, vi } from "vitest";
import { startService } from "../tests/tools/service";

it("lets go of a client that never reads", async () => {
  const answers: ServerResponse[] = [];
  const site: RequestListener = (_, response) => {
    answers.push(response.end(Buffer.alloc(64_000_000)));
  };
  const service = await startService({ site, silenceMs: 300 });
  const client = connect(Number(new URL(service.url).port), "127.0.0.1")
    .on("error", () => {})
    .pause();
  client.write("GET /world.glb HTTP/1.1\r\nHost: a\r\n\r\n");
  await expect.poll(() => answers[0]?.closed).toBe(true);
  client.resume();
  await once(client, "close");
  expect(client.bytesRead).toBeLessThan(64_000_000);
  await service.close();
});

it("keeps connections for whoever asks again", async () => {
  const service = await startService();
  expect((await fetch(service.url)).headers.get("Keep-Alive")).toBe("timeout=120");
  await service.close();
});

it("ends once it has answered what was asked before", async () => {
  const answers: ServerResponse[] = [];
  const service = await startService({
    silenceMs: 1e9,
    site: (_, response) => {
      answers.push(response);
    },
  });
  const answer = fetch(service.url);
  await expect.poll(() => answers.length).toBe(1);
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout", "setInterval", "clearInterval"] });
  onTestFinished(() => {
    vi.useRealTimers();
  });
  const closed = service.close();
  vi.advanceTimersByTime(60_000);
  answers[0].end("Ada");
  expect(await (await answer).text()).toBe("Ada");
  await closed;
});
