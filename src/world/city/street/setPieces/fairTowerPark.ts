import type { Point } from "../../../mesh/polygons";
import { FacadeCell } from "../../atlas/facadeCells";
import { isPaveable } from "../../sites/cityPaving";
import { fairStep, type FairTowerSite, pavedToM, towerSquareM } from "../../sites/fairTower";
import { placeBikeRack } from "../bikeRack";
import { addBench } from "../props/furniture";
import { isFlagSpot, placeFlagPole } from "../flagPoles";
import { floorAt } from "../floorAt";
import { placeLamp } from "../placeLamp";
import { addTree, isTreeSpot } from "../sidewalk";
import { addPerson, addWalker, scatterCrowd } from "../streetPeople";
import {
  clearOfLampsAndTrees,
  facing,
  routeYaw,
  sideFrame,
  type Spot,
  spotAt,
  type StreetLifeContext,
  streetSpotFree,
} from "../streetLifeContext";
import { placeServingHut } from "./beerGarden";
import { cobblePaving, pave } from "./paving";

const stripM = 14;
/** Steps along the road by which a flag may move to hang between two trees. */
const flagAsideM = [0, 1.5, -1.5, 3, -3, 4.5, -4.5];

/** Part of the park that lies in the section: each section builds its own. */
const ownPart = ({ sec }: StreetLifeContext, { a, b }: FairTowerSite): readonly [from: number, to: number] => [
  Math.max(a + 2, sec.a),
  Math.min(b - 2, sec.b),
];

/**
 * Paves the park. Has to run before anything is placed along the road, which would otherwise stand on the ground below.
 */
export function paveFairTowerPark(ctx: StreetLifeContext, site: FairTowerSite): void {
  const { w, out, heightAt } = ctx;
  const { side } = site;
  const [from, to] = ownPart(ctx, site);
  if (to - from < 20) return;
  for (let d = from; d < to; d += stripM) {
    const [near, next] = [sideFrame(w, d, side), sideFrame(w, Math.min(to, d + stripM), side)];
    const outer = pavedToM(site, d);
    const corners = [spotAt(near, 6), spotAt(near, outer), spotAt(next, outer), spotAt(next, 6)];
    if (corners.some((corner) => !isPaveable(w, corner))) continue;
    const topAt = ({ x, z }: Spot) => Math.max(near.alt + 0.1, heightAt(x, z) + 0.05);
    ctx.paved.push({ side, from: d, to: Math.min(to, d + stripM), corners, topAt });
    pave(
      out.walk,
      corners.map((corner): Point => [corner.x, topAt(corner), corner.z]),
      d >= site.at + towerSquareM ? { color: 0xc2baac, cell: FacadeCell.SLABS, scale: 1.5 } : cobblePaving,
    );
  }
}

/** Furnishes the open ground around the fair's tower: trees, flags, and a square with benches behind it. */
export function buildFairTowerPark(given: StreetLifeContext, site: FairTowerSite): void {
  const ctx: StreetLifeContext = { ...given, villages: [] };
  const { w, rnd, taken } = ctx;
  const { side, at, lat } = site;
  const far = Math.abs(lat);
  const [from, to] = ownPart(ctx, site);
  if (to - from < 20) return;
  const squareFrom = at + towerSquareM;
  const isBuilding = (d: number, outM: number) =>
    d >= at - 8 && d <= at + 72 && outM >= far - 18.5 && outM <= far + 18.5;
  const plantTree = (d: number, along: number, outM: number, smallest: number, more: number) => {
    const spot = spotAt(sideFrame(w, d, side), outM, along);
    if (isBuilding(d + along, outM) || !isTreeSpot(ctx, spot, 0.6) || !clearOfLampsAndTrees(ctx, spot, 5)) return;
    addTree(ctx, spot, floorAt(ctx, d + along, side, spot), smallest, more);
  };

  for (let d = from + 4, step = 0; d < to - 3; d += stripM, step++) {
    if (step % 2 === 0) placeLamp(ctx, { d, side, outM: 6.3, isOld: false }, false);
    plantTree(d, 7, 8.1, 0.78, 0.18);
    plantTree(d, 7, far - 21.5, 0.85, 0.2);
    if (rnd() < 0.7)
      addWalker(
        ctx,
        d + 10 * rnd(),
        side * (9.7 + 8 * rnd()),
        16 + 26 * rnd(),
        (rnd() < 0.5 ? -1 : 1) * (1.05 + 0.5 * rnd()),
      );
  }

  for (let d = at + 6; d < at + 68; d += 9) {
    if (d < from || d > to) continue;
    const frame = sideFrame(w, d, side);
    const pole = flagAsideM.map((along) => spotAt(frame, far - 18.2, along)).find((one) => isFlagSpot(ctx, one));
    if (pole) placeFlagPole(ctx, d, pole, floorAt(ctx, d, side, pole), routeYaw(frame));
  }
  // Keeps people out of the step below tower and hall, in which they would stand ankle-deep.
  const tower = sideFrame(w, at, side);
  for (const [x0, z0, x1, z1] of Object.values(fairStep))
    taken.take(spotAt(tower, far, (x0 + x1) / 2), routeYaw(tower), x1 - x0, z1 - z0);
  if (at > from && at < to) scatterCrowd(ctx, at, { ...spotAt(tower, far - 12), count: 7, radius: 5 });

  for (let d = squareFrom + 6; d < to - 6; d += 13) {
    if (d < from) continue;
    furnishSquare(ctx, site, d, Math.round((d - squareFrom) / 13), plantTree);
  }
}

/** Furnishes one row of the square: trees, benches, and something to eat, to talk about or to lock a bicycle to. */
function furnishSquare(
  ctx: StreetLifeContext,
  { side, lat }: FairTowerSite,
  d: number,
  row: number,
  plantTree: (d: number, along: number, out: number, smallest: number, more: number) => void,
): void {
  const { w, out, rnd, taken } = ctx;
  const far = Math.abs(lat);
  const frame = sideFrame(w, d, side);
  const { detail } = out.chunks.at(d);
  for (const [outM, turn] of [
    [far - 8, 0],
    [far + 6, Math.PI],
  ]) {
    plantTree(d, 0, outM, 0.9, 0.2);
    const bench = spotAt(frame, outM, 4.5);
    if (!streetSpotFree(ctx, bench, 1)) continue;
    const y = floorAt(ctx, d + 4.5, side, bench);
    const yaw = routeYaw(frame) + turn;
    addBench(detail.frame(bench.x, y, bench.z, yaw));
    taken.take(bench, yaw, 1.9, 0.5);
    // Whoever sits on the bench looks towards its -z.
    if (rnd() < 0.55) addPerson(ctx, d, spotAt(frame, outM, 4.9), y, facing(Math.sin(yaw), -Math.cos(yaw)), true);
  }
  if (row === 2) {
    placeServingHut(ctx, d, side, far - 1, 6.5, 2, 3.5, routeYaw(frame));
  } else if (row % 3 === 1) {
    scatterCrowd(ctx, d, { ...spotAt(frame, far - 1, 6.5), count: 3 + Math.floor(4 * rnd()), radius: 3, side });
  } else {
    const rack = spotAt(frame, far + 14, 6.5);
    placeBikeRack(ctx, d, {
      ...rack,
      y: floorAt(ctx, d + 6.5, side, rack),
      yaw: routeYaw(frame),
      places: 5,
      radius: 0.9,
    });
  }
  if (rnd() < 0.6)
    addWalker(
      ctx,
      d,
      side * (far - 1 + 6 * (rnd() - 0.5)),
      14 + 14 * rnd(),
      (rnd() < 0.5 ? -1 : 1) * (1.1 + 0.4 * rnd()),
    );
}
