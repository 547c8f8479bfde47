import { expect, it } from "vitest";
import { momentGlyph, splitSub } from "./momentLook";

it.each([
  ["Sprintwertung\u00a0· 0:38,2\u00a0· -1,4 s", { time: "0:38,2", rest: "Sprintwertung\u00a0· -1,4\u00a0s" }],
  ["1:12:08", { time: "1:12:08", rest: "" }],
  ["3 von 8 · 268 W", { time: "", rest: "3\u00a0von\u00a08\u00a0· 268\u00a0W" }],
  ["", { time: "", rest: "" }],
])("lets a time stand by itself: %s", (sub, expected) => {
  expect(splitSub(sub)).toEqual(expected);
});

it("draws whose best time it is", () => {
  expect([
    momentGlyph({ kind: "segBest", mark: "kom" }),
    momentGlyph({ kind: "segBest", mark: "sprint" }),
    momentGlyph({ kind: "segBest" }),
  ]).toEqual(["peak", "bolt", "watch"]);
});
