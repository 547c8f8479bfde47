import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { FakeStorage } from "../../../tests/tools/fakeStorage";
import { Emitter } from "../../core/emitter";
import { normaliseSettings, syncedRiderKeys, syncedSettingsKeys, type AppSettings } from "../../core/settings";
import { sleep } from "../../core/sleep";
import { TextStore } from "../../core/storage";
import { membersOf } from "../client/values";
import type { ApiResult } from "../client/results";
import type { AccountState } from "../session/accountState";
import { canonicalHash } from "./canonicalJson";
import { settingsSyncSource } from "./settingsSource";
import { startSync } from "./startSync";
import { SyncDocument } from "./syncDocument";
import { SyncMarks } from "./syncMarks";

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

/** A device with settings of its own, and a service that holds documents by their key. */
function device(documents: Record<string, { rev: number; value: unknown }> = {}, storage = new FakeStorage()) {
  const asked: string[] = [];
  const [onChange, onlineSignIn, connected, accountChanged] = [
    new Emitter(),
    new Emitter(),
    new Emitter(),
    new Emitter<AccountState>(),
  ];
  const state = {
    offline: false,
    isReachable: true,
    losesReplies: false,
    isReplaced: false,
    tellsRevision: true,
    delayMs: 0,
    room: Infinity,
    meanwhile: () => {},
  };
  const account: AccountState = { phase: "in", me: null, reason: "none", expired: false, offline: false };
  const holder = {
    settings: normaliseSettings(),
    onChange,
    applySettings(settings: AppSettings) {
      holder.settings = settings;
      onChange.emit();
    },
  };
  const answer = async (request: string, result: () => ApiResult): Promise<ApiResult> => {
    asked.push(request);
    if (state.delayMs > 0) await sleep(state.delayMs);
    const reply = state.isReachable ? result() : null;
    state.meanwhile();
    return reply && !state.losesReplies ? reply : { ok: false, status: 0, error: "offline", data: null };
  };
  let flush: (() => Promise<unknown>) | null = null;
  const stop = startSync({
    sources: [
      settingsSyncSource("settings", syncedSettingsKeys, holder),
      settingsSyncSource("rider", syncedRiderKeys, holder),
    ],
    store: new TextStore(() => storage),
    client: {
      getData: (key) =>
        answer(`GET ${key}`, () =>
          key in documents
            ? { ok: true, status: 200, data: structuredClone(documents[key]) }
            : { ok: false, status: 404, error: "not_found", data: null },
        ),
      putData: (key, baseRev, value) =>
        answer(`PUT ${key} ${baseRev}`, () => {
          if (state.isReplaced) return { ok: true, status: 204, data: null };
          if (JSON.stringify(value).length > state.room)
            return { ok: false, status: 413, error: "too_large", data: null };
          const { rev, ...stored } = documents[key] ?? { rev: 0 };
          if (rev !== baseRev)
            return { ok: false, status: 409, error: "conflict", data: { rev, ...structuredClone(stored) } };
          documents[key] = { rev: rev + 1, value: structuredClone(value) };
          return { ok: true, status: 200, data: state.tellsRevision ? { rev: rev + 1 } : {} };
        }),
    },
    session: {
      getAccountState: () => ({ ...account, offline: state.offline }),
      onAccountState: (listener) => accountChanged.on(listener),
      onOnlineSignIn: (listener) => onlineSignIn.on(listener),
      setSyncFlush: (next) => {
        flush = next;
      },
    },
    onConnected: (listener) => connected.on(listener),
  });
  const change = (fields: Partial<AppSettings>) => holder.applySettings({ ...holder.settings, ...fields });
  const pass = async (ms = 0) => {
    await vi.advanceTimersByTimeAsync(ms);
    return asked.splice(0);
  };
  const confirm = () => {
    account.me = { id: "ada", email: "ada@tarnwell.test", name: "Ada", emailVerified: true, createdAt: 0 };
    accountChanged.emit(account);
  };
  return {
    holder,
    change,
    pass,
    state,
    confirm,
    connected,
    onlineSignIn,
    stop,
    flush: () => flush?.(),
    storage,
    documents,
  };
}

it("hashes equal values alike", () => {
  expect([{}, null].map(canonicalHash)).toEqual(["2.5465b825", "4.77074ba4"]);
  expect(canonicalHash({ b: [1, undefined], a: { c: 1.5, d: undefined } })).toBe(
    canonicalHash({ a: { c: 1.5 }, b: [1, null] }),
  );
});

it("doesn't go through years of rides again for a mark of the next one", async () => {
  let reads = 0;
  const ride = {
    get title() {
      reads++;
      return "Domrunde";
    },
  };
  const progress = { ledger: { ride }, segments: {} };
  const sent: unknown[] = [];
  const document = new SyncDocument<object>(
    {
      key: "progress",
      read: () => ({ ...progress }),
      write() {},
      parse: () => null,
      merge: (local) => local,
      onChange: () => () => {},
    },
    {
      getData: async () => ({ ok: false, status: 404, error: "not_found", data: null }),
      putData: async (_key, baseRev, value) => {
        sent.push(value);
        return { ok: true, status: 200, data: { rev: baseRev + 1 } };
      },
    },
    new SyncMarks(new TextStore(() => new FakeStorage())),
  );
  await document.pull();
  reads = 0;
  progress.segments = { mark: { timeS: 60 } };
  await document.push();
  await document.push();
  expect([sent.length, reads]).toEqual([2, 0]);
});

it("stores everything once, and asks only for news after the next start", async () => {
  const first = device();
  expect(await first.pass()).toEqual(["GET settings", "PUT settings 0", "GET rider", "PUT rider 0"]);
  first.stop();
  const next = device(first.documents, first.storage);
  expect(await next.pass(600_000)).toEqual(["GET settings", "GET rider"]);
  next.stop();
});

it("ends at once, so that a sync started right after it sends everything only once", async () => {
  const first = device();
  first.stop();
  const next = device(first.documents, first.storage);
  expect(await next.pass()).toEqual(["GET settings", "PUT settings 0", "GET rider", "PUT rider 0"]);
  expect(await first.pass()).toEqual(["GET settings"]);
  next.stop();
});

it("sends a hundred quick changes at once, and nothing for what belongs to this device", async () => {
  const { change, pass, stop, documents } = device();
  await pass();
  for (let i = 0; i < 100; i++) {
    change({ musicVolume: i / 100 });
    await vi.advanceTimersByTimeAsync(20);
  }
  expect(await pass(60_000)).toEqual(["PUT settings 1"]);
  expect(documents.settings.value).toMatchObject({ musicVolume: 0.99 });
  change({ graphics: "low", riderName: "Ada" });
  expect(await pass(60_000)).toEqual([]);
  change({ music: false });
  stop();
  change({ music: true });
  expect(await pass(600_000)).toEqual([]);
  expect(vi.getTimerCount()).toBe(0);
});

it("a new device takes the stored settings, except for what was changed on it before they came", async () => {
  const stored = { theme: "dark", ftpW: 9000, riderKg: 60 };
  const { holder, change, pass, stop, documents } = device({
    settings: { rev: 7, value: stored },
    rider: { rev: 1, value: "broken" },
  });
  change({ riderKg: 80, bikeType: "gravel" });
  await pass();
  expect(holder.settings).toMatchObject({ theme: "dark", ftpW: 600, riderKg: 80, bikeType: "gravel" });
  expect(documents).toMatchObject({
    settings: { rev: 8, value: { theme: "dark", riderKg: 80 } },
    rider: { rev: 2, value: { bikeType: "gravel" } },
  });
  stop();
});

it("fetches everything only once on a slow line, and sends what has changed meanwhile", async () => {
  const { change, pass, state, onlineSignIn, stop, documents } = device({
    settings: { rev: 7, value: { theme: "dark" } },
    rider: { rev: 1, value: { bikeType: "gravel" } },
  });
  await pass();
  documents.settings = { rev: 9, value: { ...membersOf(documents.settings.value), riderKg: 60 } };
  state.delayMs = 4000;
  onlineSignIn.emit();
  expect(await pass(30_000)).toEqual(["GET settings", "GET rider"]);
  onlineSignIn.emit();
  await pass(4500);
  change({ music: false });
  expect(await pass(30_000)).toEqual(["PUT settings 9"]);
  // A second sign-in does fetch everything again: another device may have stored something since.
  onlineSignIn.emit();
  onlineSignIn.emit();
  expect(await pass(30_000)).toEqual(["GET settings", "GET rider", "GET settings", "GET rider"]);
  stop();
});

it("tries again two minutes after a failure, with the connection, and before signing out", async () => {
  const { change, pass, state, connected, flush, stop } = device();
  await pass();
  state.isReachable = false;
  change({ music: false });
  expect(await pass(122_000)).toEqual(["PUT settings 1"]);
  expect(await pass(2000)).toEqual(["PUT settings 1"]);
  state.isReachable = true;
  connected.emit();
  expect(await pass()).toEqual(["PUT settings 1"]);

  state.offline = true;
  change({ music: true });
  connected.emit();
  expect(await pass(600_000)).toEqual([]);
  state.offline = false;
  await flush();
  expect(await pass()).toEqual(["PUT settings 2"]);
  stop();
});

it("counts revisions by itself where the service tells none", async () => {
  const { change, pass, state, stop } = device();
  await pass();
  state.tellsRevision = false;
  change({ music: false });
  expect(await pass(600_000)).toEqual(["PUT settings 1"]);
  change({ music: true });
  expect(await pass(600_000)).toEqual(["PUT settings 2"]);
  stop();
});

it("sends a setting again when a filter has taken it in the service's place", async () => {
  const { change, pass, state, stop, documents } = device();
  await pass();
  state.isReplaced = true;
  change({ theme: "dark" });
  expect(await pass(3000)).toEqual(["PUT settings 1"]);
  state.isReplaced = false;
  expect(await pass(120_000)).toEqual(["PUT settings 1"]);
  expect(documents.settings.value).toMatchObject({ theme: "dark" });
  stop();
});

it("doesn't send again what the service finds too large, until it has changed or the address is confirmed", async () => {
  const { change, pass, state, confirm, connected, onlineSignIn, stop } = device();
  await pass();
  state.room = 10;
  change({ music: false });
  expect(await pass(5000)).toEqual(["PUT settings 1"]);
  connected.emit();
  expect(await pass(600_000)).toEqual([]);
  onlineSignIn.emit();
  expect(await pass(600_000)).toEqual(["GET settings", "GET rider"]);
  change({ musicVolume: 0.1 });
  expect(await pass(600_000)).toEqual(["PUT settings 1"]);
  state.room = Infinity;
  confirm();
  expect(await pass(600_000)).toEqual(["PUT settings 1"]);
  stop();
});

it("a setting changed back after its reply got lost stays changed back", async () => {
  const { holder, change, pass, state, onlineSignIn, stop, documents } = device();
  await pass();
  state.losesReplies = true;
  change({ theme: "dark" });
  await pass(3000);
  expect(documents.settings.value).toMatchObject({ theme: "dark" });
  change({ theme: "system" });
  state.losesReplies = false;
  onlineSignIn.emit();
  await pass();
  expect([holder.settings.theme, documents.settings]).toMatchObject(["system", { value: { theme: "system" } }]);
  stop();
});

it("keeps what changes while a conflict is being answered", async () => {
  const { holder, change, pass, state, stop, documents } = device();
  await pass();
  documents.settings = { rev: 2, value: { ...membersOf(documents.settings.value), theme: "dark" } };
  change({ riderKg: 80 });
  state.meanwhile = () => {
    state.meanwhile = () => {};
    change({ riderKg: 81, music: false });
  };
  await pass(6000);
  expect(holder.settings).toMatchObject({ theme: "dark", riderKg: 81, music: false });
  expect(documents.settings.value).toMatchObject({ theme: "dark", riderKg: 81, music: false });
  stop();
});

it("two tabs of one browser don't undo each other's settings", async () => {
  const one = device();
  await one.pass();
  const other = device(one.documents, one.storage);
  await other.pass();
  other.change({ theme: "dark" });
  await other.pass(3000);
  one.change({ musicVolume: 0.5 });
  await one.pass(3000);
  expect(membersOf(one.documents.settings.value)).toMatchObject({ theme: "dark", musicVolume: 0.5 });
  expect(one.holder.settings.theme).toBe("dark");
  one.stop();
  other.stop();
});
