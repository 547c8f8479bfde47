import { expect, it } from "vitest";
import { hillyLand } from "../../../../tests/tools/hillyWorld";
import type { CityRow, LapShare, RouteEntry, TurtleStep } from "../../records";
import { routeEntryById } from "../../routes/catalog";
import { buildWorldLayout } from "../../landscape/worldLayout";
import { streetBlocks } from "./streetBlocks";
import { ensureTramLines, onTramLine, tramLinesNear, tramStretchOf } from "./tramLines";

function linesOf(entry: RouteEntry) {
  const world = buildWorldLayout(entry);
  const all = world.sections.map(({ i }) => {
    for (const _ of ensureTramLines(world, i));
    return tramStretchOf(world, i);
  });
  return { world, all };
}

/** A street of 2 km in a flat town, of two sections. */
function street(
  id: string,
  rows: readonly Partial<CityRow & LapShare>[],
  steps: readonly TurtleStep[] = [{ len: 2000 }],
): RouteEntry {
  const row = { side: -1, front: 14, depth: 16, style: "block", from: 0, to: 1 } as const;
  return {
    ...hillyLand("lake").def,
    id,
    loop: false,
    elevation: [
      [0, 50],
      [1, 50],
    ],
    path: { type: "turtle", start: [0, 0], heading: 0, steps },
    city: { sites: [], rows: rows.map((more) => ({ ...row, ...more })) },
  };
}

it("a tram runs beside the first stretch of the city route, left of the road", () => {
  const { world, all } = linesOf(routeEntryById("domrunde")!);
  expect(all[0]).toMatchObject({ side: -1 });
  expect(all.filter((line, i) => line && i % 2 === 1)).toEqual([]);
  for (const [i, line] of all.entries()) {
    if (!line) continue;
    expect(line.d1 - line.d0).toBeGreaterThanOrEqual(420);
    expect(line.d0).toBeGreaterThanOrEqual(world.sections[i].a + 40);
    expect(line.d1).toBeLessThanOrEqual(world.sections[i].b - 40);
  }
  // The house at a stop leaves room for its shelter.
  expect(
    all.every(
      (line) => !line || streetBlocks(world, line.stopAt - 1, line.stopAt + 1).every(({ side }) => side !== line.side),
    ),
  ).toBe(true);
  expect(tramLinesNear(world, 10)).toEqual([all[0]]);
  expect(tramLinesNear(world, world.route.length / world.sections.length + 10)).toEqual(
    [all[0], all[2]].filter(Boolean),
  );
});

it.each([
  { street: "with blocks on both sides", rows: [{}, { side: 1 }], line: [-1, 40, 960] },
  { street: "with more blocks on the right", rows: [{ to: 0.4 }, { side: 1 }], line: [1, 40, 960] },
  { street: "with a row just long enough", rows: [{ to: 0.23 }], line: [-1, 40, 460] },
  { street: "with a row just too short", rows: [{ to: 0.225 }], line: undefined },
  { street: "with offices", rows: [{ style: "office" }], line: undefined },
  { street: "that winds", rows: [{}], steps: [{ len: 2000, turn: 180 }], line: undefined },
] as const)("a street $street has the tram line $line", ({ street: name, rows, line, ...more }) => {
  const { all } = linesOf(street(name, rows, "steps" in more ? more.steps : undefined));
  expect(all.map((found) => (found ? [found.side, found.d0, found.d1] : undefined))).toEqual([line, undefined]);
});

it("a stretch ends at its ends, or a margin further", () => {
  const lines = [{ side: 1, d0: 100, d1: 600 }] as const;
  expect([100, 101, 599, 600].map((d) => onTramLine(lines, d, 1))).toEqual([false, true, true, false]);
  expect([onTramLine(lines, 95, 1, 10), onTramLine(lines, 300, -1)]).toEqual([true, false]);
});
