import type { LandmarkKind } from "../../records";
import { propModels as prop } from "./propModels";

const names = (...specs: readonly { name: string }[]) => specs.map(({ name }) => name);

/** Models that the landmarks of a route's recipe are put together from. Those without any are built by the program. */
export const landmarkPropModels: Readonly<Record<LandmarkKind, readonly string[]>> = {
  lighthouse: names(prop.lighthouse, { name: "pr_lighthouse" }),
  castle: names(prop.castle, prop.tower, prop.wall),
  tower: names(prop.tower),
  church: names(prop.church, prop.benchWood),
  pier: names(prop.pier, prop.boat),
  cabin: names(prop.cabin, prop.logPile, prop.log, prop.benchWood),
  fountain: names(prop.fountain, prop.benchWood, prop.lantern),
  market: names(prop.market, prop.lantern, prop.benchWood),
  pylons: names(prop.pylon),
  rockArch: names(prop.rockTall, prop.rockLintel, prop.rockFormation),
  ufo: names(prop.cow),
  duck: [],
  snowmen: [],
  gnome: [],
  stoneCircle: [],
  summitCross: [],
  seaSerpent: [],
  dinoBones: [],
  cropCircle: [],
  strawMan: [],
};

/** Kinds of a route's own landmarks that replace one of its recipe, by the kind in the recipe. */
export const customLandmarkKinds: Partial<Record<LandmarkKind, string>> = {
  lighthouse: "leuchtturm",
  castle: "burg",
  rockArch: "felsbogen",
};
