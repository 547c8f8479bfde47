import { Box3, type Group, Raycaster, Vector3 } from "three";
import { expect, it } from "vitest";
import { whole } from "../../../../../core/steps";
import type { HeightAt } from "../../../../landscape/buildSite";
import { buildWorldLayout } from "../../../../landscape/worldLayout";
import { disposeGeometries } from "../../../../mesh/disposeGeometries";
import { routeEntryById } from "../../../../routes/catalog";
import { StoneMeshBuilder } from "../../../stone/stoneMeshBuilder";
import type { PlacedLandmark, RouteLandmarkKind } from "../../siting/placedLandmark";
import { routeLandmarks } from "../../siting/routeLandmarks";
import type { LandmarkBuilder, LandmarkLevel } from "../landmarkBuilder";
import { groundOf } from "../landmarkGround";
import { boatHull } from "./boat";
import { buildFishingHarbour, harbourBoats } from "./fishingHarbour";
import { buildHarbourMole } from "./harbourMole";

function siteOn(route: string, kind: RouteLandmarkKind): { placement: PlacedLandmark; groundAt: HeightAt } {
  const world = buildWorldLayout(routeEntryById(route)!);
  const placement = routeLandmarks(world.def.id, world).find((landmark) => landmark.kind === kind)!;
  return { placement, groundAt: groundOf(placement, (x, z) => world.grid.heightAt(x, z)) };
}
const harbour = siteOn("spiegelsee", "fischerhafen");
const mole = siteOn("klippenkueste", "hafenmole");

function modelOf(build: LandmarkBuilder, site: typeof harbour, level: LandmarkLevel): Group {
  return whole(build({ ...site, level }));
}

it.each([
  { name: "harbour", build: buildFishingHarbour, site: harbour, topM: 7.5, end: [5.4, -37] },
  { name: "mole", build: buildHarbourMole, site: mole, topM: 9.8, end: [7, 70] },
])("has a $name that looks the same from afar and stands on the bottom", ({ build, site, topM, end: [x, z] }) => {
  const [far, near] = (["low", "high"] as const).map((level) => {
    const model = modelOf(build, site, level);
    const box = new Box3().setFromObject(model);
    disposeGeometries(model);
    return box;
  });
  expect(far.max.x).toBeCloseTo(near.max.x, 0);
  expect(far.max.z).toBeCloseTo(near.max.z, 0);
  expect(far.min.y).toBeLessThan(site.groundAt(x, z));
  expect(near.min.y).toBeLessThan(site.groundAt(x, z));
  expect(far.max.y).toBeCloseTo(topM, 1);
});

it("lets boats float with water below them", () => {
  for (const { x, z, yaw, length, beam, colour } of harbourBoats) {
    const [hull, sails] = [new StoneMeshBuilder(1), new StoneMeshBuilder(2)];
    boatHull(hull, sails, x, z, yaw, length, beam, colour, false, true);
    const { min, max } = hull.toGeometry().boundingBox!;
    expect(max.y).toBeGreaterThan(0.5);
    expect(min.y).toBeLessThan(-0.2);
    for (const cornerX of [min.x, max.x])
      for (const cornerZ of [min.z, max.z]) expect(harbour.groundAt(cornerX, cornerZ)).toBeLessThan(min.y);
  }
});

it("begins the mole where the beach is as high as its deck", () => {
  for (const x of [-2.6, 0, 2.6]) expect(mole.groundAt(x, -11)).toBeGreaterThan(2.2);
  expect(mole.groundAt(0, -8)).toBeLessThan(2.2);
});

it("leads down to the mole over stone: no sand lies on deck or stairs", () => {
  const model = modelOf(buildHarbourMole, mole, "high");
  const [sandy, steep]: number[][] = [[], []];
  for (const x of [-0.8, 0, 0.8]) {
    let before: number | undefined;
    for (let z = -8; z > -21; z -= 0.05) {
      const top =
        new Raycaster(new Vector3(x, 15, z), new Vector3(0, -1, 0)).intersectObject(model).at(0)?.point.y ?? -Infinity;
      if (top < mole.groundAt(x, z)) sandy.push(z);
      if (before !== undefined && Math.abs(top - before) > 0.4) steep.push(z);
      before = top;
    }
  }
  expect(sandy).toEqual([]);
  expect(steep).toEqual([]);
});
