import { Box3, type Mesh } from "three";
import { expect, it } from "vitest";
import { StepRunner } from "../../../core/steps";
import type { VillageHouse } from "../../records";
import { hash3 } from "../../space/random";
import type { BuildingKit } from "./buildingKit";
import { buildVillageBuildings } from "./buildVillageBuildings";
import { type HouseDress, houseDresses } from "./houseDress";
import { planHouse } from "./housePlan";
import { houseStand } from "./houseStand";
import { houseSurfaces } from "./houseSurfaces";

const house: VillageHouse = {
  x: 900,
  y: 50,
  z: -700,
  rot: 0.4,
  w: 8,
  d: 10,
  h: 5.4,
  wall: 0xf6f4ee,
  roof: 0x8c3b2b,
  kind: "house",
  origin: "landscape",
  pick: 0,
};
const slope = (x: number) => 50 + 0.3 * (x - 900);

const build = (houses: readonly VillageHouse[], dress?: HouseDress) => {
  const steps = new StepRunner(
    buildVillageBuildings({ dress } as BuildingKit, { houses, windmills: [], boats: [] }, 1, slope, () => 0.4),
  );
  steps.runUntil(Infinity);
  return steps.result;
};

it("stands on a slope half a metre deep at most, and reaches down to the lowest ground", () => {
  const { y, lowest } = houseStand(house, slope, () => 0);
  const highest = slope(900 + 4 * Math.cos(0.4) + 5 * Math.sin(0.4));
  expect(y).toBeCloseTo(highest - 0.5, 6);
  const { group } = build([house])!;
  group.updateMatrixWorld(true);
  expect(new Box3().setFromObject(group, true).min.y).toBeLessThan(lowest - 0.3);
});

it("looks at the road, and away from it only where its side does", () => {
  expect(
    [0.4, 1.2, 0.4 + Math.PI, -2.5].map((road) => Math.cos(houseStand(house, slope, () => road).yaw - road) >= 0),
  ).toEqual([true, true, true, true]);
});

it("shows its faces outwards", () => {
  for (const [kind, dress] of [
    ["house"],
    ["barn"],
    ["church"],
    ["house", { ...houseDresses.canyon, adobe: 1 }],
  ] as const) {
    const [walls] = build([{ ...house, kind, rot: 0 }], dress)!.group.children[0].children as Mesh[];
    const {
      attributes: { position, normal },
      index,
    } = walls.geometry;
    let volume = 0;
    for (let i = 0; i < index!.count; i += 3) {
      const a = index!.getX(i);
      const b = index!.getX(i + 1);
      const c = index!.getX(i + 2);
      const [ux, uy, uz] = [
        position.getX(b) - position.getX(a),
        position.getY(b) - position.getY(a),
        position.getZ(b) - position.getZ(a),
      ];
      const [vx, vy, vz] = [
        position.getX(c) - position.getX(a),
        position.getY(c) - position.getY(a),
        position.getZ(c) - position.getZ(a),
      ];
      const cross = [uy * vz - uz * vy, uz * vx - ux * vz, ux * vy - uy * vx];
      // Triangles and normals agree, and together they enclose the house.
      expect(cross[0] * normal.getX(a) + cross[1] * normal.getY(a) + cross[2] * normal.getZ(a)).toBeGreaterThan(0);
      volume += (cross[0] * position.getX(a) + cross[1] * position.getY(a) + cross[2] * position.getZ(a)) / 6;
    }
    expect(volume).toBeGreaterThan(8 * 10 * 5);
  }
});

it("knows how high above its floor each part of a wall is, for the dirt that rain leaves there, wherever the house stands", () => {
  const { group } = build([{ ...house, x: 4000 }, house], { ...houseDresses.canyon, adobe: 0 })!;
  const [walls] = group.children[0].children as Mesh[];
  const { position, uv, aSurface } = walls.geometry.attributes;
  const floors = new Set<number>();
  for (let i = 0; i < position.count; i++) {
    if (aSurface.getX(i) === houseSurfaces.weatherboards) floors.add(Math.round(position.getY(i) - uv.getY(i)));
  }
  expect(floors.size).toBe(2);
});

it("leaves the dirt that splashes on to walls off the snow around them", () => {
  const [walls] = build([house], houseDresses.winter)!.group.children[0].children as Mesh[];
  const { normal, uv } = walls.geometry.attributes;
  const level = Array.from({ length: uv.count }, (_, i) => i).filter((i) => normal.getY(i) > 0.9);
  expect(Math.min(...level.map((i) => uv.getY(i)))).toBeGreaterThan(3);
});

it("paints no two neighbours alike, and keeps its colours when it is built again", () => {
  const dress = {
    ...houseDresses.lake,
    cladding: { from: "ground", to: "ridge", colours: [0xff0000, 0x00ff00, 0x0000ff], share: 1 },
  } as const;
  const coats = () => {
    const worn: number[] = [];
    for (const x of [900, 912, 924])
      worn.push(
        planHouse(
          { ...house, x },
          dress,
          (salt) => hash3(x, -700, salt),
          () => 0.5,
          worn,
        ).colour,
      );
    return worn;
  };
  expect(new Set(coats()).size).toBe(3);
  expect(coats()).toEqual(coats());
});

it("leaves nothing for a section without houses", () => {
  expect(build([])).toBeNull();
});
