import {
  Box3,
  DoubleSide,
  type Group,
  InstancedMesh,
  Matrix4,
  MeshBasicMaterial,
  type Object3D,
  Raycaster,
  Vector3,
} from "three";
import { afterAll, expect, it } from "vitest";
import { seededRandom } from "../../../core/random";
import { whole } from "../../../core/steps";
import { disposeModernMaterials } from "../materials/modernMaterials";
import type { DetailLevel } from "../mesh/atlasMeshes";
import { cableCar } from "./cableCar";
import { CableLoop } from "./cableLoop";
import { buildChocolateMuseum } from "./chocolateMuseum";
import { buildColoniusTower } from "./coloniusTower";
import { craneHouseModel } from "./craneHouse";
import { buildFairTower } from "./fairTower";
import { buildMainStationHall } from "./mainStationHall";
import { buildMusicalDome } from "./musicalDome";
import { buildTriangleTower, triangleOutline } from "./triangleTower";

afterAll(disposeModernMaterials);

const bothSides = new MeshBasicMaterial({ side: DoubleSide });
const boxOf = (model: Object3D) => new Box3().setFromObject(model, true);
const countIn = (model: Group, name: string) => (model.getObjectByName(name) as InstancedMesh | undefined)?.count;

/**
 * Finds places where somebody around a building sees the back of a face. Backs aren't drawn, so that one sees into the
 * building there.
 */
function holes(model: Group): string[] {
  model.traverse((part) => {
    if ("material" in part) part.material = bothSides;
  });
  model.updateMatrixWorld(true);
  const { min, max } = boxOf(model);
  const random = seededRandom(5);
  const between = (from: number, to: number) => from + (to - from) * random();
  const [eye, normal, pose] = [new Vector3(), new Vector3(), new Matrix4()];
  const found: string[] = [];
  const caster = new Raycaster();
  for (let ray = 0; ray < 600; ray++) {
    const [turn, awayM] = [between(0, 2 * Math.PI), between(25, 150)];
    eye.set(
      (min.x + max.x) / 2 + Math.cos(turn) * ((max.x - min.x) / 2 + awayM),
      1 + 25 * random() ** 2,
      (min.z + max.z) / 2 + Math.sin(turn) * ((max.z - min.z) / 2 + awayM),
    );
    const aim = new Vector3(between(min.x, max.x), between(Math.max(0, min.y), max.y), between(min.z, max.z));
    caster.set(eye, aim.sub(eye).normalize());
    const hits = caster.intersectObject(model, true);
    const seen = hits
      .filter(({ distance }) => distance - hits[0].distance < 0.001)
      .map(({ face, instanceId, object }) => {
        normal.copy(face!.normal);
        if (instanceId === undefined) return normal.dot(caster.ray.direction) < 0;
        (object as InstancedMesh).getMatrixAt(instanceId, pose);
        return normal.transformDirection(pose).dot(caster.ray.direction) < 0;
      });
    if (seen.length > 0 && !seen.includes(true))
      found.push(
        hits[0].point
          .toArray()
          .map((at) => at.toFixed(1))
          .join(" "),
      );
  }
  return found;
}

it.each([
  { landmark: "television tower", build: (level: DetailLevel) => whole(buildColoniusTower(level)) },
  { landmark: "triangle", build: (level: DetailLevel) => whole(buildTriangleTower(level)) },
  { landmark: "fair tower", build: (level: DetailLevel) => whole(buildFairTower(level)) },
  { landmark: "musical dome", build: (level: DetailLevel) => whole(buildMusicalDome(level, { skala: 0.85 })) },
  { landmark: "station", build: (level: DetailLevel) => whole(buildMainStationHall(level, { laenge: 150 })) },
  { landmark: "chocolate museum", build: (level: DetailLevel) => whole(buildChocolateMuseum(level)) },
  { landmark: "crane house", build: (level: DetailLevel) => whole(craneHouseModel(level, 0)) },
  { landmark: "crane house with balconies", build: (level: DetailLevel) => whole(craneHouseModel(level, 2)) },
  { landmark: "cable car", build: (level: DetailLevel) => cableCar(level, { laenge: 380, pylonAbstand: 80 }) },
])("nobody looks into the $landmark through a hole", ({ build }) => {
  expect({ high: holes(build("high")), low: holes(build("low")) }).toEqual({ high: [], low: [] });
});

it("a station of 150 m has an arch every 12 m and one at its far end", () => {
  const station = whole(buildMainStationHall("high", { laenge: 150, platzTiefe: 0 }));
  expect(
    ["hbf-boegen-mitte-high", "hbf-boegen-seite-high", "hbf-leuchten-high"].map((name) => countIn(station, name)),
  ).toEqual([14, 28, undefined]);
  const lastX = boxOf(station.getObjectByName("hbf-boegen-mitte-high")!).max.x;
  expect(lastX).toBeCloseTo(75.35, 1);
});

it("only the crane houses with offices have lamellas", () => {
  expect(
    [0, 1, 2].map((variant) => countIn(whole(craneHouseModel("high", variant)), `kranhaus-${variant}-lamellen`)),
  ).toEqual([88, 88, undefined]);
});

it("a smaller musical dome keeps its masts, and the simple television tower its height", () => {
  expect(boxOf(whole(buildMusicalDome("high", { skala: 0.85 }))).max.y).toBeCloseTo(45.5, 2);
  expect(boxOf(whole(buildColoniusTower("low"))).max.y).toBeGreaterThan(265.4);
});

it("the triangle's sides bulge, and a circle cuts off its corners", () => {
  const reach = triangleOutline(72).map(([x, z]) => Math.hypot(x, z));
  expect([reach[0], reach[24], reach[12], reach[36]].map((m) => m.toFixed(2))).toEqual([
    "14.07",
    "14.07",
    "22.50",
    "22.50",
  ]);
});

it("the cable car's loop goes on and on, in both directions", () => {
  const loop = new CableLoop({ lengthM: 380, pylonM: 80, westY: -3 }, true);
  const at = (distanceM: number) => loop.at(distanceM).map((place) => place.toFixed(3));
  const third = loop.pts[3].map((place) => place.toFixed(3));
  expect([at(loop.cum[3]), at(loop.cum[3] + loop.umlauf), at(loop.cum[3] - 2 * loop.umlauf)]).toEqual([
    third,
    third,
    third,
  ]);
  // No gondola ever jumps.
  let longestM = 0;
  const last = new Vector3().fromArray(loop.at(0));
  for (let m = 1; m <= loop.umlauf; m++) {
    const place = new Vector3().fromArray(loop.at(m));
    longestM = Math.max(longestM, place.distanceTo(last));
    last.copy(place);
  }
  expect(longestM).toBeLessThan(1.001);
});

it("gondolas hang still in the stations, and sway over the river", () => {
  const car = cableCar("high", { laenge: 380, pylonAbstand: 80, gondeln: 10 });
  const [pose, up] = [new Matrix4(), new Vector3()];
  const sways = { still: 0, swaying: 0 };
  for (let timeS = 0; timeS < 300; timeS += 7) {
    car.update(timeS);
    for (let k = 0; k < 10; k++) {
      car.gondeln.getMatrixAt(k, pose);
      const isUpright = up.set(0, 1, 0).transformDirection(pose).y === 1;
      const isInStation = Math.abs(pose.elements[12]) > 180;
      expect(isUpright).toBe(isInStation);
      sways[isInStation ? "still" : "swaying"]++;
    }
  }
  expect(Math.min(sways.still, sways.swaying)).toBeGreaterThan(5);
});
