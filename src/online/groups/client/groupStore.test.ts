import { afterEach, expect, it, vi } from "vitest";
import { FakeStorage } from "../../../../tests/tools/fakeStorage";

afterEach(() => { vi.unstubAllGlobals(); });

async function loadPage(storage: Storage) {
  vi.stubGlobal("localStorage", storage);
  vi.resetModules();
  return import("./groupStore");
}

it("proves a finish as the same rider's after a reload, but not in another ride or as somebody else", async () => {
  const [own, other] = [new FakeStorage(), new FakeStorage()];
  const startAt = Date.UTC(2026, 6, 1, 16);
  const token = (await loadPage(own)).finishToken(startAt);
  const page = await loadPage(own);
  expect(page.finishToken(startAt)).toBe(token);
  expect(page.finishToken(startAt + 60_000)).not.toBe(token);
  expect((await loadPage(other)).finishToken(startAt)).not.toBe(token);
});
