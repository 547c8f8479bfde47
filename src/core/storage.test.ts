import { expect, it } from "vitest";
import { FakeStorage } from "../../tests/tools/fakeStorage";
import { TextStore } from "./storage";

it("keeps, lists and removes texts", () => {
  const store = new TextStore(() => new FakeStorage());
  store.set("gear", "12");
  store.set("lang", "de");
  store.set("lang", null);
  expect([store.get("gear"), store.get("lang"), store.keys()]).toEqual(["12", null, ["gear"]]);
});

it("keeps the old text when the storage is full", () => {
  const store = new TextStore(() => new FakeStorage({}, 3));
  store.set("gear", "12");
  store.set("gear", "far too long");
  expect(store.get("gear")).toBe("12");
});

it.each([
  { storage: "missing", find: () => undefined },
  {
    storage: "blocked",
    find: () => {
      throw new Error("SecurityError");
    },
  },
])("reads as empty when the storage is $storage", ({ find }) => {
  const store = new TextStore(find);
  store.set("gear", "12");
  expect([store.get("gear"), store.keys()]).toEqual([null, []]);
});
