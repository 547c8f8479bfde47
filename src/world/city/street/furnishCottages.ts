import type { Steps } from "../../../core/steps";
import { isClearOf } from "../../landscape/groundUse";
import type { Point } from "../../mesh/polygons";
import { type Cottage, cottageKeepouts, cottagePathM, cottageRimM, cottages, stepsAlong } from "../sites/cottages";
import { addHedge } from "./props/furniture";
import { gravelPaving, pave, slabPaving } from "./setPieces/paving";
import type { StreetLifeContext } from "./streetLifeContext";

const aboveGroundM = 0.06;
/** Distance from a house to the hedge before it, and to the hedges beside it. */
const gardenM = { before: 5.5, beside: 2.5 } as const;
const [hedgeStepM, hedgeHalfM] = [1, 0.3];
/** Distance that the middle of a piece of hedge keeps from the ways to the doors. */
const besideWayM = 0.75;

/** Adds paving around the single houses at a town's edge, a way to each door, and a hedge before it. */
export function* furnishCottages(ctx: StreetLifeContext): Steps {
  for (const cottage of cottages(ctx.w)) {
    if (cottage.d < ctx.sec.a || cottage.d >= ctx.sec.b) continue;
    paveAround(ctx, cottage);
    pavePath(ctx, cottage);
    plantHedge(ctx, cottage);
    if (ctx.late()) yield;
  }
}

/** A place in the house's own frame, whose front looks along z. */
const placeOf = ({ house: { x, z }, yaw }: Cottage, right: number, front: number): readonly [x: number, z: number] => [
  x + Math.cos(yaw) * right + Math.sin(yaw) * front,
  z - Math.sin(yaw) * right + Math.cos(yaw) * front,
];

function paveAround({ heightAt, out }: StreetLifeContext, cottage: Cottage): void {
  const { w, d } = cottage.house;
  const corner = (i: number, rimM: number): Point => {
    const [right, front] = [
      [-1, -1],
      [1, -1],
      [1, 1],
      [-1, 1],
    ][i % 4];
    const [x, z] = placeOf(cottage, right * (w / 2 + rimM), front * (d / 2 + rimM));
    return [x, heightAt(x, z) + aboveGroundM, z];
  };
  for (let i = 0; i < 4; i++)
    pave(
      out.walk,
      [corner(i, -0.2), corner(i + 1, -0.2), corner(i + 1, cottageRimM), corner(i, cottageRimM)],
      slabPaving,
    );
}

function pavePath({ heightAt, out }: StreetLifeContext, { path }: Cottage): void {
  const steps = stepsAlong(path, 3);
  const edges = steps.map(([x, z], i): [Point, Point] => {
    const [from, to] = [steps[Math.max(0, i - 1)], steps[Math.min(steps.length - 1, i + 1)]];
    const half = cottagePathM / 2 / Math.hypot(to[0] - from[0], to[1] - from[1]);
    const [ox, oz] = [(to[1] - from[1]) * half, (from[0] - to[0]) * half];
    const at = (px: number, pz: number): Point => [px, heightAt(px, pz) + aboveGroundM, pz];
    return [at(x - ox, z - oz), at(x + ox, z + oz)];
  });
  for (let i = 1; i < edges.length; i++)
    pave(out.walk, [edges[i - 1][0], edges[i - 1][1], edges[i][1], edges[i][0]], gravelPaving);
}

/**
 * Plants a hedge before the house and along both sides of its front garden. It leaves out the ways to all doors, and
 * what the neighbours need.
 */
function plantHedge({ w: world, heightAt, out, taken }: StreetLifeContext, cottage: Cottage): void {
  const { w, d } = cottage.house;
  const [aside, near, far] = [w / 2 + gardenM.beside, d / 2 - 1, d / 2 + gardenM.before];
  const corners = [
    [-aside, near],
    [-aside, far],
    [aside, far],
    [aside, near],
  ].map(([right, front]) => placeOf(cottage, right, front));
  const spots = stepsAlong(corners, hedgeStepM);
  const { detail } = out.chunks.at(cottage.d);
  const others = cottages(world)
    .filter(({ house }) => house !== cottage.house)
    .map(({ house }) => ({ x: house.x, z: house.z, r: Math.hypot(house.w, house.d) / 2 + 1 }));
  const pieces = spots.slice(1).map(([x1, z1], i) => {
    const [x0, z0] = spots[i];
    return {
      x: (x0 + x1) / 2,
      z: (z0 + z1) / 2,
      yaw: Math.atan2(z1 - z0, x1 - x0),
      half: Math.hypot(x1 - x0, z1 - z0) / 2,
    };
  });
  // All pieces are chosen before the first takes its ground, or each would find its neighbour in its way.
  for (const { x, z, yaw, half } of pieces.filter(
    (piece) =>
      isClearOf(others, piece, 0) &&
      isClearOf(cottageKeepouts(world), piece, besideWayM) &&
      taken.hasRoom(piece, piece.half),
  )) {
    const end = half + hedgeHalfM;
    addHedge(detail.frame(x, heightAt(x, z), z, yaw), [-end, -0.5, -hedgeHalfM], [end, 1.05, hedgeHalfM]);
    taken.take({ x, z }, yaw, 2 * end, 2 * hedgeHalfM);
  }
}
