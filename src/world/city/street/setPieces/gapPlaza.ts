import { lerp } from "../../../../core/easing";
import type { Point } from "../../../mesh/polygons";
import type { Side } from "../../../records";
import { FacadeCell } from "../../atlas/facadeCells";
import { onTramLine } from "../../sites/tramLines";
import { placeBikeRack } from "../bikeRack";
import { addAdvertisingColumn, addBollard, addTrafficLight } from "../props/furniture";
import { addTree, drawPosters, isTreeSpot, tramPavementM } from "../sidewalk";
import { scatterCrowd } from "../streetPeople";
import { pavementM, routeYaw, type SideFrame, sideFrame, sideYaw, type Spot, spotAt, type StreetLifeContext, streetSpotFree } from "../streetLifeContext";
import { cobbles, isPaveable, pave, type Paving } from "./paving";

const cobbled: Paving = { color: cobbles, cell: FacadeCell.COBBLE, scale: 1.6 };
const asphalt: Paving = { color: 0x5A5B5E, cell: FacadeCell.ROOFFLAT, scale: 0.8 };
const white: Paving = { color: 0xECEAE4, cell: FacadeCell.PUTZ, scale: 1 };
/** Long surfaces follow the ground in pieces. */
const pieceM = 8;

export function placeCrossingLight(ctx: StreetLifeContext, d: number, frame: SideFrame, side: Side): void {
  const spot = spotAt(frame, 6.4);
  if (!streetSpotFree(ctx, spot, 0.3)) return;
  ctx.taken.take(spot, 0, 0.4);
  addTrafficLight(ctx.out.chunks.at(d).detail.frame(spot.x, frame.alt + pavementM, spot.z, sideYaw(frame, side)));
}

/** Between two houses of one kind on the same side: route distances, and how far out their fronts and backs are. */
export interface Gap { side: Side; from: number; to: number; inner: number; outer: number }

/** Its ground, from the road outwards. None where another road or the river comes too near. */
export function gapGround(ctx: StreetLifeContext, { side, from: s0, to: s1, outer }: Gap) {
  const isTram = onTramLine(ctx.trams, (s0 + s1) / 2, side, 2);
  const near = isTram ? tramPavementM : 6;
  const far = outer + 1;
  const [first, last] = [sideFrame(ctx.w, s0 + 0.3, side), sideFrame(ctx.w, s1 - 0.3, side)];
  /** `share` goes from the first house to the next. */
  const spot = (share: number, outM: number): Spot => ({
    x: lerp(first.x, last.x, share) + lerp(first.rx, last.rx, share) * outM,
    z: lerp(first.z, last.z, share) + lerp(first.rz, last.rz, share) * outM,
  });
  if ([spot(0, near), spot(1, near), spot(0, far), spot(1, far)].some((corner) => !isPaveable(ctx, corner))) return undefined;
  return { isTram, near, far, spot, level: Math.max(first.alt, last.alt) + 0.1 };
}

export type PavedGap = Gap & NonNullable<ReturnType<typeof gapGround>>;

const isSideStreet = ({ from, to, isTram }: PavedGap, corners: readonly number[]): boolean =>
  !isTram && corners.every((corner) => Math.abs(corner - (from + to) / 2) >= 60);

/** Width of its roadway and of a pavement beside it. Wide gaps are squares. */
function sideStreet(gap: PavedGap, corners: readonly number[]): { roadM: number; walkM: number } | undefined {
  const wide = gap.to - gap.from;
  const walkM = Math.min(2.2, 0.2 * wide);
  return isSideStreet(gap, corners) && wide >= 7 && wide < 16 ? { roadM: wide - 2 * walkM, walkM } : undefined;
}

/** Nobody stops to talk where cars come out. Bollards stand at its edges. */
export function keepRoadwayFree({ roadways }: StreetLifeContext, gap: PavedGap, corners: readonly number[]): void {
  const street = sideStreet(gap, corners);
  if (!street) return;
  const [near, far] = [gap.spot(0.5, gap.near), gap.spot(0.5, gap.far)];
  const yaw = Math.atan2(far.z - near.z, far.x - near.x);
  roadways.take({ x: (near.x + far.x) / 2, z: (near.z + far.z) / 2 }, yaw, gap.far - gap.near, street.roadM - 0.6);
}

/** A side street with its crossing, or a little square. */
export function buildGapPlaza(ctx: StreetLifeContext, gap: PavedGap, corners: readonly number[]): void {
  const { w, heightAt, out } = ctx;
  const { side, from: s0, to: s1, inner, outer, near: from, far: to, spot, level } = gap;
  const wide = s1 - s0;
  const middle = (s0 + s1) / 2;
  const point = (share: number, outM: number, above = 0): Point => {
    const { x, z } = spot(share, outM);
    return [x, Math.max(level, heightAt(x, z) + 0.04) + above, z];
  };
  const surface = (share0: number, share1: number, paving: Paving) => {
    const rows = Math.ceil((to - from) / pieceM);
    const columns = Math.ceil((share1 - share0) * wide / pieceM);
    for (let row = 0; row < rows; row++) {
      const [out0, out1] = [lerp(from, to, row / rows), lerp(from, to, (row + 1) / rows)];
      for (let column = 0; column < columns; column++) {
        const [p, q] = [lerp(share0, share1, column / columns), lerp(share0, share1, (column + 1) / columns)];
        pave(out.walk, [point(p, out0), point(p, out1), point(q, out1), point(q, out0)], paving);
      }
    }
  };

  const street = sideStreet(gap, corners);
  if (street) {
    const walk = street.walkM / wide;
    surface(0, walk, cobbled);
    surface(walk, 1 - walk, asphalt);
    surface(1 - walk, 1, cobbled);
    const { detail } = out.chunks.at(middle);
    const mark = (share0: number, share1: number, out0: number, out1: number) => {
      pave(detail, [point(share0, out0, 0.05), point(share0, out1, 0.05), point(share1, out1, 0.05), point(share1, out0, 0.05)], white);
    };
    const stripes = Math.floor((1 - 2 * walk) * wide - 0.4);
    for (let i = 0; i < stripes; i++) {
      const at = 0.5 + (i - (stripes - 1) / 2) / wide;
      mark(at - 0.25 / wide, at + 0.25 / wide, from + 0.9, from + 3.9);
    }
    mark(walk + 0.1 / wide, 0.5, from + 4.6, from + 4.9);
    for (const share of [walk, 1 - walk]) {
      for (const outM of [from + 0.45, from + 4.3]) {
        const post = spot(share, outM);
        if (!streetSpotFree(ctx, post, 0.12)) continue;
        ctx.taken.take(post, 0, 0.15);
        addBollard(detail.frame(post.x, point(share, outM)[1], post.z), 0, 0);
      }
    }
  } else {
    surface(0, 1, cobbled);
  }
  if (isSideStreet(gap, corners)) for (const d of [s0 + 1.2, s1 - 1.2]) placeCrossingLight(ctx, d, sideFrame(w, d, side), side);
  if (wide >= 16) furnishPlaza(ctx, middle, side, wide, { inner, outer, level });
}

function furnishPlaza(ctx: StreetLifeContext, d: number, side: Side, wide: number, { inner, outer, level }: Record<"inner" | "outer" | "level", number>): void {
  const { w, rnd, out, taken } = ctx;
  const frame = sideFrame(w, d, side);
  const { detail } = out.chunks.at(d);
  const depth = (inner + outer) / 2;
  const tree = spotAt(frame, depth);
  if (isTreeSpot(ctx, tree, 0.6)) {
    addTree(ctx, tree, level, 0.9, 0.25);
    taken.take(tree, 0, 3.6);
    detail.frame(tree.x, level, tree.z);
    detail.ring(0, 0, 0, 0.45, 1.8, 1.8, 8, 0x8A6A48);
    detail.ring(0, 0, 0.45, 0.5, 1.95, 1.95, 8, 0x9C7B55, { keepDown: true });
  }
  const column = spotAt(frame, inner + 2.2, -wide / 2 + 3);
  if (streetSpotFree(ctx, column, 0.7)) {
    taken.take(column, 0, 1.3);
    addAdvertisingColumn(detail.frame(column.x, level, column.z), 0, 0, 0, drawPosters(rnd));
  }
  placeBikeRack(ctx, d, { ...spotAt(frame, outer - 2, wide / 2 - 4), y: level, yaw: routeYaw(frame), places: 4, radius: 0.8 });
  scatterCrowd(ctx, d, { ...spotAt(frame, depth + 2.5), count: 3 + Math.floor(5 * rnd()), radius: Math.min(6, wide / 3), y: level });
}
