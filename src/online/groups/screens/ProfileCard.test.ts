import { expect, it } from "vitest";
import { nameAfter } from "./ProfileCard";

it("changes no name that nobody has edited, however long it is", () => {
  const long = "Maximilian von der Mark";
  expect([nameAfter(long, long), nameAfter("  Max  Mark ", long), nameAfter(`${long}!`, "Max")]).toEqual([
    long,
    "Max Mark",
    "Maximilian von der M",
  ]);
});
