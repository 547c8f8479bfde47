import { Box3, type Group, Mesh, Raycaster, Vector3 } from "three";
import { expect, it } from "vitest";
import { whole } from "../../../../core/steps";
import { buildWorldLayout } from "../../../landscape/worldLayout";
import { disposeGeometries } from "../../../mesh/disposeGeometries";
import { routeEntryById } from "../../../routes/catalog";
import { routeLandmarks } from "../siting/routeLandmarks";
import type { PlacedLandmark } from "../siting/placedLandmark";
import type { LandmarkBuilder, LandmarkPlan } from "./landmarkBuilder";
import { bridgeArches, buildStoneBridge } from "./stoneBridge";
import { buildWeir } from "./weir";

function modelOf(build: LandmarkBuilder, plan: LandmarkPlan): Group {
  const model = whole(build(plan));
  model.updateMatrixWorld(true);
  return model;
}

/** Whether a look from one place to another meets stone. */
function isBlocked(model: Group, from: Vector3, to: Vector3): boolean {
  const way = to.clone().sub(from);
  return new Raycaster(from, way.clone().normalize(), 0, way.length()).intersectObject(model, true).length > 0;
}

it("carries a road over its valley on arches as high as the ground lets them be", () => {
  const world = buildWorldLayout(routeEntryById("rebenhang")!);
  const placement = routeLandmarks(world.def.id, world).find(({ kind }) => kind === "steinbruecke")!;
  const arches = bridgeArches(placement).map((arch) => arch!);
  expect(arches).toHaveLength(4);
  for (const { rise } of arches.slice(1, 3)) expect(rise).toBeCloseTo(6.58, 2);

  const { path, p } = placement;
  const beside = (s: number, right: number, y: number) => {
    const [x, z, , dirX, dirZ] = path![Math.round(s / p!.step!)];
    return new Vector3(x - dirZ * right, y, z + dirX * right);
  };
  for (const level of ["low", "high"] as const) {
    const model = modelOf(buildStoneBridge, { placement, level, groundAt: () => 0 });
    const look = (s: number, y: number) => isBlocked(model, beside(s, 12, y), beside(s, -12, y));
    const { middle, spring, rise } = arches[1];
    expect(look(middle, spring + 0.8 * rise)).toBe(false);
    expect(look(middle, spring + rise + 0.5)).toBe(true);
    expect(look((arches[1].middle + arches[2].middle) / 2, spring)).toBe(true);
    disposeGeometries(model);
  }
});

it.each([
  { name: "a slope", groundAt: (x: number) => Math.abs(x) / 3 },
  { name: "a low bank", groundAt: () => 1 },
])("leads over the weir to $name", ({ groundAt }) => {
  const placement = { kind: "wehr", p: { width: 30, river: 16, bank: 1 } } as PlacedLandmark;
  for (const level of ["low", "high"] as const) {
    const model = modelOf(buildWeir, { placement, level, groundAt });
    const end = new Box3().setFromObject(model.children.find((part) => part instanceof Mesh)!).max.x;
    const floor = new Raycaster(new Vector3(end - 0.2, 20, 0.8), new Vector3(0, -1, 0)).intersectObject(model, true)[0]
      .point.y;
    expect(Math.abs(floor - groundAt(end - 0.2))).toBeLessThan(0.5);
    disposeGeometries(model);
  }
});
