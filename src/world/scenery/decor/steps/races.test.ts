import { Group } from "three";
import { describe, expect, it } from "vitest";
import { boxModels } from "../../../../../tests/tools/boxModels";
import { buildWorldLayout } from "../../../landscape/worldLayout";
import { routeEntryById } from "../../../routes/catalog";
import { eventsNear, eventSpots, routeSpanContains } from "../../../routes/eventSpots";
import { groundBeside } from "../../../view/scenery/groundBeside";
import { ModelShelf } from "../../placement/modelShelf";
import type { Placed } from "../../placement/placed";
import { routePlace } from "../../../routes/routePlace";
import { SectionPlacer } from "../../placement/sectionPlacer";
import { eggSink } from "../eggSink";
import { placeRaces } from "./races";

const shelf = new ModelShelf(boxModels());

function raceDay(id: string, isLow = false) {
  const world = buildWorldLayout(routeEntryById(id)!);
  const groundAt = groundBeside(world, (x, z) => world.grid.heightAt(x, z));
  const placers = world.sections
    .filter((section) => eventsNear(world, section).length > 0)
    .map((section) => {
      const placer = new SectionPlacer({ world, groundAt, shelf, isLow }, section);
      for (const work of [placer.takeGround(), placeRaces(placer, eggSink(new Group()))]) while (!work.next().done);
      return placer;
    });
  const { length } = world.route;
  /** Metres past a line, and to the right of the road's middle. */
  const from = (line: number, { x, z }: Placed) => {
    const { d, lat } = routePlace(world, x, z)!;
    return { pastM: ((d - line + 1.5 * length) % length) - length / 2, lat };
  };
  return {
    world,
    groundAt,
    from,
    placed: placers.flatMap((placer) => placer.placed),
    people: placers.flatMap((placer) => placer.people),
  };
}

// Routes on which the first village's square or a slope lies beside the finish.
describe.each(["buchenhoehen", "klippenkueste"])("race day on %s", (id) => {
  const { world, groundAt, from, placed, people } = raceDay(id);
  const named = (pattern: RegExp) => placed.filter(({ name }) => pattern.test(name));

  it("has people at each line, barriers along it, and a grandstand at the finish", () => {
    for (const { kind, line, lo, hi } of eventSpots(world)) {
      const near = people.map((person) => Math.abs(from(line, person).pastM));
      expect([kind, Math.min(...near) < 2]).toEqual([kind, true]);
      for (const side of [-1, 1]) {
        const barriers = named(/barrier/)
          .map((barrier) => from(line, barrier))
          .filter(({ pastM, lat }) => lat * side > 0 && pastM > lo - line - 1 && pastM < hi - line + 1);
        expect(barriers.length).toBeGreaterThan((hi - lo) / 2.3 - 3.5);
        if (kind === "finish") expect(barriers.filter(({ pastM }) => Math.abs(pastM) < 1.5)).toEqual([]);
      }
    }
    expect(named(/grandstand/).length).toBeGreaterThan(0);
    expect(named(/flag/).length).toBeGreaterThan(8);
  });

  it("fills the grandstand from its middle, and most people sit", () => {
    for (const stand of named(/grandstand/)) {
      const inside = people.filter(
        ({ x, y, z }) => Math.hypot(x - stand.x, z - stand.z) < 5.5 && y > groundAt(x, z) + 0.1,
      );
      const seated = inside.filter(({ hasSeat }) => hasSeat);
      expect(seated.length).toBeGreaterThan(0.6 * inside.length);
      const besideAisle = seated.filter((person) => Math.abs(from(0, person).pastM - from(0, stand).pastM) < 2.6);
      expect(besideAisle.length).toBeGreaterThan(0.5 * seated.length);
    }
  });

  it("keeps everybody on the ground, in the race and out of tents", () => {
    const rows = people.filter((person) => Math.abs(from(0, person).lat) < 9);
    expect(rows.length).toBeGreaterThan(0.8 * people.length - 40);
    for (const person of rows) {
      expect(Math.abs(person.y - groundAt(person.x, person.z))).toBeLessThan(0.03);
      expect(
        eventSpots(world).some((spot) =>
          routeSpanContains(world, spot, from(0, person).pastM + (from(0, person).pastM < 0 ? world.route.length : 0)),
        ),
      ).toBe(true);
      expect(named(/tent/).filter(({ x, z }) => Math.hypot(x - person.x, z - person.z) < 2)).toEqual([]);
    }
  });
});

it("has fewer people on plain machines, none of whom moves", () => {
  const { people } = raceDay("buchenhoehen", true);
  expect([people.length > 40, people.length < 90, people.some(({ clip }) => clip)]).toEqual([true, true, false]);
});

it("never puts a tent between a grandstand and those who arrive", () => {
  const { world, from, placed } = raceDay("raureif");
  const [finish] = eventSpots(world);
  const seen = placed.map((thing) => ({ name: thing.name, ...from(finish.line, thing) }));
  const stands = seen.filter(({ name, pastM }) => name === "pr_grandstand" && pastM < 0);
  const tents = seen.filter(
    ({ name, pastM, lat }) =>
      name === "pr_tent_canopy" && stands.some((stand) => pastM < stand.pastM && lat * stand.lat > 0),
  );
  expect([stands.length, tents.length]).toEqual([1, 1]);
  expect(Math.abs(tents[0].lat)).toBeGreaterThan(Math.abs(stands[0].lat) + 4);
});
