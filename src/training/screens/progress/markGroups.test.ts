import { expect, it } from "vitest";
import type { SegmentBest } from "../../progress/progressRecord";
import { markGroups } from "./markGroups";

it("puts times on roads that have changed last, under the name of their route", () => {
  const best = (courseId: string): SegmentBest => ({ courseId, kind: "sprint", timeS: 30, at: 0, tries: 1 });
  const routes = [
    { id: "see", course: 2, name: () => "Seerunde" },
    { id: "alm", name: () => "Almrunde" },
  ];
  const groups = markGroups(
    {
      "see/sprint": best("see"),
      "see-s2/sprint2": best("see-s2"),
      "see-s2/kom": best("see-s2"),
      "alm/sprint": best("alm"),
      "weg/sprint": best("weg"),
    },
    routes,
  );
  expect(groups.map(({ name, isOld, rows }) => [name, isOld, ...rows.map(({ key }) => key)])).toEqual([
    ["Almrunde", false, "alm/sprint"],
    ["Seerunde", false, "see-s2/kom", "see-s2/sprint2"],
    ["Seerunde", true, "see/sprint"],
    ["weg", true, "weg/sprint"],
  ]);
});
