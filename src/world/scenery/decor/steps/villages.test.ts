import { Box3, type BufferAttribute, Group, type InstancedMesh, Matrix4, Vector3 } from "three";
import { describe, expect, it } from "vitest";
import { boxModels, boxSite } from "../../../../../tests/tools/boxModels";
import { StepRunner, whole } from "../../../../core/steps";
import { buildWorldLayout } from "../../../landscape/worldLayout";
import type { Place, WorldLayout } from "../../../records";
import { routeEntryById } from "../../../routes/catalog";
import { besideRoute } from "../../../routes/besideRoute";
import { eventSpans } from "../../../routes/eventSpots";
import { groundBeside } from "../../../view/scenery/groundBeside";
import { routeLandmarks } from "../../landmarks/siting/routeLandmarks";
import { ModelShelf } from "../../placement/modelShelf";
import { placeMatrix } from "../../placement/placed";
import { routePlace } from "../../../routes/routePlace";
import { footprintOf, overlapM } from "../../placement/footprint";
import { type HousePlot, housePlot, isOnPlot, placeBeside } from "../../placement/housePlot";
import { villageHomes } from "../../villages/homes";
import { alongPath } from "../../villages/lanes";
import { SectionPlacer } from "../../placement/sectionPlacer";
import { DecorKit } from "../decorKit";
import { eggSink } from "../eggSink";
import { lawn } from "../lawn";
import { placeGardens } from "./gardens";
import { placeKmStones } from "./kmStones";
import { placeModelHouses } from "./modelHouses";
import { placeVillageGates } from "./villageGates";
import { placeVillageLamps } from "./villageLamps";
import { placeVillageLife } from "./villageLife";
import { placeVillageSquares } from "./villageSquares";
import { villageWalks, walkObstacles } from "./villageWalks";

const shelf = new DecorKit(boxSite());
const steps = [
  placeVillageLamps,
  placeGardens,
  placeModelHouses,
  placeVillageSquares,
  placeVillageLife,
  placeKmStones,
  placeVillageGates,
];

function dressed(id: string) {
  const world = buildWorldLayout(routeEntryById(id)!);
  const groundAt = groundBeside(world, (x, z) => world.grid.heightAt(x, z));
  const group = new Group();
  const placers = world.sections.map((section) => {
    const placer = new SectionPlacer({ world, groundAt, shelf, isLow: false }, section);
    for (const work of [placer.takeGround(), ...steps.map((step) => step(placer, eggSink(group), shelf))])
      while (!work.next().done);
    return placer;
  });
  return { world, groundAt, placers, group, placed: placers.flatMap((placer) => placer.placed) };
}

describe.each(["rebenhang", "buchenhoehen"])("the villages of %s", (id) => {
  const { world, groundAt, placers, group, placed } = dressed(id);
  const { route } = world;

  it("stand clear of what the road has of its own", () => {
    const [
      {
        ground: { road },
      },
    ] = placers.filter(({ section }) => section.i === 0);
    expect(road.things.length).toBeGreaterThan(5);
    const inside = placers.flatMap((placer) =>
      placer.placed
        .filter(({ name, x, z }) => {
          const size = shelf.size(name)!;
          return (
            world.grid.dRoadAt(x, z) < 9 &&
            !/lamp|light|lantern/.test(name) &&
            placer.ground.road.has(x, z, size.x / 3, size.z / 3)
          );
        })
        .map(({ name, x, z }) => `${name} at ${routePlace(world, x, z)?.d.toFixed(0)}`),
    );
    expect(inside).toEqual([]);
  });

  it("have fences that follow the ground, a town hall, stops for buses, and stones at the road", () => {
    const named = (pattern: RegExp) => placed.filter(({ name }) => pattern.test(name));
    const fences = named(/fence|hedge|wall|zaun/);
    expect(fences.length).toBeGreaterThan(20);
    for (const fence of fences) {
      const { w, d } = footprintOf(fence, shelf.size(fence.name)!);
      // Shorter pieces would be squeezed posts.
      expect(Math.max(w, d)).toBeGreaterThan(0.4);
      const half = shelf.size(fence.name)!.x / 2;
      const matrix = placeMatrix(new Matrix4(), fence, { x: 0, y: 0, z: 0 });
      for (const end of [-half, half]) {
        const { x, y, z } = new Vector3(end, 0, 0).applyMatrix4(matrix);
        expect(Math.abs(y - groundAt(x, z))).toBeLessThan(0.05);
      }
    }
    expect(named(/bus_stop/).length).toBeGreaterThan(world.def.villages.length / 2);
    // A town hall stands in the gap between neighbours, if nowhere else.
    expect(named(/rathaus/).length).toBeGreaterThan(0);
    expect(named(/km_stone/).length).toBeGreaterThan((0.8 * route.length) / 1000);
  });

  it("leave room for bicycles at racks, and for those who wait for a bus", () => {
    for (const placer of placers) {
      for (const { name, x, z, yaw } of placer.placed) {
        if (/bike_rack/.test(name)) expect(placer.ground.road.has(x, z, 0.5, 1)).toBe(false);
        if (!/bus_stop/.test(name)) continue;
        const [kerbX, kerbZ] = placeBeside({ x, z, yaw }, 0, 1.4);
        expect(
          placer.placed
            .filter((other) => isOnPlot({ x: kerbX, z: kerbZ, yaw, w: 4, d: 1.2 }, [other.x, other.z], 0))
            .map((other) => other.name),
        ).toEqual([]);
      }
    }
  });

  it("have lawns that end behind the walls of their street", () => {
    const origin = new Vector3();
    const plots = placers.flatMap((placer) =>
      placer.section.villages.flatMap((village) =>
        villageHomes(world, village)
          .houses.slice(-4)
          .map((house) => ({ placer, plot: housePlot(placer, house) })),
      ),
    );
    const nearest = plots.flatMap(({ placer, plot }) => {
      const { position } = whole(lawn(placer, plot, origin)).attributes;
      return Array.from({ length: position.count }, (_, i) => world.grid.dRoadAt(position.getX(i), position.getZ(i)));
    });
    expect(Math.min(...nearest)).toBeGreaterThan(7.8);
  });

  it("sell something else at each stall of a market, to somebody", () => {
    const stalls = placed.filter(({ name }) => name.startsWith("market_stall"));
    expect(stalls.length % 3).toBe(0);
    for (let i = 0; i < stalls.length; i += 3)
      expect(new Set(stalls.slice(i, i + 3).map(({ name }) => name)).size).toBe(3);
    const people = placers.flatMap((placer) => placer.people);
    for (const stall of stalls)
      expect(people.some(({ x, z }) => Math.hypot(x - stall.x, z - stall.z) < 1.2)).toBe(true);
  });

  it("close the gaps of their walls, but for drives", () => {
    const fences = placed.filter(
      ({ name, x, z }) =>
        /fence|hedge|zaun/.test(name) && Math.abs(Math.abs(routePlace(world, x, z)!.lat) - 7.4) < 0.15,
    );
    expect(fences.length).toBeGreaterThan(3);
    const drives = world.def.villages.flatMap((_, village) =>
      villageHomes(world, village).lanes.map(({ path }) => path[1]),
    );
    for (const fence of fences)
      expect(drives.filter(([x, z]) => Math.hypot(x - fence.x, z - fence.z) < 1.5)).toEqual([]);
  });

  it("have gates of two leaves, in the drives that lead into a yard", () => {
    const hinges = group.children
      .filter(({ name }) => name === "gates")
      .flatMap((leaves) =>
        Array.from({ length: (leaves as InstancedMesh).count }, (_, i) => {
          const place = new Matrix4();
          (leaves as InstancedMesh).getMatrixAt(i, place);
          return new Vector3().setFromMatrixPosition(place);
        }),
      );
    const drives = world.def.villages.flatMap((_, village) => {
      const { yards, lanes } = villageHomes(world, village);
      return lanes
        .filter(({ house }) => yards.some(({ houses }) => houses.includes(house)))
        .map(({ atM, side }) => besideRoute(route, atM, 7.4 * side));
    });
    const leaves = drives.map(
      ({ x, z }) => hinges.filter((hinge) => Math.hypot(hinge.x - x, hinge.z - z) < 1.8).length,
    );
    expect(leaves.filter((count) => count === 2).length).toBeGreaterThan(0.6 * drives.length);
    expect(leaves.reduce((sum, count) => sum + count, 0)).toBe(hinges.length);
  });

  it("enclose their yards, and leave the ways to their doors free", () => {
    const fences = placed
      .filter(({ name }) => /fence|hedge|wall|zaun/.test(name))
      .map((fence) => footprintOf(fence, shelf.size(fence.name)!));
    const homes = world.def.villages.map((_, village) => villageHomes(world, village));
    const ends = homes.flatMap(({ yards }) =>
      yards.flatMap(({ a, b, side }) => [a, b].map((atM) => besideRoute(route, route.wrap(atM), 8.7 * side))),
    );
    // Not all yards have a fence up to their ends: some end at a drive, a tree or a race.
    expect(ends.filter(({ x, z }) => fences.some((fence) => isOnPlot(fence, [x, z], 0.6))).length).toBeGreaterThan(
      0.6 * ends.length,
    );
    const blocked = homes
      .flatMap(({ lanes }) => lanes.flatMap(({ path }) => alongPath(path, 1)))
      .filter((place) => fences.some((fence) => isOnPlot(fence, place, 0.4)));
    expect(blocked).toEqual([]);
  });

  it("have a well or a fountain among their houses, with room around it", () => {
    const roomM = 4;
    const middles = placers.flatMap((placer) =>
      placer.section.villages.flatMap((village) => {
        const { square, houses } = villageHomes(world, village);
        const piece = placer.placed.find(
          ({ name, x, z }) => /well|fountain/.test(name) && x === square?.x && z === square.z,
        );
        if (!piece) return [];
        const around = { ...piece, w: 2 * roomM, d: 2 * roomM };
        const things = placer.placed
          .filter(
            (other) =>
              other !== piece &&
              !/bench/.test(other.name) &&
              overlapM(around, footprintOf(other, shelf.size(other.name)!)) > 0,
          )
          .map(({ name }) => name);
        return [
          {
            village,
            inWay: [
              ...things,
              ...houses.filter((house) => overlapM(around, housePlot(placer, house)) > 0).map(({ kind }) => kind),
            ],
          },
        ];
      }),
    );
    expect(middles.map(({ village }) => village)).toEqual([...world.def.villages.keys()]);
    expect(middles.flatMap(({ inWay }) => inWay)).toEqual([]);
  });

  it("leave the square to a landmark that is one", () => {
    const kinds = new Set(world.scenery.landmarks().map(({ kind }) => kind));
    for (const [kind, pattern] of [
      ["fountain", /fountain/],
      ["market", /market/],
    ] as const) {
      if (!kinds.has(kind)) continue;
      const spots = world.scenery.landmarks().filter((spot) => spot.kind === kind);
      expect(
        placed.filter(
          ({ name, x, z }) => pattern.test(name) && spots.some((spot) => Math.hypot(spot.x - x, spot.z - z) < 100),
        ),
      ).toEqual([]);
    }
  });

  it("have people who walk beside the road, around posts and away from races", () => {
    const walks = placers.flatMap((placer) => {
      const run = new StepRunner(villageWalks(placer));
      run.runUntil(Infinity);
      // Also in the village at the finish, beyond the race's barriers.
      expect(run.result!.length > 0).toBe(placer.section.villages.length > 0);
      return run.result!.map((walk) => ({ walk, obstacles: walkObstacles(placer) }));
    });
    expect(walks.length).toBeGreaterThan(world.def.villages.length);
    for (const {
      walk: { points },
      obstacles,
    } of walks) {
      expect(points.length).toBeGreaterThan(9);
      for (const [x, z] of points) {
        const { d, lat } = routePlace(world, x, z)!;
        expect(Math.abs(lat)).toBeGreaterThan(5);
        expect(eventSpans(world).some(([from, to]) => from + 3 < d && d < to - 3)).toBe(false);
        expect(
          obstacles.filter(({ atM, alongM, left, right }) => Math.abs(atM - d) < alongM && left < lat && lat < right),
        ).toEqual([]);
      }
    }
  });
});

describe.each([
  { id: "rotfels", machine: "good", isLow: false },
  { id: "klippenkueste", machine: "plain", isLow: true },
])("the gardens of $id, on $machine machines", ({ id, isLow }) => {
  const world = buildWorldLayout(routeEntryById(id)!);
  const groundAt = groundBeside(world, (x, z) => world.grid.heightAt(x, z));
  const gardens = world.sections
    .filter(({ villages }) => villages.length > 0)
    .map((section) => {
      const placer = new SectionPlacer({ world, groundAt, shelf, isLow }, section);
      const sink = eggSink(new Group());
      whole(placer.takeGround());
      // As if every house had drawn a garden.
      whole(placeGardens(Object.assign(placer, { streamA: () => 0 }), sink));
      const homes = section.villages.map((village) => villageHomes(world, village));
      const owners = homes.flatMap(({ houses, yards }) =>
        houses.filter((house) => house.origin === "landscape" && !yards.some((yard) => yard.houses.includes(house))),
      );
      return {
        plots: owners.map((house) => housePlot(placer, house)),
        ways: homes.flatMap(({ lanes }) => lanes.flatMap(({ path }) => alongPath(path, 0.5))),
        fences: placer.placed.map((fence) => ({
          ...footprintOf(fence, shelf.size(fence.name)!),
          hasPosts: !fence.name.includes("wall"),
        })),
        posts: sink.still.map((post) =>
          new Box3().setFromBufferAttribute(post.attributes.position as BufferAttribute).getCenter(new Vector3()),
        ),
      };
    });

  it("have a fence before the house on both sides of the way, which stays free", () => {
    const isFenced = (fences: readonly HousePlot[], plot: HousePlot) =>
      [-1, 1].every((side) => {
        const place = placeBeside(plot, side * (plot.w / 2 - 0.5), plot.d / 2 + 2.5);
        return fences.some((fence) => isOnPlot(fence, place, 0.1));
      });
    const fenced = gardens.flatMap(({ plots, fences }) => plots.map((plot) => isFenced(fences, plot)));
    expect(fenced.length).toBeGreaterThan(20);
    expect(fenced.filter(Boolean).length).toBeGreaterThan(0.95 * fenced.length);
    expect(
      gardens.flatMap(({ ways, fences }) =>
        ways.filter((place) => fences.some((fence) => isOnPlot(fence, place, 0.4))),
      ),
    ).toEqual([]);
  });

  it("have a post at the end of each rail", () => {
    const loose = gardens.flatMap(({ fences, posts }) => {
      // Each piece of a fence brings the post at its left end.
      const feet = [
        ...posts.map(({ x, z }): Place => [x, z]),
        ...fences.map((fence) => placeBeside(fence, -fence.w / 2, 0)),
      ];
      return fences
        .filter(({ hasPosts }) => hasPosts)
        .map((fence) => placeBeside(fence, fence.w / 2, 0))
        .filter(([x, z]) => !feet.some(([footX, footZ]) => Math.hypot(footX - x, footZ - z) < 0.05));
    });
    expect(loose).toEqual([]);
  });
});

it("lets people walk around a neighbour whose full model isn't loaded", () => {
  const world = buildWorldLayout(routeEntryById("rebenhang")!);
  const light = new ModelShelf(new Map([...boxModels()].filter(([name]) => !name.startsWith("pp_"))));
  const placer = new SectionPlacer({ world, groundAt: () => 0, shelf: light, isLow: true }, world.sections[3]);
  const [x, z] = placer.ground.side(placer.section.a + 500, 7);
  placer.person({ name: "pp_walker_f", x, z, yaw: 0, scale: 1, key: 1, isBehind: false });
  const [{ left, right, alongM }] = walkObstacles(placer);
  expect([left < 6.9, right > 7.1, alongM > 0.2]).toEqual([true, true, true]);
});

it("get no second fountain where a market square stands", () => {
  const world = buildWorldLayout(routeEntryById("weitblick")!);
  const market = routeLandmarks("weitblick", world).find(({ kind }) => kind === "marktplatz")!;
  const awayM = world.def.villages.map(({ at }) => Math.abs(at * world.route.length - market.at));
  const village = awayM.indexOf(Math.min(...awayM));
  const section = world.sections.find(({ villages }) => villages.includes(village))!;
  const hasFountain = (inWorld: WorldLayout) => {
    const placer = new SectionPlacer(
      { world: inWorld, groundAt: (x, z) => world.grid.heightAt(x, z), shelf, isLow: false },
      { ...section, villages: [village] },
    );
    new StepRunner(placeVillageSquares(placer, eggSink(new Group()))).runUntil(Infinity);
    return placer.placed.some(({ name }) => /fountain|brunnen|well/.test(name));
  };
  // Landmarks belong to the route's id. Without its market, this village has room for a fountain, and gets one.
  const withoutMarket = { ...world, def: { ...world.def, id: "" } };
  expect([world, withoutMarket].map(hasFountain)).toEqual([false, true]);
});
