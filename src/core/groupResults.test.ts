import { expect, it } from "vitest";
import { cleanRiderName, sortGroupResults } from "./groupResults";

it.each([
  ["😀".repeat(25), "😀".repeat(20)],
  ["  Anna \n  Maria ", "Anna Maria"],
  ["\u202eannA\u200b", "annA"],
  ["\u200b\u200b", "Rider"],
  [7, "Rider"],
])("%j is shown as %j", (value, name) => {
  expect(cleanRiderName(value)).toBe(name);
});

it("ranks those who started on time first, then by time and name", () => {
  const sorted = sortGroupResults([
    ["d", "Late", 300, 1],
    ["c", "Ben", 900, 0],
    ["b", "Ada", 900, 0],
    ["a", "Zoe", 800, 0],
  ]);
  expect(sorted.map(([id]) => id).join("")).toBe("abcd");
});
