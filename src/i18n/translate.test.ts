import { afterEach, beforeEach, describe, expect, it } from "vitest";
import { formatElapsed, formatNumber } from "./format";
import { browserLanguage, currentLanguage, onLanguageChange, setLanguage } from "./language";
import { translate, translateAs, translateFormat, translateMessage } from "./translate";

const before = currentLanguage();
beforeEach(() => {
  setLanguage("de");
});
afterEach(() => {
  setLanguage(before);
});

it("shows what has no English form as it is, in both languages", () => {
  for (const language of ["de", "en"] as const) {
    setLanguage(language);
    expect(["", "Gibt es nicht", "constructor"].map(translateMessage)).toEqual(["", "Gibt es nicht", "constructor"]);
  }
});

it("gives a word with several meanings the one that is asked for", () => {
  const shown = () => [translate("Mittel"), translateAs("Mittel", "average")];
  expect(shown()).toEqual(["Mittel", "Mittel"]);
  setLanguage("en");
  expect(shown()).toEqual(["Medium", "Average"]);
});

it.each([
  { values: { n: 3 }, text: "Runde 3/{m}" },
  { values: { n: 0, m: 5 }, text: "Runde 0/5" },
  { values: { n: "{m}", m: "$&" }, text: "Runde {m}/$&" },
  { values: { n: null, m: "" }, text: "Runde {n}/" },
])("fills in $values", ({ values, text }) => {
  expect(translateFormat("Runde {n}/{m}", values as Record<"n" | "m", string>)).toBe(text);
});

it.each([
  [1234.56, 1, "1.234,6", "1,234.6"],
  [7, 0, "7", "7"],
  [2.5, 0, "3", "3"],
  [-2.5, 0, "-3", "-3"],
  [1.005, 2, "1,00", "1.00"],
  [0.125, 2, "0,13", "0.13"],
  [-0.4, 0, "0", "0"],
] as const)("writes %d with %d decimals", (value, digits, german, english) => {
  expect(formatNumber(value, digits)).toBe(german);
  setLanguage("en");
  expect(formatNumber(value, digits)).toBe(english);
});

it.each([
  [59.9, "0:59"],
  [60, "1:00"],
  [3599, "59:59"],
  [3600, "1:00:00"],
  [-5, "0:00"],
  [36005, "10:00:05"],
  [360000, "100:00:00"],
])("shows %d s as %s", (seconds, text) => {
  expect(formatElapsed(seconds)).toBe(text);
});

describe("a change of language", () => {
  it("is told once, and only when there is one", () => {
    const heard: string[] = [];
    const listen = () => {
      heard.push(currentLanguage());
    };
    const stop = [onLanguageChange(listen), onLanguageChange(listen)];
    setLanguage("de");
    setLanguage("en");
    setLanguage("en");
    stop.forEach((end) => end());
    setLanguage("de");
    expect(heard).toEqual(["en"]);
  });

  it("outside of a page follows nobody: German", () => {
    expect(browserLanguage()).toBe("de");
  });
});
