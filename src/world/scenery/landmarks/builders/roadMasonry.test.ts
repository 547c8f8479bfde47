import { Box3, type BufferGeometry, type Group, type Mesh, Raycaster, Vector3 } from "three";
import { expect, it } from "vitest";
import { whole } from "../../../../core/steps";
import { joinWalls } from "../joinWalls";
import type { PlacedLandmark } from "../siting/placedLandmark";
import { buildAvalancheGallery } from "./avalancheGallery";
import type { LandmarkBuilder, LandmarkLevel } from "./landmarkBuilder";
import { buildRetainingWall } from "./retainingWall";
import { buildTunnelPortal } from "./tunnelPortal";

const base = { x: 0, y: 900, z: 0, yaw: 0, at: 500, lat: 0, r: 0 };
const alongX = Array.from({ length: 15 }, (_, k) => [4 * k - 28, 0, 0, 1, 0]);
const portal: PlacedLandmark = { ...base, kind: "tunnelportal", p: { w: 6.2, grade: -0.08 } };
const gallery: PlacedLandmark = { ...base, kind: "lawinengalerie", path: alongX, p: { w: 6.2, side: -1 } };
const wallFrom = (x: number): PlacedLandmark => ({
  ...base,
  kind: "stuetzmauer",
  x,
  path: Array.from({ length: 12 }, (_, k) => [3 * k, 7.8, 1, -1.5, 0, 1]),
});

function modelOf(build: LandmarkBuilder, placement: PlacedLandmark, level: LandmarkLevel = "high"): Group {
  const model = whole(build({ placement, level, groundAt: (_x, z) => Math.min(0, 7 - z) }));
  model.updateMatrixWorld(true);
  return model;
}

/** Counts the faces on a straight way, whichever side they show. */
function inTheWay(model: Group, from: Vector3, way: Vector3, farM: number): number {
  const ray = new Raycaster(from, way, 0, farM);
  const back = new Raycaster(from.clone().addScaledVector(way, farM), way.clone().negate(), 0, farM);
  return ray.intersectObject(model).length + back.intersectObject(model).length;
}

it.each(["low", "high"] as const)("leaves the road free below arch and roof (%s)", (level) => {
  for (const [build, placement, way] of [
    [buildTunnelPortal, portal, new Vector3(0, 0, 1)],
    [buildAvalancheGallery, gallery, new Vector3(1, 0, 0)],
  ] as const) {
    const model = modelOf(build, placement, level);
    for (const lat of [-6.1, -4.6, 0, 4.6, 6.1]) {
      for (const up of [0.2, 1, Math.abs(lat) > 5 ? 1.5 : 4.5]) {
        const from = way.z ? new Vector3(lat, up, -40) : new Vector3(-40, up, lat);
        expect(inTheWay(model, from, way, 80), `${placement.kind} at ${lat}, ${up}`).toBe(0);
      }
    }
  }
});

it("has the gallery's wall towards the slope, and a roof that shuts out the sky", () => {
  const model = modelOf(buildAvalancheGallery, gallery);
  const hits = (way: Vector3) => new Raycaster(new Vector3(2, 3, 0), way).intersectObject(model).length;
  expect([hits(new Vector3(0, 0, -1)) > 0, hits(new Vector3(0, 0, 1)), hits(new Vector3(0, 1, 0)) > 0]).toEqual([
    true,
    0,
    true,
  ]);
});

it("draws the walls of neighbouring bends as one, and none twice", () => {
  const walls = [wallFrom(0), wallFrom(15), wallFrom(90), wallFrom(600)];
  const joined = joinWalls([portal, ...walls]);
  expect(joined.map(({ kind, x }) => [kind, x])).toEqual([
    ["tunnelportal", 0],
    ["stuetzmauer", 45],
    ["stuetzmauer", 600],
  ]);
  expect(joined[1].path!.map(([x]) => x + 45)).toEqual([
    ...Array.from({ length: 17 }, (_, k) => 3 * k),
    ...Array.from({ length: 12 }, (_, k) => 90 + 3 * k),
  ]);
  expect(walls[0].path).toHaveLength(12);

  const model = modelOf(buildRetainingWall, joined[1]);
  expect(new Box3().setFromObject(model, true).max.y).toBeLessThan(1.6);
  const { geometry } = model.children[0] as Mesh<BufferGeometry>;
  const places = geometry.attributes.position;
  const isBetween = Array.from({ length: places.count }, (_, i) => places.getX(i)).some((x) => x > 5 && x < 43);
  expect(isBetween).toBe(false);
});

it("covers a retaining wall with the snow that lies around it", () => {
  const isBlueOnTop = (snowy: 0 | 1) => {
    const {
      attributes: { position, color },
    } = (modelOf(buildRetainingWall, { ...wallFrom(0), p: { snowy } }).children[0] as Mesh<BufferGeometry>).geometry;
    const places = Array.from({ length: position.count }, (_, i) => i).filter(
      (i) => Math.abs(position.getX(i) - 15) < 4,
    );
    const top = Math.max(...places.map((i) => position.getY(i)));
    return places.filter((i) => position.getY(i) > top - 0.01).every((i) => color.getZ(i) > color.getX(i));
  };
  expect([isBlueOnTop(0), isBlueOnTop(1)]).toEqual([false, true]);
});
