import { describe, expect, it } from "vitest";
import type { RouteEntry } from "../src/world/records";
import { routeCatalog, routePathFor } from "../src/world/routes/catalog";
import type { RouteId } from "../src/world/routes/routeList";
import { buildWorldLayout } from "../src/world/landscape/worldLayout";
import { reportRoute } from "./routeReport";

const reports = new Map(routeCatalog.map((entry) => [entry.id, reportRoute(buildWorldLayout(entry))]));
const reportOf = (id: string) => reports.get(id)!;
const entryOf = (id: string) => routeCatalog.find((entry) => entry.id === id)!;

// Best times belong to a road. Where a line differs, the road has changed: that is a new course, so raise `course` in
// routeList.ts too.
it("leaves every road as riders know it", () => {
  expect(
    Object.fromEntries(
      [...reports].map(([id, { lapM, ascentM, samples }]) => [
        id,
        `course ${entryOf(id).course}: ${Math.round(lapM)} m, ${Math.round(ascentM)} m up, ${samples}`,
      ]),
    ),
  ).toEqual({
    spiegelsee: "course 2: 26906 m, 83 m up, 7642e8846b7b",
    raureif: "course 3: 35637 m, 430 m up, a5934e49f5e9",
    rebenhang: "course 2: 33587 m, 425 m up, 5a6e8e2ca9ce",
    buchenhoehen: "course 3: 35759 m, 542 m up, 566e512c840d",
    "falkenjoch-runde": "course 3: 61127 m, 1188 m up, 4fbf8ab94f7e",
    klippenkueste: "course 2: 61861 m, 419 m up, ba40517a7934",
    rotfels: "course 2: 61542 m, 817 m up, 1a5387396c45",
    weitblick: "course 3: 97720 m, 607 m up, dba5ef3cc254",
    domrunde: "course 2: 16494 m, 23 m up, 676c7f927766",
  } satisfies Record<RouteId, string>);
});

describe.each(
  Object.entries({
    spiegelsee: { lapKm: 26, climbM: 0, summits: 0 },
    raureif: { lapKm: 35, climbM: 30, summits: 1 },
    rebenhang: { lapKm: 33, climbM: 30, summits: 0 },
    buchenhoehen: { lapKm: 37, climbM: 30, summits: 0 },
    "falkenjoch-runde": { lapKm: 60, climbM: 30, summits: 2 },
    klippenkueste: { lapKm: 60, climbM: 30, summits: 0 },
    rotfels: { lapKm: 60, climbM: 30, summits: 1 },
    weitblick: { lapKm: 100, climbM: 30, summits: 0 },
    domrunde: { lapKm: 16.5, climbM: 0, summits: 0 },
  } satisfies Record<RouteId, unknown>),
)("%s", (id, { lapKm, climbM, summits }) => {
  const report = reportOf(id);

  it("is a road that can be built and ridden", () => {
    expect(Math.abs(report.lapM / 1000 / lapKm - 1)).toBeLessThan(0.05);
    expect(report.crossings).toBe(0);
    expect(report.nearestM).toBeGreaterThan(300);
    expect(report.steepest.pct).toBeLessThan(11.5);
    expect(Math.min(...report.fitsM)).toBeGreaterThan(200);
    expect(Math.max(...report.fitsM)).toBeLessThan(3000);
    expect(report.climbM).toBeGreaterThanOrEqual(climbM);
    expect(report.summitsM.length).toBeGreaterThanOrEqual(summits);
  });

  it("has what its recipe asks for, where it asks for it", () => {
    const rivers = report.features.filter(({ name }) => name.startsWith("river of"));
    expect(report.bridges.map(({ atM }) => Math.min(...rivers.map((river) => Math.abs(river.atM - atM))) < 50)).toEqual(
      rivers.map(() => true),
    );
    const misplaced = report.features.filter(({ name, unit, wanted, real }) =>
      unit === "built"
        ? real < wanted
        : name.startsWith("lake")
          ? real < 20 || real > 200
          : name !== "ship" && Math.abs(real - wanted) > 20,
    );
    expect(misplaced).toEqual([]);
    expect(report.forks.filter((fork) => fork.startsWith("short")).length).toBeGreaterThan(0);
    expect(report.forks.length).toBeGreaterThan(3);
    expect(report.forks.filter((fork) => fork.includes("MEETS ITSELF"))).toEqual([]);
  });
});

// What other parts of the program expect at certain shares of a lap.
it("keeps villages, ridges and bays where roads, finds and games count on them", () => {
  const paved = (id: string, share: number) =>
    entryOf(id).surfaces?.find(({ from, to }) => share > from && share < to)?.kind;
  const vines = entryOf("rebenhang");
  expect([1, 2].map((village) => paved("rebenhang", vines.villages[village].at))).toEqual(["cobble", "cobble"]);
  expect(vines.landmarks.find(({ kind }) => kind === "castle")?.at).toSatisfy((at: number) => at > 0.36 && at < 0.5);

  const [{ from, to }] = entryOf("buchenhoehen").surfaces!;
  expect(reportOf("buchenhoehen").summitsM[0] / reportOf("buchenhoehen").lapM).toBeLessThan(from);
  expect(entryOf("buchenhoehen").villages[1].at).toBeGreaterThan(to);

  const [first, second] = reportOf("falkenjoch-runde").summitsM;
  expect(second - first).toBeGreaterThan(4000);

  expect(reportOf("domrunde").lapM).toBeGreaterThan(16_489);
  expect(reportOf("domrunde").features.find(({ name }) => name === "river above the sea")?.real).toBeCloseTo(40.4, 1);

  const coast = entryOf("klippenkueste");
  const bays = coast.lakes.filter(({ at }) => at < coast.coast!.to);
  expect(bays.some(({ at }) => coast.villages.some((village) => village.at === at))).toBe(true);
  expect(bays.some(({ at }) => altitude(coast, at) > coast.coast!.level + 30)).toBe(true);
  expect(
    entryOf("rotfels").zones.some((zone) => zone.from < 0.3 && zone.to > 0.18 && zone.scatter.forestCover! < 0.05),
  ).toBe(true);
});

function altitude(entry: RouteEntry, share: number): number {
  const path = routePathFor(entry);
  return path.altAt(share * path.length);
}
