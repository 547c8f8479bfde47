import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { sleep } from "../../core/sleep";
import { heldVault } from "./vaults";

beforeEach(() => { vi.useFakeTimers(); });
afterEach(() => { vi.useRealTimers(); });

it.each([
  { system: "fails", answer: () => Promise.reject(new Error("no key store")) },
  { system: "never answers", answer: () => new Promise<never>(() => {}) },
])("keeps the session for as long as the page lives when the system $system", async ({ answer }) => {
  const vault = heldVault({ load: answer, save: answer, clear: answer });
  const story = async () => {
    const before = await vault.load();
    await vault.save("token");
    const signedIn = await vault.load();
    await vault.clear();
    return [before, signedIn, await vault.load()];
  };
  const told = story();
  await vi.advanceTimersByTimeAsync(120_000);
  expect(await told).toEqual([null, "token", null]);
});

it("waits for the session of a laptop whose disk is busy", async () => {
  const done = async () => true;
  const told = heldVault({ load: () => sleep(20_000).then(() => "token"), save: done, clear: done }).load();
  await vi.advanceTimersByTimeAsync(20_000);
  expect(await told).toBe("token");
});
