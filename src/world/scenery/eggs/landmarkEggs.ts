import type { CuriosityKind } from "../../records";
import { buildCropCircle } from "./cropCircle";
import { buildDinoBones } from "./dinoBones";
import { buildDuck } from "./duck";
import type { EggBuilder, EggContext, EggSpot } from "./egg";
import { buildGnome } from "./gnome";
import { buildSeaSerpent } from "./seaSerpent";
import { buildSnowmen } from "./snowmen";
import { buildStoneCircle } from "./stoneCircle";
import { buildStrawMan } from "./strawMan";
import { buildSummitCross } from "./summitCross";
import { buildUfo } from "./ufo";

export const landmarkEggBuilders: Readonly<Record<CuriosityKind, EggBuilder>> = {
  duck: buildDuck,
  snowmen: buildSnowmen,
  gnome: buildGnome,
  stoneCircle: buildStoneCircle,
  summitCross: buildSummitCross,
  seaSerpent: buildSeaSerpent,
  ufo: buildUfo,
  dinoBones: buildDinoBones,
  cropCircle: buildCropCircle,
  strawMan: buildStrawMan,
};

/** Surprises for which a route's recipe has a place. */
export function buildLandmarkEgg(kind: CuriosityKind, spot: EggSpot, context: EggContext): void {
  landmarkEggBuilders[kind](spot, context);
}
