import { expect, it } from "vitest";
import { Arrivals } from "./arrivals";

it("makes those who came early one after another, but not who has left again, and later ones at once", () => {
  const arrivals = new Arrivals();
  const made: string[] = [];
  const join = (id: string) =>
    arrivals.add(id, function* () {
      yield;
      made.push(id);
    });
  for (const id of ["self", "bot0", "bot1", "bot2"]) join(id);
  arrivals.remove("bot0");
  expect(made).toEqual([]);
  const steps = arrivals.letIn();
  const letIn = (count: number) => {
    while (made.length < count) steps.next();
  };
  letIn(1);
  expect(made).toEqual(["self"]);
  join("net");
  letIn(2);
  steps.next();
  // This rider is half made already.
  arrivals.remove("bot2");
  while (!steps.next().done);
  expect(arrivals.areWaiting).toBe(false);
  join("late");
  expect(made).toEqual(["self", "bot1", "net", "late"]);
});
