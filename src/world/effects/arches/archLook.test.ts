import { expect, it } from "vitest";
import { setLanguage } from "../../../i18n/translate";
import type { CourseMark } from "../../records";
import { archLook } from "./archLook";

const kom: CourseMark = { kind: "kom", startM: 8320, endM: 13_900, gainM: 279, gradePct: 5 };
const sprint: CourseMark = { kind: "sprint", startM: 22_200, endM: 22_500, gainM: 0, gradePct: 0.1 };

it("says what is ahead, in the rider's language", () => {
  const read = () =>
    [
      [kom, false],
      [kom, true],
      [sprint, false],
      [sprint, true],
    ].map(([mark, isEnd]) => {
      const { title, sub } = archLook(mark as CourseMark, isEnd as boolean);
      return `${title}|${sub}`;
    });
  setLanguage("de");
  expect(read()).toEqual(["Anstieg|5,6 km · 5,0 %", "Bergwertung|", "Sprint|300 m", "Sprintwertung|"]);
  setLanguage("en");
  expect(read()).toEqual(["Climb|5.6 km · 5.0 %", "Climb|", "Sprint|300 m", "Sprint|"]);
  setLanguage("system");
});
