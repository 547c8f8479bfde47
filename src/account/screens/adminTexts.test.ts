import { afterEach, expect, it } from "vitest";
import { setLanguage } from "../../i18n/translate";
import { bytesText, percentText, uptimeText, usedText } from "./adminTexts";

afterEach(() => setLanguage("system"));

it("writes figures as the language does", () => {
  const texts = () => [
    bytesText(1.5 * 1024 ** 3),
    bytesText(512 * 1024 ** 2),
    uptimeText(90_061),
    uptimeText(3660),
    percentText(0.925),
    usedText({ total: 8 * 1024 ** 3, free: 7.5 * 1024 ** 3 }),
  ];
  setLanguage("de");
  expect(texts()).toEqual(["1,5 GB", "512 MB", "1 T 1 Std.", "1 Std. 1 Min.", "93 %", "512 MB von 8,0 GB"]);
  setLanguage("en");
  expect(texts()).toEqual(["1.5 GB", "512 MB", "1 d 1 h", "1 h 1 min", "93 %", "512 MB of 8.0 GB"]);
});
