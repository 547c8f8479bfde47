import { InstancedMesh, type Mesh, Raycaster, Vector3 } from "three";
import { describe, expect, it } from "vitest";
import { seededRandom } from "../../../../core/random";
import { whole } from "../../../../core/steps";
import { buildWorldLayout } from "../../../landscape/worldLayout";
import { routeEntryById } from "../../../routes/catalog";
import { besideRoute } from "../../../routes/besideRoute";
import { hohenzollernSite } from "../../sites/railway";
import { riverSteps } from "../../sites/riverSteps";
import { bankStairs, bankTrees } from "./bankPlan";
import { type BankPlace, bankSampleAt, bankSamples } from "./bankSamples";
import { buildBankPromenade } from "./buildBankPromenade";
import { findBankEdges } from "./findBankEdges";

describe("the banks of the city's river", () => {
  const world = buildWorldLayout(routeEntryById("domrunde")!);
  world.bridges.scan(0, world.route.length);
  const bySection = world.sections.map((section) => whole(findBankEdges(world, section, () => false)));
  const awayM = (a: BankPlace, b: BankPlace) => Math.hypot(a.x - b.x, a.z - b.z);

  it("run beside the road without a gap, also from section to section", () => {
    const pieces = [...bySection[9], ...bySection[10]].map(({ kante }) => kante);
    expect(pieces.length).toBeGreaterThan(8);
    for (let k = 1; k < pieces.length; k++) expect(awayM(pieces[k - 1].at(-1)!, pieces[k][0])).toBeLessThan(1e-6);
    const nearest = besideRoute(world.route, 9200, -76);
    expect(Math.min(...pieces.flat().map((place) => awayM(place, nearest)))).toBeLessThan(5);
  });

  it("go on as far as the bridge that the road turns off", () => {
    const bridge = hohenzollernSite(world)!;
    const [{ kante }] = bySection[8];
    expect(Math.abs(kante[0].z - bridge.z)).toBeLessThan(24);
    for (let k = 1; k < kante.length; k++) expect(awayM(kante[k - 1], kante[k])).toBeLessThan(10);
  });

  it("leave the river steps free, and what stands by the water", () => {
    const places = bySection.flat().flatMap(({ kante }) => kante);
    const steps = besideRoute(world.route, (riverSteps.from + riverSteps.to) / 2, -76);
    expect(Math.min(...places.map((place) => awayM(place, steps)))).toBeGreaterThan(95);
    for (const site of world.scenery.citySites().filter(({ r }) => r > 0)) {
      expect(Math.min(...places.map((place) => awayM(place, site))), site.kind).toBeGreaterThanOrEqual(site.r + 8);
    }
  });

  it("never turn back, not even inside a bend", () => {
    const turns = bySection.flat().flatMap(({ kante }) =>
      kante.slice(2).filter((place, k) => {
        const [a, b] = [kante[k], kante[k + 1]];
        return (b.x - a.x) * (place.x - b.x) + (b.z - a.z) * (place.z - b.z) <= 0;
      }),
    );
    expect(turns).toEqual([]);
  });

  it("keep their towpaths dry and level", () => {
    for (const { kante, wasser, unten } of bySection.flat()) {
      expect(unten - wasser).toBeGreaterThan(1.79);
      expect(unten - wasser).toBeLessThan(2.7);
      expect(kante.length).toBeLessThanOrEqual(27);
    }
  });
});

describe("a promenade", () => {
  const edge = [
    { x: 0, z: 0 },
    { x: 100, z: 0 },
    { x: 170, z: 70 },
  ];
  const samples = bankSamples(edge, 1, 4, () => 5);

  it("has its water on the side that was asked for", () => {
    expect(bankSampleAt(samples, 50).nz).toBe(1);
    expect(
      bankSampleAt(
        bankSamples(edge, -1, 4, () => 5),
        50,
      ).nz,
    ).toBe(-1);
  });

  it.each([
    { towpath: 1.8, stairs: [40, 120] },
    { towpath: 4.6, stairs: [] },
  ])("has $stairs.length stairs down to $towpath m", ({ towpath, stairs }) => {
    expect(bankStairs(samples, 80, towpath).map(({ s }) => s)).toEqual(stairs);
  });

  it("has its trees on the walk, also where the land rises behind it", () => {
    const rising = bankSamples(
      [
        { x: 0, z: 0 },
        { x: 100, z: 0 },
      ],
      1,
      4,
      (x, z) => 5 + x / 20 - z,
    );
    const trees = bankTrees(rising, { widthM: 12, random: () => 0.5, isBare: () => false });
    expect(trees.length).toBeGreaterThan(10);
    for (const { x, y } of trees) expect(y).toBeCloseTo(5 + x / 20);
  });

  it("keeps its other trees where they are when one may not stand", () => {
    const treesBeyond = (bareM: number) =>
      bankTrees(samples, { widthM: 12, random: seededRandom(1), isBare: (x) => x < bareM });
    const all = treesBeyond(0);
    const left = treesBeyond(20);
    expect(left).toEqual(all.slice(-left.length));
    expect(left.length).toBeLessThan(all.length - 1);
  });

  it.each(["high", "low"] as const)("at the level %s hides the river behind the step up to its coping", (detail) => {
    const model = buildBankPromenade(edge, { detail, wasserSeite: 1, oben: 5, wasser: 0 });
    const onTheRoad = new Vector3(50.2, 7, -60);
    const [hit] = new Raycaster(onTheRoad, new Vector3(50.2, 5.02, -0.35).sub(onTheRoad).normalize()).intersectObjects(
      model.group.children,
    );
    expect(hit?.point.z).toBeCloseTo(-0.35, 1);
    model.dispose();
  });

  it.each(["high", "low"] as const)("at the level %s frees what it has made", (detail) => {
    const model = buildBankPromenade(edge, { detail, wasserSeite: 1, oben: 5, wasser: 0 });
    const left = new Set<unknown>();
    model.group.traverse((part) => {
      if (!("geometry" in part)) return;
      const { geometry } = part as Mesh;
      left.add(geometry);
      geometry.addEventListener("dispose", () => left.delete(geometry));
    });
    expect(left.size).toBe(detail === "high" ? 4 : 1);
    // Both levels stand at the same places, so only one has lamps that light the night.
    expect(model.group.children.filter((part) => part instanceof InstancedMesh && part.userData.lampHead).length).toBe(
      detail === "high" ? 1 : 0,
    );
    model.dispose();
    expect(left.size).toBe(0);
  });
});
