import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { FakeStorage } from "../../../tests/tools/fakeStorage";
import { scriptedAccount, sessionOf, type Answer } from "../../../tests/tools/scriptedAccount";
import { AccountStorage } from "../../core/accountStorage";
import { Emitter } from "../../core/emitter";
import { TextStore } from "../../core/storage";
import { AccountClient, noVault } from "../client/accountClient";
import { createAccountSession } from "./accountSession";

const now = 1_800_000_000_000;
const day = 24 * 3_600_000;
const minute = 60_000;

beforeEach(() => {
  vi.useFakeTimers({ now });
});
afterEach(() => {
  vi.useRealTimers();
});

/** A browser in which somebody may have been signed in before. `open` loads the page. */
function browser(answers: Record<string, Answer>, remembered?: { name: string; onlineAt: number }) {
  const service = scriptedAccount(answers);
  const storage = new FakeStorage();
  if (remembered) {
    storage.setItem("tarnwell.konto.raum.v1", remembered.name);
    storage.setItem(
      "tarnwell.konto.zuletzt.v1",
      JSON.stringify({ me: sessionOf(remembered.name).me, onlineAt: remembered.onlineAt }),
    );
  }
  async function open() {
    const store = new TextStore(() => storage);
    const accounts = new AccountStorage(store);
    const client = new AccountClient({ base: "", client: "web", fetch: service.fetch, vault: noVault });
    const connected = new Emitter();
    const page = { reloads: 0, signIns: 0, deletedDbs: [] as string[] };
    const session = createAccountSession({
      client,
      store,
      accounts: {
        currentId: () => accounts.currentId(),
        adopt: (id) => accounts.adopt(id),
        wipe: (id) => accounts.wipe(id),
        deleteDb: async (id) => {
          page.deletedDbs.push(id);
        },
        onDeletedElsewhere: () => () => {},
      },
      reloadApp: () => {
        page.reloads++;
      },
      onConnected: (listener) => connected.on(listener),
    });
    session.onOnlineSignIn(() => {
      page.signIns++;
    });
    await session.startAccountSession();
    return { ...session, client, connected, page };
  }
  return { ...service, storage, open, last: () => storage.getItem("tarnwell.konto.zuletzt.v1") };
}

const ada = [200, sessionOf("ada")] as const;
const bob = [200, sessionOf("bob")] as const;

it.each([
  { refresh: ada, last: 30, opens: "in, online" },
  { refresh: "nothing", last: 6, opens: "in, offline" },
  { refresh: [503], last: 6, opens: "in, offline" },
  { refresh: "nothing", last: 8, opens: "signin, offline" },
  { refresh: "nothing", last: (-4 * minute) / day, opens: "in, offline" },
  { refresh: "nothing", last: (-6 * minute) / day, opens: "signin, offline" },
  { refresh: "nothing", last: undefined, opens: "signin, none" },
  { refresh: [401], last: 1, opens: "signin, expired" },
  { refresh: [401], last: undefined, opens: "signin, none" },
] as const)("last online $last days ago, refresh answered with $refresh: $opens", async ({ refresh, last, opens }) => {
  const { open, last: stored } = browser(
    { "POST /refresh": refresh },
    last === undefined ? undefined : { name: "ada", onlineAt: now - last * day },
  );
  const { phase, offline, reason, me } = (await open()).getAccountState();
  expect(`${phase}, ${phase === "in" ? (offline ? "offline" : "online") : reason}`).toBe(opens);
  expect(me?.id).toBe(phase === "in" ? "ada" : undefined);
  expect(stored() === null).toBe(reason === "expired" || last === undefined);
});

it("comes back online with the connection, once", async () => {
  const { open, answers } = browser({ "POST /refresh": "nothing" }, { name: "ada", onlineAt: now - day });
  const { getAccountState, connected, page } = await open();
  await vi.advanceTimersByTimeAsync(5 * minute);
  expect(getAccountState().offline).toBe(true);
  answers["POST /refresh"] = ada;
  connected.emit();
  connected.emit();
  await vi.advanceTimersByTimeAsync(0);
  expect([getAccountState().offline, page.signIns]).toEqual([false, 1]);
  expect(vi.getTimerCount()).toBe(0);
});

it("one tab never continues with the session of another", async () => {
  const { open, answers } = browser({ "POST /refresh": ada, "GET /me": [401] });
  const tab = await open();
  answers["POST /refresh"] = bob;
  expect(await tab.client.fetchMe()).toMatchObject({ ok: false, status: 401 });
  expect(tab.getAccountState()).toMatchObject({ phase: "in", me: { id: "ada" }, offline: true, expired: true });
  expect(tab.page.reloads).toBe(0);
  // The browser's cookie is Bob's by now. The next page finds Ada's data and reloads; only the one after it opens.
  await tab.signInAgain();
  const [next, last] = [await open(), await open()];
  expect([next.getAccountState().phase, next.page.reloads]).toEqual(["checking", 1]);
  expect(last.getAccountState()).toMatchObject({ phase: "in", me: { id: "bob" }, offline: false });
});

it.each([
  { heard: "nothing" },
  // A web filter has answered in the service's place.
  { heard: [204] },
] as const)(
  "whoever signs out stays signed out, also when the service hasn't heard of it: $heard",
  async ({ heard }) => {
    const { open, answers, asked, last } = browser({ "POST /refresh": ada, "POST /logout": heard, "POST /login": ada });
    const tab = await open();
    tab.setSyncFlush(() => new Promise(() => {}));
    const signedOut = tab.signOut();
    await vi.advanceTimersByTimeAsync(3900);
    expect(asked).not.toContain("POST /logout");
    await vi.advanceTimersByTimeAsync(200);
    await signedOut;
    expect([tab.page.reloads, last()]).toEqual([1, null]);

    answers["POST /logout"] = [204];
    asked.length = 0;
    const next = await open();
    expect(next.getAccountState()).toMatchObject({ phase: "signin", reason: "none" });
    expect(asked).toEqual(["POST /refresh", "POST /logout"]);

    expect(await next.signIn("ada@tarnwell.test", "zwölf Kurbeln")).toBeNull();
    expect((await open()).getAccountState().phase).toBe("in");
  },
);

it.each([
  { line: "comes back", refresh: ada },
  { line: "is gone", refresh: "nothing" },
] as const)(
  "whoever closes the page before it has signed out stays signed out, when the line $line",
  async ({ refresh }) => {
    const { open, answers } = browser({ "POST /refresh": ada, "POST /logout": "nothing" });
    const tab = await open();
    tab.setSyncFlush(() => new Promise(() => {}));
    void tab.signOut();
    answers["POST /refresh"] = refresh;
    expect((await open()).getAccountState()).toMatchObject({ phase: "signin", reason: "none" });
  },
);

it("deletes an account's data only with the right password", async () => {
  const { open, answers, storage } = browser({
    "POST /refresh": ada,
    "DELETE /me": [401, { error: "bad_credentials" }],
  });
  const { deleteAccountAndData, page } = await open();
  storage.setItem("konto:ada:quenmark.settings.v1", "{}");
  storage.setItem("konto:bob:quenmark.settings.v1", "{}");
  expect(await deleteAccountAndData("falsch")).toBe("bad_credentials");
  expect([page, storage.getItem("konto:ada:quenmark.settings.v1")]).toEqual([
    { reloads: 0, signIns: 1, deletedDbs: [] },
    "{}",
  ]);
  answers["DELETE /me"] = [204];
  expect(await deleteAccountAndData("zwölf Kurbeln")).toBeNull();
  expect(page).toMatchObject({ reloads: 1, deletedDbs: ["ada"] });
  expect([...storage.texts.keys()].filter((key) => key.includes("ada"))).toEqual([]);
  expect(storage.getItem("konto:bob:quenmark.settings.v1")).toBe("{}");
});
