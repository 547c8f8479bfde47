import { seededRandom } from "../../../core/random";
import type { Steps } from "../../../core/steps";
import type { Point } from "../../mesh/polygons";
import { isFlagSpot, placeFlagPole } from "./flagPoles";
import { gardenM, parkPathM, type ParkPiece, parkPieceM, parkPieces } from "./parkPieces";
import { addAllotment } from "./props/allotment";
import { addBench, addLitterBin } from "./props/furniture";
import { placeFlowerBed } from "./riverside";
import { buildBeerGarden } from "./setPieces/beerGarden";
import { gravelPaving, pave } from "./setPieces/paving";
import { addTree, isTreeSpot } from "./sidewalk";
import { addPerson, addTalkingCircle, addWalker } from "./streetPeople";
import {
  clearOfLampsAndTrees,
  facing,
  sideFrame,
  type SideFrame,
  sideYaw,
  spotAt,
  type StreetLifeContext,
  streetSpotFree,
} from "./streetLifeContext";

const slabM = parkPieceM / 3;
const benchOutM = 24.1;

/**
 * Furnishes the land beside roads without houses: a path under trees along lawns and gardens. It has random numbers of
 * its own, so that streets stay as they are.
 */
export function* furnishParks(given: StreetLifeContext): Steps {
  const { w, sec, late } = given;
  const ctx = { ...given, rnd: seededRandom(57 * w.def.seed + sec.i) };
  for (const piece of parkPieces(w, sec)) {
    furnish(ctx, piece);
    if (late()) yield;
  }
}

function furnish(ctx: StreetLifeContext, piece: ParkPiece): void {
  const { d, k, side, isGarden } = piece;
  const { w, rnd, heightAt } = ctx;
  const frame = sideFrame(w, d + parkPieceM / 2, side);
  pavePath(ctx, piece);
  // Limes between road and path, in uneven steps, with gaps to look through.
  if (k % 7 < 4) plantTree(ctx, frame, 15.6 + 1.6 * rnd(), 5 * (rnd() - 0.5));
  if (isGarden) placeGarden(ctx, piece, frame);
  else if (k % 6 === 2) for (let i = 0; i < 5; i++) plantTree(ctx, frame, 31 + 13 * rnd(), 12 * (rnd() - 0.5));
  else if (k % 36 === 10) buildBeerGarden(ctx, d, side);
  if (k % 8 === 5) placeFlowerBed(ctx, d, k, side, frame);
  if (k % 3 === 1) placeBench(ctx, d, side, frame);
  const walk = rnd();
  if (walk < 0.45)
    addWalker(
      walk < 0.25 ? ctx : { ...ctx, out: ctx.busy },
      d + parkPieceM * rnd(),
      side * (20 + 2 * rnd()),
      30 + 40 * rnd(),
      (rnd() < 0.5 ? -1 : 1) * (1 + 0.5 * rnd()),
    );
  if (!isGarden && k % 5 === 3) {
    const [out, along] = [28 + 8 * rnd(), 6 * (rnd() - 0.5)];
    addTalkingCircle(ctx, d, frame, out, along, ({ x, z }) => heightAt(x, z));
  }
}

function pavePath({ w, heightAt, out }: StreetLifeContext, { d, side }: ParkPiece): void {
  for (let i = 0; i < 3; i++) {
    const [near, far] = [i, i + 1].map((step) => sideFrame(w, d + step * slabM, side));
    const corners = [
      spotAt(near, parkPathM[0]),
      spotAt(near, parkPathM[1]),
      spotAt(far, parkPathM[1]),
      spotAt(far, parkPathM[0]),
    ];
    pave(
      out.walk,
      corners.map(({ x, z }): Point => [x, heightAt(x, z) + 0.07, z]),
      gravelPaving,
    );
  }
}

function plantTree(ctx: StreetLifeContext, frame: SideFrame, outM: number, along: number): void {
  const spot = spotAt(frame, outM, along);
  if (isTreeSpot(ctx, spot, 1) && clearOfLampsAndTrees(ctx, spot, 5.5))
    addTree(ctx, spot, ctx.heightAt(spot.x, spot.z), 0.8, 0.4);
}

function placeBench(ctx: StreetLifeContext, d: number, side: ParkPiece["side"], frame: SideFrame): void {
  const { heightAt, out, taken, rnd } = ctx;
  const spot = spotAt(frame, benchOutM);
  if (!streetSpotFree(ctx, spot, 1)) return;
  const yaw = sideYaw(frame, side);
  const y = heightAt(spot.x, spot.z);
  addBench(out.chunks.at(d).standing(0.9, spot.x, y, spot.z, yaw));
  taken.take(spot, yaw, 1.9, 0.5);
  if (rnd() < 0.6) addPerson(ctx, d, spotAt(frame, benchOutM, 0.4), y, facing(-frame.rx, -frame.rz), true);
  const bin = spotAt(frame, benchOutM, 1.7);
  if (!streetSpotFree(ctx, bin, 0.3)) return;
  addLitterBin(out.chunks.at(d).standing(0.5, bin.x, heightAt(bin.x, bin.z), bin.z), 0, 0);
  taken.take(bin, 0, 0.4);
}

function placeGarden(ctx: StreetLifeContext, { d, k, side }: ParkPiece, frame: SideFrame): void {
  const { heightAt, out, taken, rnd } = ctx;
  const { out: outM, halfDepth } = gardenM;
  const spot = spotAt(frame, outM);
  // Less than the garden's own size, as the next garden begins right beside it.
  if (!streetSpotFree(ctx, spot, parkPieceM / 2 - 1)) return;
  const corners = [-1, 0, 1].flatMap((along) =>
    [-1, 1].map((across) => spotAt(frame, outM + across * halfDepth, (along * parkPieceM) / 2)),
  );
  const y = Math.max(...corners.map(({ x, z }) => heightAt(x, z))) - 0.1;
  const yaw = sideYaw(frame, side);
  addAllotment(out.chunks.at(d).detail.frame(spot.x, y, spot.z, yaw), parkPieceM / 2, halfDepth, rnd);
  const pole = spotAt(frame, outM + 1);
  if (k % 4 === 2 && isFlagSpot(ctx, pole)) placeFlagPole(ctx, d, pole, y, yaw);
  taken.take(spot, yaw, parkPieceM, 2 * halfDepth);
}
