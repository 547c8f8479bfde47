import { Box3, type Group, type Mesh } from "three";
import { expect, it } from "vitest";
import { whole } from "../../../../core/steps";
import type { PlacedLandmark } from "../siting/placedLandmark";
import { buildCurlingRink } from "./curlingRink";
import type { LandmarkBuilder, LandmarkLevel } from "./landmarkBuilder";
import { buildWoodenChurch } from "./woodenChurch";

/** Ground that falls away behind the church. */
const groundAt = (_x: number, z: number) => Math.min(0, 0.2 * (z - 4));

function modelOf(build: LandmarkBuilder, level: LandmarkLevel): Group {
  return whole(build({ placement: {} as PlacedLandmark, level, groundAt }));
}

it.each([
  { name: "wooden church", build: buildWoodenChurch, topM: 22.6, footM: groundAt(0, -10.4) },
  { name: "curling rink", build: buildCurlingRink, topM: 7.8, footM: 0 },
])("has a $name that is as high from afar as from nearby, and stands in the ground", ({ build, topM, footM }) => {
  for (const level of ["low", "high"] as const) {
    const { min, max } = new Box3().setFromObject(modelOf(build, level), true);
    expect(max.y).toBeCloseTo(topM, 1);
    expect(min.y).toBeLessThan(footM);
  }
});

it("lights the ice below the masts more than its middle, and nothing that looks away from them", () => {
  const {
    attributes: { position, color },
  } = (modelOf(buildCurlingRink, "high").getObjectByName("eisstockbahn-lampenschein") as Mesh).geometry;
  const brightest = (isThere: (x: number, y: number, z: number) => boolean): number => {
    let light = 0;
    for (let i = 0; i < position.count; i++)
      if (isThere(position.getX(i), position.getY(i), position.getZ(i))) light = Math.max(light, color.getY(i));
    return light;
  };
  const onIce = (nearX: number) =>
    brightest((x, y, z) => Math.abs(x - nearX) < 1.1 && Math.abs(y - 0.12) < 0.003 && Math.abs(z) < 4.6);
  expect(onIce(16)).toBeGreaterThan(1.3 * onIce(0));
  expect(onIce(0)).toBeGreaterThan(0.05);
  expect(brightest((_, y, z) => Math.abs(z + 10.92) < 0.003 && y > 0.25 && y < 3)).toBe(0);
});
