import { type Box3, type BufferGeometry, Group, type Mesh, Raycaster, Vector3 } from "three";
import { describe, expect, it } from "vitest";
import { whole } from "../../../../core/steps";
import { buildWorldLayout } from "../../../landscape/worldLayout";
import { besideRoute } from "../../../routes/besideRoute";
import { routeEntryById } from "../../../routes/catalog";
import type { RoadKit } from "../../../road/roadKit";
import { roadStyle } from "../../../road/roadStyles";
import { addBridges } from "../../../road/section/bridges";
import { roadSection } from "../../../road/section/roadSection";
import type { SectionMeshes } from "../../../road/section/sectionMeshes";
import { BridgeMaterials } from "../../materials/bridge/bridgeMaterials";
import { FacetMeshBuilder } from "../../mesh/facetMeshBuilder";
import { isCityPaved } from "../../sites/cityPaving";
import { partedSpan, severinSize, severinSpan } from "../../sites/severinBridge";
import { archTruss } from "./archTruss";
import { buildDeutzBridge } from "./buildDeutzBridge";
import { buildRiverBridge } from "./buildRiverBridge";

const mats = new BridgeMaterials();

it.each([
  { spanM: 100, riseM: 15.3 },
  { spanM: 116, riseM: 18.26 },
])("an arch over $spanM m rises to $riseM m", ({ spanM, riseM }) => {
  const { top } = archTruss(new FacetMeshBuilder(), 0, spanM, 0, 10, false);
  expect(top(0.5)).toBeCloseTo(riseM, 6);
});

it("a girder is deepest over its piers", () => {
  const { group } = buildDeutzBridge({ detail: "high", mats, wasserY: -7, bodenY: () => -9, felder: [68, 104, 68] });
  const { position } = (group.getObjectByName("dz-traeger") as Mesh).geometry.attributes;
  const lowestAt = (x: number) =>
    Math.min(
      ...Array.from({ length: position.count }, (_, i) =>
        Math.abs(position.getX(i) - x) < 0.5 ? position.getY(i) : 0,
      ),
    );
  expect([-52, 0, 52].map((x) => lowestAt(x).toFixed(1))).toEqual(["-8.4", "-4.3", "-8.4"]);
  const [edge, behind] = new Raycaster(new Vector3(0.3, -0.5, 20), new Vector3(0, 0, -1)).intersectObject(group);
  expect(behind.distance - edge.distance, "in one plane, their colours would flicker").toBeGreaterThan(0.05);
});

it("the trams of the girder bridge have buffers at both ends, well before the steps", () => {
  const { group } = buildDeutzBridge({ detail: "high", mats, wasserY: -7, bodenY: () => -9, felder: [68, 104, 68] });
  const { position } = (group.getObjectByName("dz-fein") as Mesh).geometry.attributes;
  const onTracks = Array.from({ length: position.count }, (_, i) => i)
    .filter((i) => Math.abs(position.getZ(i)) < 3.1 && position.getY(i) > 0.5)
    .map((i) => position.getX(i));
  expect([Math.min(...onTracks), Math.max(...onTracks)].map(Math.round)).toEqual([-106, 106]);
});

describe.each(["hohenzollern", "severin"] as const)("the road over the bridge %s", (kind) => {
  const world = buildWorldLayout(routeEntryById("domrunde")!);
  const site = world.scenery.citySites().find((one) => one.kind === kind)!;
  world.bridges.scan(site.at - 400, site.at + 400);
  const [[from, to]] = world.bridges.spansIn(site.at - 10, site.at + 10);
  const group = new Group();
  whole(buildRiverBridge(site, { world, heightAt: (x, z) => world.grid.heightAt(x, z), mats, group, disposables: [] }));
  group.updateMatrixWorld(true);
  /** Height above the road of whatever one would land on, falling from `fromM` above it. */
  const aboveRoad = (d: number, lateralM: number, fromM: number) => {
    const { x, z, alt } = besideRoute(world.route, d, lateralM);
    const [hit] = new Raycaster(new Vector3(x, alt + fromM, z), new Vector3(0, -1, 0)).intersectObject(group);
    return hit ? hit.point.y - alt : -Infinity;
  };

  /** Bounds of all that the road itself draws between two route distances, without the edge of its asphalt. */
  const bridgeBounds = (a: number, b: number) => {
    const bounds: Box3[] = [];
    const meshes = {
      add: (geometry: BufferGeometry, material: unknown) => {
        if (material === "edge") return;
        geometry.computeBoundingBox();
        bounds.push(geometry.boundingBox!);
      },
    } as unknown as SectionMeshes;
    addBridges(
      roadSection({ world, from: a, to: b, isCity: true, style: roadStyle("stadt") }),
      { darkMat: "edge" } as unknown as RoadKit,
      meshes,
    );
    return bounds;
  };

  it("has nothing standing on it", () => {
    for (let d = from - 40; d <= to + 40; d += 5) {
      for (const lateralM of [-5, 0, 5])
        expect(aboveRoad(d, lateralM, 4), `${d} m, ${lateralM} m aside`).toBeLessThan(0);
    }
  });

  if (kind === "severin")
    it("lies between decks as high as it is", () => {
      for (let d = from + 15; d <= to - 15; d += 3) {
        for (const lateralM of [-7, 7])
          expect(Math.abs(aboveRoad(d, lateralM, 1)), `${d} m, ${lateralM} m aside`).toBeLessThan(0.15);
      }
    });

  if (kind === "severin")
    it("is joined at both ends by the carriageways beside it", () => {
      const [first, last] = partedSpan(world, [from, to])!;
      for (const d of [from + 3, (from + first) / 2, first - 2, last + 2, (last + to) / 2, to - 3]) {
        for (const lateralM of [-5.1, -4.7, 4.7, 5.1])
          expect(Math.abs(aboveRoad(d, lateralM, 1)), `${d} m, ${lateralM} m aside`).toBeLessThan(0.07);
      }
      expect(bridgeBounds(from, first), "neither barriers nor a deck of its own between them").toEqual([]);
    });

  if (kind === "severin")
    it("has no gap where its decks meet, not even outside the bend", () => {
      for (const joint of severinSpan(severinSize).map((x) => site.at + x)) {
        for (let d = joint - 0.5; d <= joint + 0.5; d += 0.05) {
          for (const lateralM of [-15, 15])
            expect(Math.abs(aboveRoad(d, lateralM, 1)), `${d} m, ${lateralM} m aside`).toBeLessThan(0.2);
        }
      }
    });

  if (kind === "severin")
    it("lets no grass through the decks beside it", () => {
      for (let d = from - 10; d <= to + 10; d += 2) {
        for (const lateralM of [-8, -7, 7, 8]) {
          const { x, z } = besideRoute(world.route, d, lateralM);
          expect(isCityPaved(world, x, z), `${d} m, ${lateralM} m aside`).toBe(true);
        }
      }
    });

  it("needs no piers of its own", () => {
    expect(Math.min(...bridgeBounds(from, to).map(({ min }) => min.y))).toBeGreaterThan(site.alt - 4);
  });
});
