import { type InstancedMesh, Matrix4, MeshBasicMaterial, Vector3 } from "three";
import { expect, it } from "vitest";
import { bytesPerCall } from "../../../../../tests/tools/bytesPerCall";
import { whole } from "../../../../core/steps";
import { buildWorldLayout } from "../../../landscape/worldLayout";
import { routeEntryById } from "../../../routes/catalog";
import { eastPortal, hohenzollernSite, railwayReserves, trackOffsets, westPortal } from "../../sites/railway";
import { trainHeadAt, type TrainRun, trainRuns } from "./trainTimetable";
import { Trains } from "./trains";

const city = buildWorldLayout(routeEntryById("domrunde")!);
const site = hohenzollernSite(city)!;

it("six cars at 18 m/s are on show for 33.7 s", () => {
  const run: TrainRun = { gleis: 3, art: 1, dir: 1, v: 18, pause: 20, phase: 0, wagen: 6 };
  expect(trainHeadAt(run, 0)).toBe(westPortal.face);
  expect(trainHeadAt({ ...run, dir: -1 }, 0)).toBe(eastPortal.face);
  const shown = Array.from({ length: 537 }, (_, k) => trainHeadAt(run, k / 10)).filter((head) => head !== null);
  expect(shown.length - 1).toBe(337);
  expect(trainHeadAt(run, -1)).toBeNull();
});

it.each([
  ["high", [8, 8, 6, 6, 6, 6]],
  ["low", [4, 4]],
] as const)("on %s, trains have %j cars", (tier, cars) => {
  expect(trainRuns(5005, tier !== "low").map(({ wagen }) => wagen)).toEqual(cars);
});

it("trains come out of one portal, nose first, and go into the other", () => {
  const trains = new Trains(site);
  whole(trains.build(5005, new MeshBasicMaterial(), true));
  const matrix = new Matrix4();
  const [place, nose] = [new Vector3(), new Vector3()];
  const toSite = new Matrix4().makeRotationY(-site.angle).setPosition(site.x, site.alt, site.z).invert();
  let most = 0;
  for (let timeS = 0; timeS < 600; timeS += 1.7) {
    trains.update(timeS);
    let shown = 0;
    for (const mesh of trains.group.children as InstancedMesh[]) {
      expect(mesh.visible).toBe(mesh.count > 0);
      for (let i = 0; i < mesh.count; i++) {
        mesh.getMatrixAt(i, matrix);
        matrix.premultiply(toSite);
        place.setFromMatrixPosition(matrix);
        expect(trackOffsets.some((right) => Math.abs(right - place.z) < 0.01)).toBe(true);
        // What is behind a portal fits into its block.
        expect(place.x - 12.5).toBeGreaterThan(westPortal.back);
        expect(place.x + 12.5).toBeLessThan(eastPortal.back);
        nose.set(1, 0, 0).transformDirection(matrix);
        expect(Math.abs(nose.x)).toBeCloseTo(1);
        shown++;
      }
    }
    most = Math.max(most, shown);
  }
  expect(most).toBeGreaterThan(12);
  let timeS = 200;
  expect(bytesPerCall(() => trains.update((timeS = 200 + ((timeS + 0.001) % 1))))).toBeLessThan(200);
  trains.dispose();
});

it("keeps sixteen circles free of houses", () => {
  expect(railwayReserves(city)).toHaveLength(16);
  expect(railwayReserves(buildWorldLayout(routeEntryById("rebenhang")!))).toEqual([]);
});
