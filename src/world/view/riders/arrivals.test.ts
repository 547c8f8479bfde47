import { expect, it } from "vitest";
import { Arrivals } from "./arrivals";

it("makes those who came early one after another, but not who has left again, and later ones at once", () => {
  const arrivals = new Arrivals();
  const made: string[] = [];
  for (const id of ["self", "bot0", "bot1"]) arrivals.add(id, () => made.push(id));
  arrivals.remove("bot0");
  expect(made).toEqual([]);
  const steps = arrivals.letIn();
  steps.next();
  expect(made).toEqual(["self"]);
  arrivals.add("net", () => made.push("net"));
  while (!steps.next().done);
  expect(arrivals.areWaiting).toBe(false);
  arrivals.add("late", () => made.push("late"));
  expect(made).toEqual(["self", "bot1", "net", "late"]);
});
