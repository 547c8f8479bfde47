import { afterEach, expect, it, vi } from "vitest";
import { FakeStorage } from "../../../../tests/tools/fakeStorage";
import type { GroupRide } from "../protocol/rides";

afterEach(() => {
  vi.unstubAllGlobals();
});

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

it("keeps what is sound of a damaged store, and each account's friends apart", async () => {
  const storage = new FakeStorage({
    "tarnwell.konto.raum.v1": "ada",
    "konto:ada:tarnwell.groups.v1": JSON.stringify({
      key: "nonsense",
      code: "ABC234",
      friends: [{ code: "BEN234", name: "Ben" }, { code: "BEN234", name: "Bert" }, { code: "B0" }, null],
      rides: [{ code: "RYDE22", start: 1, title: 99, route: "x" }],
      notify: 1,
    }),
  });
  const { groupStore, addFriend, updateGroupStore } = await loadPage(storage);
  const { key, ...kept } = groupStore();
  expect(kept).toEqual({
    code: "ABC234",
    friends: [{ code: "BEN234", name: "Ben" }],
    rides: [],
    reminded: [],
    notify: false,
  });
  expect(key).toMatch(/^[0-9a-f]{32}$/);
  expect([
    addFriend({ code: "ABC234", name: "Ada" }),
    addFriend({ code: "BEN234", name: "Benno" }),
    groupStore().friends,
  ]).toEqual([false, true, [{ code: "BEN234", name: "Benno" }]]);
  updateGroupStore({
    friends: Array.from({ length: 100 }, (_, i) => ({ code: `AAAA${Math.floor(i / 8) + 2}${(i % 8) + 2}`, name: "" })),
  });
  expect(addFriend({ code: "CYRA22", name: "Cora" })).toBe(false);

  const { adoptAccount } = await import("../../../core/accountStorage");
  adoptAccount("ben");
  expect(groupStore()).toMatchObject({ code: null, friends: [] });
  adoptAccount("ada");
  expect(groupStore()).toMatchObject({ key, code: "ABC234" });
});

it("keeps a friend who was added in another tab", async () => {
  const storage = new FakeStorage();
  const [first, second] = [await loadPage(storage), await loadPage(storage)];
  const { key } = first.groupStore();
  expect(second.groupStore().key).toBe(key);
  second.addFriend({ code: "BEN234", name: "Ben" });
  first.updateGroupStore({ notify: true });
  expect([first, second].map((tab) => tab.groupStore())).toEqual(
    Array(2).fill(expect.objectContaining({ key, notify: true, friends: [{ code: "BEN234", name: "Ben" }] })),
  );
});

it("remembers the rides that the rider takes part in, the latest fifty", async () => {
  const { mergeJoinedRides } = await loadPage(new FakeStorage());
  const ride = (code: string, start: number, joined = true) =>
    ({ code, start, joined, title: 0, route: "x" }) as GroupRide;
  const codes = (fresh: GroupRide[], replaceAll: boolean) =>
    mergeJoinedRides([ride("A", 3), ride("B", 1)], fresh, replaceAll).map(({ code }) => code);
  expect([codes([ride("A", 3, false)], false), codes([ride("C", 2)], false), codes([ride("C", 2)], true)]).toEqual([
    ["B"],
    ["B", "C", "A"],
    ["C"],
  ]);
  expect(
    codes(
      Array.from({ length: 60 }, (_, i) => ride(`R${i}`, 100 + i)),
      false,
    ),
  ).toHaveLength(50);
});
