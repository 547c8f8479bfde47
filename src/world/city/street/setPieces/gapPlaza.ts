import { lerp } from "../../../../core/easing";
import { clamp } from "../../../../core/numbers";
import type { Point } from "../../../mesh/polygons";
import type { Side } from "../../../records";
import { FacadeCell } from "../../atlas/facadeCells";
import { type Gap, gapFromM, isGapFree, isSideStreet, loweredKerbM, sideStreet } from "../../sites/houseGaps";
import { onTramLine } from "../../sites/tramLines";
import { placeBikeRack } from "../bikeRack";
import { floorAt } from "../floorAt";
import { addAdvertisingColumn, addBollard, addTrafficLight } from "../props/furniture";
import { addTree, drawPosters, isTreeSpot, tramPavementM } from "../sidewalk";
import { scatterCrowd } from "../streetPeople";
import {
  type PavedGround,
  routeYaw,
  type SideFrame,
  sideFrame,
  sideYaw,
  type Spot,
  spotAt,
  type StreetLifeContext,
  streetSpotFree,
} from "../streetLifeContext";
import { TakenGround } from "../takenGround";
import { cobblePaving, pave, type Paving } from "./paving";

const asphalt: Paving = { color: 0x5a5b5e, cell: FacadeCell.ROOFFLAT, scale: 0.8 };
const white: Paving = { color: 0xeceae4, cell: FacadeCell.PUTZ, scale: 1 };
/** Greatest length of a piece of paving: long surfaces follow the ground in several pieces. */
const pieceM = 8;
/**
 * The ramp on which a gap's paving comes down to the kerb: it begins `rampM` further out than `gapFromM`, and ends
 * `behindKerbM` from the road's middle.
 */
const [rampM, behindKerbM] = [0.9, 5.45];
/**
 * Height above the road's altitude of paving on the kerb: on a lowered one beside a side street, and on a whole one.
 */
const [onLoweredM, onKerbM] = [loweredKerbM + 0.015, 0.105];
/**
 * Where the roadway of a side street meets the road. It covers kerb and gutter, and ends just below the road's own
 * edge: `outM` from the road's middle, and `upM` above its altitude.
 */
const mouth = { outM: 4.5, upM: -0.012, behindKerbUpM: 0.012 } as const;
/** How far the paving reaches below the pavements of the houses beside it. */
const belowHousesM = 0.3;

export function placeCrossingLight(ctx: StreetLifeContext, d: number, frame: SideFrame, side: Side): void {
  const spot = spotAt(frame, 6.4);
  if (!streetSpotFree(ctx, spot, 0.3)) return;
  ctx.taken.take(spot, 0, 0.4);
  addTrafficLight(
    ctx.out.chunks.at(d).standing(0.4, spot.x, floorAt(ctx, d, side, spot), spot.z, sideYaw(frame, side)),
  );
}

/**
 * Finds the shape of a gap's ground, from the road outwards. Undefined where another road or the river comes too near.
 */
export function gapGround(ctx: StreetLifeContext, gap: Gap) {
  const { heightAt } = ctx;
  const { side, from: s0, to: s1, outer } = gap;
  const isTram = onTramLine(ctx.trams, (s0 + s1) / 2, side, 2);
  const near = isTram ? tramPavementM : gapFromM;
  if (!isGapFree(ctx.w, gap, near)) return undefined;
  const far = outer + 1;
  const [first, last] = [sideFrame(ctx.w, s0 + 0.3, side), sideFrame(ctx.w, s1 - 0.3, side)];
  /**
   * A spot on the map: `share` goes from 0 at the first house to 1 at the next, `outM` counts from the road's middle.
   */
  const spot = (share: number, outM: number): Spot => ({
    x: lerp(first.x, last.x, share) + lerp(first.rx, last.rx, share) * outM,
    z: lerp(first.z, last.z, share) + lerp(first.rz, last.rz, share) * outM,
  });
  const level = Math.max(first.alt, last.alt) + 0.1;
  const roadAlt = (share: number) => lerp(first.alt, last.alt, share);
  /** Distance from the road's middle at which the level part begins. */
  const start = isTram ? near : near + rampM;
  const levelAt = ({ x, z }: Spot) => Math.max(level, heightAt(x, z) + 0.04);
  const topAt = (place: Spot): number => {
    const [alongX, alongZ] = [last.x - first.x, last.z - first.z];
    const share = clamp(
      ((place.x - first.x) * alongX + (place.z - first.z) * alongZ) / (alongX ** 2 + alongZ ** 2),
      0,
      1,
    );
    const [road, out] = [spot(share, 0), spot(share, 1)];
    const outM = (place.x - road.x) * (out.x - road.x) + (place.z - road.z) * (out.z - road.z);
    return outM >= start
      ? levelAt(place)
      : lerp(roadAlt(share) + onKerbM, levelAt(spot(share, start)), (outM - behindKerbM) / (start - behindKerbM));
  };
  const inner = isTram ? near : behindKerbM;
  const corners = [spot(0, inner), spot(0, far), spot(1, far), spot(1, inner)];
  return { isTram, near, start, far, spot, roadAlt, level, levelAt, corners, topAt };
}

export type PavedGap = Gap & PavedGround & NonNullable<ReturnType<typeof gapGround>>;

/**
 * Takes the roadway of a side street, so that nobody stops to talk where cars come out. Its edges stay free for
 * bollards.
 */
export function keepRoadwayFree({ roadways }: StreetLifeContext, gap: PavedGap, corners: readonly number[]): void {
  const street = sideStreet(gap, gap.isTram, corners);
  if (!street) return;
  const [near, far] = [gap.spot(0.5, gap.near), gap.spot(0.5, gap.far)];
  const yaw = Math.atan2(far.z - near.z, far.x - near.x);
  roadways.take({ x: (near.x + far.x) / 2, z: (near.z + far.z) / 2 }, yaw, gap.far - gap.near, street.roadM - 0.6);
}

/** Builds a side street with its crossing, or a little square. */
export function buildGapPlaza(ctx: StreetLifeContext, gap: PavedGap, corners: readonly number[]): void {
  const { w, heightAt, out } = ctx;
  const {
    side,
    from: s0,
    to: s1,
    inner,
    outer,
    near: from,
    start,
    far: to,
    spot,
    roadAlt,
    isTram,
    level,
    levelAt,
  } = gap;
  const wide = s1 - s0;
  const middle = (s0 + s1) / 2;
  const point = (share: number, outM: number, above = 0): Point => {
    const place = spot(share, outM);
    const low = heightAt(place.x, place.z) + 0.04;
    return [
      place.x,
      (share < 0 || share > 1 ? Math.max(roadAlt(share) + 0.09, low - 0.02) : levelAt(place)) + above,
      place.z,
    ];
  };
  const street = sideStreet(gap, isTram, corners);
  const side0 = belowHousesM / (wide - 0.6);
  const aboveRoad = ({ x, z }: Spot, share: number, upM: number): Point => [x, roadAlt(share) + upM, z];
  /** A point on the road's edge. In a bend, that edge isn't straight between two houses. */
  const atEdge = (share: number) =>
    aboveRoad(spotAt(sideFrame(w, lerp(s0 + 0.3, s1 - 0.3, share), side), mouth.outM), share, mouth.upM);
  const surface = (share0: number, share1: number, paving: Paving) => {
    const rows = Math.ceil((to - start) / pieceM);
    const columns = Math.ceil(((share1 - share0) * wide) / pieceM);
    const edges = Array.from({ length: columns + 1 }, (_, column) => lerp(share0, share1, column / columns));
    if (share0 === 0) edges.unshift(-side0);
    if (share1 === 1) edges.push(1 + side0);
    const isRoadway = paving === asphalt;
    const atKerb = (share: number) =>
      aboveRoad(
        spot(share, behindKerbM),
        share,
        isRoadway ? mouth.behindKerbUpM : street && share > 0 && share < 1 ? onLoweredM : onKerbM,
      );
    for (let column = 1; column < edges.length; column++) {
      const [p, q] = [edges[column - 1], edges[column]];
      if (!isTram) pave(out.walk, [atKerb(p), point(p, start), point(q, start), atKerb(q)], paving);
      if (isRoadway) pave(out.walk, [atEdge(p), atKerb(p), atKerb(q), atEdge(q)], paving);
      for (let row = 0; row < rows; row++) {
        const [out0, out1] = [lerp(start, to, row / rows), lerp(start, to, (row + 1) / rows)];
        pave(out.walk, [point(p, out0), point(p, out1), point(q, out1), point(q, out0)], paving);
      }
    }
  };

  if (street) {
    const walk = street.walkM / wide;
    surface(0, walk, cobblePaving);
    surface(walk, 1 - walk, asphalt);
    surface(1 - walk, 1, cobblePaving);
    const { detail } = out.chunks.at(middle);
    const mark = (share0: number, share1: number, out0: number, out1: number) => {
      pave(
        detail,
        [point(share0, out0, 0.05), point(share0, out1, 0.05), point(share1, out1, 0.05), point(share1, out0, 0.05)],
        white,
      );
    };
    const stripes = Math.floor((1 - 2 * walk) * wide - 0.4);
    for (let i = 0; i < stripes; i++) {
      const at = 0.5 + (i - (stripes - 1) / 2) / wide;
      mark(at - 0.25 / wide, at + 0.25 / wide, from + 0.9, from + 3.9);
    }
    mark(walk + 0.1 / wide, 0.5, from + 4.6, from + 4.9);
    // Bollards may stand on the edges of the roadway, which everything else leaves free.
    const atEdges = { ...ctx, roadways: new TakenGround() };
    for (const share of [walk, 1 - walk]) {
      for (const outM of [from + 0.45, from + 4.3]) {
        const post = spot(share, outM);
        if (!streetSpotFree(atEdges, post, 0.12)) continue;
        ctx.taken.take(post, 0, 0.15);
        // The first bollards stand on the ramp.
        const floorM = lerp(
          roadAlt(share) + onLoweredM,
          point(share, outM)[1],
          Math.min(1, (outM - behindKerbM) / (start - behindKerbM)),
        );
        addBollard(out.chunks.at(middle).standing(0.35, post.x, floorM, post.z), 0, 0);
      }
    }
  } else {
    surface(0, 1, cobblePaving);
  }
  if (isSideStreet(gap, gap.isTram, corners))
    for (const d of [s0 + 1.2, s1 - 1.2]) placeCrossingLight(ctx, d, sideFrame(w, d, side), side);
  if (wide >= 16) furnishPlaza(ctx, middle, side, wide, { inner, outer, level });
}

function furnishPlaza(
  ctx: StreetLifeContext,
  d: number,
  side: Side,
  wide: number,
  { inner, outer, level }: Record<"inner" | "outer" | "level", number>,
): void {
  const { w, rnd, out, taken } = ctx;
  const frame = sideFrame(w, d, side);
  const { detail } = out.chunks.at(d);
  const depth = (inner + outer) / 2;
  const tree = spotAt(frame, depth);
  if (isTreeSpot(ctx, tree, 0.6)) {
    addTree(ctx, tree, level, 0.9, 0.25);
    taken.take(tree, 0, 3.6);
    detail.frame(tree.x, level, tree.z);
    detail.ring(0, 0, 0, 0.45, 1.8, 1.8, 8, 0x8a6a48);
    detail.ring(0, 0, 0.45, 0.5, 1.95, 1.95, 8, 0x9c7b55, { keepDown: true });
  }
  const column = spotAt(frame, inner + 2.2, -wide / 2 + 3);
  if (streetSpotFree(ctx, column, 0.7)) {
    taken.take(column, 0, 1.3);
    addAdvertisingColumn(out.chunks.at(d).standing(1.2, column.x, level, column.z), 0, 0, 0, drawPosters(rnd));
  }
  placeBikeRack(ctx, d, {
    ...spotAt(frame, outer - 2, wide / 2 - 4),
    y: level,
    yaw: routeYaw(frame),
    places: 4,
    radius: 0.8,
  });
  scatterCrowd(ctx, d, {
    ...spotAt(frame, depth + 2.5),
    count: 3 + Math.floor(5 * rnd()),
    radius: Math.min(6, wide / 3),
    side,
  });
}
