import { expect, it } from "vitest";
import { Disposer } from "./disposer";

it("frees everything, newest first, also when one fails", () => {
  const freed: string[] = [];
  const disposer = new Disposer();
  disposer.defer(() => freed.push("first"));
  disposer.own({
    dispose: () => {
      throw new Error("stuck");
    },
  });
  disposer.defer(() => freed.push("last"));
  expect(() => disposer.dispose()).toThrow(AggregateError);
  expect(freed).toEqual(["last", "first"]);
  disposer.dispose();
  expect(freed).toEqual(["last", "first"]);
});

it("frees late arrivals at once", () => {
  const disposer = new Disposer();
  disposer.dispose();
  let freed = false;
  disposer.defer(() => {
    freed = true;
  });
  expect(freed).toBe(true);
});
