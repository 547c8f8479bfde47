import { type BufferGeometry, Group, type Mesh, type Object3D } from "three";
import { expect, it } from "vitest";
import { boxSite } from "../../../../tests/tools/boxModels";
import { whole } from "../../../core/steps";
import { buildWorldLayout } from "../../landscape/worldLayout";
import type { WorldLayout } from "../../records";
import { routeCatalog, routeEntryById } from "../../routes/catalog";
import { inTriangle, landmarkSightTriangles } from "../../nature/plants/placement/landmarkViews";
import { isCuriosity } from "../../routes/landmarks";
import { DecorKit } from "../decor/decorKit";
import { eggSink } from "../decor/eggSink";
import { SectionPlacer } from "../placement/sectionPlacer";
import { landmarkKeepouts } from "../landmarks/siting/landmarkKeepouts";
import { buildLandmarkEgg } from "./landmarkEggs";
import { routeEggKinds } from "./egg";
import { eggSpotRules, planRouteEggs } from "./planRouteEggs";
import { listRouteEggs } from "./routeEggs";

const kit = new DecorKit(boxSite());
const worldOf = (id: string) => buildWorldLayout(routeEntryById(id)!);
const country = routeCatalog.filter(({ city }) => !city).map(({ id }) => id);
const lake = worldOf("spiegelsee");

it("plans one surprise of each kind, away from sights, villages and each other", () => {
  const plan = (world: WorldLayout, hasCow = true) =>
    whole(planRouteEggs(world, () => hasCow)).map(({ kind, d }) => `${kind} ${Math.round(d)}`);
  expect(plan(lake)).toEqual(["kmGnome 4200", "bigBike 3277", "cows 12780", "tandemBear 12072", "whale 25100"]);
  expect(plan(lake, false).join()).not.toContain("cows");
  expect(plan(worldOf("raureif")).join()).not.toMatch(/cows|whale/);
});

it("settles where each stands, once for all who ask", () => {
  const eggs = listRouteEggs(lake, () => true);
  expect(listRouteEggs(lake, () => false)).toBe(eggs);
  expect(eggs.map(({ kind }) => kind)).toEqual(routeEggKinds);
  for (const { kind, x, z, d } of eggs) {
    expect(lake.grid.dRoadAt(x, z)).toBeGreaterThanOrEqual(eggSpotRules[kind].roadM);
    expect(lake.field.waterAt(x, z) !== undefined && lake.grid.heightAt(x, z) < lake.field.waterAt(x, z)!).toBe(
      kind === "whale",
    );
    const { x: roadX, z: roadZ } = lake.route.pointAt(d);
    expect(Math.hypot(x - roadX, z - roadZ)).toBeLessThan(kind === "whale" ? 171 : 45);
  }
});

it("has no trees between riders and what is further from the road", () => {
  const eggs = listRouteEggs(lake, () => true);
  const views = landmarkSightTriangles(lake);
  const isOpen = ({ x, z, d }: { x: number; z: number; d: number }) =>
    [90, 45, 0].every((before) => {
      const road = lake.route.pointAt(d - before);
      return views.some(({ xs, zs }) => inTriangle((x + road.x) / 2, (z + road.z) / 2, xs, zs));
    });
  expect(eggs.filter((egg) => !isOpen(egg)).map(({ kind }) => kind)).toEqual(["kmGnome"]);
});

it.each(country)("hides beside the road of %s all that is meant for it", (id) => {
  const world = worldOf(id);
  const spots = world.scenery.landmarks();
  const found = world.sections
    .flatMap((section) => section.landmarks.map((i) => ({ section, spot: spots[i] })))
    .filter(({ spot: { kind } }) => isCuriosity(kind));
  expect(found.length).toBeGreaterThan(0);
  world.scenery.setFootprints(landmarkKeepouts(world));
  expect(listRouteEggs(world, () => true).map(({ kind }) => kind)).toEqual(
    whole(planRouteEggs(world, () => true)).map(({ kind }) => kind),
  );
  for (const { section, spot } of found) {
    if (!isCuriosity(spot.kind)) continue;
    const sink = eggSink(new Group());
    sink.group.position.set(spot.x, world.grid.heightAt(spot.x, spot.z), spot.z);
    const placer = new SectionPlacer(
      { world, groundAt: (x, z) => world.grid.heightAt(x, z), shelf: kit, isLow: false },
      section,
    );
    buildLandmarkEgg(spot.kind, spot, { placer, kit, sink });
    const shapes: BufferGeometry[] = [...sink.still, ...sink.decal];
    expect(shapes.length + sink.animators.length).toBeGreaterThan(0);
    for (const animate of sink.animators) animate(3);
    sink.group.traverse((one: Object3D) => {
      if ((one as Mesh).isMesh) shapes.push((one as Mesh).geometry);
    });
    for (const shape of shapes) {
      shape.computeBoundingSphere();
      expect(shape.boundingSphere!.center.length() + shape.boundingSphere!.radius).toBeLessThan(60);
    }
  }
});
