import { seededRandom } from "../../../core/random";
import type { Steps } from "../../../core/steps";
import type { HeightAt } from "../../landscape/buildSite";
import { isClearOf } from "../../landscape/groundUse";
import type { Circle, Place, WorldLayout } from "../../records";
import { type HousePlot, placeBeside } from "../../scenery/placement/housePlot";
import { FacadeCell } from "../atlas/facadeCells";
import { wallTiles } from "../houses/houseParts";
import type { ColorMeshBuilder } from "../mesh/colorMeshBuilder";
import { cableKeepouts } from "../sites/cableLine";
import { cityReserves } from "../sites/cityReserves";
import { pickColor } from "../street/props/furniture";

/** A quarter of the town that is seen across the river. `bauD` is the route distance with whose section it is built. */
export interface SkylineSpec {
  name: string;
  bauD: number;
  x0: number;
  x1: number;
  z0: number;
  z1: number;
  /** Church towers and their height. */
  tuerme: readonly (readonly [x: number, z: number, h: number])[];
  seed: number;
}

export const skylineSpecs: readonly SkylineSpec[] = [
  {
    name: "city-skyline-sued",
    bauD: 16489,
    x0: -1300,
    x1: -60,
    z0: 790,
    z1: 1850,
    tuerme: [
      [-330, 1080, 44],
      [-720, 960, 38],
      [-560, 1500, 40],
    ],
    seed: 11,
  },
  {
    name: "city-skyline-nord",
    bauD: 9300,
    x0: -580,
    x1: -110,
    z0: -3150,
    z1: -1430,
    tuerme: [
      [-260, -1560, 36],
      [-420, -2350, 42],
    ],
    seed: 23,
  },
];

const walls = [0xe3d6bd, 0xd6c3a1, 0xe0c4b0, 0xeee4d0, 0xe6cf9f, 0xd2a88d, 0xd9d2c3, 0xe8e2d4, 0xdcb89a, 0xc9a27e];
const roofs = [0x8d4f3e, 0x7c4536, 0x5d5f63, 0x6b6e72, 0x9a5a45];
const slateRoofs = new Set([0x5d5f63, 0x6b6e72]);
const stone = 0xb9ad98;
const copper = 0x4f5a5e;
const flatTop = 0x77756f;
const apartM = 38;
/** Share of the buildings that are drawn at low graphics quality. */
const plainShare = 0.64;
const sunkM = 1.2;
const intoGroundM = 0.3;
/** Distance from the middle of the cable car's far station to behind its roof. */
const stationM = 13;
const { SLATE, GOTHIC, OFFICE, ROOFFLAT, GZ_WIN, NK_WIN, TILE } = FacadeCell;

/** Whether a building with this radius may stand at a place. */
export function skylineFree(
  { grid, field }: WorldLayout,
  x: number,
  z: number,
  radius: number,
  obstacles: readonly Circle[],
): boolean {
  return (
    grid.dRoadAt(x, z) >= radius + 45 &&
    field.waterAt(x, z) === undefined &&
    field.riverClear(x, z) >= radius + 25 &&
    isClearOf(obstacles, { x, z }, radius + 20) &&
    grid.slopeAt(x, z) <= 0.25
  );
}

/** A building of the skyline. `seed` makes its windows differ from those of others. */
export type SkylineBuilding = { x: number; z: number; r: number; seed: number } & (
  | { kind: "church"; h: number }
  | { kind: "tower" | "house" | "flat"; w: number; d: number; high: number; yaw: number; wall: number; roof: number }
);

/**
 * Shortens a house that would stand in the cable car's far station: what is left stands behind it, away from the river.
 */
function besideStation(
  x: number,
  z: number,
  w: number,
  d: number,
  stations: readonly Circle[],
): { x: number; w: number } {
  const station = stations.find(
    (one) => Math.abs(one.x - x) < stationM + w / 2 && Math.abs(one.z - z) < stationM + d / 2,
  );
  if (!station) return { x, w };
  const [from, to] = [x - w / 2, station.x - stationM];
  return { x: (from + to) / 2, w: to - from };
}

/** Plans where buildings stand. With `low`, a third of them is left out, but none stands elsewhere: it is one town. */
export function* planSkyline(
  world: WorldLayout,
  spec: SkylineSpec,
  late: () => boolean,
  low: boolean,
): Steps<SkylineBuilding[]> {
  const obstacles: Circle[] = world.scenery
    .citySites()
    .map(({ x, z, r, kind }) => ({ x, z, r: Math.max(r, kind === "severin" || kind === "hohenzollern" ? 40 : 0) }));
  const stations = cableKeepouts(world);
  const kept = cityReserves(world).filter(({ ohneHaeuser }) => ohneHaeuser);
  const random = seededRandom(world.def.seed * 131 + spec.seed);
  const planned: SkylineBuilding[] = [];
  for (const [x, z, h] of spec.tuerme) {
    if (!skylineFree(world, x, z, 8, obstacles)) continue;
    obstacles.push({ x, z, r: 14 });
    planned.push({ kind: "church", x, z, r: 40, seed: planned.length, h });
  }
  for (let rowZ = spec.z0; rowZ < spec.z1; rowZ += apartM) {
    for (let columnX = spec.x0; columnX < spec.x1; columnX += apartM) {
      if (late()) yield;
      const w = 20 + 12 * random();
      const d = 15 + 10 * random();
      const x = columnX + (random() - 0.5) * 6;
      const z = rowZ + (random() - 0.5) * 6;
      const tallest = random();
      const kind = random();
      const wall = pickColor(walls, random());
      const roof = pickColor(roofs, random());
      const yaw = (random() - 0.5) * 0.12;
      const r = Math.hypot(w, d) / 2;
      if (!skylineFree(world, x, z, r, obstacles)) continue;
      const isFar = world.grid.dRoadAt(x, z) > 350;
      const isTall = isFar && tallest > 0.975;
      const high = isTall ? 38 + 26 * random() : isFar ? 12 + 9 * random() : 12 + 6 * random();
      // Left free for one of the town's great churches.
      if (!isClearOf(kept, { x, z }, 0)) continue;
      planned.push({
        kind: isTall ? "tower" : kind < 0.85 ? "house" : "flat",
        ...besideStation(x, z, w, d, stations),
        z,
        r,
        seed: planned.length % 97,
        d,
        high,
        yaw,
        wall,
        roof,
      });
    }
  }
  return low ? yield* foremost(world, planned, late) : planned;
}

/** Keeps the buildings that riders see from the road and across the river, and those that tower above them. */
function* foremost(
  { grid, field }: WorldLayout,
  planned: readonly SkylineBuilding[],
  late: () => boolean,
): Steps<SkylineBuilding[]> {
  const depths: number[] = [];
  for (const { kind, x, z } of planned) {
    depths.push(kind === "church" || kind === "tower" ? 0 : Math.min(grid.dRoadAt(x, z), field.riverClear(x, z)));
    if (late()) yield;
  }
  const deepest = depths.toSorted((a, b) => a - b)[Math.floor(plainShare * planned.length)];
  return planned.filter((_, i) => depths[i] < deepest);
}

/** Outline of a building's walls on the map. */
export function floorPlan(building: SkylineBuilding): HousePlot {
  const { x, z } = building;
  return building.kind === "church"
    ? { x, z: z + 17.5, w: 14, d: 45, yaw: 0 }
    : { x, z, w: building.w, d: building.d, yaw: -building.yaw };
}

/** Corners of a building on the map. On a slope, the ground at a corner may lie lower than below the middle. */
export function groundPlan(building: SkylineBuilding): Place[] {
  const plan = floorPlan(building);
  return [-plan.w / 2, plan.w / 2].flatMap((along) =>
    [-plan.d / 2, plan.d / 2].map((across) => placeBeside(plan, along, across)),
  );
}

/** Builds one quarter of the skyline. Returns the number of its buildings. */
export function* buildSkylineBlocks(
  world: WorldLayout,
  heightAt: HeightAt,
  late: () => boolean,
  spec: SkylineSpec,
  to: ColorMeshBuilder,
  low: boolean,
): Steps<number> {
  const planned = yield* planSkyline(world, spec, late, low);
  for (const building of planned) {
    const { x, z } = building;
    const base = heightAt(x, z) - sunkM;
    const foot = Math.min(0, ...groundPlan(building).map((corner) => heightAt(...corner) - intoGroundM - base));
    to.frame(x, base, z, building.kind === "church" ? 0 : building.yaw);
    if (building.kind === "church") buildChurch(to, building, foot);
    else buildHouse(to, building, foot);
    if (late()) yield;
  }
  return planned.length;
}

/** Walls reach down to `foot`. */
function buildChurch(
  to: ColorMeshBuilder,
  { h, seed }: Extract<SkylineBuilding, { kind: "church" }>,
  foot: number,
): void {
  to.box(-7, foot, 6, 7, 17, 40, stone, { top: copper, skipDown: true });
  to.gable(-7.4, 7.4, 6, 40, 17, 8, false, copper, undefined, SLATE, stone);
  to.box(-5, foot, -5, 5, h, 5, stone, { uv: wallTiles(GOTHIC, 5, 6, to.groundY + h - 8, seed), skipDown: true });
  to.hip(-5.3, 5.3, -5.3, 5.3, h, 0.45 * h, 5.3, copper, SLATE);
}

function buildHouse(
  to: ColorMeshBuilder,
  { kind, w, d, high, wall, roof, seed }: Exclude<SkylineBuilding, { kind: "church" }>,
  foot: number,
): void {
  const base = to.groundY;
  const top = sunkM + high;
  const box = (
    hex: number,
    cell: FacadeCell,
    su: number,
    sv: number,
    from: number,
    topColor: number,
    roofCell?: FacadeCell,
  ) => {
    to.box(-w / 2, foot, -d / 2, w / 2, top, d / 2, hex, {
      uv: wallTiles(cell, su, sv, base + from, seed),
      top: topColor,
      roof: roofCell,
      roofScale: 3,
      skipDown: true,
    });
  };
  if (kind === "tower") {
    box(0xc3c8cc, OFFICE, 2.7, 3.6, sunkM, flatTop, ROOFFLAT);
  } else if (kind === "house") {
    box(wall, GZ_WIN, 2.6, 3.4, 5.4, roof);
    to.hip(
      -w / 2 - 0.3,
      w / 2 + 0.3,
      -d / 2 - 0.3,
      d / 2 + 0.3,
      top,
      3.6,
      3.8,
      roof,
      slateRoofs.has(roof) ? SLATE : TILE,
      flatTop,
    );
  } else {
    box(wall, NK_WIN, 2.6, 2.95, 4.8, flatTop, ROOFFLAT);
  }
}
