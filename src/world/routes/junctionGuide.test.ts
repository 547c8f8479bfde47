import { expect, it } from "vitest";
import { type Detour, forkedWorld } from "../../../tests/tools/forkedWorld";
import { hillyLoop } from "../../../tests/tools/hillyWorld";
import { JunctionGuide } from "./junctionGuide";

const left = { exit: 2000, join: 4000, side: -1 } as const;
const right = { exit: 2120, join: 3000, side: 1, kind: "climb" } as const;

function guideOver(...detours: Detour[]): JunctionGuide {
  return new JunctionGuide(forkedWorld(detours));
}

it("riders see the options of a crossing from 600 m on, each from where the first road leaves to where all have met again", () => {
  const guide = guideOver({ ...left, join: 7000 }, right, { exit: 2400, join: 3000, side: 1 });
  const [leftLink, rightLink] = guide.w.junctions;
  const rise = (from: number, to: number) => hillyLoop().altAt(to) - hillyLoop().altAt(from);
  expect([guide.hint(1399.5, 0), guide.choose(1, 1399.5)]).toEqual([null, false]);
  const hint = guide.hint(1400, 0)!;
  expect(hint).toMatchObject({ inM: 600, pick: 0, set: false });
  expect(hint.options).toEqual([
    {
      dir: 0,
      junction: -1,
      kind: "main",
      lapM: 10_000,
      deltaM: 0,
      wayM: 5000,
      climbM: expect.closeTo(rise(2000, 2500) + rise(5000, 7000), 0),
    },
    {
      dir: -1,
      junction: 0,
      kind: "short",
      lapM: leftLink.route.length,
      deltaM: leftLink.route.length - 10_000,
      wayM: leftLink.linkM,
      climbM: leftLink.climbM,
    },
    {
      dir: 1,
      junction: 1,
      kind: "climb",
      lapM: rightLink.route.length,
      deltaM: rightLink.route.length - 10_000,
      wayM: 120 + rightLink.linkM + 4000,
      climbM: expect.closeTo(rise(2000, 2120) + rightLink.climbM + rise(5000, 7000), 0),
    },
  ]);
  expect([guide.hint(1900, -2.8)?.pick, guide.hint(1900, 2.8)?.pick, guide.hint(1900, 2.79)?.pick]).toEqual([-1, 1, 0]);
});

it.each([
  { rider: "steers far to the left", lateral: -2.8, picks: [], takes: 0 },
  { rider: "steers a little to the left", lateral: -2.79, picks: [], takes: -1 },
  { rider: "steers to the side without a road", lateral: 4, picks: [], takes: -1 },
  { rider: "picks left", lateral: 0, picks: [-1], takes: 0 },
  { rider: "picks left twice", lateral: 0, picks: [-1, -1], takes: 0 },
  { rider: "picks left, then back", lateral: 0, picks: [-1, 1], takes: -1 },
  { rider: "picks the main road but rides on the left", lateral: -4, picks: [0], takes: -1 },
  { rider: "picks a side without a road and rides on the left", lateral: -4, picks: [1], takes: -1 },
])("a rider who $rider takes junction $takes", ({ lateral, picks, takes }) => {
  const guide = guideOver(left);
  for (const pick of picks) expect(guide.choose(pick, 1700)).toBe(true);
  expect(guide.update(1990, 1999.9, lateral)).toBeNull();
  expect(guide.update(1999.9, 2000.1, lateral)?.id ?? -1).toBe(takes);
  expect([guide.off, guide.code, guide.pickSet && takes >= 0]).toEqual([takes >= 0, takes, false]);
});

it("the second road of a crossing can still be picked behind the first one", () => {
  const guide = guideOver(left, right);
  guide.choose(1, 1900);
  expect([guide.planned(1900).ids, guide.guide(1819), guide.guide(1821)]).toEqual([[1], null, 3]);
  expect(guide.update(1995, 2005, 0)).toBeNull();
  expect(guide.picked(2005)?.id).toBe(1);
  expect(guide.update(2115, 2125, 0)?.id).toBe(1);
});

it("a pick doesn't carry over to the next crossing", () => {
  const guide = guideOver(left, { ...left, exit: 2200 });
  guide.choose(-1, 1900);
  expect(guide.picked(2010)).toBeNull();
  expect(guide.update(2190, 2210, 0)).toBeNull();
});

it("a lap grows by each fork taken, and the next one starts on the main road", () => {
  const guide = guideOver(left, { exit: 3000, join: 5000, side: 1 }, { exit: 6000, join: 8000, side: 1 });
  guide.update(1999, 2001, -3);
  const next = guide.crossing(2001)!;
  // The exit at 3000 m is gone, since the link leaves out that part of the main road.
  expect([next.js.map(({ id }) => id), next.at]).toEqual([[2], 2000 + guide.w.junctions[0].linkM + 2000]);
  expect([guide.exitMain(2100), guide.mainEq(2100), guide.mainEq(next.at)]).toEqual([2000, null, 6000]);
  guide.update(next.at - 1, next.at + 1, 3);
  expect([guide.lap.ids, guide.code, guide.crossing(next.at + 1)]).toEqual([[0, 2], 37, null]);
  guide.newLap();
  expect([guide.code, guide.route, guide.crossing(0)?.at]).toEqual([-1, guide.w.route, 2000]);
});

it("an open route has no crossings", () => {
  const guide = new JunctionGuide({ route: hillyLoop({ loop: false }), junctions: [], links: [] });
  expect([guide.crossing(0), guide.hint(0, 0), guide.update(0, 10, 5), guide.code]).toEqual([null, null, null, -1]);
});
