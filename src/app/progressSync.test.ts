import { expect, it } from "vitest";
import { FakeStorage } from "../../tests/tools/fakeStorage";
import type { AccountClient } from "../account/client/accountClient";
import { SyncDocument } from "../account/sync/syncDocument";
import { SyncMarks } from "../account/sync/syncMarks";
import { TextStore } from "../core/storage";
import { ProgressStore } from "../training/progress/progressStore";
import { progressSyncSource } from "./progressSync";

/** Stands in for the account service: holds one document and counts its revisions. */
function account() {
  let stored: { rev: number; value: unknown } | undefined;
  return {
    isFetchable: true,
    get value() {
      return stored?.value;
    },
    set value(value) {
      stored = { rev: (stored?.rev ?? 0) + 1, value };
    },
    async getData() {
      if (!this.isFetchable) return { ok: false, status: 502 };
      return stored ? { ok: true, status: 200, data: structuredClone(stored) } : { ok: false, status: 404 };
    },
    async putData(_: string, rev: number, value: unknown) {
      if (rev !== (stored?.rev ?? 0)) return { ok: false, status: 409, data: structuredClone(stored) };
      stored = { rev: rev + 1, value: structuredClone(value) };
      return { ok: true, status: 200, data: { rev: stored.rev } };
    },
  };
}

function device(service: ReturnType<typeof account>) {
  const storage = new FakeStorage();
  const store = new ProgressStore({ load: () => null, save: () => {} });
  const ride = (id: string) =>
    store.award({ id, at: 1, kind: "free", title: "", durationS: 600, distM: 5000, ascentM: 0, done: {} });
  /** Starts the sync anew, as the next start of the program does. */
  const start = () =>
    new SyncDocument(
      progressSyncSource(store),
      service as unknown as AccountClient,
      new SyncMarks(new TextStore(() => storage)),
    );
  return { store, ride, start, document: start() };
}

it("brings the rides of two devices together", async () => {
  const service = account();
  const [phone, desk] = [device(service), device(service)];
  phone.ride("a");
  desk.ride("b");
  for (const { document } of [phone, desk, phone]) expect(await document.pull()).toBe("ok");
  expect([phone.store.points, desk.store.points]).toEqual([100, 100]);
  expect([phone, desk].map(({ document }) => document.dirty())).toEqual([false, false]);

  // What a failed first fetch has missed comes with the next exchange, although there is nothing to send.
  const restarted = phone.start();
  service.isFetchable = false;
  expect(await restarted.pull()).toBe("error");
  service.isFetchable = true;
  desk.ride("c");
  await desk.document.push();
  await restarted.push();
  expect(phone.store.points).toBe(150);
});

it("never overwrites what a newer program has stored", async () => {
  const service = account();
  const newer = { v: 2, ledger: { z: { kind: "free", pts: 70 } }, medals: ["of tomorrow"] };
  service.value = newer;
  const old = device(service);
  old.ride("a");
  await old.document.pull();
  await old.document.push();
  expect(old.store.points).toBe(120);
  const restarted = old.start();
  service.isFetchable = false;
  expect(await restarted.pull()).toBe("error");
  service.isFetchable = true;
  expect(await restarted.push()).toBe("ok");
  expect(service.value).toEqual(newer);
});
