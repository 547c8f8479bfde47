import type { Group } from "three";
import type { Steps } from "../../../../../core/steps";
import { assembleLandmark, landmarkBuilders } from "../../kit/assembleLandmark";
import { landmarkPalette, landmarkTiles } from "../../kit/landmarkPalette";
import { floodlight, groundRows, lightGround, litGround } from "../../kit/floodlights";
import { footBelow, frontSteps } from "../../kit/rings";
import type { LandmarkPlan } from "../landmarkBuilder";
import { pavingM } from "./marketPaving";
import { buildMarketStall, marketStalls } from "./marketStalls";
import { buildMaypole } from "./maypole";
import { buildFountain, buildSquareLamps } from "./squareFurniture";
import { buildSquareTree, squareTrees } from "./squareTrees";
import { buildChurchTower, buildNave } from "./villageChurch";

const { stone, stoneLight } = landmarkPalette;
const { rough, fine, pave } = landmarkTiles;

/** A village's square, open towards the road, with its church behind it. */
export function* buildMarketSquare({ placement: { lat }, level, groundAt }: LandmarkPlan): Steps<Group> {
  const set = landmarkBuilders(11101);
  const { stone: b } = set;
  b.sootH = 2;
  const isHigh = level === "high";
  // Side of the square that riders reach last, as the sign of x. The square's front faces the road.
  const far = lat < 0 ? 1 : -1;
  b.box(-14, footBelow(groundAt, -14, 2, 14, 20, 0.8), 2, 14, pavingM, 20, stone, rough, {
    top: pave,
    topColor: 0xa39b8c,
    vary: 0.02,
  });
  b.box(-14, -0.8, 1.7, 14, pavingM + 0.06, 2, stoneLight, fine);
  for (const x of [-14.2, 14])
    b.box(x, footBelow(groundAt, x, 2, x, 20, 0.8), 1.7, x + 0.2, pavingM + 0.06, 20, stoneLight, fine);
  frontSteps(b, groundAt, 0, 20, 28, pavingM);
  yield* buildNave(set, groundAt, isHigh);
  yield* buildChurchTower(set, groundAt, isHigh);
  buildFountain(set, isHigh);
  yield;
  for (const stall of marketStalls) buildMarketStall(set, stall, isHigh);
  yield;
  for (const tree of squareTrees) {
    buildSquareTree(set, { ...tree, x: far * tree.x }, isHigh);
    yield;
  }
  buildSquareLamps(set, isHigh);
  buildMaypole(set, far, isHigh);
  yield;
  for (const side of [-1, 1])
    for (const z of [-19, -9]) floodlight(set, groundAt, side * 10, z, (side * Math.PI) / 2, 5, isHigh);
  lightGround(set.glow, groundAt, groundRows(-24, -36, 24, 0, 4), litGround.grass);
  yield;
  return yield* assembleLandmark("marktplatz", set, level);
}
