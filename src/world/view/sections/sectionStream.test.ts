import { Scene, Vector3 } from "three";
import { expect, it, vi } from "vitest";
import { forkedWorld } from "../../../../tests/tools/forkedWorld";
import type { WorldLayout, WorldSection } from "../../records";
import type { SectionKits } from "./sectionJob";
import { SectionStream } from "./sectionStream";

const away = 1e6;
const box = { minX: 0, maxX: 0, minZ: 0, maxZ: 0 };
const sectionM = 250;
const roads = forkedWorld([{ exit: 3000, join: 6000 }]);
const section = (i: number, a: number, link?: number): WorldSection =>
  ({ i, a, b: a + sectionM, box, featBox: box, villages: [], windGroups: [], lakes: [], ponds: [], landmarks: [], ...link !== undefined && { link } });
const sections = Array.from({ length: 40 }, (_, i) => section(i, i * sectionM));
const world = { ...roads, sections, linkSections: [section(40, 0, 0), section(41, sectionM, 0)] } as unknown as WorldLayout;
const noon = { sunDir: new Vector3(0, 1, 0), shadows: { longestM: 0 } };
/** Nothing is built here: the time is always up. */
const stream = () => new SectionStream(world, new Scene(), {} as SectionKits, noon);

it.each([
  { where: "on the road", d: 2300, order: [9, 8, 10, 11] },
  { where: "before the next lap", d: 9900, order: [39, 0, 38, 1] },
  { where: "on a side road", d: 3010, isAside: true, order: [40, 11, 41, 10] },
])("builds what comes soon before what lies behind: $where", ({ d, isAside, order }) => {
  const around = stream();
  if (isAside) around.focus(world.junctions[0].route);
  expect(around.wantedSections(d, away, away, 500).slice(0, 4)).toEqual(order);
});

it("looks for other sections after 20 m, and at once when the rider takes another road", () => {
  const around = stream();
  const look = vi.spyOn(around, "wantedSections");
  const looksAfter = (move: () => void) => {
    look.mockClear();
    move();
    return look.mock.calls.length;
  };
  const ride = (d: number) => () => { around.stream(d, away, away, 500, 0); };
  expect([ride(2900), ride(2919), ride(2921), ride(2925)].map(looksAfter)).toEqual([1, 0, 1, 0]);
  around.focus(world.junctions[0].route);
  expect([ride(2926), ride(2927)].map(looksAfter)).toEqual([1, 0]);
});
