import { seededRandom } from "../../../core/random";
import type { Steps } from "../../../core/steps";
import type { HeightAt } from "../../landscape/buildSite";
import { isClearOf } from "../../landscape/groundUse";
import type { Circle, CityBlock, CitySite, WorldLayout, WorldSection } from "../../records";
import { besideRoute } from "../../routes/besideRoute";
import { villageCircles } from "../../routes/villageReach";
import { FacadeCell } from "../atlas/facadeCells";
import type { ColorMeshBuilder } from "../mesh/colorMeshBuilder";
import { cityReserves } from "../sites/cityReserves";
import { cityRowAt } from "../sites/cityRowAt";
import { triangleSite } from "../sites/fairTower";
import { mainStationSite } from "../sites/stationSquare";
import { paveAround } from "../street/setPieces/paving";
import { wallTiles } from "./houseParts";

/** A simple house behind the street, as wide along the route as `w`. */
export interface BackgroundBlock {
  x: number;
  z: number;
  ax: number;
  az: number;
  w: number;
  d: number;
  h: number;
  /** Its slot along the route times 16, then side and ring. */
  key: number;
  style: 0 | 1 | 2;
  color: number;
}

const slotM = 34;
const firstRingM = 44;
const lastRingM = 250;
const besideSectionM = 320;
const colors = [
  0xe3d6bd, 0xd6c3a1, 0xc9cdd0, 0xe0c4b0, 0xcfd6c0, 0xeee4d0, 0xbfc9d1, 0xe6cf9f, 0xd2a88d, 0xd9d2c3, 0xb8b2a8,
  0xe8e2d4,
];
const flatTop = 0x77756f;
const { GZ_GROUND, GZ_WIN, NK_WIN, OFFICE, ROOFFLAT, TILE } = FacadeCell;

export const footprintRadius = ({ w, d }: Pick<CityBlock, "w" | "d">): number => Math.hypot(w, d) / 2;

/**
 * Adds the houses that might stand in one slot to `list`. They depend on nothing else, so neighbouring sections agree
 * about them.
 */
export function backgroundCandidates({ def, route }: WorldLayout, slot: number, list: BackgroundBlock[]): void {
  const at = slot * slotM;
  if (!def.city || at < 0 || at >= route.length) return;
  const random = seededRandom(def.seed * 31 + slot * 7919 + 17);
  for (const side of [1, -1] as const) {
    const row = cityRowAt(def.city.rows, at / route.length, side);
    if (!row) {
      for (let i = 0; i < 8; i++) random();
      continue;
    }
    for (let out = firstRingM + row.front; out < lastRingM; out += slotM) {
      const lateral = out + (random() - 0.5) * 6;
      const along = (random() - 0.5) * 6;
      const w = 18 + 12 * random();
      const d = 14 + 10 * random();
      const isTower = random() > 0.96;
      const h = isTower ? 42 + 30 * random() : 11 + 10 * random() + 5 * (1 - out / lastRingM);
      const style = isTower ? 2 : random() < 0.55 ? 0 : 1;
      const color = colors[Math.floor(colors.length * random())];
      const { x, z, dirX, dirZ } = besideRoute(route, at, side * lateral);
      const key = slot * 16 + (side > 0 ? 0 : 8) + Math.floor((out - firstRingM) / slotM);
      list.push({ x: x + dirX * along, z: z + dirZ * along, ax: dirX, az: dirZ, w, d, h, key, style, color });
    }
  }
}

const near = ({ x, z }: { x: number; z: number }, block: BackgroundBlock, metres: number): boolean =>
  Math.hypot(x - block.x, z - block.z) < metres;

export function backgroundBlocked(
  { grid, field }: WorldLayout,
  block: BackgroundBlock,
  sites: readonly CitySite[],
  circles: readonly Circle[],
  street: readonly CityBlock[],
): boolean {
  const { x, z } = block;
  const r = footprintRadius(block);
  return (
    grid.dRoadAt(x, z) < r + 22 ||
    field.riverClear(x, z) < r + 20 ||
    field.waterAt(x, z) !== undefined ||
    !isClearOf(sites, block, r + 14) ||
    !isClearOf(circles, block, r) ||
    street.some((house) => near(house, block, footprintRadius(house) + r + 6)) ||
    grid.slopeAt(x, z) > 0.25
  );
}

/**
 * Fills the ground behind the streets of one section with houses, each with a pavement around it. Returns their number.
 */
export function* buildBackgroundBlocks(
  world: WorldLayout,
  section: WorldSection,
  heightAt: HeightAt,
  { main, walk }: Record<"main" | "walk", ColorMeshBuilder>,
  late: () => boolean,
): Steps<number> {
  const standing = yield* standingBlocks(world, section, late);
  for (const block of standing) {
    buildBlock(main, block, heightAt(block.x, block.z));
    paveAround(walk, block, heightAt);
    if (late()) yield;
  }
  return standing.length;
}

const known = new WeakMap<WorldSection, readonly BackgroundBlock[]>();

/** Houses behind the streets of a section, in the order in which they are built. They are found once and kept. */
export function* standingBlocks(
  world: WorldLayout,
  section: WorldSection,
  late: () => boolean,
): Steps<readonly BackgroundBlock[]> {
  const found = known.get(section) ?? (yield* findBlocks(world, section, late));
  known.set(section, found);
  return found;
}

function* findBlocks(world: WorldLayout, { i, a, b }: WorldSection, late: () => boolean): Steps<BackgroundBlock[]> {
  // Where the road comes back to a place, houses of earlier sections may stand there, in other slots.
  const before: BackgroundBlock[] = [];
  for (const section of world.sections.slice(0, i)) before.push(...(yield* standingBlocks(world, section, late)));
  const { route, scenery, bridges } = world;
  const candidates: BackgroundBlock[] = [];
  for (let slot = Math.floor((a - besideSectionM) / slotM); slot <= Math.ceil((b + besideSectionM) / slotM); slot++) {
    backgroundCandidates(world, slot, candidates);
    if (late()) yield;
  }
  const sites = scenery.citySites().filter(({ kind, r }) => r > 0 || kind === "hohenzollern" || kind === "severin");
  const circles = keepOuts(world);
  const street = scenery.cityBlocksIn(a - 400, b + 400);
  const bridgePoints = bridges.spansIn(a - 400, b + 400).flatMap(([from, to]) => {
    const points: { x: number; z: number }[] = [];
    for (let d = from - 120; d <= to + 120; d += 40) points.push(route.pointAt(route.wrap(d)));
    return points;
  });
  const [firstSlot, endSlot] = [Math.ceil(a / slotM), Math.ceil(b / slotM)];
  const accepted: BackgroundBlock[] = [];
  const own: BackgroundBlock[] = [];
  const dom = scenery.citySites().find(({ kind }) => kind === "dom");
  for (const block of candidates.toSorted((p, q) => p.key - q.key)) {
    if (late()) yield;
    const r = footprintRadius(block);
    const isTaken = (by: readonly BackgroundBlock[]) =>
      by.some((other) => near(other, block, footprintRadius(other) + r + 4));
    if (
      isTaken(accepted) ||
      backgroundBlocked(world, block, sites, circles, street) ||
      bridgePoints.some((point) => near(point, block, r + 60))
    )
      continue;
    accepted.push(block);
    const slot = Math.floor(block.key / 16);
    if (slot < firstSlot || slot >= endSlot || isTaken(before)) continue;
    // Near the cathedral there are no towers: nothing competes with its spires.
    own.push(
      block.style === 2 && dom && near(dom, block, 900) ? { ...block, style: 1, h: 14 + (block.key % 7) } : block,
    );
  }
  return own;
}

function keepOuts(world: WorldLayout): Circle[] {
  const { scenery, sections } = world;
  const hasStation = scenery.citySites().some(({ kind }) => kind === "hbf");
  const square = hasStation
    ? sections.map(({ i }) => mainStationSite(world, i)).find((site) => site !== null)
    : undefined;
  const tower = triangleSite(world);
  return [
    ...villageCircles(world, 50),
    ...(square ? [{ x: square.x, z: square.z, r: square.r + 30 }] : []),
    ...(tower ? [{ x: tower.cx, z: tower.cz, r: tower.r + 12 }] : []),
    ...cityReserves(world).map(({ x, z, r }) => ({ x, z, r: r + 4 })),
  ];
}

const sunkM = 1.2;

function buildBlock(
  to: ColorMeshBuilder,
  { x, z, ax, az, w, d, h, key, style, color }: BackgroundBlock,
  groundY: number,
): void {
  const base = groundY - sunkM;
  const top = h + sunkM;
  const seed = key % 97;
  to.frame(x, base, z, Math.atan2(az, ax));
  const body = (from: number, cell: FacadeCell, su: number, sv: number, tilesFrom: number) => {
    to.box(-w / 2, from, -d / 2, w / 2, top, d / 2, color, {
      uv: wallTiles(cell, su, sv, groundY + tilesFrom, seed),
      top: flatTop,
      roof: ROOFFLAT,
      roofScale: 3,
      skipDown: true,
    });
  };
  if (style === 0) {
    const groundTop = 4.2 + sunkM;
    to.box(-w / 2, 0, -d / 2, w / 2, groundTop, d / 2, color, {
      uv: wallTiles(GZ_GROUND, 3.4, 4.2, groundY, seed),
      skipDown: true,
    });
    to.box(-w / 2, groundTop, -d / 2, w / 2, top, d / 2, color, {
      uv: wallTiles(GZ_WIN, 2.6, 3.4, groundY + 4.2, seed),
      top: 0x8a5a48,
      skipDown: true,
    });
    to.hip(-w / 2 - 0.3, w / 2 + 0.3, -d / 2 - 0.3, d / 2 + 0.3, top, 3.2, 3.6, 0x8d4f3e, TILE, flatTop);
  } else if (style === 1) {
    body(0, NK_WIN, 2.6, 2.95, 3.6);
  } else {
    body(0, OFFICE, 2.7, 3.6, 0);
  }
}
