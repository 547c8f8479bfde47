import { expect, it } from "vitest";
import { collectCredits, creditSourceLabel, parseCredit } from "./credits";
import { volumeStep } from "./volumeStep";

it.each([
  [0.2, "0"],
  [0.5, "0.4"],
  [0.56, "0.7"],
  [0.85, "0.7"],
  [1.5, "1"],
  [NaN, "0"],
  [-1, "0"],
])("a volume of %s is shown as %s", (volume, step) => {
  expect(volumeStep(volume)).toBe(step);
});

it("reads who made something, also with „von“ in the author's name", () => {
  expect(parseCredit(" Old Bike von Ada von Berg, CC-BY 4.0, https://www.example.org/bike?id=1 (repainted) ")).toEqual({
    title: "Old Bike",
    author: "Ada von Berg",
    license: "CC BY 4.0",
    licenseUrl: "https://creativecommons.org/licenses/by/4.0/",
    source: "https://www.example.org/bike?id=1",
    modified: true,
  });
});

it.each([
  "Bike von Ada, CC-BY 4, https://example.org",
  "Bike von Ada, CC0, https://example.org",
  "Bike von Ada, CC-BY 4.0, http://example.org",
  "Bike von Ada, CC-BY 4.0, https://example.org and more",
  "Bike, CC-BY 4.0, https://example.org",
  "",
])("leaves out %j", (line) => {
  expect(parseCredit(line)).toBeUndefined();
});

it("names each source once, and as changed when any of its files was", () => {
  const entries = collectCredits(
    [{ credit: "Zebra von Ada, CC-BY 3.0, https://example.org/z" }, {}],
    [
      "Rain von Bo, CC-BY 4.0, https://example.org/sounds",
      "Storm von Bo, CC-BY 4.0, https://example.org/sounds (cut)",
      "nonsense",
      "Öl von Cy, CC-BY 4.0, https://example.org/o",
    ],
  );
  expect(entries.map(({ title, modified }) => [title, modified])).toEqual([
    ["Öl", false],
    ["Rain", true],
    ["Zebra", false],
  ]);
});

it("shows a source by its host", () => {
  expect(["https://www.example.org/a/b", "https://sounds.example.org", "somewhere"].map(creditSourceLabel)).toEqual([
    "example.org",
    "sounds.example.org",
    "somewhere",
  ]);
});
