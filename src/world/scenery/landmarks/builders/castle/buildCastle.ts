import type { Group } from "three";
import type { Steps } from "../../../../../core/steps";
import { assembleLandmark, landmarkBuilders } from "../../kit/assembleLandmark";
import type { LandmarkPlan } from "../landmarkBuilder";
import { buildBoulders, buildHill, buildRamp } from "./castleHill";
import { buildHall, buildHallRoof, buildKeep, buildKeepTop, buildLodge } from "./castleHouses";
import { buildCurtain, buildGatehouse, buildTowers } from "./castleWalls";

/**
 * A ring wall on a rock, with its gate to the road. Both levels have the same outline: `high` adds what shows from
 * nearby.
 */
export function* buildCastle({ placement, level, groundAt }: LandmarkPlan): Steps<Group> {
  const set = landmarkBuilders(4401);
  const isHigh = level === "high";
  set.stone.sootH = 4;
  buildHill(set.stone, groundAt);
  yield;
  buildBoulders(set.stone, groundAt);
  yield;
  buildRamp(set.stone, groundAt);
  yield;
  buildCurtain(set.stone);
  yield;
  yield* buildKeep(set, isHigh);
  buildTowers(set, isHigh, groundAt);
  yield;
  for (const part of [buildGatehouse, buildKeepTop, buildHall, buildHallRoof, buildLodge]) {
    part(set, isHigh);
    yield;
  }
  return yield* assembleLandmark(placement.kind, set, level);
}
