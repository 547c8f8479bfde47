import { facadePictures } from "../city/atlas/facadeAtlas";
import { modernPictures } from "../city/atlas/modernAtlas";
import { lockFence } from "../city/materials/bridge/lockFence";
import { pavingStones } from "../files/bakes/stones";
import { leafSprays } from "../nature/plants/materials/leafSprays";
import { needleSprays } from "../nature/plants/materials/needleSprays";
import { stalkPictures } from "../nature/plants/materials/stalks";
import { riderShadows } from "../riders/figure/shadowShapes";
import { asphaltWear } from "../road/bakes/asphalt";
import { paintMask } from "../road/bakes/paint";
import { stonePictures } from "../scenery/stone/painting/paintCells";
import { softDetail, worldImages } from "../terrain/surface/worldImages";

/** Pictures that every ride uses, in the order in which a world asks for them. */
export const paintings = [
  riderShadows,
  worldImages,
  paintMask,
  asphaltWear,
  stonePictures,
  pavingStones,
  leafSprays,
  needleSprays,
  stalkPictures,
  softDetail,
  facadePictures,
  modernPictures,
  lockFence,
] as const;
