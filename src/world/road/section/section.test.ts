import { MeshBasicMaterial, PlaneGeometry, Vector3 } from "three";
import { describe, expect, it } from "vitest";
import { forkedWorld } from "../../../../tests/tools/forkedWorld";
import { StepRunner } from "../../../core/steps";
import type { WorldLayout } from "../../records";
import { RoutePath } from "../../routes/routePath";
import { themePresets } from "../../routes/themes";
import { roadStyle } from "../roadStyles";
import { intersectSpans, subtractSpans } from "../../routes/spans";
import { pierPlaces } from "./bridges";
import { extrudeAlongRoute, sectionStart } from "./extrude";
import { onSide, roadProfile, roadsideHeight, tunnelVault, villageWall } from "./profiles";
import {
  chevrons,
  curveWarnings,
  delineators,
  forkSigns,
  guardRails,
  kmStones,
  railDropM,
  railPosts,
} from "./roadside";
import { isInSection, type RoadSection, roadSection } from "./roadSection";
import { SectionMeshes } from "./sectionMeshes";
import { stoneWall } from "./stoneWall";
import { pastureFence } from "./walls";

it.each([
  {
    spans: [[2, 3]],
    left: [
      [0, 2],
      [3, 10],
    ],
  },
  { spans: [[0.5, 9.5]], left: [] },
  {
    spans: [
      [6, 12],
      [2, 5],
      [4, 5.5],
    ],
    left: [[0, 2]],
  },
  {
    spans: [
      [-5, -1],
      [11, 12],
    ],
    left: [[0, 10]],
  },
] as const)("takes $spans out of a stretch", ({ spans, left }) => {
  expect(subtractSpans(0, 10, spans)).toEqual(left);
});

it("keeps what of spans lies within a stretch", () => {
  expect(
    intersectSpans(0, 10, [
      [8, 12],
      [-3, 2],
      [10, 11],
    ]),
  ).toEqual([
    [0, 2],
    [8, 10],
  ]);
});

it.each([
  [0, 0.04],
  [-5.7, -0.1],
  [6.85, -0.2 - (0.11 * 0.45) / 0.8],
  [11.2, -3.4],
  [-30, -3.4],
])("lays the ground %d m beside the road at %d m", (lat, h) => {
  expect(roadsideHeight(lat)).toBeCloseTo(h, 9);
});

it.each([
  { lengthM: 30, piers: [15] },
  { lengthM: 70, piers: [17.5, 35, 52.5] },
])("carries a bridge of $lengthM m on $piers.length piers", ({ lengthM, piers }) => {
  expect(pierPlaces(0, lengthM)).toEqual(piers);
});

describe("a strip", () => {
  // Far out, where 32-bit numbers of metres are 2 mm apart.
  const route = new RoutePath({
    id: "far",
    loop: false,
    path: { type: "turtle", start: [30_000, -30_000], heading: 30, steps: [{ len: 400 }] },
    elevation: [
      [0, 700],
      [1, 710],
    ],
  });

  it.each([
    { name: "road", profile: roadProfile, sees: [0, 1, 0] },
    { name: "wall on the right", profile: villageWall.slice(0, 2), sees: [-1, 0, 0] },
    { name: "wall on the left", profile: onSide(villageWall.slice(0, 2), -1), sees: [1, 0, 0] },
    { name: "crown of a vault", profile: tunnelVault.slice(7, 10), sees: [0, -1, 0] },
  ])("shows the $name to the rider", ({ profile, sees }) => {
    const { normal } = extrudeAlongRoute(
      route,
      0,
      20,
      profile,
      { step: 2, vScale: 6 },
      sectionStart(route, 0),
    ).attributes;
    const { dirX, dirZ } = route.pointAt(10);
    const middle = 5 * profile.length + 1;
    const seen = [-dirZ * normal.getX(middle) + dirX * normal.getZ(middle), normal.getY(middle)];
    expect(seen[0]).toBeCloseTo(sees[0], 1);
    expect(seen[1]).toBeCloseTo(sees[1], 1);
  });

  it.each([
    [1, false],
    [-1, false],
    [1, true],
    [-1, true],
  ] as const)("closes a wall on side %d, but for its foot, loose ends: %s", (side, isLoose) => {
    const level = new RoutePath({
      id: "level",
      loop: false,
      path: { type: "turtle", start: [0, 0], heading: 30, steps: [{ len: 400 }] },
      elevation: [
        [0, 7],
        [1, 7],
      ],
    });
    const {
      attributes: { position },
      index,
    } = stoneWall(level, 3, 23, onSide(villageWall, side), sectionStart(level, 0), { ends: [isLoose, isLoose] });
    const corners = Array.from(index!.array, (vertex) => new Vector3().fromBufferAttribute(position, vertex));
    const open = new Vector3();
    for (let i = 0; i < corners.length; i += 3) {
      const [a, b, c] = corners.slice(i, i + 3);
      open.addScaledVector(b.sub(a).cross(c.sub(a)), 0.5);
    }
    // The faces' normals, times their areas, add up to nothing where a shape is closed.
    expect(open.x).toBeCloseTo(0, 2);
    expect(open.y).toBeCloseTo(20 * 0.45 + (isLoose ? 2 * 0.68 ** 2 : 0), 2);
    expect(open.z).toBeCloseTo(0, 2);
  });

  it("keeps its vertices exact far from the world's middle, and its texture far from the start", () => {
    const start = sectionStart(route, 200);
    const { position, uv } = extrudeAlongRoute(route, 200, 300, roadProfile, { step: 2, vScale: 72 }, start).attributes;
    for (let k = 0; k <= 50; k++) {
      const { x, z } = route.pointAt(200 + 2 * k);
      expect(Math.hypot(position.getX(3 * k + 1) + start.x - x, position.getZ(3 * k + 1) + start.z - z)).toBeLessThan(
        1e-5,
      );
    }
    expect(uv.getY(0)).toBeCloseTo(200 / 72, 5);
    const long = new RoutePath({
      id: "long",
      loop: false,
      path: { type: "turtle", start: [0, 0], heading: 0, steps: [{ len: 100_000 }] },
      elevation: [[0, 0]],
    });
    const late = extrudeAlongRoute(
      long,
      99_000,
      99_100,
      roadProfile,
      { step: 2, vScale: 72 },
      sectionStart(long, 99_000),
    ).attributes.uv;
    expect(late.getY(0)).toBeLessThan(220);
    // Only whole repeats are left out, so that the texture meets that of the section before without a seam.
    expect(late.getY(0) % 1).toBeCloseTo((99_000 / 72) % 1, 4);
  });
});

it("draws what looks alike in one call, and frees it all", () => {
  const meshes = new SectionMeshes({ x: 5, z: 7, uvM: 0 });
  const [stone, wood] = [new MeshBasicMaterial(), new MeshBasicMaterial()];
  const freed: string[] = [];
  const plane = (name: string) => {
    const geometry = new PlaneGeometry();
    geometry.addEventListener("dispose", () => freed.push(name));
    return geometry;
  };
  meshes.add(plane("a"), stone);
  meshes.add(plane("b"), wood);
  meshes.add(plane("c"), stone);
  meshes.add(plane("d"), stone, false);
  new StepRunner(meshes.merge()).runUntil(Infinity);
  expect(meshes.group.children).toHaveLength(3);
  expect(freed).toEqual(["a", "c"]);
  meshes.dispose();
  expect(freed.toSorted()).toEqual(["a", "b", "c", "d"]);
  expect(meshes.group.children).toHaveLength(0);
});

describe("beside the road", () => {
  /** 2 km straight, then two hairpins with a radius of 40 m, on a plain `fallM` below the road. */
  const steps = [
    { len: 2000 },
    { len: 40 * Math.PI, turn: 180 },
    { len: 300 },
    { len: 40 * Math.PI, turn: -180 },
    { len: 1500 },
  ];
  const route = new RoutePath({
    id: "bends",
    loop: false,
    path: { type: "turtle", start: [0, 0], heading: 0, steps },
    elevation: [
      [0, 100],
      [1, 100],
    ],
  });
  let fallM = 0;
  let villages: { at: number; houses: number }[] = [];
  const section = (from: number, to: number, more: Partial<RoadSection> = {}): RoadSection => ({
    world: {
      grid: { heightAt: () => 100 - fallM },
      junctions: [],
      def: { id: "bends", villages },
      route,
      theme: {},
      bridges: { spansIn: () => [] },
    } as unknown as WorldLayout,
    route,
    from,
    to,
    isLast: to >= route.length,
    isCity: false,
    style: roadStyle("land"),
    start: { x: 0, z: 0, uvM: 0 },
    forks: [],
    bridges: [],
    tunnels: [],
    ...more,
  });
  it("stands delineators every 50 m, but not at bridges, rails, forks and races", () => {
    const places = (more: Partial<RoadSection>, rails: ReturnType<typeof guardRails> = []) =>
      delineators(section(0, 400, more), rails).map(({ d, lat }) => Math.sign(lat) * d);
    expect(places({})).toEqual([75, 125, 175, 225, 275, 325, 375].flatMap((d) => [-d, d]));
    expect(
      places({ bridges: [[80, 122]], forks: [{ junction: 0, a: 170, b: 180, side: -1, kind: "exit" }] }, [
        { a: 200, b: 400, side: 1 },
      ]),
    ).toEqual([175, -225, -275, -325, -375]);
  });

  it("guards the outside of hairpins, with some metres more", () => {
    const rails = guardRails(section(1000, 3000));
    expect(rails.map(({ side }) => side)).toEqual([-1, 1]);
    expect(rails[0].a).toBeGreaterThan(1975);
    expect(rails[0].a).toBeLessThan(1995);
    // Sections that meet within the extra metres at a rail's end both know the rail: otherwise, it would be cut off
    // with an open end.
    expect([guardRails(section(1000, rails[0].a + 1)), guardRails(section(rails[0].b - 1, 2200))]).toEqual([
      [rails[0]],
      [rails[0]],
    ]);
    // In a village's street, the first bend has no rail: people want to reach their doors.
    villages = [{ at: 2060 / route.length, houses: 5 }];
    expect(guardRails(section(1000, 3000)).map(({ side }) => side)).toEqual([1]);
    villages = [];
  });

  it("buries both ends of a rail, and carries all between them", () => {
    const rail = { a: 100, b: 132, side: 1 } as const;
    expect([100, 102, 104, 128, 132].map((d) => railDropM(rail, d))).toEqual([0.95, 0.475, 0, 0, 0.95]);
    expect(railPosts(section(0, 400), rail).map(({ d }) => d)).toEqual([104, 108, 112, 116, 120, 124, 128]);
  });

  it("guards steep drops along straight roads, and fences no pasture there", () => {
    expect(pastureFence(section(0, 600), 0)).toBeDefined();
    fallM = 3;
    expect(pastureFence(section(0, 600), 0)).toBeUndefined();
    expect(guardRails(section(400, 600))).toEqual([{ a: -6, b: expect.closeTo(1998, -1) as number, side: 1 }]);
    // On a bridge, there is a parapet instead of a rail, in towns as well.
    for (const isCity of [false, true]) {
      expect(guardRails(section(400, 600, { isCity, bridges: [[450, 550]] }))).toEqual([
        { a: -6, b: expect.closeTo(454, -1) as number, side: 1 },
        { a: expect.closeTo(546, -1) as number, b: expect.closeTo(1998, -1) as number, side: 1 },
      ]);
    }
    fallM = 0;
  });

  it("warns once before a series of hairpins, and marks each from outside", () => {
    const [warning, ...more] = curveWarnings(section(0, route.length));
    expect(warning.d).toBeGreaterThan(1915);
    expect(warning.d).toBeLessThan(1945);
    expect(more.length).toBeLessThanOrEqual(1);
    const marks = chevrons(section(0, route.length));
    const left = marks.filter(({ lat }) => lat < 0).map(({ d }) => d);
    expect(left).toEqual(Array.from({ length: 6 }, (_, k) => 2016 + 18 * k));
    expect(marks.filter(({ lat }) => lat > 0).every(({ d }) => d > 2400)).toBe(true);
  });

  it("sets no stone into a tunnel's wall", () => {
    const { id, loop, ds, xs, zs, alts, length } = route;
    const bored = {
      ...section(0, length),
      route: new RoutePath({ id, loop, ds, xs, zs, alts, tunnels: [[900, 1100]] }),
    };
    expect([section(0, length), bored].map((part) => kmStones(part)[0].d)).toEqual([1000, 2000]);
  });

  it("builds each thing in one of two neighbouring sections, also at their border", () => {
    for (const build of [kmStones, (part: RoadSection) => delineators(part, []), chevrons]) {
      const whole = build(section(0, route.length)).map(({ d }) => d);
      const parts = [
        [0, 1000],
        [1000, 2025],
        [2025, route.length],
      ].flatMap(([from, to]) => build(section(from, to)).map(({ d }) => d));
      expect(parts).toEqual(whole);
    }
    expect(isInSection({ from: 0, to: 10, isLast: true }, 10)).toBe(true);
  });

  it("keeps the shared part of a link free, and shows exits before they come", () => {
    const world = forkedWorld([{ exit: 1000, join: 4000 }]);
    const [link] = world.links;
    const beside = { ...section(0, link.route.length), route: link.route, link, style: { ...roadStyle("land") } };
    const places = delineators(beside, []).map(({ d }) => d);
    expect(Math.min(...places)).toBeGreaterThanOrEqual(link.exitM);
    expect(Math.max(...places)).toBeLessThanOrEqual(link.joinFromM);
    const main = roadSection({
      world: {
        ...world,
        def: { id: "forks" },
        theme: themePresets.hills,
        bridges: { spansIn: () => [] },
      } as unknown as WorldLayout,
      from: 900,
      to: 1900,
      isCity: false,
      style: roadStyle("land"),
    });
    expect(forkSigns(main)).toEqual([
      { side: 1, stand: expect.objectContaining({ d: 960, lat: 6.8, turnRad: Math.PI }) as object },
    ]);
  });
});
