import { lerp } from "../../../core/easing";
import { isClearOf } from "../../landscape/groundUse";
import type { Point } from "../../mesh/polygons";
import type { CityRow, Side } from "../../records";
import { walkEndM } from "../../routes/roadProfile";
import { placeBikeRack } from "./bikeRack";
import type { CityDetailChunk } from "./cityDetailChunks";
import { inSightWedge } from "./sightWedges";
import { onTramLine } from "../sites/tramLines";
import { pitM } from "../sites/treePits";
import { floorAt } from "./floorAt";
import { placeCafe } from "./setPieces/cafe";
import { placeKioskStand } from "./setPieces/kioskStand";
import { cobblePaving, pave } from "./setPieces/paving";
import {
  addAdvertisingColumn,
  addLitterBin,
  addManholeCover,
  addPlanter,
  addTreeGrate,
  pickColor,
} from "./props/furniture";
import { addChatter, addPerson, addTalkingCircle, addWalker } from "./streetPeople";
import {
  clearOfLampsAndTrees,
  facing,
  kerbM,
  type PavedGround,
  pavementM,
  routeYaw,
  sideFrame,
  type SideFrame,
  sideYaw,
  type Spot,
  spotAt,
  type StreetLifeContext,
  streetSpotFree,
} from "./streetLifeContext";

export const posterColors = [0xd94c3d, 0x2e7dc1, 0xf2c43c, 0x3aa35e, 0xeeeeee, 0x8e44ad, 0xe67e22];
/** Distance from the road's middle at which the pavement begins beside tram tracks. */
export const tramPavementM = 12.2;
/** Distance that trees keep from the view of a sight, so that none hides it or brushes against it. */
const wedgeMarginM = 3.5;

/** Distance from the middle of a row of bicycles to the next trunk. */
const rackFromTreeM = 3;

/** A piece of pavement. On each side of the road, there is one for every 14 m. */
interface Pavement {
  d: number;
  /** Number of the piece along the route. */
  k: number;
  side: Side;
  frame: SideFrame;
  row: CityRow;
  chunk: CityDetailChunk;
  isTram: boolean;
  /** Distance from the road's middle at which the clear part of the pavement begins. */
  kerb: number;
  isWide: boolean;
  isStopNear: boolean;
  /** Altitude of what lies under a spot, `along` metres further along the route than `d`. */
  floor: (spot: Spot, along: number) => number;
}

/** Adds what stands and who walks before a row of houses. */
export function furnishSidewalk(
  ctx: StreetLifeContext,
  d: number,
  k: number,
  side: Side,
  frame: SideFrame,
  row: CityRow,
): void {
  const isTram = onTramLine(ctx.trams, d, side, 10);
  const kerb = isTram ? 12.5 : 6.3;
  const piece: Pavement = {
    d,
    k,
    side,
    frame,
    row,
    chunk: ctx.out.chunks.at(d),
    isTram,
    kerb,
    isWide: row.style !== "altstadt" && row.front - kerb >= 7,
    isStopNear: ctx.trams.some((line) => line.side === side && Math.abs(line.stopAt - d) < 24),
    floor: (spot, along) => floorAt(ctx, d + along, side, spot),
  };
  for (const place of [
    placeTree,
    placeSmallThings,
    placeColumn,
    placeKiosk,
    placeTalkers,
    placeRack,
    placeTables,
    placePeople,
  ])
    place(ctx, piece);
}

/** Whether a tree may grow at a spot. Trees also keep away from lamps. */
export function isTreeSpot(ctx: StreetLifeContext, spot: Spot, radius: number): boolean {
  return (
    streetSpotFree(ctx, spot, radius) &&
    isClearOf(ctx.leafless, spot, 0) &&
    clearOfLampsAndTrees(ctx, spot, 5, true, false) &&
    !inSightWedge(ctx.keile, spot.x, spot.z, wedgeMarginM)
  );
}

export function addTree(
  { out, rnd, taken }: StreetLifeContext,
  { x, z }: Spot,
  y: number,
  smallest: number,
  more: number,
): void {
  taken.take({ x, z }, 0, 0.4);
  out.trees.push({ x, y, z, yaw: 2 * Math.PI * rnd(), s: smallest + more * rnd(), c: Math.floor(rnd() * 0xffffff) });
}

/** Whether a spot is paved: all paving lies higher than the lawn. */
const isPaved = ({ heightAt }: StreetLifeContext, { x, z }: Spot, floor: number): boolean =>
  floor >= heightAt(x, z) + 0.06;

function placeTree(
  ctx: StreetLifeContext,
  { row, k, isWide, isTram, isStopNear, side, frame, chunk, floor }: Pavement,
): void {
  const hasRoom = !isTram || (row.front - tramPavementM > 5 && !isStopNear);
  if (row.style === "altstadt" || !(k % 2 === 0 || isWide) || !hasRoom) return;
  const along = side > 0 || isWide ? 7 : 0;
  const spot = spotAt(frame, (isTram ? tramPavementM : kerbM) + 2.4, along);
  if (!isTreeSpot(ctx, spot, 0.4)) return;
  const y = floor(spot, along);
  addTree(ctx, spot, y - 0.02, 0.72, 0.2);
  if (!isPaved(ctx, spot, y)) return;
  addTreeGrate(chunk.detail.frame(spot.x, y, spot.z, routeYaw(frame)), 0, 0, 0, pitM.street);
  ctx.pits.push({
    ...spot,
    dx: frame.dx,
    dz: frame.dz,
    sizeM: pitM.street,
    floorAt: (beside, by) => floor(beside, along + by),
  });
}

function placeSmallThings(ctx: StreetLifeContext, { row, k, kerb, frame, side, chunk, floor }: Pavement): void {
  const { rnd, taken } = ctx;
  const yaw = sideYaw(frame, side);
  const at = (spot: Spot, along: number, shadeM: number) =>
    chunk.standing(shadeM, spot.x, floor(spot, along), spot.z, yaw);
  const bin = spotAt(frame, kerb + 0.55, 2.5);
  if (k % 5 === 3 && streetSpotFree(ctx, bin, 0.3)) {
    taken.take(bin, yaw, 0.4);
    addLitterBin(at(bin, 2.5, 0.5), 0, 0);
  }
  if (k % 4 === 1 && row.front - kerb > 2.5) {
    const cover = spotAt(frame, kerb + 1.6 + rnd() * Math.max(0, row.front - kerb - 3), -4);
    if (streetSpotFree(ctx, cover, 0.35))
      addManholeCover(chunk.detail.frame(cover.x, floor(cover, -4), cover.z, yaw), 0, 0, 0);
  }
  if (row.style === "altstadt" || k % 6 !== 4 || row.front - kerb < 4.5) return;
  for (const along of [-3.5, 3.5]) {
    const spot = spotAt(frame, row.front - 2.4, along);
    if (!streetSpotFree(ctx, spot, 0.65)) continue;
    taken.take(spot, yaw, 1.2);
    addPlanter(at(spot, along, 0.9), 0, 0, rnd);
  }
}

function placeColumn(ctx: StreetLifeContext, { k, isWide, kerb, frame, chunk, floor }: Pavement): void {
  const spot = spotAt(frame, kerb + 2.4, 3);
  if (!isWide || k % 17 !== 9 || !streetSpotFree(ctx, spot, 0.8) || !clearOfLampsAndTrees(ctx, spot, 2)) return;
  ctx.taken.take(spot, 0, 1.3);
  addAdvertisingColumn(chunk.standing(1.2, spot.x, floor(spot, 3), spot.z), 0, 0, 0, drawPosters(ctx.rnd));
}

export const drawPosters = (random: () => number): number[] => [0, 1, 2].map(() => pickColor(posterColors, random()));

function placeKiosk(ctx: StreetLifeContext, { row, d, k, kerb, frame, side, isStopNear }: Pavement): void {
  if (row.front - kerb >= 6.4 && k % 19 === 11 && !isStopNear) placeKioskStand(ctx, d, frame, kerb, side);
}

function placeTalkers(ctx: StreetLifeContext, { row, d, kerb, frame, isWide, floor }: Pavement): void {
  const { rnd } = ctx;
  if (!isWide || rnd() >= 0.4) return;
  const out = kerb + 1.5 + rnd() * (row.front - kerb - 3);
  const along = (rnd() - 0.5) * 8;
  addTalkingCircle(ctx, d, frame, out, along, (spot) => floor(spot, along));
}

function placeRack(ctx: StreetLifeContext, { row, d, k, side, frame, isTram, floor }: Pavement): void {
  if (row.style === "altstadt" || k % 5 !== 2 || ctx.rnd() >= 0.7) return;
  const out = isTram ? (tramPavementM + row.front) / 2 + 0.3 : 9.6;
  // If a tree stands in front of the rack, the rack goes between that tree and the next.
  const along = clearOfLampsAndTrees(ctx, spotAt(frame, out, 7), rackFromTreeM, false) ? 7 : 0;
  const spot = spotAt(frame, out, along);
  if (row.front - out <= 1.2 || !streetSpotFree(ctx, spot, 0.5)) return;
  const places = 4 + Math.floor(3 * ctx.rnd());
  const y = floor(spot, along);
  const stones = isPaved(ctx, spot, y) ? undefined : rackStones(ctx, d + along, side, out, places);
  const isPlaced = placeBikeRack(ctx, d, { ...spot, y: stones?.y ?? y, yaw: routeYaw(frame), places, radius: 0.5 });
  if (!isPlaced || !stones) return;
  pave(ctx.out.walk, stones.corners, cobblePaving);
  ctx.paved.push(stones.ground);
}

/**
 * Paving for a bicycle rack, from the road's own pavement into a lawn. `y` is the altitude on which the bicycles stand.
 */
function rackStones(
  { w, heightAt }: StreetLifeContext,
  d: number,
  side: Side,
  out: number,
  places: number,
): { corners: Point[]; y: number; ground: PavedGround } {
  const [near, far] = [walkEndM - 0.1, out + 1.1];
  const half = places / 2 + 0.3;
  const [first, last] = [d - half, d + half]
    .map((end) => sideFrame(w, end, side))
    .map((frame): readonly [Point, Point] => {
      const [inner, outer] = [spotAt(frame, near), spotAt(frame, far)];
      return [
        [inner.x, frame.alt + pavementM, inner.z],
        [outer.x, heightAt(outer.x, outer.z) + 0.06, outer.z],
      ];
    });
  const middle = (end: 0 | 1) => (first[end][1] + last[end][1]) / 2;
  const corners = [first[0], first[1], last[1], last[0]];
  const road = sideFrame(w, d, side);
  const altitude = (outM: number) => lerp(middle(0), middle(1), (outM - near) / (far - near));
  const topAt = ({ x, z }: Spot) => altitude((x - road.x) * road.rx + (z - road.z) * road.rz);
  return {
    corners,
    y: altitude(out),
    ground: { side, from: d - half, to: d + half, corners: corners.map(([x, , z]) => ({ x, z })), topAt },
  };
}

function placeTables(ctx: StreetLifeContext, { row, d, k, side }: Pavement): void {
  if (row.style === "altstadt" && k % 2 === 0 && ctx.rnd() < 0.75) placeCafe(ctx, d, side, row.front);
}

function placePeople(ctx: StreetLifeContext, piece: Pavement): void {
  const { row, d, kerb, frame, side, floor } = piece;
  const { rnd } = ctx;
  const slots = row.style === "altstadt" ? 3 : rnd() < 0.5 ? 2 : 1;
  for (let i = 0; i < slots; i++) {
    if (rnd() < 0.35) continue;
    const out = kerb + 0.5 + rnd() * Math.max(0.2, row.front - kerb - 1.6);
    const along = (rnd() - 0.5) * 12;
    const spot = spotAt(frame, out, along);
    if (!streetSpotFree(ctx, spot, 0.35)) continue;
    if (rnd() < 0.45)
      addWalker(ctx, d + along, side * out, 8 + 20 * rnd(), (rnd() < 0.5 ? -1 : 1) * (1.1 + 0.5 * rnd()));
    else if (rnd() < 0.6) addTalkingPair(ctx, piece, out, along);
    else
      addPerson(
        ctx,
        d,
        spot,
        floor(spot, along),
        facing(frame.dx, frame.dz) + (rnd() < 0.5 ? Math.PI : 0) + (rnd() - 0.5) * 0.8,
      );
  }
}

/** Adds two people who talk. Sometimes somebody joins them. */
function addTalkingPair(ctx: StreetLifeContext, { row, d, frame, floor }: Pavement, out: number, along: number): void {
  const { rnd } = ctx;
  const ahead = facing(frame.dx, frame.dz);
  const first = spotAt(frame, out, along);
  addChatter(ctx, d, first, floor(first, along), ahead + (rnd() - 0.5) * 0.5);
  const second = spotAt(frame, out, along + 0.9);
  if (!streetSpotFree(ctx, second, 0.35)) return;
  addChatter(ctx, d, second, floor(second, along + 0.9), ahead + Math.PI + (rnd() - 0.5) * 0.5);
  if (rnd() >= 0.4) return;
  const middle = spotAt(frame, out, along + 0.45);
  const third = spotAt(frame, out + (out + 0.8 > row.front - 0.6 ? -0.8 : 0.8), along + 0.45);
  if (ctx.taken.hasRoom(third, 0.35))
    addChatter(ctx, d, third, floor(third, along + 0.45), facing(middle.x - third.x, middle.z - third.z));
}
