import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { scriptedAccount, sessionOf } from "../../../tests/tools/scriptedAccount";
import { sleep } from "../../core/sleep";
import { AccountClient } from "../client/accountClient";
import { heldVault } from "./vaults";

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

it.each([
  { system: "fails", answer: () => Promise.reject(new Error("no key store")), nothing: null },
  { system: "never answers", answer: () => new Promise<never>(() => {}), nothing: undefined },
])("keeps the session for as long as the page lives when the system $system", async ({ answer, nothing }) => {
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
  expect(await told).toEqual([nothing, "token", nothing]);
});

it.each([
  { afterS: 20, first: "ok" },
  { afterS: 40, first: "offline" },
])(
  "a busy disk that gives the session after $afterS s costs nobody the sign-in: first $first",
  async ({ afterS, first }) => {
    const { fetch } = scriptedAccount({ "POST /refresh": [200, sessionOf("ada")] });
    const done = async () => true;
    const found = sleep(afterS * 1000).then(() => "token");
    const account = new AccountClient({
      base: "",
      client: "windows",
      fetch,
      vault: heldVault({ load: () => found, save: done, clear: done }),
    });
    const start = account.refresh();
    await vi.advanceTimersByTimeAsync(45_000);
    expect([await start, await account.refresh()]).toEqual([first, "ok"]);
  },
);
